import { launch } from './launch'

const offset = launch.now ? new Date(launch.now).getTime() - Date.now() : 0

/** The current moment; a time given at the start of the app sets the clock. */
export function now(): Date {
  return new Date(Date.now() + offset)
}

/** A moment that the phone itself has noted, by the clock of `now`. */
export const momentOf = (timestamp: number): number => timestamp + offset
