import { reactive } from 'vue'
import { showToast } from '@/common/helper'
import { mapService } from '@/common/settings'
import { addressOf, findPlace } from '@/platform/location'
import { onShow, useLeave } from '@/platform/pages'

/** Where the user stands; empty until it is known. A form with these fields is one too. */
export interface Position {
  latitude: number | string
  longitude: number | string
  /** City, district, street and number; stays as it is where no map service tells them. */
  address: string
}

const usualTexts = { missing: '请打开定位', failed: '请打开定位或授权定位权限' }

/** Asks the phone for the position. False when there is none, of which the user has been told. */
export async function locate(
  position: Position,
  { missing, failed }: typeof usualTexts = usualTexts,
): Promise<boolean> {
  const place = await findPlace().catch(() => undefined)
  if (!place?.latitude || !place.longitude) {
    showToast(place ? missing : failed)
    return false
  }
  Object.assign(position, place)
  position.address = (await addressOf(place, mapService)) || position.address
  return true
}

/**
 * The position of a page:
 *
 *     const position = usePosition()
 *     onShow(position.locate)
 */
export function usePosition(texts?: typeof usualTexts): Position & { locate: () => Promise<boolean> } {
  const position: Position = reactive({ latitude: '', longitude: '', address: '' })
  return Object.assign(position, { locate: () => locate(position, texts) })
}

/**
 * The position of a page that is of no use without one. It leaves when the phone gives none, but never with anything
 * that was entered, and never once it has had one.
 */
export function useNeededPosition(hasEntries: () => Promise<boolean>, texts?: typeof usualTexts): Position {
  const position = usePosition(texts)
  const leave = useLeave()
  onShow(async () => {
    if (!position.latitude && !(await position.locate()) && !position.latitude && !(await hasEntries()))
      leave()
  })
  return position
}
