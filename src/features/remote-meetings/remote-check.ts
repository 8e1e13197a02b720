import { given, longText, type Field } from '@/blocks/forms/fields'
import { keysOf, type Meeting } from '@/blocks/meetings/context'
import { request } from '@/common/helper'
import { participants } from '@/blocks/meetings/fields'
import { needed, type Check } from '@/common/checks'
import type { MeetingForm } from '@/blocks/meetings/meeting-form'

/** A meeting about whatever its creator writes. */
export interface RemoteCheck extends MeetingForm {
  remarks: string
  VIDEO_TITLE: string
}

export const fields: Field<RemoteCheck>[] = [
  participants('参会人员：', { typed: true }),
  longText('会议内容：', 'remarks', { hint: '请输入备注', lines: 6 }),
]

export const checks: Check<RemoteCheck>[] = [needed('remarks', '请填写备注')]

export const roomFields: Field<RemoteCheck>[] = [given('会议内容', 'remarks', { below: true })]

/** A remote check is known by its room, not by the id of its meeting. */
export const roomOf = (ids: Meeting) => ({ ...keysOf(ids), videoOnlineId: undefined })

export const requestRemoteCheck = (ids: Meeting) =>
  request<RemoteCheck>('orvex/videoremote/detail', roomOf(ids))
