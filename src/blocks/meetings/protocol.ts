import { request, showToast } from '@/common/helper'
import { askReload } from '@/common/reload'
import { tellUser } from '@/platform/dialogs'
import { navigateTo, useLeave } from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import { objectionOf, type Opinion } from './agreement'
import { handOnMeeting, type Meeting } from './context'

/** What the platform answers to somebody who enters: the credentials for the room, and the meeting's record. */
interface Entry {
  appId: string
  roomNum: string
  userSign: string
  videoData?: { id: string; checkTypeName?: string }
}

/** The way into the room of a meeting, from a list or from the page of the meeting. */
export function useMeetingEntry(
  roomPage = 'pages/task/videoonline/liveroom_with_from',
): (meeting: Meeting) => Promise<void> {
  const leave = useLeave()
  return async (meeting) => {
    showToast('正在进入会议室')
    const { videoOnlineId: id, projectId, checkType, roomNum } = meeting
    const entry = await request<Partial<Entry> | null>(
      'orvex/videoonline/start',
      { id, projectId, checkType, roomNum },
      'POST',
      true,
    )
    const { appId, roomNum: room, userSign, videoData } = entry ?? {}
    if (!appId || !room || !userSign) return showToast('连线失败')
    leave(0, () => {
      handOnMeeting({
        ...meeting,
        videoOnlineId: videoData?.id || id,
        roomNum: room,
        title: meeting.title || videoData?.checkTypeName || '视频会议',
      })
      setStorage('TEMP_APP_ID', appId)
      setStorage('TEMP_USER_SIGN', userSign)
      navigateTo(roomPage)
    })
  }
}

/** Whether every participant has agreed; when not, the user has been told who is still to be asked. */
export async function everybodyAgrees(videoOnlineId: string): Promise<boolean> {
  const path = 'orvex/videoonline/videoJoinUserList'
  const opinions = (await request<Opinion[] | null>(path, { videoOnlineId })) ?? []
  const objection = objectionOf(opinions)
  if (objection) await tellUser(objection, { title: '提示:' })
  else if (!opinions.length) showToast('请联系未填写意见的参会人员填写意见！')
  return opinions.length > 0 && !objection
}

/** Ends a meeting for everybody. Some kinds send their completed check along. */
export async function closeMeeting(meeting: Meeting, check: object = {}): Promise<void> {
  const { videoOnlineId: id, projectId, checkType, roomNum } = meeting
  const body = { projectId, checkType, roomNum, status: 2, id, ...check }
  await request('orvex/videoonline/closeVideo', body, 'POST', true)
  askReload()
}

/** Goes on without holding the meeting. */
export async function skipMeeting({ videoOnlineId: id, projectId, checkType }: Meeting): Promise<void> {
  await request('orvex/videoonline/skipVideo', { projectId, checkType, id }, 'POST', true)
  askReload()
}
