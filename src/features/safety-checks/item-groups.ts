import { intact } from '@/blocks/forms/checklist'
import { answers, choice, longText, photos, type Field } from '@/blocks/forms/fields'
import { check, eachRow, type Check } from '@/common/checks'

export interface CheckItem {
  id: string
  name?: string
  /** The text of the answer, and its position among the answers that were offered. */
  checkResult?: string
  pickNum?: number
  /** Why it failed. */
  checkData?: string
  picPath?: string
}

export interface GroupKind {
  qualityLevel: string
  /** Heads its counts. */
  title: string
  /** Of a group that can be skipped: the question, and what is said when it is neither skipped nor begun. */
  skipping?: { question: string; refusal: string }
}

export interface Group {
  items: CheckItem[]
  skipped: boolean
}

export const groupKinds: GroupKind[] = [
  { qualityLevel: '1', title: '主控项' },
  {
    qualityLevel: '2',
    title: '非主控项',
    skipping: { question: '检查非主控项', refusal: '请勾选跳过或至少检查一项非主控项' },
  },
  {
    qualityLevel: '4',
    title: '安全检查项',
    skipping: { question: '日常管理项', refusal: '请勾选跳过或至少检查一项日常管理项' },
  },
]

export const unchecked = '未检查'
export const isChecked = ({ checkResult }: CheckItem) => !!checkResult && checkResult !== unchecked

/** What is asked about an item. */
export const fieldsFor = (results: string[]): Field<CheckItem>[] => [
  choice('结论:', 'checkResult', answers(...results), {
    changed: (item) => (item.pickNum = results.indexOf(item.checkResult!)),
  }),
  longText('', 'checkData', {
    hint: '请输入不合格原因',
    when: ({ checkResult }) => checkResult === '不合格',
  }),
  photos('', 'picPath', { media: { limit: Infinity, removalText: null } }),
]

/** The groups in the order of their kinds; one that has not come is missing. */
type Groups = (Group | undefined)[]

export const checks: Check<Groups>[] = [
  ...groupKinds.map((_, place) => intact((groups: Groups) => groups[place])),
  ...groupKinds.map(({ title, skipping }, place) =>
    skipping
      ? check((groups: Groups) => isNeglected(groups[place]!), skipping.refusal, { at: title })
      : eachRow(
          (groups: Groups) => groups[place]!.items,
          () => [check((item) => !isChecked(item), '主控项必须全部检查')],
        ),
  ),
]

const isNeglected = ({ items, skipped }: Group) => !skipped && items.length > 0 && !items.some(isChecked)

/** The items of a skipped group travel too, as they stand. */
export const rowsOf = (groups: Groups, taskId: string) =>
  groups.flatMap((group) => group?.items ?? []).map((item) => ({ ...item, taskId, enumId: item.id, id: '' }))
