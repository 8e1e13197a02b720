/** The name of a person in the variables that pass a task on; without an id it names nobody. */
export const getTaskUser = (userId?: string | number | null) => `taskUser_${isChosen(userId) ? userId : ''}`

/** Whether a field holds anything. Blanks are an answer, and so is 0. */
export const isAnswered = (value: unknown): boolean =>
  Array.isArray(value) ? value.length > 0 : !same(value, '')

/** Whether a field names a person or a verdict: the platform writes -1 for none. */
export const isChosen = (value: unknown): boolean => isAnswered(value) && !same(value, -1)

/** Whether the platform has answered with a record: null, a text and an object without fields are none. */
export function isRecord<T>(answer: T): answer is T & object {
  return (
    typeof answer === 'object' && answer !== null && !Array.isArray(answer) && Object.keys(answer).length > 0
  )
}

/** What should be a list and is none counts as an empty one, and null in a list is no entry. */
export function listOf<T>(list?: T[] | null): T[] {
  if (!Array.isArray(list)) return []
  return list.includes(null as T) ? list.filter((entry) => entry !== null) : list
}

/** The ids or links that a record keeps in one text, joined with ",". */
export const splitList = (text?: string | number | null): string[] =>
  isChosen(text) ? String(text).split(',').filter(Boolean) : []

/** True for a missing value, the empty text, 0, false and an empty list. */
export function isEmpty(value: unknown): boolean {
  return Array.isArray(value) ? value.length === 0 : !value
}

/** Compares codes and ids that one path sends as text and another as a number. */
export function same(a: unknown, b: unknown): boolean {
  return String(a ?? '') === String(b ?? '')
}

/** Whether a record stands at one of these statuses. */
export const isAt =
  (...statuses: number[]) =>
  ({ status }: { status?: unknown }): boolean =>
    statuses.some((one) => same(one, status))

/** The list that a record keeps as JSON text; a damaged text counts as an empty one. */
export function parseList<T>(text?: string | null): T[] {
  try {
    return listOf(JSON.parse(text ?? '') as T[])
  } catch {
    return []
  }
}

/** A mainland mobile number. */
export const isValidateMobile = (text: string) => /^1[3-9]\d{9}$/.test(text)

const regions = new Set(
  '11 12 13 14 15 21 22 23 31 32 33 34 35 36 37 41 42 43 44 45 46 50 51 52 53 54 61 62 63 64 65 71 81 82 91'.split(
    ' ',
  ),
)

/** A resident ID number: 18 characters, a known region, and the right check character. */
export function isValidateIdNo(text?: string): boolean {
  if (!text || !/^\d{17}[\dXx]$/.test(text) || !regions.has(text.slice(0, 2))) return false
  const weights = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2]
  const sum = weights.reduce((total, weight, index) => total + weight * Number(text[index]), 0)
  return '10X98765432'[sum % 11] === text[17].toUpperCase()
}

/** Whether a typed text may go into a query: no words or signs of SQL. */
export function sqlvalid(value?: string | number | boolean | null): boolean {
  if (!value || typeof value === 'number') return true
  return !/select|update|delete|exec|count|['"=;><%]/i.test(String(value))
}

/** A new random id of 36 characters. */
export function getUuid(): string {
  return 'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (sign) => {
    const digit = Math.floor(Math.random() * 16)
    return (sign === 'x' ? digit : (digit & 3) | 8).toString(16)
  })
}

const passwordRule = /^(?=.*\d)(?=.*[a-z])(?=.*[A-Z])(?=.*[@.$#_\-!*&%=;?]).{8,}$/s

/** A password with all kinds of characters that the platform asks for. */
export const isStrongPassword = (password: string) => passwordRule.test(password)
