import { heading, longText, type Field } from '@/blocks/forms/fields'
import { participants } from '@/blocks/meetings/fields'
import { needed, type Check } from '@/common/checks'
import type { Acceptance } from './acceptance'

/** What is asked before an acceptance by video starts. */
export const invitationFields: Field<Acceptance>[] = [
  heading('会议'),
  participants(undefined, { agreeing: true }),
  longText('会议内容：', 'remarks', { hint: '请输入会议内容', lines: 3 }),
]

export const invitationChecks: Check<Acceptance>[] = [
  needed('joinUsers', '请选择参会人员'),
  needed('remarks', '请填写会议内容说明'),
]
