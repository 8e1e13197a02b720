import { toValue, type MaybeRefOrGetter } from 'vue'
import { stayDuring, topPage } from '@/platform/pages'
import { showToast } from './helper'

/** Checks, asks or sends something. The way ends where one answers false. */
export type Step = () => unknown

/**
 * The way from the tap to the answer, which is taken once:
 *
 *     const once = sendOnce('数据正在提交，请勿重复提交！')
 *     const submit = () =>
 *       once(
 *         () => passes(record, checks),
 *         () => askUser('确定提交吗？'),
 *         () => request(path, record, 'POST', true).then(leave),
 *       )
 *
 * The page is held from the first step to the last, and one that has gone all the same asks and sends nothing more.
 * The guard holds after a success, too; a way that has failed or ended early can be taken again. The outcome tells
 * whether this very tap has gone all the way. What an answer means that gets lost stands in `lost-answer`.
 */
export function sendOnce(busyText: MaybeRefOrGetter<string> = ''): (...steps: Step[]) => Promise<boolean> {
  let taken = false
  return async (...steps) => {
    if (taken && busyText) showToast(toValue(busyText))
    if (taken) return false
    taken = true
    try {
      taken = await stayDuring(() => goThrough(steps))
      return taken
    } catch (error) {
      taken = false
      throw error
    }
  }
}

async function goThrough(steps: Step[]): Promise<boolean> {
  const page = topPage.value
  for (const step of steps) if (topPage.value !== page || (await step()) === false) return false
  return true
}
