import type { FieldOptions, Name } from '@/blocks/forms/field'
import { own, type Field } from '@/blocks/forms/fields'
import IdNumberField from './IdNumberField.vue'
import type { IdCard } from './read-id-card'

/** An ID number, typed or read off the card; `takes` says what of a card that was read goes into the record. */
export const idNumber = <R>(
  label: string,
  name: Name<R>,
  options: FieldOptions<R> & { takes: (card: IdCard, record: R) => Partial<NoInfer<R>> },
): Field<R> => own(IdNumberField, label, name, options)
