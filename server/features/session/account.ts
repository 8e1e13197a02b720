import type { Platform } from '../../machinery/platform'
import { cities, everybody } from '../../blocks/persons/people'
import { projects } from '../../blocks/projects/projects'

/** The records of users, and the regions of a company with the projects in them. */
export default function account(platform: Platform): void {
  platform.on('GET', 'blade-user/detail', ({ fields }) => {
    const person = everybody.find(({ id }) => id === fields.id)
    if (!person) return null
    const { id, account, name, phone, card, roleName, isFlight } = person
    return { id, account, name, phone, card, ucard: card, roleName, isFlight }
  })

  platform.on('POST', 'blade-user/update-info', ({ userId, body }) => {
    platform.state(avatars).set(userId, (body as { avatar: string }).avatar)
    return true
  })

  platform.on('GET', 'system/city/chooseCity', ({ fields: { companyId } }) =>
    cities.filter(({ id, parentId }) => id === companyId || parentId === companyId),
  )

  platform.on('GET', 'project/project/mobilelist', ({ fields: { cityName, areaName } }) =>
    projects.filter((project) => (cityName ? project.cityName === cityName : project.areaName === areaName)),
  )
}

/** The pictures that users have chosen, by user id. */
export const avatars = () => new Map<string, string>()
