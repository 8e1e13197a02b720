import { networkInterfaces } from 'node:os'
import { parseArgs } from 'node:util'
import { build, createServer } from 'vite'
import { mediaServersAt } from '../room-server/media-server'
import { mediaServers } from './blocks/meeting-room/rooms'
import { certificateFor } from './machinery/certificate'
import { people, demoPassword } from './blocks/persons/people'
import { createPlatform } from './index'
import { serveApp } from './machinery/serve'

/** Serves the app with its stand-in platform: `npm start`, or `npm run dev` to see changes at once. */

const { values } = parseArgs({
  options: {
    dev: { type: 'boolean' },
    https: { type: 'boolean' },
    port: { type: 'string' },
    'media-server': { type: 'string', multiple: true, default: [] },
  },
})
const port = Number(values.port ?? process.env.PORT ?? (values.https ? 8443 : 8080))
const platform = await createPlatform()
platform.state(mediaServers).push(...mediaServersAt(values['media-server']))

if (values.dev) {
  const { url } = await serveApp(platform, { port: 0 })
  const vite = await createServer({ server: { port, host: true, proxy: { '/api': { target: url } } } })
  await vite.listen()
  // When the port is taken, this server takes the next one.
  announce(vite.resolvedUrls?.local[0] ?? `http://localhost:${port}`)
} else {
  await build({ logLevel: 'warn' })
  await serveApp(platform, {
    port,
    hostname: '0.0.0.0',
    compress: true,
    certificate: values.https ? await certificateFor(networkAddress()) : undefined,
  })
  announce(values.https ? `https://${networkAddress()}:${port}` : `http://localhost:${port}`)
}

function announce(url: string): void {
  console.log(`\n  ${url}\n  账号 ${people.areaManager.account}  密码 ${demoPassword}\n`)
}

/** This machine as a phone in the same network reaches it. */
function networkAddress(): string {
  const addresses = Object.values(networkInterfaces()).flatMap((list) => list ?? [])
  return addresses.find(({ family, internal }) => family === 'IPv4' && !internal)?.address ?? '127.0.0.1'
}
