/** Draws a process from top to bottom, with the step where it stands in red. */
export function drawProcess(steps: { name: string; present: boolean }[]): Response {
  // A box of 42 and a gap of 24, in which the arrow of 18 fits.
  const pace = 66
  const boxes = steps.map(({ name, present }, index) => {
    // The first box starts at 46 and its arrow runs from 24 to 42, just below the start circle,
    // which ends at 23.
    const top = 46 + index * pace
    const [fill, ink] = present ? ['#fff1f0', '#d92c28'] : ['#fff', '#4b5160']
    return `<path d="M180 ${top - 22}v18" stroke="#4b5160" marker-end="url(#tip)"/>
<rect x="40" y="${top}" width="280" height="42" fill="${fill}" stroke="${ink}"/>
<text x="180" y="${top + 27}" fill="${ink}">${name}</text>`
  })
  // Where a further box would start. Three steps give 244: the last box ends at 220, the closing
  // circle spans 245 to 265, and the picture is 270 high.
  const end = 46 + steps.length * pace
  return drawing(
    360,
    end + 26,
    `<defs><marker id="tip" refX="5" refY="3" markerWidth="6" markerHeight="6" orient="auto"><path d="M0 0 6 3 0 6z" fill="#4b5160"/></marker></defs>
<g font-family="sans-serif" font-size="16" text-anchor="middle" stroke-width="1.5">
<circle cx="180" cy="13" r="10" fill="#fff" stroke="#4b5160"/>
${boxes.join('\n')}
<path d="M180 ${end - 22}v18" stroke="#4b5160" marker-end="url(#tip)"/>
<circle cx="180" cy="${end + 11}" r="10" fill="#4b5160"/>
</g>`,
  )
}

/**
 * The view box equals the size, so shapes are given in pixels. `no-store` makes a browser fetch
 * the picture again, as the process may have moved on.
 */
export const drawing = (width: number, height: number, shapes: string): Response =>
  new Response(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">${shapes}</svg>`,
    { headers: { 'content-type': 'image/svg+xml', 'cache-control': 'no-store' } },
  )
