import { parseArgs } from 'node:util'
import { serve } from '@hono/node-server'
import { tellWithoutFfmpeg } from './camera-stream'
import { Cameras } from './cameras'
import type { AskPlatform } from './door'
import { mediaServersAt } from './media-server'
import { roomRequests } from './requests'
import { Rooms } from './rooms'

/** Runs the live video rooms beside a real platform: `npm run rooms`. */

const { values } = parseArgs({
  options: {
    'api-root': { type: 'string', default: '' },
    host: { type: 'string', default: '127.0.0.1' },
    port: { type: 'string', default: '8090' },
    'media-server': { type: 'string', multiple: true, default: [] },
  },
})
const { 'api-root': apiRoot, host, port } = values
if (!/^https?:\/\/.+\/$/.test(apiRoot) || !URL.canParse(apiRoot)) {
  console.error('--api-root must be the platform’s whole API root, such as https://quality.example.com/api/')
  process.exit(1)
}

const mediaServers = mediaServersAt(values['media-server'])
if (mediaServers.length) tellWithoutFfmpeg()
const askPlatform: AskPlatform = (path, init) => fetch(apiRoot + path, init)
const requests = roomRequests(new Rooms(askPlatform, mediaServers), new Cameras(askPlatform, mediaServers))
serve({ fetch: requests.fetch, hostname: host, port: Number(port) }, (taken) =>
  console.log(`The rooms are open at http://${host}:${taken.port}/`),
)
