import { request } from '@/common/helper'
import type { RecordRow } from '@/components/record-rows'
import type { Position } from '@/blocks/position'
import type { Meeting } from './context'

/** The record of a meeting's check: its creator fills it in, and everybody in the room reads it. */
export interface MeetingForm {
  id?: string
  /** Ids of the participants, joined with ",", and their names. */
  joinUsers: string
  joinUsersName: string
  /** Who called the meeting; a record that comes from the platform says so. */
  createUser?: string
}

/** One line of the page on which the form is filled in. */
export interface FormField<Form> {
  label: string
  field: keyof Form & string
  /** Stands above this line and those that follow. */
  heading?: string
  placeholder?: string
  /** Tells the user that the meeting can't start without it. */
  missing?: string
  /** How it is filled in, when not with a short text. Names are participants whose names can be typed as well. */
  as?: 'fixed' | 'number' | 'address' | 'long' | 'date' | 'participants' | 'names'
  /** How many lines a long text is offered: two when it doesn't say. */
  lines?: number
  /** What follows from an input here. */
  changed?: (form: Form) => void
}

/** What the steps of a kind work with. */
export interface MeetingPage<Form> {
  /** The page's own meeting, whatever else has been opened since. */
  meeting: Meeting
  form: Form
  /** Goes back after this many milliseconds. */
  leave: (after: number) => void
}

/**
 * A kind of meeting, as the pages that hold it need to know it. Where kinds differ in a step, each brings a short
 * function of its own.
 */
export interface MeetingKind<Form extends MeetingForm> {
  /** The title of its page, when that is not the title of the meeting. */
  title?: string
  fields: FormField<Form>[]
  /** What stands in a new form. */
  prefill: (meeting: Meeting) => Partial<Form>
  /** Fetches what else the form needs, each time its page is shown. */
  prepare?: (page: MeetingPage<Form>) => Promise<void>
  /** Takes over where the phone is. Such a page can't be used without a position. */
  locate?: (form: Form, position: Position) => void
  /** Pictures of the road that the check takes, one for each status of the meeting. */
  pictures?: string[]

  /** The path that starts the meeting, and what to tell when it answers with nothing. */
  start: string
  notStarted: string
  /** After the start its page shows the record as the platform keeps it, no longer what was entered. */
  reloadsAfterStart?: boolean
  /** The route of its room, when that is not the usual one with a form. */
  room?: string
  /** Goes on without a meeting; false when the user declined. */
  skip?: (page: MeetingPage<Form>) => Promise<boolean | void>
  /** Ends the meeting; false when the user declined. */
  close: (page: MeetingPage<Form>) => Promise<boolean | void>
  /** Tells somebody who ends the meeting a second time. */
  closing?: string
  /** The meeting can be ended before it has started. */
  endsEarly?: boolean

  /** The path of the record, and what names it there. */
  record: string
  keys: ('projectId' | 'checkType' | 'roomNum' | 'videoOnlineId')[]
  /** With the record its page asks whether the meeting still runs. */
  asksStatus?: boolean
  /** The record as everybody reads it over the video. */
  rows: RecordRow<Form>[]
  /**
   * Where the check goes that its creator completes over the video. Before, its answers are written into the record, or
   * the user is told what is missing.
   */
  submit?: { path: string; complete: (record: Form) => string | undefined }
}

/** What names the record of a meeting, and every opinion on it. */
export function keysOf<Form extends MeetingForm>({ keys }: MeetingKind<Form>, meeting: Meeting) {
  return Object.fromEntries(keys.map((key) => [key, meeting[key]]))
}

/** The record that the platform keeps of a meeting, or null before the meeting has started. */
export function requestRecord<Form extends MeetingForm>(
  kind: MeetingKind<Form>,
  meeting: Meeting,
): Promise<Form | null> {
  return request(kind.record, keysOf(kind, meeting))
}
