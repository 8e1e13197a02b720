import { linkOf } from '@/blocks/media/form-captures'
import type { MediaRecord } from '@/blocks/media/records'
import { splitList } from '@/common/util'
import { capturesOf, notesOf, removeCapture, type Capture } from './notes'
import type { Fields } from './row-keys'

/** All captures that wait in a record, each with its row. */
export function waitingIn(value: unknown): { row: Fields; capture: Capture }[] {
  if (typeof value !== 'object' || !value) return []
  const own = capturesOf(value).map((capture) => ({ row: value as Fields, capture }))
  return own.concat(...Object.values(value).map(waitingIn))
}

/** Writes the links that have come into the places that wait for them, and tells whose they are. */
export function takeLinks(record: unknown): MediaRecord[] {
  return waitingIn(record).flatMap(({ row, capture: { media, field, time } }) => {
    const link = linkOf(media)
    if (!link) return []
    const others = notesOf(row)?.groups?.includes(field) ? splitList(row[field] as string) : []
    row[field] = [...others.filter((other) => other !== link), link].join(',')
    if (time) row[time] = media.collectTime
    removeCapture(row, media)
    return [media]
  })
}
