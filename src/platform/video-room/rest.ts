import type { Arrival } from './link'

/** What the smallest picture needs, in bits a second; a phone sends it even when the line carries less. */
const leastPicture = 45_000
/** So many looks in a row must find the line too narrow for it. */
const patience = 8
/** After so many looks the picture is tried again: soon at first, then less and less often. */
const firstPause = 15
const longestPause = 120

/** Lets the picture of a phone rest while its line has room for the sound alone. */
export class Rest {
  private isResting = false
  private looks = 0
  private pause = firstPause

  /** Is to be called every second; tells whether the picture is to rest. */
  look({ capacity, delay }: Pick<Arrival, 'capacity' | 'delay'>): boolean {
    const isFull = capacity < leastPicture && delay > 0.3
    this.looks = this.isResting || isFull ? this.looks + 1 : 0
    if (this.looks < (this.isResting ? this.pause : patience)) return this.isResting
    this.looks = 0
    this.isResting = !this.isResting
    if (!this.isResting) this.pause = Math.min(this.pause * 2, longestPause)
    return this.isResting
  }
}
