import type { FieldOptions } from '@/blocks/forms/field'
import { own, type Field } from '@/blocks/forms/fields'
import type { Participants } from '@/blocks/pickers/participants'
import ParticipantsField from './ParticipantsField.vue'

/** How the people of a meeting are asked for. */
export interface ParticipantsOptions {
  /** Names can be written as well. */
  typed?: boolean
  /** The meeting ends when they agree, and so doesn't offer its creator, who has no way to give an opinion. */
  agreeing?: boolean
}

/** The people of a meeting, chosen on a page of their own. */
export const participants = <R extends Partial<Participants>>(
  label = '参会人员：',
  options?: FieldOptions<R> & ParticipantsOptions,
): Field<R> => own(ParticipantsField, label, 'joinUsers', { hint: '请选择参会人员', ...options })
