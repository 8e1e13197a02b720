import { showToast } from '@/common/helper'
import { navigateTo } from '@/platform/pages'
import { getStorage, setStorage } from '@/platform/storage'

/** The project that somebody works on at present: forms and captures start with it. */
declare module '@/platform/storage' {
  interface Stored {
    /** Null after a region without projects was fetched. */
    defaultProjectId: string | null
    defaultProjectName: string | null
    /** The default project that its user has just chosen, for the form that asked; missing after a mere look. */
    chosenProject: DefaultProject
  }
}

export interface DefaultProject {
  id: string
  name: string
}

/** Both texts are empty while there is no default project. */
export function getDefaultProject(): DefaultProject {
  return { id: getStorage('defaultProjectId') || '', name: getStorage('defaultProjectName') || '' }
}

export function setDefaultProject(project?: DefaultProject): void {
  setStorage('defaultProjectId', project?.id ?? null)
  setStorage('defaultProjectName', project?.name ?? null)
}

/** Lets the user choose another default project, once there are projects to choose from. */
export function chooseDefaultProject(): void {
  if (getDefaultProject().id) navigateTo('pages/my/chooseproject')
  else showToast('请先同步项目信息')
}
