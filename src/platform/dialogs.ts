import { reactive, ref, shallowReactive } from 'vue'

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

export function hideToast(): void {
  shownTexts.toast = ''
}

/** Covers the screen until `hideLoading`: nothing can be tapped. There is one mask, without a count. */
export function showLoading(text = '加载中...'): void {
  shownTexts.mask = text
}

export function hideLoading(): void {
  shownTexts.mask = ''
}

export const tapsHeld = ref(false)
/** A press of the back key is still meant for what stood there before. */
export const backKeyHeld = ref(false)

/** Something else is about to stand under the finger: the second half of a double tap must not meet it. */
export function holdTaps(): void {
  tapsHeld.value = true
  onceDrawn(350, tapsHeld, () => (tapsHeld.value = false))
  holdBackKey(350)
}

/** A press that comes sooner is meant for what stood there before. */
export function holdBackKey(time: number): void {
  backKeyHeld.value = true
  onceDrawn(time, backKeyHeld, () => (backKeyHeld.value = false))
}

/** Holds only what is new on a page: the rest of it can be used, and all of it scrolled. */
export function holdTapsOn(part: HTMLElement): void {
  part.style.pointerEvents = 'none'
  onceDrawn(350, part, () => (part.style.pointerEvents = ''))
}

/** How often something is held at the moment: the last one to end releases it. */
const holds = new WeakMap<object, number>()

/** The time runs from when something has been drawn, which takes a cheap phone a while. */
function onceDrawn(time: number, held: object, release: () => void): void {
  holds.set(held, (holds.get(held) ?? 0) + 1)
  const end = () => {
    const others = holds.get(held)! - 1
    holds.set(held, others)
    if (!others) release()
  }
  requestAnimationFrame(() => setTimeout(end, time))
}

interface DialogTexts {
  title?: string
  confirmText?: string
  /** Makes the second button a deed of its own, such as giving up, which the back key never chooses. */
  cancelText?: string
  cancelColor?: string
  align?: 'left' | 'center'
  /** It is about the phone or the app: it stays when the page below goes. */
  lasting?: boolean
}

interface Asking extends DialogTexts {
  message: string
  hasCancel: boolean
  /** The back key answers no. Otherwise the dialog stands until one of its buttons is tapped. */
  backDeclines: boolean
}

interface Dialog extends Asking {
  key: symbol
  /** What it stands over, and goes with. */
  owner: unknown
  resolve: (agreed: boolean) => void
  reject: (reason: DialogWithdrawn) => void
}

/** Ends what waited for a dialog that nobody is going to answer. There is nothing to tell the user. */
export class DialogWithdrawn extends Error {}

/** `DialogHost` shows the first; what comes up meanwhile waits for its turn. */
export const dialogs = shallowReactive<Dialog[]>([])

/** Asks for a decision; false when the user declined. */
export function askUser(message: string, texts: DialogTexts = {}): Promise<boolean> {
  return openDialog({ ...texts, message, hasCancel: true, backDeclines: !texts.cancelText })
}

/** Tells something that the user has to have read: only its button leads on. */
export async function tellUser(message: string, texts: DialogTexts = {}): Promise<void> {
  await openDialog({ ...texts, message, hasCancel: false, backDeclines: false })
}

/** Tells what comes of the step that its one button takes; false when the user went back instead. */
export function announce(message: string, texts: DialogTexts = {}): Promise<boolean> {
  return openDialog({ ...texts, message, hasCancel: false, backDeclines: true })
}

let shownOwner: unknown

/** From now on dialogs belong to this page. */
export function ownDialogs(page: unknown): void {
  shownOwner = page
}

function openDialog(asking: Asking): Promise<boolean> {
  return new Promise((resolve, reject) => {
    // What a second tap asks for again is neither shown nor done twice. A choice of deeds may be about two things.
    const isRepeated = !asking.cancelText && dialogs.some(({ message }) => message === asking.message)
    if (isRepeated) return reject(new DialogWithdrawn())
    holdTaps()
    dialogs.push({ ...asking, key: Symbol(), owner: shownOwner, resolve, reject })
  })
}

export function answerDialog(agreed: boolean): void {
  holdTaps()
  dialogs.shift()?.resolve(agreed)
}

/** What the back key does to the open dialog; false when there is none. */
export function backOutOfDialog(): boolean {
  const [open] = dialogs
  if (open?.backDeclines) answerDialog(false)
  return !!open
}

export function withdrawDialogs(which: (dialog: Dialog) => boolean = () => true): void {
  const withdrawn = dialogs.filter(which)
  dialogs.splice(0, dialogs.length, ...dialogs.filter((dialog) => !withdrawn.includes(dialog)))
  for (const { reject } of withdrawn) reject(new DialogWithdrawn())
}

let loadingSheet = false

/** Offers a few actions from the bottom of the screen; the position of the chosen one, or undefined. */
export async function chooseAction(actions: string[]): Promise<number | undefined> {
  if (loadingSheet) return undefined
  loadingSheet = true
  const { openActionSheet } = await import('./action-sheet').finally(() => (loadingSheet = false))
  holdTaps()
  return openActionSheet(actions)
}
