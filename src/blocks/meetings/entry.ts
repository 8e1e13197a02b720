import type { EntryPath, EntryRequest } from '@/blocks/meeting-room/entry-request'
import { request, showToast } from '@/common/helper'
import { askReload } from '@/common/reload'
import { same } from '@/common/util'
import { navigateTo, showAgain, useLeave } from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import { handOnMeeting, type Meeting } from './context'
import { standing } from './stage'
import { requestMeeting } from './steps'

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

/** The room server believes no signature: it wants to know how it was come by. */
type Granted = Entry & { asked: EntryRequest }

/** How a kind of meeting is entered, where that differs from the usual way. */
export interface WayIn {
  /** Fetches the credentials. */
  ask?: (meeting: Meeting) => Promise<Granted | null> | Granted | undefined
  /** Asks where the meeting stands when it lets nobody in, where the usual request doesn't tell. */
  askOwn?: (meeting: Meeting) => Promise<{ status?: unknown } | null | undefined>
  /** The route of the room. */
  room?: string
  /** What is told before the start. */
  early?: string
  /** What is told when the credentials for a meeting that runs are not whole. */
  refused?: string
  /** What is told when the room opens. */
  entered?: string
}

/** The way into the room of a meeting, from a list or from the page of the meeting. False when it stayed closed. */
export function useMeetingEntry({
  ask = usualEntry,
  askOwn = requestMeeting,
  room = 'pages/task/videoonline/liveroom_with_from',
  early = standing.new,
  refused = '连线失败',
  entered,
}: WayIn = {}): (meeting: Meeting) => Promise<boolean> {
  const leave = useLeave()
  return async (meeting) => {
    showToast('正在进入会议室')
    const entry = await ask(meeting)
    if (!entry?.appId || !entry.roomNum || !entry.userSign) {
      const status = (await askOwn(meeting).catch(() => null))?.status ?? meeting.status
      showToast(same(status, 0) ? early : same(status, 2) ? standing.ended : refused)
      // Its card may still say that it runs.
      askReload()
      showAgain()
      return false
    }
    const { appId, roomNum, userSign, userName, videoData, asked } = entry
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
      setStorage('TEMP_ROOM_ASKED', asked)
      // It may end while its guests are in the room.
      askReload()
      navigateTo(room, userName ? { userName } : {})
      if (entered) showToast(entered)
    })
    return true
  }
}

export async function requestEntry<E extends Entry>(path: EntryPath, data: EntryRequest['data']) {
  const entry = await request<E | null>(path, data, 'POST', true)
  return entry && { ...entry, asked: { path, data } }
}

const usualEntry = ({ videoOnlineId: id, projectId, checkType, roomNum }: Meeting) =>
  requestEntry('orvex/videoonline/start', { id, projectId, checkType, roomNum })
