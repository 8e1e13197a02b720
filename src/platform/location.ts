import gcoord from 'gcoord'
import { readonly, shallowRef, watch } from 'vue'
import { momentOf, now } from './clock'

/** A position as the country's maps count it (gcj02). */
export interface Place {
  latitude: number
  longitude: number
}

/** A place that the phone has told, when it was there, and how many metres it may be off. */
interface Fix {
  place: Place
  time: number
  accuracy: number
  clockLead: number
}

/** Where the phone was at a moment, and how many metres that may be off. */
export interface Estimate {
  place: Place
  error: number
}

/** Why the phone tells no place. Only a refusal by its user ends the search. */
export type Obstacle = 'refused' | 'unavailable' | 'empty' | 'slow'

const minute = 60_000
/** A fix tells where the phone was up to so long after it, and so long before. */
const [validAfter, validBefore] = [5 * minute, 2 * minute]
/** After so long a search counts as slow. */
const patience = 35_000
/** So many metres somebody may have gone in a second: what a fix from another moment is off beside its own error. */
const pace = 5

/** What the phone has told lately, the newest first. */
const track = shallowRef<Fix[]>([])
const obstacle = shallowRef<Obstacle>()
export const obstacleToPlace = readonly(obstacle)

/** Where the phone was at a moment; undefined when nobody knows. */
export function estimateAt(moment: number): Estimate | undefined {
  // On a phone whose clock has been set back, old fixes would look new.
  const isOfThisClock = (fix: Fix) => fix.clockLead < clockLead() + minute
  const [best] = track.value
    .filter(({ time }) => time >= moment - validAfter && time <= moment + validBefore)
    .filter(isOfThisClock)
    .map(({ place, time, accuracy }) => ({
      place,
      error: accuracy + (Math.abs(time - moment) / 1000) * pace,
    }))
    .sort((one, other) => one.error - other.error)
  return best
}

export const placeAt = (moment: number): Place | undefined => estimateAt(moment)?.place

export const presentPlace = () => placeAt(now().getTime())

/**
 * Tells where the phone was at a moment, and again when a better fix comes, as long as one can say anything of it.
 * Settles when the phone has told something since, or won't, and after three seconds at most.
 */
export function followPlace(moment: number, tell: (place: Place) => unknown): Promise<void> {
  return new Promise((settle) => {
    const stops = [
      watch(
        () => placeAt(moment),
        (place) => place && tell(place),
        { immediate: true, flush: 'sync' },
      ),
      watch(
        () => track.value[0]?.time >= moment || obstacle.value === 'refused',
        (isTold) => isTold && settle(),
        { immediate: true },
      ),
    ]
    setTimeout(settle, 3000)
    setTimeout(() => stops.forEach((stop) => stop()), moment + validBefore - now().getTime())
  })
}

let search: number | undefined
/** Whether the search has told anything new: then its silence means that it has broken. */
let hasTold = false
let seekers = 0
let pause: ReturnType<typeof setTimeout> | undefined
/** Calls the search slow. */
let lateness: ReturnType<typeof setTimeout> | undefined
/** Begins a search anew that has fallen silent. */
let renewal: ReturnType<typeof setTimeout> | undefined

/**
 * Lets the phone search as long as somebody needs its place, and a minute longer: a list to choose from must not end a
 * search that has found nothing yet. There is one for the whole app, as each start may ask for the permission again.
 */
export function seekPlace(): () => void {
  seekers += 1
  clearTimeout(pause)
  if (search === undefined) seekAgain()
  return () => {
    seekers -= 1
    if (!seekers) pause = setTimeout(end, minute)
  }
}

/** Its user asks for the place. A search that has told nothing new yet is left alone, and gets as much time again. */
export function seekAgain(): void {
  const isTelling = track.value[0]?.time > now().getTime() - 10_000
  if (search === undefined || (hasTold && !isTelling)) begin()
  else if (obstacle.value) expectWithin(patience)
  obstacle.value = undefined
}

function begin(): void {
  end()
  hasTold = false
  // The browser's time runs only once the user has answered the question for the permission, and ends nothing.
  const options = { enableHighAccuracy: true, timeout: patience }
  search = navigator.geolocation.watchPosition(take, fail, options)
  // Some phones never answer, and don't even tell that they are late.
  expectWithin(2 * minute)
}

function expectWithin(time: number): void {
  clearTimeout(lateness)
  lateness = setTimeout(() => (obstacle.value ??= 'slow'), time)
}

function end(): void {
  clearTimeout(lateness)
  clearTimeout(renewal)
  if (search !== undefined) navigator.geolocation.clearWatch(search)
  search = undefined
}

/** What has told something and then falls silent is begun anew, before that is too old. */
function hear(longestSilence = validAfter - minute): void {
  hasTold = true
  clearTimeout(lateness)
  clearTimeout(renewal)
  renewal = setTimeout(begin, longestSilence)
}

// Browsers switch a search off while nobody sees the page, and may answer it when the phone wakes up elsewhere.
document.addEventListener('visibilitychange', () => {
  if (document.visibilityState !== 'visible') end()
  else if (seekers) seekAgain()
})

/** When the phone has told its last place, and the time that stood on that. */
let lastTold = { at: NaN, timestamp: NaN }

/**
 * When the phone was at a place that it tells: it may remember that from before. The clock of the satellites may be
 * wrong, but it goes on as fast as the phone's.
 */
function timeOf({ timestamp }: GeolocationPosition): number {
  const at = now().getTime()
  const [passed, passedThere] = [at - lastTold.at, timestamp - lastTold.timestamp]
  lastTold = { at, timestamp }
  const isInStep = Math.abs(passedThere - passed) < Math.min(passed / 2, 10_000)
  return isInStep ? at : Math.min(at, momentOf(timestamp))
}

function take(position: GeolocationPosition): void {
  const { latitude, longitude, accuracy } = position.coords
  const time = timeOf(position)
  const isNew = now().getTime() - time < minute
  if (isNew) hear()
  else expectWithin(patience)
  if (!latitude || !longitude) return void (obstacle.value = 'empty')
  if (isNew) obstacle.value = undefined
  const fix = steady({ place: toMap(latitude, longitude), time, accuracy, clockLead: clockLead() })
  track.value = [fix, ...track.value.filter((one) => one.time > time - 2 * validAfter)]
}

function fail({ code }: GeolocationPositionError): void {
  // 1 is a refusal, 2 an unknown position, 3 a late one.
  if (code === 3) return void (obstacle.value = 'slow')
  obstacle.value = code === 1 ? 'refused' : 'unavailable'
  if (code === 1) end()
  else hear(2 * minute)
}

function toMap(latitude: number, longitude: number): Place {
  const [east, north] = gcoord.transform([longitude, latitude], gcoord.WGS84, gcoord.GCJ02)
  return { latitude: Number(north.toFixed(6)), longitude: Number(east.toFixed(6)) }
}

/** A phone that lies still tells a little another place each time: the first one stands until a better one comes. */
function steady(fix: Fix): Fix {
  const [last] = track.value
  if (!last || fix.accuracy < last.accuracy / 2) return fix
  const [north, east] = [fix.place.latitude - last.place.latitude, fix.place.longitude - last.place.longitude]
  const isHere = Math.hypot(north, east) * 111_000 < Math.min(fix.accuracy, 100)
  return isHere ? { ...fix, place: last.place } : fix
}

/** How far the clock is ahead of the time for which the app has run: it falls behind only when it is set back. */
const clockLead = () => now().getTime() - performance.now()
