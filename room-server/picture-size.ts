import { setTimeout as wait } from 'node:timers/promises'
import type { Handle } from './media-server'

/** In ms. Doubled each time, since every whole picture burdens the line of who sends it. */
const firstPause = 1_000

/**
 * The size in which somebody's picture comes down: 0 is the small one. Another size begins with a whole picture, for
 * which the media server asks its sender once, and sometimes in vain; so it is reminded until the size has changed.
 */
export class PictureSize {
  private wanted = 0
  private present = 0
  private isReminding = false

  constructor(private readonly handle: Handle) {}

  async change(large: boolean): Promise<void> {
    this.wanted = large ? 1 : 0
    await this.ask()
    void this.remind()
  }

  /** The media server has told of another size; it takes the small one by itself when the large one fails to come. */
  hear(size: unknown): void {
    if (typeof size !== 'number') return
    this.present = size
    void this.remind()
  }

  private async remind(): Promise<void> {
    if (this.isReminding) return
    this.isReminding = true
    try {
      for (let pause = firstPause; ; pause *= 2) {
        await wait(pause)
        if (this.present === this.wanted) break
        await this.ask()
      }
    } catch {
      // The picture has gone meanwhile.
    }
    this.isReminding = false
  }

  private ask = () => this.handle.request({ request: 'configure', substream: this.wanted })
}
