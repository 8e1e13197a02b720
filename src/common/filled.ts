import { toRaw } from 'vue'
import { isChosen, same } from './util'

/** What the app has written last into the fields of a record or row: a template, a preset, a sum. */
const filled = new WeakMap<object, Record<string, unknown>>()

/**
 * Writes what the app knows by itself into a field that its user can type into: the one way to do so after a tap. It
 * replaces only nothing, and what the app has written there before. `known` are texts of the app's own that a record
 * may also have come with.
 */
export function fillIn<R extends object>(
  record: R,
  name: keyof NoInfer<R> & string,
  value: unknown,
  known: unknown[] = [],
): void {
  const present = record[name]
  const isOwn = isFilled(record, name) || known.some((one) => same(one, present))
  if (!isChosen(present) || isOwn) noteFilled(Object.assign(record, { [name]: value }), name)
}

/** Whether a field still holds what the app has written. */
export function isFilled(record: object, name: string): boolean {
  const written = filled.get(toRaw(record)) ?? {}
  return name in written && same(written[name], (record as Record<string, unknown>)[name])
}

export function noteFilled(record: object, name: string): void {
  const value = (record as Record<string, unknown>)[name]
  filled.set(toRaw(record), { ...filled.get(toRaw(record)), [name]: value })
}

/** Tells the same of a copy. */
export function takeFilled<R extends object>(record: R, from: object): R {
  const written = filled.get(toRaw(from))
  if (written) filled.set(toRaw(record), { ...filled.get(toRaw(record)), ...written })
  return record
}
