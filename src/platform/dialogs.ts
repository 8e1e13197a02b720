import { showDialog } from 'vant'
import 'vant/es/dialog/style'
import { reactive } from 'vue'
import { oneAtATime } from './turns'

/** The phone's own ways of telling and asking: toast, waiting mask, dialog, action sheet. */

/** What `DialogHost` shows over the pages at the moment; an empty text shows nothing. */
export const shownTexts = reactive({ toast: '', atBottom: false, mask: '' })

let toastTimer: ReturnType<typeof setTimeout> | undefined

/** Shows a short text; a new one replaces the one that still shows. */
export function toastText(text: string, position: 'middle' | 'bottom' = 'middle', duration = 2000): void {
  clearTimeout(toastTimer)
  shownTexts.toast = text
  shownTexts.atBottom = position === 'bottom'
  toastTimer = setTimeout(() => (shownTexts.toast = ''), duration)
}

/** Covers the screen until `hideLoading`: nothing can be tapped. There is one mask, without a count. */
export function showLoading(text = '加载中...'): void {
  shownTexts.mask = text
}

export function hideLoading(): void {
  shownTexts.mask = ''
}

interface DialogTexts {
  title?: string
  confirmText?: string
  cancelText?: string
  cancelColor?: string
  align?: 'left' | 'center'
}

/** Asks for a decision; false when the user declined. */
export async function askUser(message: string, texts: DialogTexts = {}): Promise<boolean> {
  return openDialog(message, true, texts)
}

/** Tells something that the user has to have read. */
export async function tellUser(message: string, texts: DialogTexts = {}): Promise<void> {
  await openDialog(message, false, texts)
}

const inTurn = oneAtATime()

/** One dialog at a time: what comes up while another stands open waits for its answer. */
function openDialog(message: string, showCancelButton: boolean, texts: DialogTexts): Promise<boolean> {
  return inTurn(() => showOne(message, showCancelButton, texts))
}

async function showOne(message: string, showCancelButton: boolean, texts: DialogTexts): Promise<boolean> {
  const { title = '提示', confirmText = '确定', cancelText = '取消', cancelColor, align } = texts
  try {
    await showDialog({
      title,
      message,
      showCancelButton,
      confirmButtonText: confirmText,
      cancelButtonText: cancelText,
      cancelButtonColor: cancelColor,
      messageAlign: align,
      closeOnPopstate: false,
    })
    return true
  } catch {
    return false
  }
}

/** Offers a few actions from the bottom of the screen; the position of the chosen one, or undefined. */
export async function chooseAction(actions: string[]): Promise<number | undefined> {
  const { openActionSheet } = await import('./action-sheet')
  return openActionSheet(actions)
}
