import { changeTable, containing, hasSavedTables, selectRows, type Table } from '@/platform/database'
import type { MediaRecord, MediaType } from './records'

/** What the users of this phone have captured, in its SQL database. */
const mediaTable: Table = {
  name: 'tb_media',
  columns: {
    id: 'varchar(64) PRIMARY KEY',
    localPath: 'varchar(255)',
    projectId: 'varchar(64)',
    projectName: 'varchar(64)',
    longitude: 'varchar(64)',
    latitude: 'varchar(64)',
    collectTime: 'varchar(255)',
    title: 'varchar(255)',
    userId: 'varchar(255)',
    type: 'varchar(255)',
    isUpload: 'varchar(255)',
    uploadPath: 'varchar(255)',
    timeType: 'varchar(255)',
  },
  irreplaceable: true,
}

const select = (query: string, values: (string | number)[] = []) =>
  selectRows<MediaRecord>(mediaTable, query, values)

export interface MediaSearch {
  type: MediaType
  userId: string
  /** Looked for in the name of the project, and in the description too where `inTitle` says so. */
  keyword?: string
  inTitle?: boolean
  isUpload?: MediaRecord['isUpload']
  newestFirst?: boolean
}

/** What a user has captured. */
export function findMedia(search: MediaSearch): Promise<MediaRecord[]> {
  const { type, userId, keyword = '', inTitle = false, isUpload = '', newestFirst = false } = search
  const query = `SELECT * FROM tb_media
    WHERE type = ?1 AND userId = ?2
      AND (projectName LIKE ?3 ESCAPE '\\' OR (?4 AND title LIKE ?3 ESCAPE '\\'))
      AND ?5 IN ('', isUpload)
    ORDER BY CASE WHEN ?6 THEN collectTime END DESC, rowid`
  return select(query, [type, userId, containing(keyword), Number(inTitle), isUpload, Number(newestFirst)])
}

/** Adds records; those that are there already take their new values. */
export function saveMedia(records: MediaRecord[]): Promise<void> {
  return changeTable(mediaTable, ({ execute, insert }) => {
    for (const { id } of records) execute('DELETE FROM tb_media WHERE id = ?', [id])
    insert(records)
  })
}

/** The platform has the file. What has entered the library keeps the link that it has there. */
export function noteLink({ id }: MediaRecord, link: string): Promise<void> {
  return changeTable(mediaTable, ({ execute }) =>
    execute("UPDATE tb_media SET uploadPath = ? WHERE id = ? AND isUpload = '1'", [link, id]),
  )
}

/** The platform has it in its library. */
export function noteEntry({ id, uploadPath }: MediaRecord): Promise<void> {
  return changeTable(mediaTable, ({ execute }) =>
    execute("UPDATE tb_media SET isUpload = '2', uploadPath = ? WHERE id = ?", [uploadPath, id]),
  )
}

export function notePlace({ id, latitude, longitude }: MediaRecord): Promise<void> {
  return changeTable(mediaTable, ({ execute }) =>
    execute('UPDATE tb_media SET latitude = ?, longitude = ? WHERE id = ?', [latitude, longitude, id]),
  )
}

export function deleteMedia(...records: MediaRecord[]): Promise<void> {
  return changeTable(mediaTable, ({ execute }) => {
    for (const { id } of records) execute('DELETE FROM tb_media WHERE id = ?', [id])
  })
}

/** Where nothing was ever saved, nobody waits for this: the database's program may still be arriving. */
export const mediaWithIds = async (ids: string[]) =>
  (await hasSavedTables())
    ? select(`SELECT * FROM tb_media WHERE id IN (${ids.map(() => '?').join()})`, ids)
    : []

/** What is not in the platform's library, by all users of the phone. */
export const waitingMedia = () => select("SELECT * FROM tb_media WHERE isUpload = '1'")

/** What the platform has, too. */
export const uploadedMedia = () => select("SELECT * FROM tb_media WHERE uploadPath != ''")
