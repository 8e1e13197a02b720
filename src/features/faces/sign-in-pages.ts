import { openTaskOf } from '@/blocks/workflow/context'
import { redirectTo } from '@/platform/pages'
import { setStorage } from '@/platform/storage'

/**
 * Where a sign-in goes on when its people are known, by their faces or through a meeting. It takes the place of the page
 * that made them known: the way back leads to the list.
 */

export function openSignInForm(id: string): void {
  setStorage('singinId', id)
  redirectTo('pages/apps/jsgl/signin_in_edit')
}

export function openSignInTask(id: string, projectId: string): void {
  openTaskOf('pages/task/jsgl/js_signin_in_handle', id, projectId)
}
