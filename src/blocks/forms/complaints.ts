import { computed, inject, provide, toRaw, watch, type ComputedRef, type InjectionKey, type Ref } from 'vue'
import { complaint } from '@/common/checks'
import { usePage } from '@/platform/pages'

const rowKey: InjectionKey<object> = Symbol('row')

/** The fields inside this component are those of a row. */
export const provideRow = (row: object) => provide(rowKey, toRaw(row))

export const useRow = () => inject(rowKey, undefined)

/** What a check has complained of at this place. It comes into sight, and says so until that is mended. */
export function useMark(
  element: Readonly<Ref<HTMLElement | null>>,
  place: { name: () => string | undefined; value: () => unknown; row?: object },
): ComputedRef<string | undefined> {
  const page = usePage()
  const row = place.row ? toRaw(place.row) : useRow()
  const mark = computed(() => {
    const { value } = complaint
    const isHere = value?.page?.id === page.id && value.row === row && value.at === place.name()
    return isHere && (place.row || value.at) && value.stands() ? value : undefined
  })

  watch(
    [mark, element],
    ([marked], _, onCleanup) => {
      if (!marked || !element.value) return
      element.value.scrollIntoView({ block: 'center' })
      onCleanup(watch(place.value, () => (complaint.value = undefined), { deep: true }))
    },
    { flush: 'post' },
  )
  return computed(() => mark.value?.text)
}
