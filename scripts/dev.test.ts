import type { AddressInfo } from 'node:net'
import { createServer } from 'vite'
import { expect, test } from 'vitest'
import { mediaServerSecret } from '../room-server/secret'

test('while somebody develops, the network gets what the app is made of, and no secret', async () => {
  mediaServerSecret()
  const vite = await createServer({
    logLevel: 'silent',
    server: { port: 0, host: '127.0.0.1' },
    optimizeDeps: { noDiscovery: true },
  })
  await vite.listen()
  const { port } = vite.httpServer!.address() as AddressInfo
  const status = async (path: string) => (await fetch(`http://127.0.0.1:${port}${path}`)).status
  expect(await status('/src/main.ts')).toBe(200)
  const secret = 'room-server/janus/secret.local'
  for (const path of [`/${secret}`, `/${secret}?import&raw`, `/@fs${process.cwd()}/${secret}`])
    expect.soft(await status(path), path).toBe(403)
  await vite.close()
})
