import { computed, shallowRef, watch } from 'vue'
import { isEmptied } from '@/common/filled'
import { addressOf } from '@/common/map-service'
import type { Place } from '@/platform/location'
import { useSeen } from '@/platform/pages'
import { isElsewhere, type Point } from './distance'

/** A record that says where its user is. */
export interface Source<R> {
  readonly record?: R
  preset: (fill: (record: R) => unknown) => void
}

type Addressed = Point & { address?: string }

/**
 * Keeps the address of a record that of a place; what was typed stands, and who has emptied it has it empty. While the
 * page is seen and the address is missing the map service is asked for it, one question at a time: at once, at the next
 * place, and every 30 seconds. Who taps for it needn't wait: `ask`.
 */
export function useAddress<R extends object>(source: Source<R>, placeOf: () => Place | undefined) {
  const seen = useSeen()
  /** An address with its place. No phone tells one without a place: that was typed, and holds anywhere. */
  const known = shallowRef<Addressed>({})
  const shown = () => (source.record as Addressed | undefined)?.address
  /** Who has emptied the field types another address, or wants none. */
  const isUnwanted = () => !shown() && !!source.record && isEmptied(source.record, 'address')
  const address = computed(() => {
    const place = placeOf()
    return place && ((!isUnwanted() && !isElsewhere(known.value, place) && known.value.address) || '')
  })
  const isMissing = () => !address.value && !shown() && !isUnwanted()
  const placeInQuestion = () => (seen.value && isMissing() ? placeOf() : undefined)
  let askedFor: Place | undefined
  let isAsking = false
  let pause: ReturnType<typeof setTimeout> | undefined

  watch(
    () => source.record,
    // As it came: a draft may have laid a typed one over that.
    () => source.preset((arrived) => (known.value = { ...arrived })),
    { immediate: true, flush: 'sync' },
  )
  watch(address, (text) => {
    if (text !== undefined) source.preset((arrived) => Object.assign(arrived, { address: text }))
  })
  watch(placeInQuestion, (place, before) => place && (!before || isElsewhere(askedFor!, place)) && ask(), {
    immediate: true,
  })

  async function ask(): Promise<void> {
    clearTimeout(pause)
    const place = placeInQuestion()
    if (!place || isAsking) return
    isAsking = true
    askedFor = place
    const text = await addressOf(place)
    isAsking = false
    if (text) known.value = { ...place, address: text }
    const hasMoved = isElsewhere(place, placeInQuestion() ?? place)
    pause = setTimeout(ask, hasMoved ? 0 : 30_000)
  }

  return { address, ask }
}
