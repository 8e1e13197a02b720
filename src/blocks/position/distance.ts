export interface Point {
  latitude?: string | number
  longitude?: string | number
}

const earthRadius = 6378.137

/** The way over the ground between two points, in kilometres with four decimals; NaN where a coordinate is missing. */
export function kilometresBetween(from: Point, to: Point): number {
  const radians = (degrees?: string | number) => (Number(degrees || NaN) * Math.PI) / 180
  const [fromLatitude, toLatitude] = [radians(from.latitude), radians(to.latitude)]
  const half =
    Math.sin((toLatitude - fromLatitude) / 2) ** 2 +
    Math.cos(fromLatitude) *
      Math.cos(toLatitude) *
      Math.sin((radians(to.longitude) - radians(from.longitude)) / 2) ** 2
  return Math.round(2 * Math.asin(Math.sqrt(half)) * earthRadius * 10_000) / 10_000
}

/** Kilometres. Phones find the same place a little elsewhere each time. */
const scatter = 0.2

/** Whether what was true of the first place, such as its address, says nothing of the second; false without a first. */
export const isElsewhere = (from: Point, to: Point) => kilometresBetween(from, to) > scatter
