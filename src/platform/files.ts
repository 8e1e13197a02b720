import { askUser, toastText } from './dialogs'
import { fetchPatiently, timeLimit } from './time-limit'

/** Whether an address that came from the server may be opened: a web address, and nothing that runs as a script. */
export function isWebAddress(url: string): boolean {
  try {
    return url !== '' && /^https?:$/.test(new URL(url, location.href).protocol)
  } catch {
    return false
  }
}

/**
 * The types under which a file may be shown, by the end of its name. What the app shows runs with the app's rights, so
 * none of these can hold a script, and the type that the file's host names never counts.
 */
const harmlessTypes = new Map([
  ['pdf', 'application/pdf'],
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['png', 'image/png'],
  ['gif', 'image/gif'],
  ['webp', 'image/webp'],
  ['bmp', 'image/bmp'],
])
const plainBytes = 'application/octet-stream'

/** Loads a file; "unreadable" when its host doesn't let the app read it. Anything else but success is a failure. */
export async function fetchFile(url: string): Promise<File | 'unreadable'> {
  if (!isWebAddress(url)) throw new Error('not a web address')
  const response = await fetchPatiently(url).catch((error: Error) => {
    if (error.name === 'AbortError') throw error
  })
  if (!response) {
    // A browser tells a host that refuses from one that is gone only to who asks without wanting to read.
    const isMixed = location.protocol === 'https:' && /^http:/i.test(url)
    if (!isMixed) await fetch(url, { method: 'HEAD', mode: 'no-cors', signal: timeLimit(60_000) })
    return 'unreadable'
  }
  if (response.status !== 200) throw new Error(`status ${response.status}`)
  const name = fileNameOf(url)
  const type = harmlessTypes.get(name.split('.').pop()!.toLowerCase()) ?? plainBytes
  return new File([await response.blob()], name, { type })
}

/** The last part of an address, without anything that could lead into another folder. */
export function fileNameOf(url: string): string {
  const name = new URL(url, location.href).pathname.split('/').pop() ?? ''
  return safeDecode(name).split(/[/\\]/).pop() || 'download'
}

function safeDecode(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/**
 * An app on an iPhone's home screen is covered for good by what it saves or opens of its own. There the phone's own sheet
 * takes that, to be looked at, kept or sent.
 */
const isOnHomeScreen = () => !!(navigator as { standalone?: boolean }).standalone

const shareFile = (file: File) => afterTap(file.name, () => share({ files: [file] }))

/** Puts a file among the phone's downloads. False where the sheet has asked its user what to do with it. */
export async function saveFile(file: File): Promise<boolean> {
  if (isOnHomeScreen()) {
    await shareFile(file)
    return false
  }
  const link = document.createElement('a')
  link.href = temporaryAddress(file)
  link.download = file.name
  link.click()
  return true
}

export const canShow = (file: File) => [...harmlessTypes.values()].includes(file.type)

/** Shows a PDF or a picture in the phone's own viewer. */
export async function showFile(file: File): Promise<void> {
  if (!canShow(file)) return
  if (isOnHomeScreen()) await shareFile(file)
  else await afterTap(file.name, () => openWindow(temporaryAddress(file)))
}

/** Leaves a file to the browser. */
export async function openAddress(url: string): Promise<void> {
  if (!isWebAddress(url)) return
  // The page of another host has a way back.
  const isOwn = new URL(url, location.href).origin === location.origin
  await afterTap(fileNameOf(url), () => (isOwn && isOnHomeScreen() ? share({ url }) : openWindow(url)))
}

/** A phone opens something only right after a tap; where that is too long ago, it gets another. */
async function afterTap(name: string, open: () => boolean | Promise<boolean>): Promise<void> {
  if (!(await open()) && (await askUser(name, { title: '打开附件', confirmText: '打开' }))) await open()
}

function openWindow(address: string): boolean {
  const opened = window.open(address, '_blank')
  if (opened) opened.opener = null
  return !!opened
}

/** On iOS 15 a sheet may never tell that it has closed. Its window opens no other one then, but a window within it does. */
let sheetWindow: Window = window

/** False when that needs a tap. Who closes the sheet has seen it. */
async function share(data: ShareData): Promise<boolean> {
  try {
    await sheetWindow.navigator.share(data)
  } catch (error) {
    const { name } = error as Error
    if (name === 'InvalidStateError') sheetWindow = addWindow()
    if (['InvalidStateError', 'NotAllowedError'].includes(name)) return false
    if (name !== 'AbortError') toastText('手机无法打开这个文件')
  }
  return true
}

function addWindow(): Window {
  const frame = document.createElement('iframe')
  frame.hidden = true
  document.body.append(frame)
  return frame.contentWindow!
}

function temporaryAddress(file: File): string {
  const url = URL.createObjectURL(file)
  setTimeout(() => URL.revokeObjectURL(url), 60_000)
  return url
}
