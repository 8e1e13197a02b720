import { toValue, type MaybeRefOrGetter } from 'vue'
import { stayDuring, topPage, type Page } from '@/platform/pages'
import { showToast } from './helper'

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
 * answers false, can be repeated. While a photo or video is on its way, nothing is sent that would lack it. The outcome tells
 * whether this very send went through.
 */
export function sendOnce(
  busyText: MaybeRefOrGetter<string> = '',
): (send: () => Promise<boolean | void>) => Promise<boolean> {
  let taken = false
  return async (send) => {
    const isAwaiting = awaiting.includes(topPage.value)
    if (isAwaiting) showToast('照片或视频正在上传，请稍候再提交')
    else if (taken && busyText) showToast(toValue(busyText))
    if (isAwaiting || taken) return false
    taken = true
    try {
      taken = (await stayDuring(send)) !== false
      return taken
    } catch (error) {
      taken = false
      throw error
    }
  }
}
