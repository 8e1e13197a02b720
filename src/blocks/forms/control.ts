import { onScopeDispose, toRaw } from 'vue'
import type { Place } from '@/blocks/media/form-captures'
import { addControl, type Judgement } from '@/common/checks'
import { isChosen, same } from '@/common/util'
import { usePage } from '@/platform/pages'
import type { FieldProps } from './field'
import { useRow } from './marks'
import { refusalOf } from './place'

/**
 * Lets a field judge its value when the form is sent, wherever that came from: what it would refuse as an entry, it
 * refuses from a draft and from the platform too.
 */
export function useControl<R extends object>(
  props: FieldProps<R>,
  judge: () => Judgement,
  place?: () => Place,
): void {
  const remove = addControl({
    page: usePage(),
    row: useRow(),
    record: () => toRaw(props.record),
    name: () => props.field.name,
    judge() {
      const { answered, refusal } = judge()
      // A capture may wait in a field that is only read here, when another page shows the same form.
      return { answered, refusal: (place && refusalOf(place())) || (!props.readonly && refusal) }
    },
  })
  onScopeDispose(remove)
}

/** Whether a choice has been made. Until its options have arrived, that is any value but those that stand for nothing. */
export const isOffered = (value: unknown, options?: { value: unknown }[]): boolean =>
  options ? options.some((option) => same(option.value, value)) : isChosen(value) && !same(value, 0)

/** The caption of a field as it stands in a sentence. */
export const nameOf = ({ label }: { label: string }) => label.replace(/[:：]$/, '')
