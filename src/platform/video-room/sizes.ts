import type { Link } from './link'

/** Before one picture more is large, so many looks in a row have to find no strain. */
const usualCalm = 4
const mostCalm = 64

/**
 * Chooses whom a media server sends large. Sound and small pictures need little, so sound comes first: large ones are
 * added one by one while the line carries them, and the first strain takes them all back. What the line has carried
 * comes again soon; what was too much for it is tried less and less often.
 */
export class Sizes {
  private large = 1
  private carried = Infinity
  private calm = 0
  private calmForMore = usualCalm

  /** Is to be called every second. */
  async look(links: Pick<Link, 'arrival' | 'ask'>[]): Promise<void> {
    if (!links.length) return
    const isStrained = showStrain(await Promise.all(links.map((link) => link.arrival())))
    this.calm = isStrained ? 0 : this.calm + 1
    if (isStrained && this.large) {
      this.carried = this.large - 1
      this.large = 0
      this.calmForMore = Math.min(this.calmForMore * 2, mostCalm)
    }
    const isKnown = this.large < this.carried
    if (this.large < links.length && this.calm >= (isKnown ? usualCalm : this.calmForMore)) {
      this.large++
      this.calm = 0
      if (!isKnown) this.carried = Infinity
    }
    for (const [place, link] of links.entries()) link.ask(place < this.large)
  }
}

/** A full line holds up all that comes. One late packet, or what one of the others fails to send, is no sign of it. */
function showStrain(arrivals: { lost: number; delay: number }[]): boolean {
  const late = arrivals.filter(({ delay }) => delay > 0.15)
  return late.length >= Math.min(2, arrivals.length) || arrivals.every(({ lost }) => lost > 0.05)
}
