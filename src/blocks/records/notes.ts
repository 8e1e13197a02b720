import { toRaw } from 'vue'
import type { MediaRecord } from '@/blocks/media/records'

/** A photo or video that waits for its link. */
export interface Capture {
  media: MediaRecord
  /** The field that takes the link, and the one that takes the time of the capture. */
  field: string
  time?: string
}

/** What a draft has to know of the fields of a record or a row, beside their values. */
export interface Notes {
  /** Groups of photos that the user has changed: their links join those of a newer record. */
  groups?: string[]
  /** Lists that the platform has been given: it may hand them back with ids that the phone doesn't know. */
  saved?: string[]
  captures?: Capture[]
}

/** Notes stand in their row under a key that no JSON text takes along. */
const key = Symbol('notes')

type Noted = { [key]?: Notes }

export const notesOf = (row: object): Notes | undefined => (row as Noted)[key]

export function setNotes(row: object, notes?: Notes): void {
  if (!notes) delete (row as Noted)[key]
  else if (notes !== notesOf(toRaw(row))) (row as Noted)[key] = notes
}

export function noteField(row: object, kind: 'groups' | 'saved', name: string): void {
  const notes = notesOf(row)
  if (!notes?.[kind]?.includes(name)) setNotes(row, { ...notes, [kind]: [...(notes?.[kind] ?? []), name] })
}

export const capturesOf = (row: object): Capture[] => notesOf(row)?.captures ?? []

export function addCapture(row: object, capture: Capture): void {
  setNotes(row, { ...notesOf(row), captures: [...capturesOf(row), capture] })
}

export function removeCapture(row: object, { id }: MediaRecord): void {
  setNotes(row, { ...notesOf(row), captures: capturesOf(row).filter(({ media }) => media.id !== id) })
}
