import { now } from '@/platform/clock'

/** Dates as the platform writes them, in the phone's own time zone. */

type DateValue = Date | number | string

const two = (number: number) => String(number).padStart(2, '0')

/** Reads a date, milliseconds, or a text such as "2024-03-07 09:05:03". */
function toDate(value: DateValue): Date {
  return new Date(typeof value === 'string' ? value.replaceAll('-', '/') : value)
}

function dayText(date: Date): string {
  return `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`
}

function minuteText(date: Date): string {
  return `${dayText(date)} ${two(date.getHours())}:${two(date.getMinutes())}`
}

export const dateUtils = {
  /** YYYY-MM-DD */
  parseStringByDay: (value: DateValue) => dayText(toDate(value)),
  /** YYYY-MM-DD HH:MM */
  parseString: (value: DateValue) => minuteText(toDate(value)),
  /** YYYY-MM-DD HH:MM:SS */
  parseStringBySecond: (value: DateValue) => {
    const date = toDate(value)
    return `${minuteText(date)}:${two(date.getSeconds())}`
  },
  /** The whole days from one date text to another. */
  getDiffDays: (from: string, to: string) =>
    Math.trunc((toDate(to).getTime() - toDate(from).getTime()) / 86_400_000),
}

/** The current moment: YYYY-MM-DD HH:MM:SS */
export const getNowDate = () => dateUtils.parseStringBySecond(now())

/** Today: YYYY-MM-DD */
export const getToday = () => dayText(now())
/** Part of what this layer offers: it stays, though no page uses it. */
export const getNowFormatDate = getToday

/** Today in the year that a date picker starts or ends with, or today itself. */
export function getDate(kind?: 'start' | 'end'): string {
  const [year, ...rest] = getToday().split('-')
  const shift = { start: -60, end: 2, none: 0 }[kind ?? 'none']
  return [Number(year) + shift, ...rest].join('-')
}

/** Shortens the named time fields of the records to the minute, in place. */
export function setTime<T extends object>(records: T[], fields: (keyof T)[]): T[] {
  for (const record of records) {
    for (const field of fields) {
      const value = record[field] as DateValue
      const date = value ? toDate(value) : undefined
      const text = date && Number.isNaN(date.getTime()) ? String(value) : date ? minuteText(date) : ''
      record[field] = text as T[keyof T]
    }
  }
  return records
}
