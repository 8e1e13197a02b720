import { delMany, get, getMany, promisifyRequest, setMany } from 'idb-keyval'
import { isPieces, readPieces, removePieces, storesFiles, writePieces } from './file-pieces'
import { lastingStore } from './lasting-store'
import { oneAtATime } from './turns'

/** The app's own files on the phone, each under its path. They stay until they are removed. */
const files = lastingStore('files')

/** What found no room on the phone: it can be read until the app is closed, and every later write tries it again. */
const withoutRoom = new Map<string, unknown>()

/** The later change wins, and a large video isn't written again with every letter that is typed meanwhile. */
const inTurn = oneAtATime()

/** Writes all of these or, when the phone is full, none; then it fails. */
export function keepFiles(entries: Record<string, unknown> = {}): Promise<void> {
  for (const [path, file] of Object.entries(entries)) withoutRoom.set(path, file)
  return inTurn(async () => {
    const written = [...withoutRoom]
    if (await storesFiles) await setMany(written, files)
    else await keepInPieces(written)
    for (const [path, file] of written) if (withoutRoom.get(path) === file) withoutRoom.delete(path)
  })
}

/** What stood under these paths before goes only when all the new stands. */
async function keepInPieces(entries: [string, unknown][]): Promise<void> {
  const before = await getMany(
    entries.map(([path]) => path),
    files,
  )
  const notes: [string, unknown][] = []
  try {
    for (const [path, file] of entries)
      notes.push([path, file instanceof Blob ? await writePieces(file) : file])
    await setMany(notes, files)
  } catch (error) {
    await removePieces(notes.map(([, note]) => note))
    throw error
  }
  await removePieces(before)
}

export async function readFile<T = Blob>(path: string): Promise<T | undefined> {
  const kept = withoutRoom.has(path) ? withoutRoom.get(path) : await get(path, files)
  return (isPieces(kept) ? await readPieces(kept) : kept) as T | undefined
}

export const isWithoutRoom = (path: string) => withoutRoom.has(path)

/** Leaves under these paths what stands there, in the place of what has found no room. */
export const letStand = (paths: string[]) => paths.forEach((path) => withoutRoom.delete(path))

export const hasFile = async (path: string): Promise<boolean> =>
  withoutRoom.has(path) || (await files('readonly', (all) => promisifyRequest(all.count(path)))) > 0

export function removeFiles(paths: string[]): Promise<void> {
  for (const path of paths) withoutRoom.delete(path)
  return inTurn(async () => {
    // A browser gives back no room as long as somebody holds a file that was read from there.
    const notes = (await storesFiles) ? [] : await getMany(paths, files)
    await delMany(paths, files)
    await removePieces(notes)
  })
}
