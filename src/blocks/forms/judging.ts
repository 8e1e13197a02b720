import { onScopeDispose, toRaw } from 'vue'
import { whyWaiting } from '@/blocks/media/form-captures'
import { marksIn } from '@/common/capture-marks'
import { addForm, type Judgement, type OpenForm, type Problem } from '@/common/checks'
import { isChosen, listOf, same } from '@/common/util'
import { usePage, type Page } from '@/platform/pages'
import { isRead, valueFor, type AnyRecord, type Field, type FieldProps, type PerRecord } from './field'

/** A record with the fields that stand on it. */
export interface Asked {
  record: object
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each record has fields of its own
  fields: Field<any>[]
  readonly?: boolean
  /** The record is a row of a form. */
  row?: object
}

/**
 * Lets the fields of a form judge its records when these are sent. What a field would refuse as an entry, it refuses
 * from a draft and from the platform too, also in a row that has not been drawn.
 */
export function useForm(asked: () => Asked[]): void {
  onScopeDispose(addForm(openForm(asked, usePage())))
}

export function openForm(asked: () => Asked[], page?: Page): OpenForm {
  const parts = () => asked().flatMap(withRows)
  const fieldsOf = ({ record, fields }: Asked) => fields.filter(({ when }) => !when || when(record))

  function judge(field: Field<AnyRecord>, { record, readonly }: Asked): Judgement {
    const entered = record as AnyRecord
    const { answered, refusal } = field.judge?.(entered, field, page) ??
      judgements.get(toRaw(record))?.[field.name!]?.() ?? { answered: isChosen(entered[field.name!]) }
    // A capture may wait in a field that is only read here, when another page shows the same form.
    return {
      answered,
      refusal: whyWaiting(entered[field.name!]) || (!isRead(field, entered, readonly) && refusal),
    }
  }

  function refusalsIn(part: Asked): Problem[] {
    return fieldsOf(part).flatMap((field) => {
      const { refusal } = judge(field, part)
      if (!refusal) return []
      const entered = (part.record as AnyRecord)[field.name!]
      const marks = typeof entered === 'string' ? marksIn(entered) : []
      return [{ text: refusal, at: field.name, row: part.row, marks }]
    })
  }

  return {
    page,
    judge(entered, name) {
      const part = parts().find(({ record }) => toRaw(record) === toRaw(entered))
      if (!part?.fields.some((one) => one.name === name)) return undefined
      const field = fieldsOf(part).find((one) => one.name === name)
      // Nobody can answer what doesn't stand on the screen.
      return field ? judge(field, part) : { answered: true }
    },
    refusals: () => parts().flatMap(refusalsIn),
  }
}

interface RowsKind {
  rowsOf?: (record: AnyRecord) => AnyRecord[] | undefined
  fields: PerRecord<AnyRecord, Field<AnyRecord>[]>
  shows?: (row: AnyRecord, record: AnyRecord) => unknown
}

/** A record and the rows in it, those that are not drawn yet included. */
function withRows(asked: Asked): Asked[] {
  const record = asked.record as AnyRecord
  const rows = asked.fields.flatMap((field: Field<AnyRecord> & Partial<RowsKind>) => {
    const { rowsOf, fields, shows, when } = field
    if (!rowsOf || !fields || (when && !when(record))) return []
    const readonly = isRead(field, record, asked.readonly)
    return listOf(rowsOf(record))
      .filter((row) => shows?.(row, record) ?? true)
      .map((row) => ({ record: row, fields: valueFor(fields, record), readonly, row }))
  })
  return [asked, ...rows]
}

const judgements = new WeakMap<object, Record<string, () => Judgement>>()

/** For a field that only one feature has, and that knows by itself what can be chosen. */
export function useJudgement<R extends object>(
  { record, field }: FieldProps<R>,
  judge: () => Judgement,
): void {
  judgements.set(toRaw(record), { ...judgements.get(toRaw(record)), [field.name!]: judge })
}

/** Whether a choice has been made. Where there are no options, that is any value but those that stand for nothing. */
export const isOffered = (value: unknown, options?: { value: unknown }[]): boolean =>
  options?.length ? options.some((option) => same(option.value, value)) : isChosen(value) && !same(value, 0)

/** Whether all that could be judged has been left open. */
export const isUnjudged = (verdicts: unknown[]): boolean =>
  verdicts.length > 0 && !verdicts.some((verdict) => isOffered(verdict))

/** Shows a choice whose name nobody knows, as long as there is no other to make. */
export const namelessChoice = '已选择'

/** The caption of a field as it stands in a sentence. */
export const nameOf = ({ label }: { label: string }) => label.replace(/[:：]$/, '')
