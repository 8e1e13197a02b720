/*
 * Builds the form fields and the checks for the two checklists of a completion record. A check
 * item belongs to the sub-item with the same innerType, and `itemsOf` makes that join for fields
 * and checks alike. Ticking a sub-item therefore decides two things: whether its check items show
 * in `examinedItems`, and whether `verdictChecks` wants a verdict on them.
 */
import { intact } from '@/blocks/forms/checklist'
import { answers, checkItems, choice, heading, own, type Field } from '@/blocks/forms/fields'
import { check, eachRow, needed, type Check } from '@/common/checks'
import { isChosen, same } from '@/common/util'
import type { CheckItem, Completion, SubItem } from './completion'
import SubItemField from './SubItemField.vue'

type Lists = Pick<Completion, 'subItems' | 'checklist'>

const isTicked = ({ hideRadio }: SubItem) => same(hideRadio, 1)
const isRequired = ({ imgIcon }: CheckItem) => same(imgIcon, 1)
const itemsOf = ({ checklist }: Lists, { innerType }: SubItem) =>
  checklist.items.filter((item) => same(item.innerType, innerType))

const verdict = choice<CheckItem>('检查结果：', 'hideRadio', answers('合格', '不合格', '不涉及'), {
  clearable: true,
})

/**
 * Unless asked for, a verdict shows only on items that already have one, so a blank list reads as
 * plain captions and requirements.
 */
const itemsField = (subItem: SubItem, asked: boolean) =>
  checkItems<Lists, CheckItem>((record) => itemsOf(record, subItem), {
    caption: ({ hideTableName }) => hideTableName,
    requirement: ({ remarks }) => remarks,
    sign: (item) => (isRequired(item) ? '*' : ''),
    fields: [asked ? verdict : { ...verdict, when: ({ hideRadio }) => isChosen(hideRadio) }],
  })

/** All that can be examined, before the start. */
export const plannedItems = ({ subItems }: Lists): Field<Lists>[] =>
  subItems.items.flatMap((subItem) => [heading(subItem.innerTypeName), itemsField(subItem, false)])

/** The sub-items, and the check items of those that are ticked. */
export const examinedItems = ({ subItems }: Lists, asked = false): Field<Lists>[] =>
  subItems.items.flatMap((subItem) => [
    own(SubItemField, subItem.innerTypeName, 'subItems', { subItem: () => subItem }),
    { ...itemsField(subItem, asked), when: () => isTicked(subItem) },
  ])

export const listsIntact: Check<Lists>[] = [
  intact(({ subItems }) => subItems),
  intact(({ checklist }) => checklist),
]

export function verdictChecks(record: Lists): Check<Lists>[] {
  // The ticks are read here, when the checks are built, so a list built earlier misses a later
  // tick. Of a ticked sub-item with three items, two of them with imgIcon 1, those two need a
  // verdict.
  const ticked = record.subItems.items.filter(isTicked)
  return [
    ...listsIntact,
    check(() => !ticked.length, '请至少选择一个分项数据！', { at: 'subItems' }),
    ...ticked.map((subItem) =>
      eachRow<Lists, CheckItem>(
        () => itemsOf(record, subItem).filter(isRequired),
        ({ hideTableName }) => [
          needed('hideRadio', `请选择${subItem.innerTypeName}分项的${hideTableName}检查项结果`),
        ],
      ),
    ),
  ]
}
