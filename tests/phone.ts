/** What a test can make its phone do. Places are those of the satellites (WGS84). */
export interface PhoneState {
  latitude: number
  longitude: number
  accuracy: number
  /** Whether it finds its place, or searches on. */
  finds: boolean
  /** Whether its user has refused the position. */
  refused: boolean
  /** Nobody sees the app, and it hears nothing. */
  sleeps: boolean
}

declare global {
  interface Window {
    phone: { become: (news: Partial<PhoneState>) => void }
  }
}

/**
 * One phone for all tests, in a browser and without. It tells its place once a second, as satellites do; a browser's own
 * stand-in tells it once, with the time at which the test has set it. What a test has made of it outlasts a reload.
 */
export function plugInPhone(place?: Partial<PhoneState>): void {
  const [denied, timeout] = [1, 3].map((code) => ({ code }) as GeolocationPositionError)
  const state = {
    ...{ latitude: 26.1, longitude: 104.2, accuracy: 10, finds: true, refused: false, sleeps: false },
    ...place,
  }
  let isKept = true
  try {
    Object.assign(state, JSON.parse(sessionStorage.getItem('phone') ?? '{}'))
  } catch {
    isKept = false
  }
  const searches = new Map<number, { found: PositionCallback; fail?: PositionErrorCallback | null }>()
  let last = 0
  /** Found when it fell asleep, and told when it wakes up. */
  let late: GeolocationPosition | undefined

  function locate() {
    const { latitude, longitude, accuracy } = state
    return { coords: { latitude, longitude, accuracy }, timestamp: Date.now() } as GeolocationPosition
  }

  function tell() {
    if (state.sleeps) return
    for (const [id, { found, fail }] of searches) {
      if (state.refused) {
        searches.delete(id)
        fail?.(denied)
      } else if (late || state.finds) found(late ?? locate())
    }
    late = undefined
  }

  const geolocation: Pick<Geolocation, 'watchPosition' | 'clearWatch'> = {
    watchPosition(found, fail, { timeout: patience } = {}) {
      const id = (last += 1)
      let hasTold = false
      searches.set(id, { fail, found: (position) => ((hasTold = true), found(position)) })
      setTimeout(tell)
      const giveUp = () => !hasTold && !state.sleeps && searches.has(id) && fail?.(timeout)
      if (patience) setTimeout(giveUp, patience)
      return id
    },
    clearWatch: (id) => void searches.delete(id),
  }
  setInterval(tell, 1000)
  Object.defineProperty(navigator, 'geolocation', { value: geolocation, configurable: true })
  Object.defineProperty(document, 'visibilityState', {
    get: () => (state.sleeps ? 'hidden' : 'visible'),
    configurable: true,
  })

  window.phone = {
    become(news) {
      if (news.sleeps && state.finds) late = locate()
      Object.assign(state, news)
      if (late) tell()
      if (isKept) sessionStorage.setItem('phone', JSON.stringify(state))
      if (news.sleeps !== undefined) document.dispatchEvent(new Event('visibilitychange'))
      tell()
    },
  }
}
