import { showToast } from '@/common/helper'
import { askUser } from '@/platform/dialogs'
import type { MeetingForm, MeetingKind } from '@/blocks/meetings/kind'
import { closeMeeting } from '@/blocks/meetings/protocol'

/** A meeting about whatever its creator writes. */
export interface RemoteCheck extends MeetingForm {
  remarks: string
  VIDEO_TITLE: string
}

export const remoteCheck: MeetingKind<RemoteCheck> = {
  fields: [
    { label: '参会人员：', field: 'joinUsers', placeholder: '请选择参会人员', as: 'names' },
    {
      label: '会议内容：',
      field: 'remarks',
      placeholder: '请输入备注',
      missing: '请填写备注',
      as: 'long',
      lines: 6,
    },
  ],
  prefill: ({ title }) => ({ VIDEO_TITLE: title }),

  start: 'orvex/videoonline/videoRemote-start-process',
  notStarted: '发起会议失败!',
  async close({ meeting, leave }) {
    if (!(await askUser('确定关闭会议吗？'))) return false
    await closeMeeting(meeting)
    showToast('操作成功')
    leave(500)
  },
  endsEarly: true,

  record: 'orvex/videoremote/detail',
  keys: ['projectId', 'checkType', 'roomNum'],
  rows: [{ label: '会议内容', value: 'remarks', below: true }],
}
