import type { Link } from './link'

/** After so many looks without strain one picture more is large. Each strain doubles them. */
const leastCalm = 4
const mostCalm = 64

/**
 * Chooses whom a media server sends large. Sound and small pictures need little, so sound comes first: large ones are
 * added one by one while the line carries them, and the first strain takes them all back.
 */
export class Sizes {
  private large = 1
  private calm = 0
  private neededCalm = leastCalm

  /** Is to be called every second. */
  async look(links: Pick<Link, 'arrival' | 'ask'>[]): Promise<void> {
    if (!links.length) return
    const arrivals = await Promise.all(links.map((link) => link.arrival()))
    // What one of the others fails to send is missing on that one's link only.
    const isStrained =
      arrivals.some(({ delay }) => delay > 0.15) || Math.min(...arrivals.map(({ lost }) => lost)) > 0.05
    if (isStrained && this.large) {
      this.large = 0
      this.neededCalm = Math.min(this.neededCalm * 2, mostCalm)
    }
    this.calm = isStrained ? 0 : this.calm + 1
    if (this.calm >= this.neededCalm && this.large < links.length) {
      this.large++
      this.calm = 0
    }
    for (const [place, link] of links.entries()) link.ask(place < this.large)
  }
}
