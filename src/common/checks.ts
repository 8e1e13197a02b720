import { shallowRef, toRaw } from 'vue'
import { tellUser } from '@/platform/dialogs'
import { topPage, type Page } from '@/platform/pages'
import { showToast } from './helper'
import { isAnswered, isChosen } from './util'

/**
 * What is checked before something is sent: a list, run until the first that fails.
 *
 *     const checks: Check<Diary>[] = [
 *       needed('weather', '请选择天气'),
 *       check(({ end, start }) => end < start, '结束时间不能早于开始时间', { at: 'end' }),
 *       eachRow(({ problems }) => problems, (_, number) => [needed('title', `请填写第${number}条问题的标题`)]),
 *     ]
 *     if (!passes(diary, checks)) return
 */
export interface Check<T> {
  problem: (entered: T) => Problem | undefined
  /** The field that it can't do without, which the form marks with a star. */
  needs?: string
}

/** What a check complains of. */
export interface Problem extends Manner {
  text: string
  /** The row or check item that it is about. */
  row?: object
}

interface Manner {
  /** The name of the field that comes into sight. */
  at?: string
  /** The text waits in a dialog until it has been read; a text here is the dialog's title. */
  dialog?: boolean | string
}

type Condition<T> = (entered: T) => unknown
type Name<T> = keyof NoInfer<T> & string

export function check<T>(
  fails: Condition<T>,
  text: string | ((entered: T) => string),
  manner?: Manner,
): Check<T> {
  const textOf = (entered: T) => (typeof text === 'string' ? text : text(entered))
  return { problem: (entered) => (fails(entered) ? { ...manner, text: textOf(entered) } : undefined) }
}

/** A check by a rule that tells by itself what is wrong. */
export function rule<T>(textOf: (entered: T) => string | false | undefined, manner?: Manner): Check<T> {
  return check(textOf, (entered) => textOf(entered) || '', manner)
}

const filled =
  (isThere: (value: unknown) => boolean) =>
  <T>(name: Name<T>, text: string, when: Condition<T> = () => true): Check<T> => ({
    ...check((entered: T) => when(entered) && !isThere(entered[name]), text, { at: name }),
    needs: name,
  })

/** A field that has to be filled in. */
export const needed = filled(isAnswered)
/** A person or a verdict that has to be chosen. */
export const picked = filled(isChosen)

/** Checks that count only for some records. */
export function onlyIf<T>(when: Condition<T>, checks: Check<T>[]): Check<T> {
  return { problem: (entered) => (when(entered) ? firstProblem(entered, checks) : undefined) }
}

/** Goes through rows or check items one after the other; their numbers count from 1. */
export function eachRow<T, Row extends object>(
  rowsOf: (entered: T) => Row[],
  checksOf: (row: Row, number: number, entered: T) => Check<NoInfer<Row>>[],
): Check<T> {
  return {
    problem(entered) {
      for (const [index, row] of rowsOf(entered).entries()) {
        const problem = firstProblem(row, checksOf(row, index + 1, entered))
        if (problem) return { row, ...problem }
      }
      return undefined
    },
  }
}

export function firstProblem<T>(entered: T, checks: Check<T>[]): Problem | undefined {
  for (const { problem } of checks) {
    const found = problem(entered)
    if (found) return found
  }
  return undefined
}

/** The place that was complained of last: a toast is gone before it has been read, the mark stays. */
export const complaint = shallowRef<{ page?: Page; at?: string; row?: object }>()

/** Whether all checks are passed. If not, the user is told, and the place comes into sight. */
export function passes<T>(entered: T, checks: Check<T>[]): boolean {
  const problem = firstProblem(entered, checks)
  complaint.value = problem && { page: topPage.value, at: problem.at, row: toRaw(problem.row) }
  if (!problem) return true
  const { text, dialog } = problem
  if (dialog) void tellUser(text, dialog === true ? {} : { title: dialog })
  else showToast(text)
  return false
}
