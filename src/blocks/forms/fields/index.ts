import type { Component } from 'vue'
import { choicesOf, type DictCode, type DictItem } from '@/blocks/dictionary'
import type PhotoGroup from '@/blocks/media/PhotoGroup.vue'
import type VideoField from '@/blocks/media/VideoField.vue'
import type { Opener } from '@/common/choice'
import { listOf } from '@/common/util'
import type { Stored } from '@/platform/storage'
import type { Condition, Field, FieldOptions, Name, PerRecord } from '../field'
import AnswersField from './AnswersField.vue'
import DayField from './DayField.vue'
import DocumentsField from './DocumentsField.vue'
import ElsewhereField from './ElsewhereField.vue'
import GivenField from './GivenField.vue'
import HeadingField from './HeadingField.vue'
import { judgeAnswers, judgeDay, judgeList, judgePhotos, judgeText } from './judgements'
import ListField from './ListField.vue'
import PhotosField from './PhotosField.vue'
import PicturesField from './PicturesField.vue'
import RowsField from './RowsField.vue'
import TextField from './TextField.vue'
import VideosField from './VideosField.vue'

/**
 * The vocabulary of all forms; `FormFields` draws them.
 *
 *     const fields: Field<Diary>[] = [
 *       given('项目名称', 'projectName'),
 *       entry('天气', 'weather', 'weather', { hint: '请选择天气' }),
 *       longText('施工工作量', 'workload', { hint: '请输入施工工作量' }),
 *       photos('问题照片', 'imgPath', { media: { limit: 9 }, when: (diary) => diary.hasProblem }),
 *     ]
 */
export type { Field } from '../field'

/** A field that only one feature has: its component is handed in, and is given `FieldProps`. */
export function own<R, Options extends object = object>(
  view: Component,
  label: string,
  name: string | undefined,
  options?: FieldOptions<R> & Pick<Field<R>, 'apart' | 'judge'> & Options,
): Field<R> {
  return { view, label, name, ...options }
}

/** Begins a new card. It is not shown without any of its fields. */
export const heading = <R>(label: string, options?: Pick<FieldOptions<R>, 'when'>): Field<R> =>
  own(HeadingField, label, undefined, { ...options, apart: true })

export type GivenOptions<R> = Pick<FieldOptions<R>, 'when'> & { below?: boolean }

/** What can only be read: a field of the record, or what a function makes of it. */
export function given<R>(
  label: string,
  value: Name<R> | ((record: R) => unknown),
  options?: GivenOptions<R>,
): Field<R> & GivenOptions<R> {
  return typeof value === 'string'
    ? own(GivenField, label, value, { ...options, value: (record: R) => record[value] })
    : own(GivenField, label, undefined, { ...options, value })
}

export interface TextOptions {
  /** With a keyboard the text stays on one line. */
  keyboard?: 'text' | 'tel' | 'decimal' | 'numeric'
  /** How many letters it takes. */
  limit?: number
  /** How many lines a long text is offered. */
  lines?: number
  /** Takes line breaks, as names and numbers don't. */
  breaks?: boolean
}

export const text = <R>(label: string, name: Name<R>, options?: FieldOptions<R> & TextOptions): Field<R> =>
  own(TextField, label, name, { judge: judgeText, ...options })

export const longText = <R>(
  label: string,
  name: Name<R>,
  options?: FieldOptions<R> & TextOptions,
): Field<R> => text(label, name, { lines: 2, breaks: true, ...options })

export interface DateOptions<R> {
  /** First and last day to choose from. */
  from?: PerRecord<R, string | undefined>
  until?: PerRecord<R, string | undefined>
  /** Why this day can't be picked now; a refused pick leaves the field empty. */
  refuse?: (record: R, day: string) => string | false | undefined
  /** A time of day in place of a day. */
  time?: boolean
}

export const date = <R>(label: string, name: Name<R>, options?: FieldOptions<R> & DateOptions<R>): Field<R> =>
  own(DayField, label, name, { judge: judgeDay, ...options })

export interface Option {
  text: string
  /** Is written into the record in this type; what the record holds is compared as text. */
  value: string | number
}

/** Answers as pairs of value and text; a text alone is its own value. */
export const answers = (...all: (string | [value: Option['value'], text: string])[]): Option[] =>
  all.map((one) => (typeof one === 'string' ? { value: one, text: one } : { value: one[0], text: one[1] }))

/** A question with its few answers side by side; where it is clearable, a tap on the chosen one takes it back. */
export const choice = <R>(
  label: string,
  name: Name<R>,
  offered: PerRecord<R, Option[]>,
  options?: FieldOptions<R> & { clearable?: boolean },
): Field<R> => own(AnswersField, label, name, { judge: judgeAnswers, ...options, options: offered })

