/*
 * Ties the status of a pouring to what can be edited and which buttons a task offers. The three
 * status conditions serve both `reviewFields` and `reviewActions`, so the open fields match the
 * buttons. Each flow button comes from `action`, which takes one text of the record, checks it and
 * sends it with the flow's variables. Approval goes from sgProjectManager to orvexProjectManager;
 * either refusal names createUser, and handing in again starts at sgProjectManager.
 */
import type { Condition } from '@/blocks/forms/field'
import { longText, type Field } from '@/blocks/forms/fields'
import type { Deed } from '@/blocks/records/action'
import { closePage, nextPerson, type StepEnd, type TaskAction } from '@/blocks/workflow/task'
import { needed } from '@/common/checks'
import { getTaskUser, isAt } from '@/common/util'
import {
  groupNames,
  linksOf,
  mediaFields,
  opinionLabels,
  projectRows,
  remarkField,
  submitTime,
  videoNames,
  type Pouring,
} from './pouring'

/** The tasks of a pouring: two approvals, and the correction of what was refused. */

const [withBuilder, withOperator, isRefused]: Condition<Pouring>[] = [isAt(2), isAt(3), isAt(4)]
const opinion = { hint: '请输入原因说明', limit: 10000, required: true }

/**
 * No `lateEditable` is passed, so imageNine opens and closes with the other groups.
 */
export const reviewFields: Field<Pouring>[] = [
  ...projectRows,
  ...mediaFields({ editable: isRefused, waitingText: '上传中压缩中...', group: { limit: Infinity } }),
  { ...remarkField(isRefused), required: true },
  submitTime,
  longText(opinionLabels.sgIdea, 'sgIdea', { ...opinion, editable: withBuilder }),
  longText(opinionLabels.orvexIdea, 'orvexIdea', {
    ...opinion,
    // After a refusal by the first reviewer this text can be empty, and the field then stays away.
    when: (pouring) => withOperator(pouring) || (isRefused(pouring) && pouring.orvexIdea),
    editable: withOperator,
  }),
]

type Person = 'createUser' | 'sgProjectManager' | 'orvexProjectManager'

/** The flow wants these variables of every step, whether it fills them or not. */
const unfilled = { createUser: '', sgProjectManager: '', sgIdea: '', orvexProjectManager: '', orvexIdea: '' }

/** A button that needs a text of the record, sends it, and names who goes on. */
function action(
  text: string,
  deed: Deed,
  [name, missing]: ['sgIdea' | 'orvexIdea' | 'remark', string],
  next: Person | undefined,
  completion: (pouring: Pouring) => StepEnd = () => ({}),
): TaskAction<Pouring> {
  return {
    text,
    deed,
    checks: [needed(name, missing), ...(next ? [nextPerson<Pouring>((pouring) => pouring[next])] : [])],
    send(pouring) {
      // An empty completion means 'ok' with the typed text as comment; a refusal replaces both,
      // yet its typed reason still travels under `name`.
      const { flag = 'ok', comment = pouring[name], variables } = completion(pouring)
      const goesOn = next && { [next]: getTaskUser(pouring[next]) }
      const own = { [name]: pouring[name], ...goesOn, ...variables }
      // Later spreads win, so the blanks must come first. Approving at status 2 sends sgIdea and
      // orvexProjectManager filled, the other three blank.
      return { flag, comment, variables: { ...unfilled, ...linksOf(pouring, ['imageOne']), ...own } }
    },
  }
}

/**
 * Without `next`, approval names nobody.
 */
const decisions = (said: Parameters<typeof action>[2], next?: Person) => [
  action('通过', 'send', said, next),
  action('不通过', 'refuse', said, 'createUser', () => ({ flag: 'unOk', comment: '审核不通过' })),
]

const handInAgain = action(
  '重新提交',
  'send',
  ['remark', '请填写二次浇筑情况说明'],
  'sgProjectManager',
  (pouring) => ({
    comment: '重新提交',
    variables: linksOf(pouring, [...videoNames, ...groupNames]),
  }),
)

export function reviewActions(pouring: Pouring): TaskAction<Pouring>[] {
  if (withBuilder(pouring)) return decisions(['sgIdea', '请填写施工项目经理审核意见'], 'orvexProjectManager')
  if (withOperator(pouring)) return decisions(['orvexIdea', '请填写澜岫项目经理审核意见'])
  return isRefused(pouring) ? [handInAgain, closePage] : []
}
