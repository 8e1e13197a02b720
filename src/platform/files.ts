/** Whether an address that came from the server may be opened: a web address, and nothing that runs as a script. */
export function isWebAddress(url: string): boolean {
  try {
    return url !== '' && /^https?:$/.test(new URL(url, location.href).protocol)
  } catch {
    return false
  }
}

/** Loads a file; anything but success is a failure. */
export async function fetchFile(url: string): Promise<File> {
  if (!isWebAddress(url)) throw new Error('not a web address')
  const response = await fetch(url, { signal: AbortSignal.timeout(60_000) })
  if (response.status !== 200) throw new Error(`status ${response.status}`)
  const blob = await response.blob()
  return new File([blob], fileNameOf(url), { type: blob.type })
}

/** The last part of an address, without anything that could lead into another folder. */
export function fileNameOf(url: string): string {
  const name = new URL(url, location.href).pathname.split('/').at(-1) ?? ''
  return safeDecode(name).split(/[/\\]/).at(-1) || 'download'
}

function safeDecode(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** Puts a file among the phone's downloads. */
export function saveFile(file: File): void {
  const link = document.createElement('a')
  link.href = temporaryAddress(file)
  link.download = file.name
  link.click()
}

/** Shows a document in the phone's own viewer. */
export function openDocument(file: File): void {
  window.open(temporaryAddress(file), '_blank')
}

function temporaryAddress(file: File): string {
  const url = URL.createObjectURL(file)
  setTimeout(() => URL.revokeObjectURL(url), 60_000)
  return url
}
