import { toRaw } from 'vue'
import { splitList } from '@/common/util'
import { isFilled, noteFilled, takeFilled } from '@/common/filled'
import { isGroup, noteGroup, takeGroups } from './groups'
import { copyOf, isAdded, isFields, isNamed, isRows, keyOf, setKey, type Fields } from './row-keys'

/** What a user has changed in a record, in a form that can be laid over a newer one. */
export type Change = Value | FieldChanges | LinkChanges | RowChanges

interface Value {
  value?: unknown
  /** The app has written it, and nobody has typed over it. */
  filled?: true
}

export interface FieldChanges {
  fields: Record<string, Change>
  /** The fields that are kept whole, as nobody knows whether the platform has them: a save had no answer. */
  whole?: string[]
}

interface LinkChanges {
  /** Those of which there are more, each as often as it stands now. */
  links: string[]
  removed: string[]
}

interface RowChanges {
  /** By the keys of their rows. */
  changed: Record<string, FieldChanges>
  /** The rows that the user brings along, each whole. */
  own: { key: string; row: FieldChanges }[]
  /** Rows that can't be found again are never mixed with those of a newer record: all of these give way. */
  removed: string[] | 'all'
}

/** Undefined when nothing was changed. */
export function changedFields(before: Fields, after: Fields, whole: string[] = []): FieldChanges | undefined {
  const now = toRaw(after)
  const fields: FieldChanges['fields'] = {}
  for (const name of new Set([...Object.keys(before), ...Object.keys(now)])) {
    const had = whole.includes(name) ? undefined : before[name]
    const has = toRaw(now[name])
    const change = isGroup(now, name) ? changedLinks(had, has) : changedValue(had, has)
    if (change) fields[name] = change
    else if (whole.includes(name)) fields[name] = { value: has }
    if (fields[name] && isFilled(now, name)) fields[name] = { ...fields[name], filled: true }
  }
  if (!Object.keys(fields).length) return undefined
  return whole.length ? { fields, whole } : { fields }
}

/** All of a row, its empty fields too: the platform gets it back as it came. */
const wholeRow = (row: Fields): FieldChanges => ({
  fields: changedFields({}, row, Object.keys(row))?.fields ?? {},
})

/**
 * The same after the platform has saved these lists. It may have given their rows new ids, by which none of those that
 * the page knows is found again: a list that has changed since is kept whole.
 */
export const changedSinceSave = (before: Fields, after: Fields, unsure: string[], saved: string[]) =>
  changedFields(before, after, [
    ...unsure,
    ...saved.filter((name) => changedValue(before[name], toRaw(after[name]))),
  ])

function changedValue(before: unknown, now: unknown): Change | undefined {
  if (before === now || (isNothing(before) && isNothing(now))) return undefined
  if (isFields(now)) return isFields(before) ? changedFields(before, now) : wholeRow(now)
  if (isRows(now) && (isRows(before) || (!before && now.length)))
    return changedRows(isRows(before) ? before : [], now)
  return JSON.stringify(before) === JSON.stringify(now) ? undefined : { value: copyOf(now) }
}

const isNothing = (value: unknown) => value === undefined || value === null || value === ''

function changedLinks(before: unknown, now: unknown): LinkChanges | undefined {
  const [had, has] = [before, now].map(linksIn)
  const added = without(has, had)
  const change = { links: has.filter((link) => added.includes(link)), removed: without(had, has) }
  return change.links.length || change.removed.length ? change : undefined
}

function changedRows(before: Fields[], now: Fields[]): RowChanges | undefined {
  const known = byKey(before)
  const changed: RowChanges['changed'] = {}
  for (const row of now) {
    const change = known.has(keyOf(row)) && changedFields(known.get(keyOf(row))!, row)
    if (change) changed[keyOf(row)] = change
  }
  const added = now.filter((row) => !known.has(keyOf(row)))
  const removed = without([...known.keys()], now.map(keyOf))
  if (!Object.keys(changed).length && !added.length && !removed.length) return undefined
  const own = (rows: Fields[]) => rows.map((row) => ({ key: keyOf(row), row: wholeRow(row) }))
  return before.every(isNamed) && added.every(isAdded)
    ? { changed, own: own(added), removed }
    : { changed: {}, own: own(now), removed: 'all' }
}

/** The record with a change laid over it. */
export function withChanges(record: Fields, change?: FieldChanges): Fields {
  if (!change) return record
  const next = takeFilled({ ...record }, record)
  takeGroups(next, record)
  for (const [name, part] of Object.entries(change.fields)) {
    next[name] = withChange(change.whole?.includes(name) ? undefined : next[name], part)
    if ('links' in part) noteGroup(next, name)
    if ('filled' in part) noteFilled(next, name)
  }
  return next
}

function withChange(value: unknown, change: Change): unknown {
  if ('fields' in change) return withChanges(isFields(value) ? value : {}, change)
  if ('own' in change) return withChangedRows(isRows(value) ? value : [], change)
  if (!('links' in change)) return copyOf(change.value)
  const kept = without(linksIn(value), change.removed)
  return [...kept, ...without(change.links, kept)].join(',')
}

function withChangedRows(arrived: Fields[], { changed, own, removed }: RowChanges): Fields[] {
  const users = own.map(({ key, row }) => setKey(withChanges({}, row), key))
  if (removed === 'all' || (users.length && !arrived.every(isNamed))) return users
  const kept = arrived.filter((row) => !removed.includes(keyOf(row)))
  return [...kept.map((row) => setKey(withChanges(row, changed[keyOf(row)]), keyOf(row))), ...users]
}

/** Makes a record like another one in place: a row stays the same object for all who hold it. */
export function become(record: Fields, next: Fields): void {
  for (const name of Object.keys(record)) if (!(name in next)) delete record[name]
  for (const [name, value] of Object.entries(next)) {
    const present = record[name]
    if (isFields(present) && isFields(value)) become(present, value)
    else if (isRows(present) && isRows(value)) becomeRows(present, value)
    else record[name] = value
  }
  takeGroups(record, next)
  takeFilled(record, next)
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
const linksIn = (text: unknown) => splitList(text as string)

/** Takes away each of the others once: two equal photos are two. */
function without(all: string[], others: string[]): string[] {
  const left = [...others]
  return all.filter((one) => !left.includes(one) || !left.splice(left.indexOf(one), 1))
}
