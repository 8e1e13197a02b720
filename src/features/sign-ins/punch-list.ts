import { ref, watch } from 'vue'
import type { Checklist } from '@/blocks/forms/checklist'
import type { Condition } from '@/blocks/forms/field'
import { own, type Field } from '@/blocks/forms/fields'
import type { Loaded } from '@/blocks/records'
import { latest, request, RequestFailure } from '@/common/helper'
import { listOf } from '@/common/util'
import { onShow } from '@/platform/pages'
import { takeList } from './checklist'
import ListAwaited from './ListAwaited.vue'
import { isRetyped, type CheckItem, type SignIn } from './sign-in'

/** The checklist that belongs to a sign-in as it stands; undefined when the platform has none. */
export type AskList = (signIn: SignIn) => Promise<Checklist<CheckItem> | undefined>

export async function requestPunchList(path: string, query: object): ReturnType<AskList> {
  const filled = Object.fromEntries(Object.entries(query).map(([name, value]) => [name, value ?? '']))
  const items = await request<CheckItem[] | null>(path, filled)
  return Array.isArray(items) ? { items: listOf(items) } : undefined
}

export interface Retry {
  failed: () => boolean
  retry: () => unknown
}

interface PunchList {
  /** The type or the mode has changed: until their list is there, nothing can be sent. */
  renew: (signIn: SignIn) => Promise<void>
  /** Stands above the items while they are awaited. */
  notice: Field<SignIn>
}

/**
 * Keeps the checklist of a sign-in in step with its type and mode, also with those that a draft brings back, while its
 * signer fills it in. Whoever judges it sees the list that was handed in, or none.
 */
export function usePunchList(source: Loaded<SignIn>, isFilledIn: Condition<SignIn>, ask: AskList): PunchList {
  const newest = latest()
  const failed = ref(false)
  const isAwaited = (signIn: SignIn) =>
    isFilledIn(signIn) && (signIn.sheet.outdated || !signIn.sheet.checklist)
  const catchUp = () => source.record && renew(source.record)

  /** The page has asked for a list, and so no longer shows the one that its record came with. */
  let hasAsked = false

  watch(
    () => source.record,
    (signIn) =>
      signIn && isFilledIn(signIn) && (hasAsked || isAwaited(signIn) || isRetyped(signIn)) && renew(signIn),
  )
  onShow(() => failed.value && catchUp())

  async function renew(signIn: SignIn) {
    hasAsked = true
    source.preset(({ sheet }) => (sheet.outdated = true))
    failed.value = false
    try {
      const list = await newest(ask(signIn))
      if (list) source.preset((arrived) => takeList(arrived, list))
      else failed.value = true
    } catch (error) {
      if (!(error instanceof RequestFailure)) throw error
      if (error.kind !== 'overtaken') failed.value = true
    }
  }

  const notice = own<SignIn, Retry>(ListAwaited, '检查项加载', undefined, {
    apart: true,
    when: isAwaited,
    failed: () => failed.value,
    retry: catchUp,
  })
  return { renew, notice }
}
