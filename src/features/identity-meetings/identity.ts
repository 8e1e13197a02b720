/*
 * Describes an identity meeting from start to verdict: the fields to open it, the fields to show
 * once it is held, and the form filled in inside the room, with the checks that belong to them.
 * The room form works on a `Finding`, while the meeting's page reaches the same data through
 * `finding`, which may be absent. Crews and managers share the property `agreeEnter` and differ in
 * labels and messages.
 */
import { answers, choice, given, heading, longText, photos, type Field } from '@/blocks/forms/fields'
import type { Meeting } from '@/blocks/meetings/context'
import { participants } from '@/blocks/meetings/fields'
import type { CheckRecord } from '@/blocks/meetings/room-form'
import type { Participants } from '@/blocks/pickers/participants'
import { needed, type Check } from '@/common/checks'
import { isChosen, same } from '@/common/util'
import { faceRows } from '@/features/faces/fields'

/** What a meeting has found about people whose faces did not pass. */
export interface Finding extends CheckRecord, Partial<Participants> {
  projectName?: string
  /** 12 is about a crew, 13 about a construction project manager. */
  checkType?: number | string
  signInId?: string
  dailyWorkId?: string
  /** "1" the entry, "2" the exit. */
  workType?: string
  faceContent?: string
  facePath?: string
  /** "1" they are not who they should be, "2" they are. */
  agreeEnter?: string
  vidoeOption?: string
  remarks?: string
}

/** The meeting on its page; once it has started, with its finding and the photos that go into that. */
export interface IdentityMeeting extends Partial<Meeting>, Partial<Participants> {
  id?: string
  createUser?: string
  remarks?: string
  finding?: Finding
  facePath?: string
}

export const api = 'jsfacemetting/jsfacemetting/'

/**
 * Looks at `checkType` alone, so the ids of a meeting can be passed as well, as the code that
 * follows up a verdict does.
 */
export const isAboutManager = ({ checkType }: Finding) => same(checkType, 13)
/**
 * Whatever is not 13 counts as a crew, a missing type included, so exactly one of the two
 * predicates holds for a record.
 */
const isAboutCrew = (record: Finding) => !isAboutManager(record)

export const startFields: Field<IdentityMeeting>[] = [
  given('项目名称：', 'projectName'),
  given('作业日期：', 'workDateTime'),
  given('打卡类型：', 'workTypeName'),
  given('会议类型：', 'checkTypeName'),
  participants(undefined, { agreeing: true }),
  longText('会议内容：', 'remarks', { hint: '请输入会议内容' }),
]

export const startChecks: Check<IdentityMeeting>[] = [
  needed('joinUsers', '请选择参会人员！'),
  needed('remarks', '请填写会议内容'),
]

/**
 * For an entry with `agreeEnter` "2" the first of the two lines below reads 是 and the exit line
 * stays hidden; with "1" the entry line reads 否.
 */
const verdict = (label: string, workType: number) =>
  given<IdentityMeeting>(label, ({ finding }) => (same(finding?.agreeEnter, 2) ? '是' : '否'), {
    // The text turns everything except 2 into 否, so a meeting without a verdict must be kept out
    // here.
    when: ({ finding }) => isChosen(finding?.agreeEnter) && same(finding?.workType, workType),
  })

export const heldFields: Field<IdentityMeeting>[] = [
  given('项目名称：', 'projectName'),
  given('计划日期：', 'workDateTime'),
  given('打卡类型：', 'workTypeName'),
  given('会议类型：', 'checkTypeName'),
  given('房间号：', 'roomNum'),
  heading('检查内容'),
  faceRows(({ finding }) => finding?.faceContent, true),
  given('参会人员:', 'joinUsersName'),
  given('会议内容:', 'remarks'),
  given('会议意见', ({ finding }) => finding?.vidoeOption, {
    below: true,
    when: ({ finding }) => finding?.vidoeOption,
  }),
  verdict('是否同意进场：', 1),
  verdict('是否同意离场：', 2),
  photos('人员认证相关照片', 'facePath', { media: { limit: 30 } }),
]

/**
 * This concerns the `facePath` of the meeting itself, which the photo field above fills, and not
 * the one inside `finding`.
 */
export const photoChecks: Check<IdentityMeeting>[] = [needed('facePath', '请补传人员认证相关照片')]

/** What a close needs before the participants are asked. */
export const decided: Check<Finding>[] = [
  needed('agreeEnter', '请进入会议选择人工认证是否通过认证后关闭会议。', isAboutCrew),
  needed('agreeEnter', '请进入会议选择意见同意不同意审核后关闭会议。', isAboutManager),
]

/**
 * The stored value comes first. `verdict` compares with 2, so swapping the numbers would turn its
 * answers round.
 */
const verdicts = answers(['1', '不通过'], ['2', '通过'])

export const roomFields: Field<Finding>[] = [
  given('项目名称:', 'projectName'),
  heading('检查内容'),
  faceRows(({ faceContent }) => faceContent),
  given('参会人员:', 'joinUsersName'),
  given('会议内容:', 'remarks'),
  given('会议意见', 'vidoeOption', { below: true, when: ({ vidoeOption }) => vidoeOption }),
  choice('协助认证结果：', 'agreeEnter', verdicts, { when: isAboutCrew, clearable: true }),
  choice('是否通过审核：', 'agreeEnter', verdicts, { when: isAboutManager, clearable: true }),
]

/**
 * The two conditions exclude each other, so a missing verdict gives one message, worded for the
 * crew or for the manager.
 */
export const roomChecks: Check<Finding>[] = [
  needed('agreeEnter', '请选择认证结果', isAboutCrew),
  needed('agreeEnter', '请选择是否同意施工项目经理审核', isAboutManager),
]
