import { restartApp } from '@/platform/pages'
import { getStorage } from '@/platform/storage'

/** What a login leaves in storage, and every page may read. */
declare module '@/platform/storage' {
  interface Stored {
    access_token: string
    user_id: string
    /** The login name. */
    user_name: string
    /** The role as people read it; its code stands in `role_yname`. */
    role_name: string
    role_yname: string
    city_name: string
    company_name: string
    company_id: string
    dept_id: string
    avatar: string
    /** True after a login without a connection. */
    offState: boolean
    /** The user name that the login page remembers. */
    username: string
  }
}

/** Whether the user has logged in without a connection. */
export const isOffline = () => getStorage('offState') === true

/** Who has logged in in this window. The login keys are shared with the other windows, where somebody else may. */
let windowUser: string | undefined

/** Makes this the window of the user whom the login keys name. */
export function claimWindow(): void {
  windowUser = getStorage('user_id')
}

export const isWindowOf = (userId: string) => userId === windowUser

/**
 * Starts the app anew when another user has logged in in another window: nothing that this one still shows or was about
 * to send may pass under the new name. What was entered waits in its author's drafts.
 */
export function restartIfReplaced(): boolean {
  const isReplaced = windowUser !== undefined && windowUser !== getStorage('user_id')
  if (isReplaced) restartApp()
  return isReplaced
}

/** The answer of a successful login request. */
export interface LoginAnswer {
  access_token: string
  user_id: string
  user_name: string
  role_cname: string
  role_name: string
  city_name: string
  company_name: string
  company_id: string
  dept_id: string
  avatar: string
}
