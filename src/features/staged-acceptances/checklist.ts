import { answers, type Option } from '@/blocks/forms/fields'
import { lastOf } from '@/platform/lists'
import { catalogue } from './catalogue'

/** An item of a sub-part's checklist. The answers are one list of texts, and each item has its slot in it. */
export interface Item {
  slot: number
  caption?: string
  /** An item without a caption is written by the user, into the slot after its answer. */
  hint?: string
}

export function sectionsOf(checkType: number | string): { heading: string; items: Item[] }[] {
  const fixed = catalogue[checkType]
  if (!fixed) return []
  let slot = 0
  const sections = Object.entries(fixed).map(([heading, captions]) => ({
    heading,
    items: captions.map((caption) => ({ slot: slot++, caption })),
  }))
  const written = [
    { slot, hint: '1.请输入检查项' },
    { slot: slot + 2, hint: '2.请输入检查项' },
  ]
  return [...sections, { heading: '补充检查', items: written }]
}

/** The answers of an earlier submission, in as many slots as the platform expects. */
export function initRadio(checkType: number | string, checkResultJson?: string): string[] {
  const last = lastOf(lastOf(sectionsOf(checkType))?.items ?? [])
  const earlier = slotsOf(checkResultJson)
  return Array.from({ length: last ? last.slot + 2 : 1 }, (_, slot) =>
    typeof earlier[slot] === 'string' ? earlier[slot] : '',
  )
}

/** An empty slot keeps its place, or all after it would answer other items. */
function slotsOf(text = ''): unknown[] {
  try {
    const parsed: unknown = JSON.parse(text)
    return Array.isArray(parsed) ? parsed : []
  } catch {
    return []
  }
}

/** Stored records know the first two answers of every checklist by other words than the screen's. */
export const optionsOf = (slot: number): Option[] =>
  slot < 2 ? answers(['合理', '合格'], ['不合理', '不合格'], '不涉及') : answers('合格', '不合格', '不涉及')

/** The answer of an item in the words of the screen. */
export const answerIn = (checkResult: string[], slot: number) =>
  optionsOf(slot).find(({ value }) => value === checkResult[slot])?.text

export const allAnswers = (checkType: number | string, checkResult: string[]) =>
  sectionsOf(checkType).flatMap(({ items }) => items.map(({ slot }) => answerIn(checkResult, slot)))
