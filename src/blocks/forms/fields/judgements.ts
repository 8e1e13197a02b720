import { choicesOf, entriesOn, type DictCode } from '@/blocks/dictionary'
import { usualLimit } from '@/blocks/media/sources'
import { isGroup } from '@/blocks/records/groups'
import type { Judgement } from '@/common/checks'
import { isChosen, same, splitList } from '@/common/util'
import { isFailure } from '@/components/state'
import type { Page } from '@/platform/pages'
import type { DateOptions, Option, PhotoOptions, PickOptions, TextOptions } from '.'
import { valueFor, type AnyRecord, type Field, type PerRecord } from '../field'
import { isOffered, namelessChoice, nameOf } from '../judging'

/** What each kind of field makes of the value that a record holds: whether it is an answer, and why it is refused. */

type Kind<Options> = Field<AnyRecord> & Options

export function judgeText(record: AnyRecord, field: Kind<TextOptions>): Judgement {
  const text = String(record[field.name!] ?? '')
  const { limit = Infinity } = field
  return { answered: text !== '', refusal: text.length > limit && `${nameOf(field)}不能超过${limit}个字` }
}

export function judgeDay(record: AnyRecord, field: Kind<DateOptions<AnyRecord>>): Judgement {
  const value = record[field.name!]
  const answered = isChosen(value)
  return { answered, refusal: answered && whyNotThisDay(record, field, String(value).slice(0, 10)) }
}

/** Why a day can't be picked now. */
export function whyNotThisDay(record: AnyRecord, field: Kind<DateOptions<AnyRecord>>, day: string) {
  const [from = day, until = day] = [field.from, field.until].map((limit) => valueFor(limit, record))
  return field.refuse?.(record, day) || ((day < from || day > until) && `请重新选择${nameOf(field)}`)
}

export type Answers = Kind<{ options: PerRecord<AnyRecord, Option[]> }>

export const judgeAnswers = (record: AnyRecord, field: Answers): Judgement => ({
  answered: !!optionIn(valueFor(field.options, record), record[field.name!]),
})

export const optionIn = (options: Option[] | undefined, value: unknown) =>
  options?.find((option) => same(option.value, value))

/** Whether the answer that a record holds is a verdict against something. */
export function saysFailure(record: AnyRecord, field: Field<AnyRecord> & Partial<Answers>): boolean {
  const value = field.name && record[field.name]
  const chosen = field.options && optionIn(valueFor(field.options, record), value)
  return isFailure(String(chosen?.text ?? value ?? ''), field.label)
}

export type List = Kind<PickOptions<AnyRecord>> & {
  options: PerRecord<AnyRecord, Option[] | undefined>
  dictionary?: DictCode
}

export const judgeList = (record: AnyRecord, field: List, page?: Page): Judgement =>
  choiceIn(
    record,
    field,
    field.dictionary ? choicesOf(entriesOn(page, field.dictionary)) : valueFor(field.options, record),
  )

/** What a list shows of the value that a record holds. Its options are missing until they have arrived. */
export function choiceIn(record: AnyRecord, field: List, options: Option[] | undefined) {
  const value = record[field.name!]
  const chosen = optionIn(options, value)
  const answered = isOffered(value, options)
  const name = chosen?.text || (isOffered(value) && field.text && record[field.text])
  // A value that will travel shows, also while its list is missing; a bare id or code tells nobody anything.
  const text = String(name || (answered ? namelessChoice : ''))
  const isLocked = answered && !!field.locked?.(record)

  /** Why what stands in the field could not be picked now. */
  function whyNot() {
    if (isLocked) return undefined
    if (chosen) return field.refuse?.(record, options!.indexOf(chosen))
    return isOffered(value) && !answered && `请重新选择${nameOf(field)}`
  }

  return { chosen, answered, isLocked, text, refusal: whyNot() }
}

/** The user's photos may have joined others that the record has gained. What it holds by itself is left alone. */
export function judgePhotos(record: AnyRecord, field: Kind<{ media: PerRecord<AnyRecord, PhotoOptions> }>) {
  const { limit = usualLimit, cameraUnlimited, kept = [] } = valueFor(field.media, record)
  const all = splitList(record[field.name!] as string)
  const hasOwn = isGroup(record, field.name!) && all.some((photo) => !kept.includes(photo))
  const isTooMany = all.length > limit && !cameraUnlimited && hasOwn
  return {
    answered: all.length > 0,
    refusal: isTooMany && `${nameOf(field)}最多${limit}张，请删除多余的照片`,
  }
}
