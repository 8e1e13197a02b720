import { checklistOf, intact, readChecklist, type Checklist } from '@/blocks/forms/checklist'
import type { CheckRecord } from '@/blocks/meetings/room-form'
import type { Participants } from '@/blocks/pickers/participants'
import { check, eachRow, needed, type Check } from '@/common/checks'
import { same } from '@/common/util'
import { entryItems, exitItems } from './items'

export interface ForestItem {
  hideTableName: string
  /** What the item requires. */
  remark: string
  /** "合格", "不合格" or "不涉及"; empty until it is answered. */
  hideRadio: string
}

/** The check for fire safety before a crew enters a forest site, or before it leaves. */
export interface ForestCheck extends CheckRecord, Partial<Participants> {
  projectName?: string
  /** "1" the entry, "2" the exit. */
  workType?: string
  workTypeName?: string
  workDateTime?: string
  status?: string
  remarks?: string
  checkResultJson?: string
  /** Whether the crew may enter or leave: "1" no, "2" yes. */
  agreeEnter?: string
  vidoeOption?: string
  faceContent?: string
  safetyPath?: string
  personalPath?: string
  firePreparPath?: string
  safetyOfficer?: string
  facePath?: string

  /** What the screens show of `checkResultJson` and of the faces; neither travels. */
  checklist?: Checklist<ForestItem>
  faces?: string
}

export const isEntry = ({ workType }: ForestCheck) => same(workType, 1)
export const isExit = ({ workType }: ForestCheck) => same(workType, 2)
export const itemsOf = ({ checklist }: ForestCheck) => checklist?.items ?? []

/** The answers that a record has stored stand in the place of the usual items, with their own texts. */
export function prepare(record: ForestCheck): void {
  const usual = isEntry(record) ? entryItems : isExit(record) ? exitItems : []
  const stored = readChecklist<ForestItem>(usual.length ? record.checkResultJson : '', ['hideTableName'])
  const items = usual.map(([hideTableName, remark]) => ({ hideTableName, remark, hideRadio: '' }))
  record.checklist = stored.damaged || stored.items.length ? stored : checklistOf(items, ['hideTableName'])
  record.faces ||= record.faceContent
}

export const asSent = (record: ForestCheck) => ({ ...record, checklist: undefined, faces: undefined })

export const checklistIntact = intact<ForestCheck>(({ checklist }) => checklist)

/** What the creator must have said over the video. */
export const answered: Check<ForestCheck>[] = [
  check(
    (record) => !isEntry(record) && !isExit(record),
    '无法确定是进场还是离场核查，无法提交，请联系管理员',
  ),
  checklistIntact,
  eachRow(itemsOf, ({ hideTableName }) => [needed('hideRadio', `请选择${hideTableName}检查项`)]),
  needed('agreeEnter', '请选择是否同意进场', isEntry),
  needed('agreeEnter', '请选择是否同意离场', isExit),
]

/** With an item that failed, the crew can't be let in or out. */
export const agreementHolds: Check<ForestCheck> = eachRow(itemsOf, ({ hideTableName }, _, record) => [
  check(
    ({ hideRadio }) => hideRadio === '不合格' && !same(record.agreeEnter, 1),
    `当前${hideTableName}检查项不合格,不能同意${isEntry(record) ? '进场' : '离场'}！`,
  ),
])

/** What a close needs before the participants are asked. */
export const agreed: Check<ForestCheck>[] = [
  checklistIntact,
  needed('agreeEnter', '请进入会议填写表单内容，选择意见同意不同意进场或者离场后关闭会议。'),
  check(
    ({ agreeEnter }) => !same(agreeEnter, 2),
    '请进入会议填写表单内容，选择意见同意进场或者离场后关闭会议。',
    {
      at: 'agreeEnter',
    },
  ),
]
