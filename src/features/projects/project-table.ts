import { fail, serverTrouble, latest, request, sqlvalid, type PageOf } from '@/common/helper'
import { changeTable, containing, selectRows, type Table } from '@/platform/database'
import { getStorage, setStorage } from '@/platform/storage'
import { setDefaultProject } from '@/blocks/pickers/default-project'

/** The projects of one region, kept on the phone so that they can be chosen without a connection. */

declare module '@/platform/storage' {
  interface Stored {
    /** How many projects the last sync brought. */
    projectTotal: number
    /** False while a sync runs and after one that failed. */
    allProjectSync: boolean
  }
}

/** A city, or an area within one. */
export interface Region {
  id: string
  name: string
  /** -1 for a city. */
  parentId: number | string
}

export interface SyncedProject {
  id: string
  name: string
  projectCode: string
  address: string
  longitude: string
  latitude: string
}

const projectTable: Table = {
  name: 'tb_project',
  columns: {
    id: 'varchar(64) PRIMARY KEY',
    name: 'varchar(255)',
    projectCode: 'varchar(64)',
    address: 'varchar(64)',
    longitude: 'varchar(64)',
    latitude: 'varchar(64)',
  },
}

const pageSize = 20
const newest = latest()

/**
 * Fetches the projects of a region; they take the place of those on the phone, and the first one becomes the default
 * project. Tells how many there are.
 */
export async function syncProjects({ id, parentId }: Region): Promise<number> {
  setStorage('allProjectSync', false)
  const isCity = Number(parentId) === -1
  const query = { cityName: isCity ? id : null, areaName: isCity ? null : id }
  const projects = await newest(
    request<SyncedProject[] | null>('project/project/mobilelist', query, 'GET', true),
  )
  if (!Array.isArray(projects)) return fail('status', serverTrouble)
  await changeTable(projectTable, ({ execute, insert }) => {
    execute('DELETE FROM tb_project')
    insert(projects)
  })
  setDefaultProject(projects[0])
  setStorage('projectTotal', projects.length)
  setStorage('allProjectSync', true)
  return projects.length
}

/** One page of the projects on the phone whose name or code contains the keyword. */
export async function findProjects(keyword: string, page: number): Promise<PageOf<SyncedProject>> {
  if (!sqlvalid(keyword)) return { records: [], total: 0 }
  const records = await selectRows<SyncedProject>(
    projectTable,
    `SELECT * FROM tb_project WHERE name LIKE ?1 ESCAPE '\\' OR projectCode LIKE ?1 ESCAPE '\\'
     ORDER BY rowid LIMIT ?2 OFFSET ?3`,
    [containing(keyword), pageSize, (page - 1) * pageSize],
  )
  return { records, total: getStorage('projectTotal') || 0, size: pageSize }
}
