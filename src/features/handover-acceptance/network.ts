import { shallowRef, watch, watchEffect, type ShallowRef } from 'vue'
import type { Loaded } from '@/blocks/records'
import { doWithout, request } from '@/common/helper'
import { isRecord, same } from '@/common/util'
import { useSeen } from '@/platform/pages'
import { api, type Handover } from './handover'

/** What the network management knows of a site that it has to accept too. */
export interface Network {
  /** By its own labels. */
  data: Readonly<ShallowRef<Record<string, unknown> | undefined>>
  /** Asks for it, unless it is there: a step of the tap that sends the record. */
  ask: () => Promise<void>
}

/**
 * It is asked as soon as the record is there. On a page that sends the record, and so gives its `preset`, it knows the
 * scale of the design best.
 */
export function useNetwork(
  handover: () => Handover | undefined,
  preset?: Loaded<Handover>['preset'],
): Network {
  const data = shallowRef<Record<string, unknown>>()
  const seen = useSeen()

  watch([handover, seen], () => seen.value && ask(), { immediate: true })
  // The record may arrive again without it.
  watchEffect(writeScale)

  async function ask() {
    const { acceptRequir, projectCode } = handover() ?? {}
    if (data.value || !same(acceptRequir, 2)) return
    const answer = request<Record<string, unknown> | null>(`${api}getAcceptRequir`, { PMSXMBM: projectCode })
    const known = await answer.then((told) => (isRecord(told) ? told : {}), doWithout)
    // An earlier question may be answered last, and with nothing.
    data.value ??= known
    // What waits for it may send at once.
    writeScale()
  }

  function writeScale() {
    const record = handover()
    if (!record || !isRecord(data.value)) return
    const scale = String(data.value.设计规模 ?? '')
    if (!same(scale, record.repairContent)) preset?.((it) => (it.repairContent = scale))
  }

  return { data, ask }
}
