import { watch } from 'vue'
import { getNowDate } from '@/common/dates'
import { seekAgain, type Place } from '@/platform/location'
import { useSeen } from '@/platform/pages'
import { useAddress, type Source } from './address'
import { usePosition, type Position, type PositionOptions } from '.'

interface Written<R> extends PositionOptions {
  /** What the record calls the latitude and the longitude. */
  fields?: [latitude: string, longitude: string]
  /** The record holds the address too. */
  addressed?: boolean
  /** Follows each time that a place has been written, while the page is seen. */
  moved?: (record: R) => unknown
}

/**
 * Writes the position of a page into its record, whichever comes first. It is no entry: no draft brings back that of an
 * earlier visit, and what was typed stands.
 */
export function useWrittenPosition<R extends object>(
  source: Source<R>,
  { fields = ['latitude', 'longitude'], addressed, moved, when = () => true, ...options }: Written<R> = {},
): Position {
  const position = usePosition({ when, told: () => true, ...options })
  const seen = useSeen()
  const place = () => (when() ? position.place : undefined)

  useAddress(source, () => (addressed && source.record ? place() : undefined))
  watch([() => source.record, place], ([record, place]) => record && place && write(record, place), {
    immediate: true,
  })

  function write(record: R, place: Place) {
    const [latitude, longitude] = fields
    source.preset((arrived) =>
      Object.assign(arrived, { [latitude]: place.latitude, [longitude]: place.longitude }),
    )
    return seen.value && moved?.(record)
  }

  return position
}

interface Stamp<R> extends Pick<Written<R>, 'texts' | 'addressed'> {
  /** Other records keep the time and the place that they have. */
  of?: (record: R) => unknown
}

/** Marks a record with the present time and place: when it arrives, when its page is shown, and at each new place. */
export function useStamp<R extends { collectTime?: string }>(
  source: Source<R>,
  { of = () => true, ...options }: Stamp<R> = {},
): Position & { stamp: () => void } {
  const isStamped = () => !!source.record && !!of(source.record)
  const position = useWrittenPosition(source, { when: isStamped, moved: writeTime, ...options })
  const seen = useSeen()

  watch([() => source.record, seen], () => seen.value && isStamped() && writeTime())

  function writeTime() {
    source.preset((arrived) => (arrived.collectTime = getNowDate()))
  }

  function stamp() {
    writeTime()
    seekAgain()
  }

  return Object.assign(position, { stamp })
}

/** How the pages of the maintenance line tell that there is no position. */
export const maintenanceTexts = { missing: '请打开定位或授权定位权限', failed: '定位权限异常' }
