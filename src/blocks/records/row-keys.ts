import { toRaw } from 'vue'
import { getUuid, isChosen } from '@/common/util'
import { takeFilled } from '@/common/filled'

/** Rows are told apart by keys that stand beside them, so that none travels to the platform. */
const keys = new WeakMap<object, string>()

/** A key begins with where it comes from. Only a name finds its row in a record that arrives later. */
const marks = { named: 'named ', nameless: 'nameless ', added: 'added ' }

export type Fields = Record<string, unknown>

export const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

export const isRows = (value: unknown): value is Fields[] => Array.isArray(value) && value.every(isFields)

/** The key of a row; one that the user has added gets a new one. */
export function keyOf(row: object): string {
  if (!keys.has(toRaw(row))) setKey(row, marks.added + getUuid())
  return keys.get(toRaw(row))!
}

export function setKey<Row extends object>(row: Row, key: string): Row {
  keys.set(toRaw(row), key)
  return row
}

/** Whether the user has added this row to those that the record came with. */
export const isAdded = (row: object): boolean => keyOf(row).startsWith(marks.added)

export const isNamed = (row: object): boolean => keyOf(row).startsWith(marks.named)

/** The fields that together say which row is which. */
export type RowName<Row> = (keyof Row & string)[]

/**
 * Gives the rows of a list that has arrived the keys that they will have the next time, too: by these fields, or else
 * by their ids. Rows that agree in all these fields look alike to the user too, and are counted. Where a row has neither
 * name nor id, none has a key that lasts.
 */
export function nameRows<Row extends object>(rows: Row[], by: RowName<NoInfer<Row>> = []): void {
  const namesBy = (fields: string[]) =>
    (rows as Fields[]).map((row) =>
      fields.some((field) => isChosen(row[field]))
        ? JSON.stringify(fields.map((field) => `${row[field] ?? ''}`))
        : '',
    )
  const own = namesBy(by)
  const counted = own.map(
    (name, place) => name && name + own.slice(0, place).filter((other) => other === name).length,
  )
  const areDistinct = (all: string[]) => all.every(Boolean) && new Set(all).size === all.length
  const names = (areDistinct(own) ? [counted] : [namesBy(['id']), counted]).find(areDistinct)
  rows.forEach((row, place) => setKey(row, names ? marks.named + names[place] : marks.nameless + getUuid()))
}

/** Names the rows of all lists in a record that its page has not named. */
export function nameAllRows(value: unknown): void {
  if (isRows(value) && !value.every((row) => keys.has(toRaw(row)))) nameRows(value)
  if (typeof value === 'object' && value) Object.values(value).forEach(nameAllRows)
}

/** A deep copy, whose rows have the keys of their originals. */
export function copyOf<T>(value: T): T {
  const raw = toRaw(value)
  if (isRows(raw)) return raw.map((row) => setKey(copyOf(row), keyOf(row))) as T
  if (Array.isArray(raw)) return raw.map(copyOf) as T
  if (!isFields(raw)) return raw
  return takeFilled(
    Object.fromEntries(Object.entries(raw).map(([name, part]) => [name, copyOf(part)])),
    raw,
  ) as T
}
