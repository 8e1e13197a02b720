import { forgetPassword } from '@/common/remembered-password'
import { isOffline } from '@/common/session'
import { askUser } from '@/platform/dialogs'
import { launch } from '@/platform/launch'
import { reLaunch } from '@/platform/pages'
import { removeStorage } from '@/platform/storage'
import { forgetLastUser } from './leftovers'

/** Ends the session when the user means it. Who works offline keeps what the next offline login needs. */
export async function logOut(): Promise<void> {
  if (!(await askUser('确定退出登录吗？'))) return
  if (!isOffline()) {
    removeStorage('access_token')
    await forgetPassword()
  }
  startOver()
}

/** Shows the login page to whoever comes next: a login that another app handed over doesn't count any more. */
export function startOver(): void {
  launch.arguments = ''
  forgetLastUser()
  reLaunch('pages/login/login')
}
