import { computed, inject, provide, type InjectionKey } from 'vue'
import { neededFields, type Check } from '@/common/checks'

const neededOfRow: InjectionKey<(row: object) => string[]> = Symbol('needed of a row')

/** Tells which fields the checks of the form can't do without in a row. */
export const useNeeds = () => inject(neededOfRow, () => [])

/** Tells whether a field has a star. A form's checks also speak for the rows that stand in it. */
export function useStars<R extends object>(form: {
  record: R
  checks?: Check<R>[]
}): (name?: string) => boolean {
  const outer = inject(neededOfRow, undefined)
  provide(neededOfRow, (row) => neededFields(form.record, form.checks ?? [], row))
  // As one text, so that only a row whose stars have changed is drawn again.
  const names = computed(() =>
    (form.checks ? neededFields(form.record, form.checks) : (outer?.(form.record) ?? [])).join(),
  )
  const needed = computed(() => new Set(names.value.split(',')))
  return (name) => !!name && needed.value.has(name)
}