export interface PickOptions<R> {
  /** Where the record keeps the text of what was picked. */
  text?: Name<R>
  /** Why the option at this position can't be picked now; a refused pick leaves the field empty. */
  refuse?: (record: R, position: number) => string | false | undefined
  /** On such records an answer can't be changed; a field without one can always be answered. */
  locked?: Condition<R>
  /** What has to be chosen before there can be any options; a tap tells it. */
  first?: (record: R) => string | false
  /** What follows every pick, also that of the entry which the field shows. */
  picked?: (record: R) => unknown
}

/** One of a list that opens from below; the list is undefined until it has arrived. */
export const pick = <R>(
  label: string,
  name: Name<R>,
  offered: PerRecord<R, Option[] | undefined>,
  options?: FieldOptions<R> & PickOptions<R>,
): Field<R> => own(ListField, label, name, { judge: judgeList, ...options, options: offered })

/** An entry of a dictionary, named by its code; or of a level of one, which the page has asked for. */
export function entry<R>(
  label: string,
  name: Name<R>,
  dictionary: DictCode | ((record: R) => DictItem[]),
  options?: FieldOptions<R> & PickOptions<R>,
): Field<R> {
  return typeof dictionary === 'string'
    ? own(ListField, label, name, { judge: judgeList, ...options, dictionary })
    : pick(label, name, (record) => choicesOf(dictionary(record)), options)
}

export interface ChoiceOptions<R, K extends keyof Stored> {
  /** Where the page leaves the choice. */
  key: K
  /** Writes the choice into the record. */
  take: (record: R, chosen: Stored[K]) => unknown
}

/** What is chosen on another page, which this route or function opens. */
export const chosenOn = <R, K extends keyof Stored>(
  label: string,
  name: Name<R>,
  picker: Opener,
  options: FieldOptions<R> & ChoiceOptions<R, K>,
): Field<R> => own(ElsewhereField, label, name, { ...options, picker })

export type PhotoOptions = Partial<InstanceType<typeof PhotoGroup>['$props']>
export type VideoOptions = Partial<InstanceType<typeof VideoField>['$props']>

/** Photos, kept as their links joined with ",". `media` is what their `PhotoGroup` is told. */
export const photos = <R>(
  label: string,
  name: Name<R>,
  options?: FieldOptions<R> & { media?: PerRecord<R, PhotoOptions> },
): Field<R> => own(PhotosField, label, name, { judge: judgePhotos, media: {}, ...options })

/** Pictures that can only be looked at. A tap leafs through them, or through those of `preview`. */
export const pictures = <R>(
  label: string,
  links: (record: R) => string[],
  options?: Pick<FieldOptions<R>, 'when'> & { preview?: (record: R) => string[] | undefined },
): Field<R> => own(PicturesField, label, undefined, { ...options, links })

/** One video; a record may bring more, to be looked at. `time` is where the record keeps when it was taken. */
export const video = <R>(
  label: string,
  name: Name<R>,
  options?: FieldOptions<R> & { media?: PerRecord<R, VideoOptions>; time?: Name<R> },
): Field<R> => own(VideosField, label, name, { media: {}, ...options })

export interface DocumentOptions {
  /** What each document is called, when not 附件 with its number. */
  caption?: string
  /** Stands where there is none to read. */
  none?: string
}

/** PDF documents, kept as their links joined with ",". One that is uploaded takes the place of all. */
export const documents = <R>(
  label: string,
  name: Name<R>,
  options?: FieldOptions<R> & DocumentOptions,
): Field<R> => own(DocumentsField, label, name, options)

/** People as the choices of a field. */
export const byName = (people?: { id: string; name: string }[]): Option[] =>
  listOf(people).map(({ id, name }) => ({ value: id, text: name }))

export interface ItemOptions<R, Row> {
  /** Numbers count from 1. */
  caption: (row: Row, number: number) => string
  /** What the item demands, below its caption. */
  requirement?: (row: Row) => string | undefined
  /** Stands in red before the caption. */
  sign?: (row: Row) => string | undefined
  /** What is asked or shown of each: its verdict, its note, its photos. */
  fields: PerRecord<R, Field<Row>[]>
  shows?: (row: Row, record: R) => unknown
}

export interface RowOptions<R, Row> extends ItemOptions<R, Row> {
  add?: { text: string; row: (record: R) => Row; when?: Condition<R> }
  removable?: (row: Row, record: R) => unknown
}

/** The items of a checklist, each on a card of its own. */
export const checkItems = <R, Row extends object>(
  rowsOf: (record: R) => Row[] | undefined,
  options: FieldOptions<R> & ItemOptions<R, Row>,
): Field<R> => own(RowsField, '检查项', undefined, { ...options, rowsOf, apart: true })

/** Rows that are added and removed: problems, workers, materials. */
export const rows = <R, Row extends object>(
  name: Name<R>,
  options: FieldOptions<R> & RowOptions<R, Row>,
): Field<R> => own(RowsField, name, name, { ...options, rowsOf: (record: R) => record[name], apart: true })
