/**
 * The app's key-value store: what one page leaves for another, and what stays for the next start.
 * Whoever owns a key names it with its type:
 *
 *     declare module '@/platform/storage' {
 *       interface Stored { defaultProjectId: string }
 *     }
 */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type -- the owners of the keys fill it
export interface Stored {}

/** Lists the keys that this app has written: other programs of the same host keep theirs in the same store. */
const ownKeys = 'writtenKeys' as keyof Stored

const writtenKeys = () => (getStorage(ownKeys) || []) as (keyof Stored)[]

/** The stored value, or the empty text when there is none. */
export function getStorage<K extends keyof Stored>(key: K): Stored[K] | '' {
  const text = localStorage.getItem(key)
  if (text === null) return ''
  try {
    return JSON.parse(text) as Stored[K]
  } catch {
    return ''
  }
}

export function setStorage<K extends keyof Stored>(key: K, value: Stored[K]): void {
  const written = writtenKeys()
  if (!written.includes(key)) localStorage.setItem(ownKeys, JSON.stringify([...written, key]))
  localStorage.setItem(key, JSON.stringify(value))
}

export function removeStorage(key: keyof Stored): void {
  localStorage.removeItem(key)
}

/** Removes every value of this app but these. */
export function clearStorageBut(kept: (keyof Stored)[]): void {
  for (const key of writtenKeys()) if (!kept.includes(key)) removeStorage(key)
}

/** Hears when another window of the app may have written to the store, which they all share. */
export function onStorageChange(hear: () => void): void {
  addEventListener('storage', hear)
  // A window that the browser had put aside has heard nothing meanwhile.
  addEventListener('pageshow', hear)
}

/** Reads a value and removes it: what a picker left is taken once. */
export function takeStorage<K extends keyof Stored>(key: K): Stored[K] | '' {
  const value = getStorage(key)
  removeStorage(key)
  return value
}
