import gcoord from 'gcoord'
import { timeLimit } from './time-limit'

/** A position as the country's maps count it (gcj02). */
export interface Place {
  latitude: number
  longitude: number
}

/**
 * Asks the phone where it is; fails when the user or the phone does not allow it. Where no satellite is in sight, what
 * the mobile network knows, or the phone knew a few minutes ago, is near enough.
 */
export async function findPlace(): Promise<Place> {
  const exact = { enableHighAccuracy: true, timeout: 20_000, maximumAge: 10_000 }
  const asked = askPhone(exact).catch((error: GeolocationPositionError) => {
    if (error.code === error.PERMISSION_DENIED) throw error
    return askPhone({ timeout: 10_000, maximumAge: 300_000 })
  })
  const { coords } = await Promise.race([asked, giveUp()])
  const [longitude, latitude] = gcoord.transform(
    [coords.longitude, coords.latitude],
    gcoord.WGS84,
    gcoord.GCJ02,
  )
  return { latitude: Number(latitude.toFixed(6)), longitude: Number(longitude.toFixed(6)) }
}

/** The phone's own limits don't count while its user is being asked for the permission, and some phones never answer. */
const giveUp = () =>
  new Promise<never>((_, reject) => setTimeout(() => reject(new Error('no position in time')), 35_000))

function askPhone(options: PositionOptions): Promise<GeolocationPosition> {
  return new Promise((resolve, reject) => {
    navigator.geolocation.getCurrentPosition(resolve, reject, options)
  })
}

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
 * City, district, street and number of a place, as the map service at this address tells them; the empty text without
 * a service or an answer. In the address `{place}` stands for the longitude and the latitude.
 */
export async function addressOf({ longitude, latitude }: Place, mapService: string): Promise<string> {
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
