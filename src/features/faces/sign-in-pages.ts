import { openTaskOf } from '@/blocks/workflow/context'
import { navigateTo } from '@/platform/pages'
import { setStorage } from '@/platform/storage'

/** Where a sign-in goes on when its people are known, by their faces or through a meeting. */

export function openSignInForm(id: string): void {
  setStorage('singinId', id)
  navigateTo('pages/apps/jsgl/signin_in_edit')
}

export function openSignInTask(id: string, projectId: string): void {
  openTaskOf('pages/task/jsgl/js_signin_in_handle', id, projectId)
}
