/*
 * Holds the shared list of second pourings, the names of their media fields, and the making of a
 * new record from a plan. Records enter the list through awaitPouring, and paths.ts then finds,
 * fills and submits them there.
 */
import { companies, everybody, people } from '../../blocks/persons/people'
import { projectOf } from '../../blocks/projects/projects'
import type { Platform } from '../../machinery/platform'
import { timeText } from '../../machinery/time'
import type { Fields } from '../../machinery/workflow'

/** The second pourings of mast foundations, the newest first. */
export type Pouring = Fields & { id: string }

export const pouringsOf = (platform: Platform): Pouring[] => platform.state(noPourings)

const noPourings = (): Pouring[] => []

export const videos = ['placingVideo', 'makeVideo', 'checkVideo']
/**
 * Gives imageOne to imageNine, the field names that saving copies from a sent form.
 */
export const photoGroups = 'One Two Three Four Five Six Seven Eight Nine'
  .split(' ')
  .map((number) => `image${number}`)

/** Work with a pouring begins: the author of its plan has to document it. */
export function awaitPouring(platform: Platform, plan: Fields): Pouring {
  // An unknown project doesn't stop the record; its project fields just stay undefined.
  const project = projectOf(plan.projectId ?? '')
  const pouring = {
    id: platform.newId(),
    status: '0',
    dailyWorkId: plan.id,
    projectId: project?.id,
    projectName: project?.name,
    projectCode: project?.projectCode,
    cityStr: project?.cityNameStr,
    areaStr: project?.areaNameStr,
    workerCompanyName: plan.workerCompanyName ?? companies[1].name,
    createTime: timeText(),
    createUser: plan.createUser,
    createUserName: everybody.find(({ id }) => id === plan.createUser)?.name,
    sgProjectManager: people.constructionManager.id,
    orvexProjectManager: people.projectManager.id,
  }
  // Added at the front to keep the newest first. The caller gets the stored object itself, so
  // later changes to it show in the list.
  pouringsOf(platform).unshift(pouring)
  return pouring
}
