import { getNowDate } from '@/common/dates'
import { getUuid } from '@/common/util'
import { getStorage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Stored {
    /** Links of the photos or videos that were chosen, joined with ",". */
    temp_pic_paths: string
    TEMP_VIDEO_PATH: ServerMedia
    /** The video that the preview page plays: its path on the phone, or its link when it is no longer there. */
    temp_video_path: string
  }
}

/** "1" is a photo, "2" a video. */
export type MediaType = '1' | '2'

/** When, where and for which project something was captured. */
export interface Circumstances {
  collectTime: string
  latitude: number | string
  longitude: number | string
  projectId: string
  projectName: string
}

/** A photo or video that was captured on this phone: a row of the media table. */
export interface MediaRecord extends Circumstances {
  id: string
  /** The file's path in the phone's file store. */
  localPath: string
  title: string
  /** Whose it is; other users of the phone don't see it. */
  userId: string
  type: MediaType
  /** "1" stands on the phone only, "2" in the platform's media library too. */
  isUpload: '1' | '2'
  /** The file's link. It can have one without standing in the library. */
  uploadPath: string
  /** The project with which a photo has gone up from the page that holds it; no column of the table. */
  toldProject?: string
  timeType: '2'
}

/** A photo or video of the platform's media library. */
export interface ServerMedia extends Circumstances {
  id: string
  name: string
  title: string
  /** The link of the file. */
  path: string
  type: MediaType
  timeType: string
  createTime: string
}

export const pathOf = (id: string) => `media/${id}`

/** The record of something that the user has just captured. */
export function newRecord(
  type: MediaType,
  title: string,
  circumstances: Partial<Circumstances> = {},
): MediaRecord {
  const id = getUuid()
  return {
    id,
    localPath: pathOf(id),
    title,
    userId: getStorage('user_id'),
    type,
    isUpload: '1',
    uploadPath: '',
    timeType: '2',
    collectTime: getNowDate(),
    latitude: '',
    longitude: '',
    projectId: '',
    projectName: '',
    ...circumstances,
  }
}
