import { given, type Field } from '@/blocks/forms/fields'
import { participants } from '@/blocks/meetings/fields'
import type { WayIn } from '@/blocks/meetings/entry'
import { useMeeting } from '@/blocks/meetings/use-meeting'
import type { Participants } from '@/blocks/pickers/participants'
import { needed, type Check } from '@/common/checks'
import { isRecord, same } from '@/common/util'
import { onShow } from '@/platform/pages'

declare module '@/platform/storage' {
  interface Stored {
    /** The ids of the acceptances whose meetings were opened last: of concealed works, and of a sub-part. */
    hideId: string
    departacceptId: string
  }
}

/** An acceptance during the works: a task chooses its participants, they meet, and a task fills in its checklist. */
export interface StagedAcceptance extends Participants {
  id: string
  projectId: string
  projectName: string
  /** 1 participants are chosen, 2 the meeting can start, 3 it runs, 4 the checklist is filled in. */
  status: number | string
  roomNum: string
  videoOnlineId: string
}

export const isInviting = ({ status }: StagedAcceptance) => same(status, 1)
export const isJudging = ({ status }: StagedAcceptance) => same(status, 4)

/** The status of its meeting. At the steps of the tasks there is nothing to hold, as after the end. */
export const meetingStatusOf = ({ status }: Pick<StagedAcceptance, 'status'>) =>
  same(status, 2) ? '0' : same(status, 3) ? '1' : '2'

export const taskFields: Field<StagedAcceptance>[] = [
  given('项目名称', 'projectName'),
  participants('参会人员：', { editable: isInviting }),
]

export const invitationChecks: Check<StagedAcceptance>[] = [needed('joinUsers', '请选择参会人员')]

/** The meeting of an acceptance stands where that says, which is asked anew each time its page is shown. */
export function useStagedMeeting<R extends StagedAcceptance>(ask: () => Promise<R | null>, wayIn?: WayIn) {
  const meeting = useMeeting<R, { record: R; status: string }>(
    async ({ ids }, own) => {
      const record = (await own)?.record
      if (record) Object.assign(ids, { projectId: record.projectId, videoOnlineId: record.videoOnlineId })
      return record
    },
    {
      async askOwn() {
        const record = await ask()
        return isRecord(record) ? { record, status: meetingStatusOf(record) } : undefined
      },
      wayIn: { ...wayIn, room: 'pages/task/videoonline/liveroom' },
    },
  )
  onShow(() => meeting.record && meeting.load())
  return meeting
}
