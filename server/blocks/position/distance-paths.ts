/*
 * Measures how far a reported position lies from a project's site and tells whether that is near
 * enough.
 */
import { kilometresBetween } from '../../../src/blocks/position/distance'
import { refuse, type Ask, type Platform } from '../../machinery/platform'
import { projectOf } from '../projects/projects'

const rangeInKilometres = 10

export default function distance(platform: Platform): void {
  platform.on('POST', 'project/project/getDistance', measureDistance)
}

/** Whether a position lies at a project's site; `outdis` is true when it does. */
export function measureDistance({ fields: { projectId, latitude, longitude } }: Ask) {
  const project = projectOf(projectId) ?? refuse('项目不存在')
  // An empty, missing or non-numeric coordinate is refused, and so is exactly 0, since `Number`
  // makes each of them falsy.
  if (!Number(latitude) || !Number(longitude)) refuse('缺少经纬度')
  const deviate = kilometresBetween(project, { latitude, longitude })
  // The limit itself still counts as at the site.
  return { outdis: deviate <= rangeInKilometres, deviate }
}
