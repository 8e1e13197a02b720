import { toRaw } from 'vue'
import { splitList } from '@/common/util'
import { copyOf, isFields, isRows, keyOf, setKey, type Fields } from './row-keys'

/** What a user has changed in a record, in a form that can be laid over a newer one. */
export type Change =
  | { value: unknown }
  | { fields: Record<string, Change> }
  | { links: string[]; removed: string[] }
  | RowChanges

interface RowChanges {
  /** The keys of all rows in the user's order; a row that was added stands there whole. */
  rows: { key: string; change?: Change; added?: Fields }[]
  removed: string[]
}

/** Undefined when nothing was changed. */
export function changeBetween(before: unknown, after: unknown): Change | undefined {
  const now = toRaw(after)
  if (before === now) return undefined
  if (isFields(before) && isFields(now)) return changedFields(before, now)
  if (isRows(now) && (isRows(before) || (!before && now.length)))
    return changedRows(isRows(before) ? before : [], now)
  if (areLinks(before) && areLinks(now) && (before || now)) {
    const links = splitList(now)
    const had = splitList(before)
    return { links: without(links, had), removed: without(had, links) }
  }
  return JSON.stringify(before) === JSON.stringify(now) ? undefined : { value: copyOf(now) }
}

function changedFields(before: Fields, now: Fields): Change | undefined {
  const fields: Record<string, Change> = {}
  for (const name of new Set([...Object.keys(before), ...Object.keys(now)])) {
    const change = changeBetween(before[name], now[name])
    if (change) fields[name] = change
  }
  return Object.keys(fields).length ? { fields } : undefined
}

function changedRows(before: Fields[], now: Fields[]): Change | undefined {
  const known = byKey(before)
  const rows = now.map((row): RowChanges['rows'][number] => {
    const key = keyOf(row)
    return known.has(key) ? { key, change: changeBetween(known.get(key), row) } : { key, added: copyOf(row) }
  })
  const removed = without([...known.keys()], now.map(keyOf))
  return removed.length || rows.some(({ change, added }) => change || added) ? { rows, removed } : undefined
}

/** The value with a change laid over it. */
export function withChange(value: unknown, change?: Change): unknown {
  if (!change) return value
  if ('value' in change) return change.value
  if ('rows' in change) return withChangedRows(isRows(value) ? value : [], change)
  if ('links' in change) {
    const own = without(areLinks(value) ? splitList(value) : [], change.removed)
    return [...own, ...without(change.links, own)].join(',')
  }
  // A field that was taken away has lost its `value` in the draft's JSON text.
  if (!change.fields) return undefined
  const fields = isFields(value) ? { ...value } : {}
  for (const [name, part] of Object.entries(change.fields)) fields[name] = withChange(fields[name], part)
  return fields
}

function withChangedRows(arrived: Fields[], { rows, removed }: RowChanges): Fields[] {
  const known = byKey(arrived)
  const users = rows.flatMap(({ key, change, added }) => {
    const row = added ?? (known.has(key) && (withChange(known.get(key), change) as Fields))
    return row ? [setKey(row, key)] : []
  })
  const seen = new Set([...removed, ...rows.map(({ key }) => key)])
  return [...users, ...arrived.filter((row) => !seen.has(keyOf(row)))]
}

/** Makes a record like another one in place: a row stays the same object, and so gets the photo that is on its way. */
export function become(record: Fields, next: Fields): void {
  for (const name of Object.keys(record)) if (!(name in next)) delete record[name]
  for (const [name, value] of Object.entries(next)) {
    const present = record[name]
    if (isFields(present) && isFields(value)) become(present, value)
    else if (isRows(present) && isRows(value)) becomeRows(present, value)
    else record[name] = value
  }
}

function becomeRows(rows: Fields[], next: Fields[]): void {
  const known = byKey(rows)
  const kept = next.map((row) => {
    const present = known.get(keyOf(row))
    if (present) become(present, row)
    return present ?? row
  })
  rows.splice(0, rows.length, ...kept)
}

const byKey = (rows: Fields[]) => new Map(rows.map((row) => [keyOf(row), row]))
const without = (all: string[], others: string[]) => all.filter((one) => !others.includes(one))

/** Records keep their photos as links joined with ","; an empty field may become such a one. */
function areLinks(value: unknown): value is string | null | undefined {
  if (typeof value !== 'string') return value == null
  return !value || value.split(',').every((link) => /^(https?:\/\/\S+|\S*\/\S+\.\w{3,4})$/.test(link))
}
