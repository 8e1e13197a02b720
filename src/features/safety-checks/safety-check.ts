import type { DictItem } from '@/blocks/dictionary'

/** Who checks which project under which conditions, as it stands in the form. */
export interface SafetyCheck {
  /** Empty until the platform has created the check. */
  id: string
  projectName: string
  projectId: string
  sourceId: string
  taskType: number
  checkName: string
  checkRole: string
  checkPic: string
  projectType: string
  /** The texts of the ticked conditions, in the order of their ticking. */
  ticked: string[]
  /** The value that a condition holds, by the condition's text. */
  values: Record<string, string>
  /** `ticked` as it stood after the last tap on a tick box. */
  check3: string
}

declare module '@/platform/storage' {
  interface Stored {
    /** The checker, for the page of the check items. */
    checkName: string
    checkRole: string
  }
}

type Conditions = Pick<SafetyCheck, 'ticked' | 'values' | 'check3'>

export function ruleChange(check: Conditions, condition: string): void {
  const others = check.ticked.filter((text) => text !== condition)
  check.ticked = others.length < check.ticked.length ? others : [...others, condition]
  check.check3 = check.ticked.join(',')
}

/** A tap on any value clears the one that the condition holds. */
export function pickerChange2(check: Conditions, condition: string, value: string): void {
  check.values[condition] = check.values[condition] ? '' : value
  if (!check.ticked.includes(condition)) check.ticked.push(condition)
}

/** Conditions stand in their usual order. While that has not come, those that have been answered are all there are. */
export function projectStateOf(
  { ticked, values }: Conditions,
  conditions: Pick<DictItem, 'dictValue'>[],
): string {
  const answered = [...new Set([...ticked, ...Object.keys(values)])]
  return (conditions.length ? conditions.map(({ dictValue }) => dictValue) : answered)
    .filter((text) => values[text] || ticked.includes(text))
    .map((text) => (values[text] ? `${text}、${values[text]}` : text))
    .join('@')
}

export function bodyOf({ ticked, values, check3, ...about }: SafetyCheck, conditions: DictItem[]) {
  const projectState = projectStateOf({ ticked, values, check3 }, conditions)
  return { latitude: '', longitude: '', ...about, projectState, check3, check4: '', check5: '' }
}
