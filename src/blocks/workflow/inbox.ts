import { requestPage, type PageOf } from '@/common/helper'
import { isOffline } from '@/common/session'

/** A project in which tasks wait for the user. */
export interface WaitingProject {
  id: string
  name: string
  projectCode: string
  cityNameStr: string
  areaNameStr: string
  year: number
  /** "Y" marks a project of an unannounced inspection, which has a list of its own. */
  fType: string
}

let askedAhead: Promise<PageOf<WaitingProject>> | undefined

export function requestInbox(projectName: string, current: number): Promise<PageOf<WaitingProject>> {
  const ahead = askedAhead
  askedAhead = undefined
  const query = { projectName, current, size: 20 }
  return ahead ?? requestPage('blade-flow/work/todo-project-list-v2', query, !isOffline())
}

/**
 * Asks for the first rows of an inbox that is about to open, and gives them a blink to arrive: on a good line it is
 * then drawn once, with its rows.
 */
export async function askForInboxAhead(): Promise<void> {
  askedAhead = undefined
  askedAhead = requestInbox('', 1)
  await Promise.race([askedAhead.catch(() => undefined), new Promise((waited) => setTimeout(waited, 100))])
}
