import { toValue, type MaybeRefOrGetter } from 'vue'
import { stayDuring } from '@/platform/pages'
import { showToast } from './helper'

/**
 * Lets something be sent once: it holds while the request runs and after it has succeeded. A send that failed, or that
 * answers false, can be repeated. The outcome tells whether this very send went through.
 */
export function sendOnce(
  busyText: MaybeRefOrGetter<string> = '',
): (send: () => Promise<boolean | void>) => Promise<boolean> {
  let taken = false
  return async (send) => {
    if (taken && busyText) showToast(toValue(busyText))
    if (taken) return false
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
