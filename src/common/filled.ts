import { shallowReactive, toRaw } from 'vue'
import { isChosen, same } from './util'

/** What the app has written last into the fields of a record or row: a template, a preset, a sum. */
const filled = new WeakMap<object, Record<string, unknown>>()

/**
 * Writes what the app knows by itself into a field that its user can fill in, too. It replaces only nothing, and what
 * the app has written there before.
 */
export function fillIn<R extends object>(record: R, name: keyof NoInfer<R> & string, value: unknown): void {
  if (!isChosen(record[name]) || isFilled(record, name))
    noteFilled(Object.assign(record, { [name]: value }), name)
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

/** The fields that a user has emptied, until their page closes. */
const emptied = shallowReactive(new WeakMap<object, string[]>())

/** Hears of all that a user enters. */
export function noteEntered(record: object, answers: object): void {
  const others = (emptied.get(toRaw(record)) ?? []).filter((name) => !(name in answers))
  const blank = Object.entries(answers).flatMap(([name, value]) => (isChosen(value) ? [] : [name]))
  emptied.set(toRaw(record), [...others, ...blank])
}

export const isEmptied = (record: object, name: string) => !!emptied.get(toRaw(record))?.includes(name)

/** Its user wants the fields to be filled in again. */
export const forgetEmptied = (record: object) => emptied.delete(toRaw(record))

/** Tells the same of a copy. */
export function takeFilled<R extends object>(record: R, from: object): R {
  const written = filled.get(toRaw(from))
  if (written) filled.set(toRaw(record), { ...filled.get(toRaw(record)), ...written })
  return record
}
