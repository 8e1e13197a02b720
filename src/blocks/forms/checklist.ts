import { nameRows, type RowName } from '@/blocks/records/row-keys'
import { rule, type Check } from '@/common/checks'

/** The check items that a record keeps as JSON text. Each has all the fields that it came with. */
export interface Checklist<Item> {
  items: Item[]
  /** The text, when it could not be read: it shows as no items, and goes back as it came. */
  damaged?: string
  /** The record has none, not even one without items. */
  missing?: boolean
}

/** The items as a checklist. An answer stays with the item that these fields name, wherever a newer list has it. */
export function checklistOf<Item extends object>(
  items: Item[],
  name: RowName<NoInfer<Item>>,
): Checklist<Item> {
  nameRows(items, name)
  return { items }
}

export function readChecklist<Item extends object>(
  text: string | null | undefined,
  name: RowName<NoInfer<Item>>,
): Checklist<Item> {
  if (!text) return { items: [], missing: true }
  try {
    const items: unknown = JSON.parse(text) ?? []
    const isItem = (item: unknown) => typeof item === 'object' && item !== null
    if (Array.isArray(items) && items.every(isItem)) return checklistOf(items as Item[], name)
  } catch {
    // Like anything else that is no list of items.
  }
  return { items: [], damaged: text }
}

export const writeChecklist = <Item>({ items, damaged }: Checklist<Item>): string =>
  damaged ?? JSON.stringify(items)

/** A checklist that is damaged or never came is not an empty one: it lets nothing pass. */
export function intact<R>(listIn: (record: R) => Checklist<unknown> | undefined): Check<R> {
  return rule((record) => {
    const { damaged, missing } = listIn(record) ?? { missing: true }
    if (damaged) return '检查项数据已损坏，无法提交，请联系管理员'
    return missing && '检查项尚未加载，无法提交，请稍后重试'
  })
}
