import { del, get, set } from 'idb-keyval'
import { lastingStore } from './lasting-store'

/**
 * Keeps secrets encrypted with a key that can't be exported from the device. Where there is no such key (browsers
 * give it to secure addresses only), or no room for it, a secret lasts until the app is closed; then the one before it
 * counts again.
 */
const store = lastingStore('secure', 'secrets')
const untilClosed = new Map<string, string>()

export interface Sealed {
  iv: Uint8Array<ArrayBuffer>
  text: ArrayBuffer
}

export const canSeal = () => !!crypto.subtle

/** A text that only this device can read again. */
export async function seal(text: string): Promise<Sealed> {
  const iv = crypto.getRandomValues(new Uint8Array(12))
  const bytes = new TextEncoder().encode(text)
  return { iv, text: await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, await deviceKey(), bytes) }
}

export async function unseal({ iv, text }: Sealed): Promise<string> {
  return new TextDecoder().decode(
    await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, await deviceKey(), text),
  )
}

export async function setSecret(name: string, text: string): Promise<void> {
  untilClosed.set(name, text)
  if (!canSeal()) return
  try {
    await set(name, await seal(text), store)
  } catch (error) {
    console.warn('secret not kept', error)
  }
}

export async function getSecret(name: string): Promise<string> {
  const known = untilClosed.get(name)
  if (known !== undefined || !canSeal()) return known ?? ''
  try {
    // The key is made with the first question, so that it is there when something has to be kept.
    const [sealed] = await Promise.all([get<Sealed>(name, store), deviceKey()])
    return sealed ? await unseal(sealed) : ''
  } catch {
    return ''
  }
}

export async function removeSecret(name: string): Promise<void> {
  untilClosed.delete(name)
  await del(name, store)
}

let key: Promise<CryptoKey> | undefined

/** Two who ask at once get the same key. */
function deviceKey(): Promise<CryptoKey> {
  return (key ??= findKey().catch((error: unknown) => {
    key = undefined
    throw error
  }))
}

async function findKey(): Promise<CryptoKey> {
  const known = await get<CryptoKey>('key', store)
  if (known) return known
  const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ])
  await set('key', made, store)
  return made
}
