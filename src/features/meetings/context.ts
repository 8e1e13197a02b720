import { getStorage, setStorage } from '@/platform/storage'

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

/** One meeting, as a page knows it. */
export interface Meeting {
  videoOnlineId: string
  projectId: string
  projectName: string
  projectCode: string
  address: string
  checkType: number | string
  roomNum: string
  status: string
  title: string
}

/** Leaves a meeting for the page, the room or the in-meeting form that opens next. */
export function handOnMeeting(meeting: Meeting): void {
  setStorage('videoOnlineId', meeting.videoOnlineId)
  setStorage('projectId', meeting.projectId)
  setStorage('projectName', meeting.projectName)
  setStorage('projectCode', meeting.projectCode)
  setStorage('address', meeting.address)
  setStorage('checkType', meeting.checkType)
  setStorage('TEMP_ROOM_NUM', meeting.roomNum)
  setStorage('status', meeting.status)
  setStorage('VIDEO_TITLE', meeting.title)
}

/** The meeting that was handed on last. A page takes it once, when it is created, and stays with it. */
export function handedOnMeeting(): Meeting {
  return {
    videoOnlineId: getStorage('videoOnlineId'),
    projectId: getStorage('projectId'),
    projectName: getStorage('projectName'),
    projectCode: getStorage('projectCode'),
    address: getStorage('address'),
    checkType: getStorage('checkType'),
    roomNum: getStorage('TEMP_ROOM_NUM'),
    status: getStorage('status'),
    title: getStorage('VIDEO_TITLE'),
  }
}
