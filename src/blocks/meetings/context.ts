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
    checkTypeName: string
    /** "1" by video, "2" on site. */
    checkMethods: string
    /** The sub-item of an acceptance. */
    innerType: number | string
    /** The plan and the sign-in behind a forest check or an identity meeting; "1" is the entry, "2" the exit. */
    dailyWorkId: string
    workType: string
    workTypeName: string
    workDateTime: string
    /** "0" not started, "1" in meeting, "2" ended. */
    status: string
    /** The title at the top of the room. */
    VIDEO_TITLE: string

    /** The credentials of the person who entered, for this room alone. They never reach the console. */
    TEMP_APP_ID: string
    TEMP_ROOM_NUM: string
    TEMP_USER_SIGN: string

    /** The form in the room has changed the record: the page below asks for it again. */
    IS_NEED_SHOW: boolean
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
  checkTypeName: 'checkTypeName',
  checkMethods: 'checkMethods',
  innerType: 'innerType',
  dailyWorkId: 'dailyWorkId',
  workType: 'workType',
  workTypeName: 'workTypeName',
  workDateTime: 'workDateTime',
  roomNum: 'TEMP_ROOM_NUM',
  status: 'status',
  title: 'VIDEO_TITLE',
} as const satisfies Record<string, keyof Stored>

type Part = keyof typeof keys
const parts = Object.keys(keys) as Part[]

export type Meeting = { [P in Part]: Stored[(typeof keys)[P]] }

/** Leaves a meeting for the page, the room or the in-meeting form that opens next. */
export function handOnMeeting(meeting: Partial<Meeting>): void {
  for (const part of parts) setStorage(keys[part], meeting[part] ?? '')
}

/** What is not known of a meeting is empty: nothing of an earlier one stays. */
export function completeMeeting(known: Partial<Meeting>): Meeting {
  return Object.fromEntries(parts.map((part) => [part, known[part] ?? ''])) as Meeting
}

/** The meeting that was handed on last. A page takes it once, when it is created, and stays with it. */
export function handedOnMeeting(): Meeting {
  return Object.fromEntries(parts.map((part) => [part, getStorage(keys[part])])) as Meeting
}

/** What names a meeting's record in most requests. */
export const keysOf = ({ projectId, checkType, roomNum, videoOnlineId }: Meeting) => ({
  projectId,
  checkType,
  roomNum,
  videoOnlineId,
})
