import type { FieldOptions, PerRecord } from '@/blocks/forms/field'
import {
  answers,
  checkItems,
  choice,
  given,
  heading,
  longText,
  photos,
  type Field,
} from '@/blocks/forms/fields'
import { flightPhotos } from './photos'
import { itemsOf, type FlightItem, type FlightRecord, type FlightTask } from './record'

/** What the pages of a check on site and those of a remote one have in common. */

export const fromTask = <R extends FlightRecord>(label: string, name: keyof FlightTask): Field<R> =>
  given(label, ({ flightTaskVO }) => flightTaskVO?.[name])

/** The pages differ in where they take the task's name from, and in what they call its code. */
export const taskFields = <R extends FlightRecord>(name: Field<R>, codeLabel = '任务编号'): Field<R>[] => [
  heading('站址任务数据'),
  name,
  fromTask(codeLabel, 'taskCode'),
  fromTask('地市', 'cityName'),
  fromTask('区县', 'areaName'),
  fromTask('任务开始日期', 'beginDate'),
  fromTask('任务结束日期', 'endDate'),
  fromTask('计划组长', 'planGroupLeaderName'),
  fromTask('计划组员', 'groupMemberName'),
  fromTask('远程稽核组长', 'remoteAuditLeaderName'),
  fromTask('片区长', 'areaDirectorName'),
]

/** For a field that an earlier step has filled in. */
export const readOnly: FieldOptions<unknown> = { editable: () => false }

export const verdict = (label: string, options?: FieldOptions<FlightItem>): Field<FlightItem> =>
  choice(label, 'checkResult', answers('合格', '不合格'), { clearable: true, ...options })

export const proof = (options: FieldOptions<FlightItem>): Field<FlightItem>[] => [
  photos('检查照片', 'rectifyImgBeore', { media: flightPhotos, ...options }),
  longText('检查描述', 'rectifyImgBeoreRemark', options),
]

/** The items of a record under the names that this function gives each. */
export const itemsNamed =
  (nameOf: (item: FlightItem) => string) =>
  <R extends FlightRecord>(
    fields: PerRecord<R, Field<FlightItem>[]>,
    shows?: (item: FlightItem) => boolean,
  ): Field<R> =>
    checkItems<R, FlightItem>(itemsOf, {
      caption: (item, number) => `${number}.${nameOf(item)}`,
      requirement: ({ checkContent }) => checkContent && `(${checkContent})`,
      fields,
      shows,
    })
