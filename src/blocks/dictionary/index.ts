import { shallowRef, toValue, watch, type MaybeRefOrGetter, type ShallowRef } from 'vue'
import { latest, request } from '@/common/helper'
import { listOf, same } from '@/common/util'
import { onShow, usePage, type Page } from '@/platform/pages'

/** The platform's classifications: ordered lists of entries, each under a code. Their order is behaviour. */
export interface DictItem {
  /** What records store. */
  dictKey: string
  /** What people read. */
  dictValue: string
  id: string
}

export type DictCode =
  | 'build_mode'
  | 'cause_type'
  | 'check_methods'
  | 'construction_type'
  | 'fire_risk'
  | 'items_inspection'
  | 'log_type'
  | 'person_type'
  | 'pro_audit_type'
  | 'repair_content'
  | 'repair_type'
  | 'safe_check_result'
  | 'safe_role'
  | 'safe_rule_five'
  | 'safe_rule_four'
  | 'safe_rule_three_new'
  | 'safe_rule_two'
  | 'safetyrisk_type'
  | 'simple_type'
  | 'special_logtype'
  | 'spectacle'
  | 'type_level'
  | 'warning_level'
  | 'weather'
  | 'work_item'
  | 'work_item_type'
  | 'work_type'

interface Asked {
  items: ShallowRef<DictItem[]>
  answer?: Promise<unknown>
}

/** An entry without a text keeps its place, which rules count on. */
const entriesIn = (answer: DictItem[]) =>
  listOf(answer).map((item) => ({ ...item, dictValue: item.dictValue ?? '' }))

const askedOn = new WeakMap<Page, Partial<Record<DictCode, Asked>>>()

/**
 * The entries of a dictionary, in the server's order. They are asked for each time the page is shown, once for all of
 * its fields and rules.
 */
export function useDictionary(code: DictCode): ShallowRef<DictItem[]> {
  const page = usePage()
  const known = askedOn.get(page) ?? {}
  askedOn.set(page, known)
  const asked = (known[code] ??= { items: shallowRef([]) })
  // A field that appears later takes what is there.
  let isServed = asked.items.value.length > 0

  onShow(() => {
    if (!isServed) asked.answer ??= ask().finally(() => (asked.answer = undefined))
    isServed = false
  })

  async function ask() {
    asked.items.value = entriesIn(await request<DictItem[]>('blade-system/dict/dictionary', { code }))
  }

  return asked.items
}

/** The entries that a page has asked for and got. */
export const entriesOn = (page: Page | undefined, code: DictCode): DictItem[] =>
  (page && askedOn.get(page)?.[code]?.items.value) ?? []

/** The entries below one entry of a dictionary; they follow that entry's id, and there are none without one. */
export function useDictionaryLevel(
  code: DictCode,
  parent: MaybeRefOrGetter<string | undefined>,
): ShallowRef<DictItem[]> {
  const items = shallowRef<DictItem[]>([])
  const newest = latest()

  onShow(() => (items.value.length ? undefined : ask()))
  watch(() => toValue(parent), ask)

  async function ask() {
    const parentId = toValue(parent)
    items.value = []
    const answer = parentId ? request<DictItem[]>('blade-system/dict/dictionaryAndP', { code, parentId }) : []
    items.value = entriesIn(await newest<DictItem[]>(Promise.resolve(answer)))
  }

  return items
}

/** The entry that a record's stored key means. */
export function entryOf(items: DictItem[], key: unknown): DictItem | undefined {
  return items.find(({ dictKey }) => same(dictKey, key))
}

/** The entries as choices of a field. No dictionary is empty: one without entries has not arrived. */
export function choicesOf(items: DictItem[]): { text: string; value: string }[] | undefined {
  if (!items.length) return undefined
  return items.map(({ dictKey, dictValue }) => ({ text: dictValue, value: String(dictKey) }))
}
