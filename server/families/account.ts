import type { Platform } from '../platform'
import { cities } from '../people'
import { projects } from '../projects'

/** What the account pages ask for: the regions of a company, with the projects in them. */
export default function account(platform: Platform): void {
  platform.on('GET', 'system/city/chooseCity', ({ fields: { companyId } }) =>
    cities.filter(({ id, parentId }) => id === companyId || parentId === companyId),
  )

  platform.on('GET', 'project/project/mobilelist', ({ fields: { cityName, areaName } }) =>
    projects.filter((project) => (cityName ? project.cityName === cityName : project.areaName === areaName)),
  )
}
