/*
 * Lays out the pages of a remote check before its meeting, after the start and in the room. They
 * share the builders for task and items and differ mainly in who gives a verdict: nobody before
 * the start, afterwards only where the room left one out. That rule compares with
 * `checklist.verdicts`, which `readItems` takes down when the record arrives, and `keepVerdicts`
 * puts those same verdicts back over what was chosen on the page.
 */
import { given, heading, longText, type Field } from '@/blocks/forms/fields'
import { participants } from '@/blocks/meetings/fields'
import { needed, type Check } from '@/common/checks'
import { fromTask, itemsNamed, proof, readOnly, taskFields, verdict } from './fields'
import { itemsOf, type FlightItem } from './record'
import type { RemoteCheck } from './remote-check'

type Fields = Field<RemoteCheck>[]

const items = itemsNamed((item) =>
  [item.flightTypeName, item.weizhanTypeName, item.checkName, item.checkLevelName].join(' '),
)

/**
 * Without an opinion the condition is empty and the field stays away.
 */
const opinion = (label: string): Field<RemoteCheck> =>
  given(label, 'vidoeOption', { below: true, when: ({ vidoeOption }) => vidoeOption })

const site: Fields = [
  ...taskFields<RemoteCheck>(given('任务名称:', 'taskName')),
  given('项目名称:', 'projectName'),
  given('项目编码：', 'projectCode'),
  given('房间号：', 'roomNum'),
  heading('检查内容'),
]

export const startFields: Fields = [
  ...site,
  items([verdict('检查结果：', readOnly)]),
  participants(undefined, { agreeing: true }),
  longText('会议说明：', 'remarks', { hint: '请输入会议说明' }),
  opinion('会议意见'),
]

export const startChecks: Check<RemoteCheck>[] = [
  needed('joinUsers', '请选择参会人员！'),
  needed('remarks', '请填写会议说明'),
]

/** Once the meeting has started: the verdicts come from the room, and only those that it owes are given here. */
const finding = (record: RemoteCheck) => {
  // The verdict as it arrived is looked up by the item's place, not read from the item, whose own
  // result changes with the first choice and would lock the field. With verdicts of '合格' and '',
  // only the second item can be edited.
  const isOwed = (item: FlightItem) => !record.checklist?.verdicts[itemsOf(record).indexOf(item)]
  return [verdict('是否合格：', { editable: isOwed }), ...proof({ hint: '请输入问题描述' })]
}

/** What the room has judged stands, whatever was chosen here before. */
export function keepVerdicts(record: RemoteCheck): void {
  // Verdicts and items share their places, since one list was mapped from the other. An empty
  // verdict is skipped, so a choice made here for an owed item survives. The checklist must have
  // been read before.
  for (const [place, checkResult] of record.checklist!.verdicts.entries())
    if (checkResult) Object.assign(itemsOf(record)[place], { checkResult })
}

export const proofFields: Fields = [
  ...site,
  items(finding),
  given('参会人员：', 'joinUsersName'),
  given('会议说明：', 'remarks', { below: true }),
  opinion('会议意见'),
]

/**
 * Here the task's name comes from the nested task and not from the record, and the verdicts carry
 * no read-only rule.
 */
export const roomFields: Fields = [
  ...taskFields<RemoteCheck>(fromTask('任务名称:', 'taskName'), '任务编码'),
  given('项目名称:', 'projectName'),
  given('项目编码', 'projectCode'),
  given('房间号', 'roomNum'),
  heading('检查内容'),
  items([verdict('检查结果')]),
  given('参会人员:', 'joinUsersName'),
  given('会议内容:', 'remarks', { below: true }),
  opinion('会议意见:'),
]
