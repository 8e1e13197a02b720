import { request, showToast } from '@/common/helper'
import { navigateTo, useLeave } from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import { handOnMeeting, type Meeting } from './context'

/** What the platform answers to somebody who enters: the credentials for the room, and the meeting's record. */
export interface Entry {
  appId?: string
  roomNum?: string
  userSign?: string
  /** The name that the signature is made for, when that is not the login name. */
  userName?: string
  videoData?: {
    id?: string
    checkType?: number | string
    checkTypeName?: string
    innerType?: number | string
  }
}

/** How a kind of meeting is entered, where that differs from the usual way. */
export interface WayIn {
  /** Fetches the credentials. */
  ask?: (meeting: Meeting) => Promise<Entry | null | undefined> | Entry | undefined
  /** The route of the room. */
  room?: string
  /** What is told when the credentials are not whole. */
  refused?: string
  /** What is told when the room opens. */
  entered?: string
}

/** The way into the room of a meeting, from a list or from the page of the meeting. False when it stayed closed. */
export function useMeetingEntry({
  ask = requestEntry,
  room = 'pages/task/videoonline/liveroom_with_from',
  refused = '连线失败',
  entered,
}: WayIn = {}): (meeting: Meeting) => Promise<boolean> {
  const leave = useLeave()
  return async (meeting) => {
    showToast('正在进入会议室')
    const { appId, roomNum, userSign, userName, videoData } = (await ask(meeting)) ?? {}
    if (!appId || !roomNum || !userSign) {
      showToast(refused)
      return false
    }
    leave(0, () => {
      handOnMeeting({
        ...meeting,
        roomNum,
        videoOnlineId: videoData?.id || meeting.videoOnlineId,
        checkType: videoData?.checkType ?? meeting.checkType,
        innerType: videoData?.innerType || meeting.innerType,
        title: meeting.title || (videoData ?? meeting).checkTypeName || '视频会议',
      })
      setStorage('TEMP_APP_ID', appId)
      setStorage('TEMP_USER_SIGN', userSign)
      navigateTo(room, userName ? { userName } : {})
      if (entered) showToast(entered)
    })
    return true
  }
}

export function requestEntry(
  { videoOnlineId: id, projectId, checkType, roomNum }: Meeting,
  path = 'orvex/videoonline/start',
): Promise<Entry | null> {
  return request(path, { id, projectId, checkType, roomNum }, 'POST', true)
}
