import { delMany, get, keys, setMany } from 'idb-keyval'
import { lastingStore } from './lasting-store'

/** The app's own files on the phone, each under its path. They stay until they are removed. */
const files = lastingStore('files')

/** What found no room on the phone: it can be read until the app is closed, and every later write tries it again. */
const withoutRoom = new Map<string, unknown>()

/** Writes all of these or, when the phone is full, none; then it fails. */
export async function keepFiles(entries: Record<string, unknown> = {}): Promise<void> {
  for (const [path, file] of Object.entries(entries)) withoutRoom.set(path, file)
  const written = [...withoutRoom]
  await setMany(written, files)
  for (const [path, file] of written) if (withoutRoom.get(path) === file) withoutRoom.delete(path)
}

export async function readFile<T = Blob>(path: string): Promise<T | undefined> {
  return withoutRoom.has(path) ? (withoutRoom.get(path) as T) : get<T>(path, files)
}

export async function removeFiles(paths: string[]): Promise<void> {
  for (const path of paths) withoutRoom.delete(path)
  await delMany(paths, files)
}

/** The paths of all that can be read, what found no room included. */
export async function filePaths(): Promise<string[]> {
  return [...new Set([...(await keys<string>(files)), ...withoutRoom.keys()])]
}
