import { computed, type Component, type WritableComputedRef } from 'vue'
import type { Judgement } from '@/common/checks'
import { noteEntered } from '@/common/filled'
import type { Page } from '@/platform/pages'

export type Condition<R> = (record: R) => unknown
export type Name<R> = keyof NoInfer<R> & string

/** What can be said of a field of any kind. */
export interface FieldOptions<R> {
  /** Stands in pale letters while the field is empty. */
  hint?: string
  /** The field stands only on records that this is true of. An answer stays in the record when its field goes. */
  when?: Condition<R>
  /** On other records it can only be read. */
  editable?: Condition<R>
  /** What follows when the user has changed it. */
  changed?: (record: R) => unknown
  /** Has a star although no check of the form names it. */
  required?: boolean
}

/** One line of a form, entered or read. The functions in `fields/index.ts` make them. */
export interface Field<R> extends FieldOptions<R> {
  /** Draws it; it is given `FieldProps`. */
  view: Component
  label: string
  /** Where the record keeps the answer, and what checks call the field. */
  name?: string
  /** It stands between the cards of the form, not on one. */
  apart?: boolean
  /** What the field makes of the value that a record holds; without it, anything but nothing is an answer. */
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each kind reads its own options
  judge?: (record: AnyRecord, field: any, page?: Page) => Judgement
}

/** Whether a field can only be read on this record. */
export const isRead = <R>({ editable }: FieldOptions<R>, record: R, readonly?: boolean) =>
  !!readonly || (!!editable && !editable(record))

/** What the component of a field is given. */
export interface FieldProps<R, Options = unknown> {
  record: R
  field: Field<R> & Options
  readonly?: boolean
  required?: boolean
}

/** A record as the components of all kinds see it. */
export type AnyRecord = Record<string, unknown>

/** The answer of a field, to show and to change. */
export function useAnswer<V = string>(props: FieldProps<AnyRecord>): WritableComputedRef<V | ''> {
  return computed({
    get: () => (props.record[props.field.name!] ?? '') as V | '',
    set: (value) => enter(props, { [props.field.name!]: value }),
  })
}

/** Writes an answer into the record, with all that belongs to it. */
export function enter<R extends object>({ record, field }: FieldProps<R>, answers: AnyRecord): void {
  noteEntered(record, answers)
  Object.assign(record, answers)
  void field.changed?.(record)
}

/** What a table says either once for all, or for each record. */
export type PerRecord<R, V> = V | ((record: R) => V)

export const valueFor = <R, V>(said: PerRecord<R, V>, record: R): V =>
  typeof said === 'function' ? (said as (record: R) => V)(record) : said
