import { getStorage, setStorage, type Stored } from '@/platform/storage'

/** What a list leaves in storage of the meeting that it opens, and what an entry leaves for the room. */
declare module '@/platform/storage' {
  interface Stored {
    /** The id of the video meeting record. */
    videoOnlineId: string
    projectId: string
    projectName: string
    projectCode: string
    address: string
    /** The meeting kind. */
    checkType: number | string
    /** "0" not started, "1" in meeting, "2" ended. */
    status: string
    /** The title at the top of the room. */
    VIDEO_TITLE: string

    /** The credentials of the person who entered, for this room alone. They never reach the console. */
    TEMP_APP_ID: string
    TEMP_ROOM_NUM: string
    TEMP_USER_SIGN: string
  }
}

/** What a page knows of its meeting, and the key under which each part of it is handed on. */
const keys = {
  videoOnlineId: 'videoOnlineId',
  projectId: 'projectId',
  projectName: 'projectName',
  projectCode: 'projectCode',
  address: 'address',
  checkType: 'checkType',
  roomNum: 'TEMP_ROOM_NUM',
  status: 'status',
  title: 'VIDEO_TITLE',
} as const satisfies Record<string, keyof Stored>

type Part = keyof typeof keys
const parts = Object.keys(keys) as Part[]

export type Meeting = { [P in Part]: Stored[(typeof keys)[P]] }

/** Leaves a meeting for the page, the room or the in-meeting form that opens next. */
export function handOnMeeting(meeting: Meeting): void {
  for (const part of parts) setStorage(keys[part], meeting[part])
}

/** The meeting that was handed on last. A page takes it once, when it is created, and stays with it. */
export function handedOnMeeting(): Meeting {
  return Object.fromEntries(parts.map((part) => [part, getStorage(keys[part])])) as Meeting
}
