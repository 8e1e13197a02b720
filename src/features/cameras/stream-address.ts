/** Where a browser can play a camera's stream: at a web address directly, at any other through the gateway, if any. */
export function playableAddress(address: string, gateway: string): string | undefined {
  if (/^https?:\/\//i.test(address)) return address
  return gateway ? gateway.replace('{url}', encodeURIComponent(address)) : undefined
}
