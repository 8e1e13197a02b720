import { shallowRef, toRaw } from 'vue'
import { tellUser } from '@/platform/dialogs'
import { topPage, type Page } from '@/platform/pages'
import { showToast } from './helper'
import { isChosen } from './util'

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
  /** The fields that it can't do without at present, in the record or in one of its rows: the form gives them a star. */
  needs?: (entered: T, row?: object) => string[]
}

/** What a check complains of. */
export interface Problem extends Manner {
  text: string
  /** The row or check item that it is about. */
  row?: object
  /** The marks of the captures that it is about: they hold a request up under whatever name it carries them. */
  marks?: string[]
}

interface Manner {
  /** The name of the field that comes into sight. */
  at?: string
  /** The text waits in a dialog until it has been read; a text here is the dialog's title. */
  dialog?: boolean | string
  /** Does what the phone can do about it, once its user has been told. A check itself only tells. */
  remedy?: () => unknown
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

/** What a field makes of its present value. */
export interface Judgement {
  /** Whether it shows an answer. */
  answered: boolean
  /** Why it would not take this value as an entry. */
  refusal?: string | false
}

/** A form that is open. It speaks for all of its fields, drawn or not. */
export interface OpenForm {
  page?: Page
  /** Undefined when the form has no such field in this record or row. */
  judge: (entered: object, name: string) => Judgement | undefined
  /** What its fields would not take as an entry, from top to bottom. */
  refusals: () => Problem[]
}

const forms = new Set<OpenForm>()

export function addForm(form: OpenForm): () => void {
  forms.add(form)
  return () => forms.delete(form)
}

function judge(entered: object, name: string): Judgement | undefined {
  for (const form of forms) {
    const judgement = form.judge(entered, name)
    if (judgement) return judgement
  }
  return undefined
}

/** A field that has to be filled in or chosen. It knows itself what an answer is; without it, anything but nothing. */
export function needed<T>(name: Name<T>, text: string, when: Condition<T> = () => true): Check<T> {
  function textOf(entered: T) {
    const { answered, refusal }: Judgement = judge(entered as object, name) ?? {
      answered: isChosen(entered[name]),
    }
    return refusal || (!answered && text)
  }
  return onlyIf(when, [needing([name], rule(textOf, { at: name }))])
}

/** A check that lets nothing pass without these fields. */
export function needing<T>(names: string[], { problem }: Check<T>): Check<T> {
  return { problem, needs: (_, row) => (row ? [] : names) }
}

/** Checks that count only for some records. */
export function onlyIf<T>(when: Condition<T>, checks: Check<T>[]): Check<T> {
  return {
    problem: (entered) => (when(entered) ? firstProblem(entered, checks) : undefined),
    needs: (entered, row) => (when(entered) ? neededFields(entered, checks, row) : []),
  }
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
    needs(entered, asked) {
      const rows = asked ? rowsOf(entered) : []
      const index = rows.indexOf(asked as Row)
      return index < 0 ? [] : neededFields(rows[index], checksOf(rows[index], index + 1, entered))
    },
  }
}

export const neededFields = <T>(entered: T, checks: Check<T>[], row?: object): string[] =>
  checks.flatMap(({ needs }) => needs?.(entered, row) ?? [])

export function firstProblem<T>(entered: T, checks: Check<T>[]): Problem | undefined {
  for (const { problem } of checks) {
    const found = problem(entered)
    if (found) return found
  }
  return undefined
}

/** What was complained of last, and where: a toast is gone before it has been read, this stays. */
export const complaint = shallowRef<Complaint>()

interface Complaint {
  text: string
  page?: Page
  at?: string
  row?: object
  /** False once the check has nothing against it any more, as when something has been measured anew. */
  stands: () => boolean
}

/** What the fields of the page on top refuse, whether a check names them or not. */
function firstRefusal(carried?: () => object): Problem | undefined {
  const refusals = [...forms].flatMap(({ page, refusals }) =>
    page?.id === topPage.value?.id ? refusals() : [],
  )
  if (!refusals.length || !carried) return refusals[0]
  // The name may stand in a JSON text within the request, as those of a checklist do. Without one, it is about the page.
  const sent = JSON.stringify(carried())
  const isSent = ({ at, marks = [] }: Problem) =>
    !at || new RegExp(`"${at}\\\\*":`).test(sent) || marks.some((mark) => sent.includes(mark))
  return refusals.find(isSent)
}

/**
 * Whether all checks are passed, and no field objects. If not, the user is told, and the place comes into sight.
 * Where `carried` gives what will be sent, a field objects only if it is part of that.
 */
export function passes<T>(entered: T, checks: Check<T>[], carried?: () => object): boolean {
  const objection = firstProblem(entered, checks)
  const problem = objection ?? firstRefusal(carried)
  const stands = () => !objection || checks.some((one) => one.problem(entered)?.text === objection.text)
  complaint.value = problem && { ...problem, page: topPage.value, row: toRaw(problem.row), stands }
  if (!problem) return true
  const { text, dialog } = problem
  if (dialog) void tellUser(text, dialog === true ? {} : { title: dialog })
  else showToast(text)
  problem.remedy?.()
  return false
}
