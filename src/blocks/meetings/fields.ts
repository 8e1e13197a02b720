import type { FieldOptions } from '@/blocks/forms/field'
import { own, type Field } from '@/blocks/forms/fields'
import type { Participants } from '@/blocks/pickers/participants'
import ParticipantsField from './ParticipantsField.vue'

/** The people of a meeting, chosen on a page of their own. Where they are `typed`, names can be written as well. */
export const participants = <R extends Partial<Participants>>(
  label = '参会人员：',
  options?: FieldOptions<R> & { typed?: boolean },
): Field<R> => own(ParticipantsField, label, 'joinUsers', { hint: '请选择参会人员', ...options })
