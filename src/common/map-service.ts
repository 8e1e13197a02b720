import type { Place } from '@/platform/location'
import { timeLimit } from '@/platform/time-limit'
import { mapService } from './settings'

interface MapAnswer {
  regeocode?: {
    addressComponent?: {
      city?: unknown
      district?: unknown
      streetNumber?: { street?: unknown; number?: unknown }
    }
  }
}

/**
 * City, district, street and number of a place, as the map service tells them; the empty text without a service or an
 * answer. In its address `{place}` stands for the longitude and the latitude, as the country's maps count them.
 */
export async function addressOf({ longitude, latitude }: Place): Promise<string> {
  if (!mapService) return ''
  try {
    const url = mapService.replace('{place}', `${longitude},${latitude}`)
    const response = await fetch(url, { signal: timeLimit(10_000) })
    const { regeocode } = (await response.json()) as MapAnswer
    const { city, district, streetNumber } = regeocode?.addressComponent ?? {}
    // The service writes an empty list for what it does not know.
    return [city, district, streetNumber?.street, streetNumber?.number]
      .filter((part) => typeof part === 'string')
      .join('')
  } catch {
    return ''
  }
}
