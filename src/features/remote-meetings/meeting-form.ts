import { watch } from 'vue'
import type { Field } from '@/blocks/forms/fields'
import { keysOf, type Meeting } from '@/blocks/meetings/context'
import type { MeetingRow } from '@/blocks/meetings/lists'
import type { CheckRecord } from '@/blocks/meetings/room-form'
import { requestMeeting } from '@/blocks/meetings/steps'
import type { HeldMeeting } from '@/blocks/meetings/use-meeting'
import type { Participants } from '@/blocks/pickers/participants'
import { useNeededPosition } from '@/blocks/position'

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

/** The meeting can have ended since its list was loaded. */
export function followStatus<Form>(meeting: HeldMeeting<Form>): void {
  watch(
    () => meeting.record,
    async (record) => {
      if (!record || meeting.stage === 'new') return
      meeting.reach((await requestMeeting<MeetingRow>({ id: meeting.ids.videoOnlineId }))?.status)
    },
  )
}

/** Until the meeting starts, the form says where the user stands. */
export function followPosition<Form extends object>(meeting: HeldMeeting<Form>): void {
  const position = useNeededPosition(meeting.hasEntries)
  watch([() => meeting.record, () => position.latitude], () => {
    const place = { latitude: String(position.latitude), longitude: String(position.longitude) }
    if (meeting.stage === 'new') meeting.preset((form) => Object.assign(form, place))
  })
}
