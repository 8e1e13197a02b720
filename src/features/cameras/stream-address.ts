import { fail, send, statusText } from '@/common/helper/http'

/**
 * Where a browser can play a camera's stream: at a web address directly, at any other through the gateway, if any.
 * A browser writes the address of every request that fails into its console, so one with a password travels in a body.
 */
export async function playableAddress(address: string, gateway: string): Promise<string | undefined> {
  if (/^https?:\/\/[^/@]+(\/|$)/i.test(address)) return address
  if (!gateway) return undefined
  const { status, text } = await send(gateway, {
    method: 'POST',
    body: new URLSearchParams({ src: address }),
  })
  if (status !== 200) fail('status', statusText(status))
  return new URL(text.trim(), new URL(gateway, location.href)).href
}
