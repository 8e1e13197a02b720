import type { Meeting } from '@/blocks/meetings/context'
import { requestEntry, type Entry, type WayIn } from '@/blocks/meetings/entry'
import type { MeetingRow } from '@/blocks/meetings/lists'
import type { CheckRecord } from '@/blocks/meetings/room-form'
import { request } from '@/common/helper'

export const title = '(维护)内部验收'
export const pages = 'pages/apps/whgz/video/'

/** The meeting at which one sub-item of a maintenance project is accepted. */
export interface AcceptanceMeeting extends MeetingRow {
  /** The sub-item, 1 to 5. */
  innerType: number | string
  innerTypeName: string
  joinUsersName: string
  remarks: string
}

/** "1" is no and "2" is yes; the platform writes the word beside it. */
type Question = 'frequentlyReform' | 'pmsWorkFit' | 'senseDeviceFit' | 'monitorFit'

/** What the creator fills in over the video. */
export interface ChecklistRecord extends CheckRecord, Partial<Record<Question | `${Question}Name`, string>> {
  checkDate?: string
  reformContent?: string
  checkResult?: string
  deviceWarnningReason?: string
  /** Result and remark of each item, such as `checkA1` and `remarkA1`. */
  [answer: `check${string}` | `remark${string}`]: string | undefined
}

export interface Detail {
  videoData?: AcceptanceMeeting
  form?: ChecklistRecord
}

export const requestDetail = async ({ videoOnlineId }: Meeting): Promise<Detail> =>
  (await request<Detail | null>('wh/orvex/videoonline/videoOnlineDetail', { videoOnlineId })) ?? {}

export const wayIn: WayIn = {
  async ask({ videoOnlineId: id }) {
    type Answer = Entry & { videoOnline?: Entry['videoData'] }
    const entry = await requestEntry<Answer>('wh/orvex/videoonline/into-wh-chatroom', { id })
    return entry && { ...entry, videoData: entry.videoOnline }
  },
  askOwn: async (meeting) => (await requestDetail(meeting)).videoData,
  room: `${pages}video_check_form`,
  refused: '进入会议室失败',
  entered: '进入会议室成功!',
}
