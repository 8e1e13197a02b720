/*
 * Draws a building site as an SVG from the number in the query. Nothing is stored or random, so a
 * number gives the same picture each time.
 */
import { drawing } from '../../machinery/diagram'
import type { Platform } from '../../machinery/platform'

/** Photos for records that had theirs before anybody took one: a mast, and people at work below it. */
export default function pictures(platform: Platform): void {
  platform.onOpen('GET', 'sample-picture', ({ fields }) => {
    // A missing or unreadable number counts as 0.
    const number = Number(fields.number) || 0
    // The factors set neighbouring numbers apart: 1 puts the hill at 287 and the mast at 173, 2 at
    // 264 and 256. The mast stays below 330, so the worker 120 to its right still fits the width
    // of 480.
    const hill = 250 + ((number * 37) % 60)
    const mast = 90 + ((number * 83) % 240)
    const worker = (x: number, helmet: string) =>
      `<path d="M${x - 13} 400q13-62 26 0z" fill="#2f5d8a"/><circle cx="${x}" cy="352" r="11" fill="#e0b48a"/><path d="M${x - 13} 350a13 13 0 0 1 26 0z" fill="${helmet}"/>`
    return drawing(
      480,
      420,
      `<rect width="480" height="420" fill="${['#a9cbe4', '#c5cdd3', '#e8cfae'][number % 3]}"/>
<path d="M0 ${hill}Q130 ${hill - 70} 250 ${hill}T480 ${hill - 20}V420H0z" fill="#6d8f5a"/>
<path d="M0 345H480V420H0z" fill="#b08f68"/>
<path d="M${mast - 34} 360 ${mast} 40 ${mast + 34} 360M${mast - 9} 130H${mast + 9}M${mast - 18} 210H${mast + 18}M${mast - 26} 290H${mast + 26}" fill="none" stroke="#4b5160" stroke-width="7"/>
${worker(mast + 70, number % 4 ? '#f2c230' : '#3a2c20')}${worker(mast + 120, '#f43f3b')}
<text x="14" y="408" font-family="sans-serif" font-size="17" fill="#fff">沧屿省云汀市 摄像头${number + 1}</text>`,
    )
  })
}
