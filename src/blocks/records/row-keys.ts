import { toRaw } from 'vue'
import { getUuid } from '@/common/util'

/** Rows are told apart by keys that stand beside them, so that none travels to the platform. */
const keys = new WeakMap<object, string>()

const addedRows = new WeakSet<object>()
const addedMark = 'added '

export type Fields = Record<string, unknown>

export const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

export const isRows = (value: unknown): value is Fields[] => Array.isArray(value) && value.every(isFields)

/** The key of a row; one that the user has added gets a new one. */
export function keyOf(row: object): string {
  if (!keys.has(toRaw(row))) setKey(row, addedMark + getUuid())
  return keys.get(toRaw(row))!
}

export function setKey<Row extends object>(row: Row, key: string): Row {
  keys.set(toRaw(row), key)
  if (key.startsWith(addedMark)) addedRows.add(toRaw(row))
  return row
}

/** Whether the user has added this row to those that the record came with. */
export const isAdded = (row: object): boolean => !!keyOf(row) && addedRows.has(toRaw(row))

/** Rows that the platform has taken will come back as its own. */
export function forgetKeys(rows: object[]): void {
  for (const row of rows) keys.delete(toRaw(row))
}

/** Gives the rows of a record that has arrived the keys that they will have the next time, too. */
export function nameRows(value: unknown, nameOf: (row: Fields) => unknown): void {
  if (isRows(value)) {
    const counts = new Map<string, number>()
    for (const row of value) {
      const name = String(nameOf(row) ?? '')
      counts.set(name, (counts.get(name) ?? 0) + 1)
      if (!keys.has(toRaw(row))) setKey(row, `${name}#${counts.get(name)}`)
    }
  }
  if (typeof value === 'object' && value) for (const part of Object.values(value)) nameRows(part, nameOf)
}

/** A deep copy, whose rows have the keys of their originals. */
export function copyOf<T>(value: T): T {
  const raw = toRaw(value)
  if (isRows(raw)) return raw.map((row) => setKey(copyOf(row), keyOf(row))) as T
  if (Array.isArray(raw)) return raw.map(copyOf) as T
  if (!isFields(raw)) return raw
  return Object.fromEntries(Object.entries(raw).map(([name, part]) => [name, copyOf(part)])) as T
}
