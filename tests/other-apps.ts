import type { App } from './app'

/** A phone with these other apps. It keeps the addresses that it is handed, and treats them as Chrome on Android does. */
export async function phoneWith(app: App, ...installed: string[]): Promise<string[]> {
  const addresses: string[] = []
  await app.page.exposeFunction('handOver', (address: string) => addresses.push(address))
  await app.page.evaluate(`navigation.addEventListener('navigate', (event) => {
    const address = event.destination.url
    if (/^(http|blob)/.test(address)) return
    event.preventDefault()
    handOver(address)
    const whenMissing = /S.browser_fallback_url=([^;]+)/.exec(address)?.[1]
    if (${JSON.stringify(installed)}.some((id) => address.includes(id))) dispatchEvent(new Event('blur'))
    else if (whenMissing) setTimeout(() => location.assign(decodeURIComponent(whenMissing)))
  })`)
  return addresses
}
