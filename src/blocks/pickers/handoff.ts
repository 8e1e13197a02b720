import { onShow } from '@/platform/pages'
import { takeStorage, type Stored } from '@/platform/storage'
import type { ConstructionUnit, Project } from './records'

/**
 * Pages share no objects. What was chosen on one page waits in storage under a key of its own, and the page below takes
 * it when it is shown again:
 *
 *     onHandoff('TEMP_PORJECT', (project) => { plan.projectId = project.id })
 */
declare module '@/platform/storage' {
  interface Stored {
    /** The chosen project: the whole row of its list. */
    TEMP_PORJECT: Project
    /** The id and the name of a chosen project, for the page that needs no more. */
    TEMP_PROJECT_ID: string
    TEMP_PROJECT_NAME: string
    TEMP_CONST_UNIT: ConstructionUnit
    /** Ids of chosen people, joined with ",": real-name workers, project managers, special-trade workers. */
    workerId: string
    constId: string
    specialId: string

    /** The kind of meeting whose list is open: the next meeting created is of this kind. */
    type: number | string
  }
}

/** Each time the page is shown, takes what another page has left under this key, if there is anything. */
export function onHandoff<K extends keyof Stored>(key: K, take: (left: Stored[K]) => unknown): void {
  onShow(() => {
    const left = takeStorage(key)
    return left && take(left as Stored[K])
  })
}
