import { reactive } from 'vue'
import { showToast } from '@/common/helper'
import { mapService } from '@/common/settings'
import { addressOf, findPlace } from '@/platform/location'

/** Where the user stands: empty until it is known. */
export interface Position {
  latitude: number | ''
  longitude: number | ''
  /** City, district, street and number; empty where no map service tells them. */
  address: string
  /** Asks the phone anew. False when there is no position, of which the user has been told. */
  locate: () => Promise<boolean>
}

/**
 * The position of a page:
 *
 *     const position = usePosition()
 *     onShow(position.locate)
 */
export function usePosition({ missing = '请打开定位', failed = '请打开定位或授权定位权限' } = {}): Position {
  const position: Position = reactive({ latitude: '', longitude: '', address: '', locate })

  async function locate() {
    try {
      const place = await findPlace()
      if (!place.latitude || !place.longitude) {
        showToast(missing)
        return false
      }
      Object.assign(position, place)
      position.address = await addressOf(place, mapService)
      return true
    } catch {
      showToast(failed)
      return false
    }
  }

  return position
}
