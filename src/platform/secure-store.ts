import { createStore, del, get, set } from 'idb-keyval'

/**
 * Keeps secrets encrypted with a key that can't be exported from the device. Where there is no such key (browsers
 * give it to secure addresses only), or no room for it, a secret lasts until the app is closed.
 */
const store = createStore('secure', 'secrets')
const untilClosed = new Map<string, string>()

interface Sealed {
  iv: Uint8Array<ArrayBuffer>
  text: ArrayBuffer
}

export async function setSecret(name: string, text: string): Promise<void> {
  untilClosed.set(name, text)
  if (!crypto.subtle) return
  try {
    const iv = crypto.getRandomValues(new Uint8Array(12))
    const key = await deviceKey()
    const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(text))
    await set(name, { iv, text: sealed } satisfies Sealed, store)
  } catch (error) {
    console.warn('secret not kept', error)
    // The one before it may be somebody else's.
    await del(name, store).catch(() => undefined)
  }
}

export async function getSecret(name: string): Promise<string> {
  const known = untilClosed.get(name)
  if (known !== undefined || !crypto.subtle) return known ?? ''
  try {
    // The key is made with the first question, so that it is there when something has to be kept.
    const [sealed, key] = await Promise.all([get<Sealed>(name, store), deviceKey()])
    if (!sealed) return ''
    return new TextDecoder().decode(
      await crypto.subtle.decrypt({ name: 'AES-GCM', iv: sealed.iv }, key, sealed.text),
    )
  } catch {
    return ''
  }
}

export async function removeSecret(name: string): Promise<void> {
  untilClosed.delete(name)
  await del(name, store)
}

async function deviceKey(): Promise<CryptoKey> {
  const known = await get<CryptoKey>('key', store)
  if (known) return known
  const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
  await set('key', key, store)
  return key
}
