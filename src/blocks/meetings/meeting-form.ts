import type { Name } from '@/blocks/forms/field'
import type { Field } from '@/blocks/forms/fields'
import type { Participants } from '@/blocks/pickers/participants'
import { useWrittenPosition } from '@/blocks/position/stamp'
import { isChosen, isRecord } from '@/common/util'
import { keysOf, type Meeting } from './context'
import type { CheckRecord } from './room-form'
import type { HeldMeeting } from './use-meeting'

/** The record of a meeting's check: its creator fills it in before the start, and everybody in the room reads it. */
export interface MeetingForm extends CheckRecord, Participants {}

/** The form of a meeting that has not started. All of its fields travel, filled or not. */
export function emptyForm<Form extends MeetingForm>(
  ids: Meeting,
  fields: Field<Form>[],
  known: Partial<Form>,
): Form {
  const empty = Object.fromEntries(fields.flatMap(({ name }) => (name ? [[name, '']] : [])))
  return { ...empty, ...keysOf(ids), joinUsersName: '', ...known } as unknown as Form
}

/** The form of a kind that can end without having been held: the platform then has none, and it shows empty. */
export async function formOrEmpty<Form>(
  { ids, stage }: HeldMeeting<Form>,
  requestForm: (ids: Meeting) => Promise<Form | null>,
  empty: Form,
): Promise<Form | undefined> {
  if (stage === 'new') return empty
  const form = await requestForm(ids)
  if (isRecord(form)) return form
  return stage === 'ended' ? empty : undefined
}

/**
 * Until the meeting starts, the form says where the user stands, and it isn't started without that. `moved` follows each
 * time that this is written.
 */
export function followPosition<Form extends object>(
  meeting: HeldMeeting<Form>,
  fields: [latitude: Name<Form>, longitude: Name<Form>],
  moved?: (form: Form) => unknown,
): void {
  /** What the phone has told are numbers. */
  const isTyped = () =>
    fields.every((name) => isChosen(meeting.record?.[name]) && typeof meeting.record?.[name] === 'string')
  useWrittenPosition(meeting, {
    fields,
    moved,
    when: () => meeting.stage === 'new',
    neededBy: () => meeting,
    told: () => !isTyped(),
  })
}
