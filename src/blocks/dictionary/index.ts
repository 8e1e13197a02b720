import { shallowRef, type ShallowRef } from 'vue'
import { latest, request } from '@/common/helper'
import { same } from '@/common/util'
import { onShow } from '@/platform/pages'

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

/** The entries of a dictionary, in the server's order. They are asked for each time the page is shown. */
export function useDictionary(code: DictCode): ShallowRef<DictItem[]> {
  const items = shallowRef<DictItem[]>([])
  onShow(async () => {
    items.value = (await request<DictItem[] | null>('blade-system/dict/dictionary', { code })) ?? []
  })
  return items
}

/** The entries below one entry of a dictionary; `show` asks for those of another one. */
export function useDictionaryLevel(code: DictCode): {
  items: ShallowRef<DictItem[]>
  show: (parentId: string) => Promise<DictItem[]>
} {
  const items = shallowRef<DictItem[]>([])
  const newest = latest()
  return {
    items,
    async show(parentId) {
      const answer = request<DictItem[] | null>('blade-system/dict/dictionaryAndP', { code, parentId })
      return (items.value = (await newest(answer)) ?? [])
    },
  }
}

/** The entry that a record's stored key means. */
export function entryOf(items: DictItem[], key: unknown): DictItem | undefined {
  return items.find(({ dictKey }) => same(dictKey, key))
}

/** The entries as choices of a field. */
export function choicesOf(items: DictItem[]): { text: string; value: string }[] {
  return items.map(({ dictKey, dictValue }) => ({ text: dictValue, value: String(dictKey) }))
}
