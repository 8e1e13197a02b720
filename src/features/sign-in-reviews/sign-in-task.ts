import { longText, type Field } from '@/blocks/forms/fields'
import type { Deed } from '@/blocks/records/action'
import { closePage, nextPerson, type AfterSend, type Task, type TaskAction } from '@/blocks/workflow/task'
import { needed, type Check } from '@/common/checks'
import { getToday } from '@/common/dates'
import { getTaskUser, same } from '@/common/util'
import { giveSheet, listIntact, listTexts, storedList } from '@/features/sign-ins/checklist'
import type { Questions } from '@/features/sign-ins/line'
import { longRow, reviewer, reviewTime } from '@/features/sign-ins/rows'
import { type SignIn, type SignInRecord } from '@/features/sign-ins/sign-in'
import { askUser } from '@/platform/dialogs'

/** What sets the sign-in task of one business line apart from that of the other. */
export interface TaskLine {
  detail: string
  backTo?: string
  useSigner: (task: Task<SignIn>) => Questions
  /** The fields that the signer hands in beside those of both lines. */
  handsIn: (keyof SignInRecord)[]
  managerFields: Field<SignIn>[]
  /** The manager is asked once more before a decision is sent. */
  confirms?: boolean
  after?: AfterSend
}

export const isWithSigner = ({ status }: SignIn) => Number(status ?? 0) < 4
export const isWithManager = ({ status }: SignIn) => same(status, 4)

export function prepare(signIn: SignIn): void {
  if (same(signIn.status, 1)) signIn.collectTime ||= getToday()
  if (same(signIn.status, 3)) signIn.sgxmjlAuditTime ||= getToday()
  // Last, as it remembers the record with these dates.
  giveSheet(signIn, storedList(signIn))
}

/** Below the items: the signer reads the manager's last word, the manager writes the next. */
export const lastOpinion = [longRow('审核意见', 'sgxmjlAuditContent'), reviewer, reviewTime]
export const nextOpinion = [
  longText<SignIn>('审核意见', 'sgxmjlAuditContent', { hint: '审核意见', required: true }),
  { ...reviewTime, label: '处理时间' },
]

export function actionsOf(line: TaskLine, signIn: SignIn, checks: Check<SignIn>[]): TaskAction<SignIn>[] {
  if (isWithSigner(signIn)) return [handIn(line, checks), closePage]
  return isWithManager(signIn) ? decisions(line) : []
}

/** These fields of a record as the variables of a task; what it lacks is empty. */
const variablesOf = (signIn: SignInRecord, names: (keyof SignInRecord)[]) =>
  Object.fromEntries(names.map((name) => [name, signIn[name] ?? '']))

const site = ['projectId', 'projectName', 'collectTime', 'address', 'longitude', 'latitude'] as const

const handIn = ({ handsIn, after }: TaskLine, checks: Check<SignIn>[]): TaskAction<SignIn> => ({
  text: '提交',
  deed: 'send',
  checks: [...checks, nextPerson(({ dailySgxmjl }) => dailySgxmjl)],
  send: (signIn) => ({
    flag: 'ok',
    comment: signIn.sgxmjlAuditContent ?? '',
    variables: {
      consManUser: getTaskUser(signIn.dailySgxmjl),
      ...variablesOf(signIn, [...site, 'constructionType', ...handsIn, 'workContent']),
      ...listTexts(signIn, storedList),
    },
  }),
  after,
})

function decisions({ confirms, after }: TaskLine): TaskAction<SignIn>[] {
  const hasOpinion = needed<SignIn>('sgxmjlAuditContent', '请填写审核意见')
  const decision = (text: string, deed: Deed) => ({
    text,
    deed,
    before: () => !confirms || askUser(`是否确认数据提交为${text}！`, { title: '提示:' }),
    after,
  })
  return [
    {
      ...decision('通过', 'send'),
      checks: [listIntact, hasOpinion],
      send: ({ sgxmjlAuditContent }) => ({
        flag: 'ok',
        comment: sgxmjlAuditContent,
        variables: { sgxmjlAuditContent },
      }),
    },
    {
      ...decision('不通过', 'refuse'),
      checks: [hasOpinion, nextPerson(({ videoStartUser }) => videoStartUser)],
      send: ({ sgxmjlAuditContent, videoStartUser }) => ({
        comment: sgxmjlAuditContent,
        variables: { sgxmjlAuditContent, videoStartUser: getTaskUser(videoStartUser) },
      }),
    },
  ]
}
