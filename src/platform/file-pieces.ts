import { del, get, set } from 'idb-keyval'
import { lastingStore } from './lasting-store'

/**
 * In its private mode an iPhone stores bytes, but no files. There a file is kept in pieces, which pass through memory
 * one at a time, and a note that leads to them stands in its place.
 */
export interface Pieces {
  piecesOf: string
  count: number
  type: string
  name?: string
}

const store = lastingStore('pieces')
const pieceSize = 4 * 1024 * 1024

export const isPieces = (value: unknown): value is Pieces => !!(value as Pieces | undefined)?.piecesOf

/** Tried beforehand and elsewhere: a store that has refused a real file may never answer again. */
export const storesFiles: Promise<boolean> = set('trial', new Blob(['-']), lastingStore('trial')).then(
  () => true,
  (error: Error | null) => error?.name === 'QuotaExceededError',
)

/** Writes the whole file or, when that fails, nothing of it. */
export async function writePieces(file: Blob): Promise<Pieces> {
  const pieces = {
    piecesOf: crypto.getRandomValues(new Uint32Array(4)).join('-'),
    count: Math.ceil(file.size / pieceSize),
    type: file.type,
    name: file instanceof File ? file.name : undefined,
  }
  try {
    for (let number = 0; number < pieces.count; number++) {
      const bytes = await file.slice(number * pieceSize, (number + 1) * pieceSize).arrayBuffer()
      await set([pieces.piecesOf, number], bytes, store)
    }
    return pieces
  } catch (error) {
    await removePieces([pieces])
    throw error
  }
}

export async function readPieces({ piecesOf, count, type, name }: Pieces): Promise<Blob | undefined> {
  const parts: Blob[] = []
  for (let number = 0; number < count; number++) {
    const bytes = await get<ArrayBuffer>([piecesOf, number], store)
    if (!bytes) return undefined
    parts.push(new Blob([bytes]))
  }
  return name ? new File(parts, name, { type }) : new Blob(parts, { type })
}

/** Gives back the room of those among these values that stand for a file in pieces. */
export async function removePieces(values: unknown[]): Promise<void> {
  for (const { piecesOf, count } of values.filter(isPieces)) {
    for (let number = 0; number < count; number++) await del([piecesOf, number], store)
  }
}
