import { computed, inject, provide, toRaw, watch, type ComputedRef, type InjectionKey, type Ref } from 'vue'
import { complaint } from '@/common/checks'
import { usePage } from '@/platform/pages'

const rowKey: InjectionKey<object> = Symbol('row')

/** The fields inside this component are those of a row. */
export const provideRow = (row: object) => provide(rowKey, toRaw(row))

export const useRow = () => inject(rowKey, undefined)

/** What came into sight last. What it says may come and go with a measurement, when its user is elsewhere on the page. */
let sighted: object | undefined

/** What a check has complained of at this place. It comes into sight once, and says so until that is mended. */
export function useMark(
  element: Readonly<Ref<HTMLElement | null>>,
  place: { name: () => string | undefined; value: () => unknown; row?: object },
): ComputedRef<string | undefined> {
  const page = usePage()
  const row = place.row ? toRaw(place.row) : useRow()
  const refused = computed(() => {
    const { value } = complaint
    const isHere = value?.page?.id === page.id && value.row === row && value.at === place.name()
    return isHere && (place.row || value.at) ? value : undefined
  })

  watch(
    [refused, element],
    ([refusal], _, onCleanup) => {
      if (!refusal || !element.value) return
      if (refusal !== sighted) element.value.scrollIntoView({ block: 'center' })
      sighted = refusal
      onCleanup(watch(place.value, () => (complaint.value = undefined), { deep: true }))
    },
    { flush: 'post' },
  )
  return computed(() => (refused.value?.stands() ? refused.value.text : undefined))
}
