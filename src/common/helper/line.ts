/**
 * How far uploads really are. A phone takes a file over long before it has sent it: over 50 kbit/s a video of 1 MB stands
 * at 100% after a minute or at once, and arrives two minutes later. So the app reckons with what a line carries.
 */

/** What a thin line carries, in bytes a millisecond (50 kbit/s). */
const thinPace = 6
/** So many bytes can stand between the app and the line. */
const buffer = 2 * 1024 * 1024
/** A line on which nothing has moved for so long is given up, in milliseconds. */
const longestPause = 60_000
/** After so long without a look, in milliseconds, the app has not been running. */
const longestSleep = 10_000
/** For so long, in milliseconds, the user is where the line was measured. */
const sameLine = 2 * 60_000

interface Upload {
  began: number
  size: number
  /** What the phone has taken over. */
  taken: number
  /** The part that its user has been told of, which never shrinks. */
  told: number
}

/** They share the line. */
const underWay = new Set<Upload>()
let movedAt = 0
let measured = { at: -Infinity, pace: thinPace }

/** Follows an upload until it ends. */
export function followUpload() {
  const upload: Upload = { began: performance.now(), size: 0, taken: 0, told: 0 }
  underWay.add(upload)
  movedAt = upload.began

  function move(taken: number, size: number) {
    Object.assign(upload, { taken, size })
    movedAt = performance.now()
  }

  /** The part that has been carried, from 0 to 1. Only the answer tells that it was all. */
  function share(): number {
    const now = performance.now()
    const pace = now - measured.at < sameLine ? measured.pace : thinPace
    const carried = Math.max((pace * (now - upload.began)) / underWay.size, upload.taken - buffer)
    const part = Math.min(carried / upload.size, upload.taken / upload.size, 0.99) || 0
    return (upload.told = Math.max(part, upload.told))
  }

  function end(isAnswered: boolean) {
    underWay.delete(upload)
    if (!isAnswered) return
    movedAt = performance.now()
    measured = { at: movedAt, pace: upload.size / Math.max(movedAt - upload.began, 1) }
  }

  return { move, share, end }
}

let lookedAt = 0

/**
 * Whether nothing moves any more: what the phone has taken over would have arrived by now on a thin line. To be asked
 * every second.
 */
export function isLineDead(): boolean {
  const now = performance.now()
  // The phone had put the app aside. The answer may be there, and nobody has looked yet.
  if (now - lookedAt > longestSleep) movedAt = now
  lookedAt = now
  const taken = [...underWay].reduce((sum, upload) => sum + upload.taken, 0)
  return now - movedAt > longestPause + Math.min(taken, buffer) / thinPace
}
