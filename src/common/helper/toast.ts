import { toastText } from '@/platform/dialogs'

/** Tells the user something at the bottom of the screen, for two seconds. */
export function showToast(text: string): void {
  toastText(text, 'bottom')
}
