import { stayDuring, topPage, type Page } from '@/platform/pages'
import { showToast } from './helper'

/** A check of what was entered: when it fails, its text tells the user what is missing. */
export type Check<T> = [fails: (entered: T) => unknown, text: string]

/** The text of the first check that fails, in the order in which they stand. */
export function firstProblem<T>(entered: T, checks: Check<T>[]): string | undefined {
  return checks.find(([fails]) => fails(entered))?.[1]
}

/** Tells what is missing, and brings the first required field that is empty to the top, clear of the keyboard. */
export function showProblem(problem: string): void {
  showToast(problem)
  const gaps = document.querySelectorAll<HTMLElement>('.van-field__label--required + * :placeholder-shown')
  const first = Array.from(gaps).find(({ offsetParent }) => offsetParent)
  first?.closest('.van-field')?.scrollIntoView({ block: 'start', behavior: 'smooth' })
}

/** The pages that a photo or video is on its way to, once for each. */
const awaiting: (Page | undefined)[] = []

/** Holds back what the page on top would send while this runs: it brings a photo or video that the form would lack. */
export async function holdSends(bring: () => Promise<void>): Promise<void> {
  const page = topPage.value
  awaiting.push(page)
  try {
    await bring()
  } finally {
    awaiting.splice(awaiting.indexOf(page), 1)
  }
}

/**
 * Lets something be sent once: it holds while the request runs and after it has succeeded. A send that failed, or that
 * answers false, can be repeated. While a photo or video is on its way, nothing is sent that would lack it.
 */
export function sendOnce(busyText = ''): (send: () => Promise<boolean | void>) => Promise<void> {
  let taken = false
  return async (send) => {
    if (awaiting.includes(topPage.value)) return showToast('照片或视频正在上传，请稍候再提交')
    if (taken) return busyText ? showToast(busyText) : undefined
    taken = true
    try {
      taken = (await stayDuring(send)) !== false
    } catch (error) {
      taken = false
      throw error
    }
  }
}
