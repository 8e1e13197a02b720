import { PrecacheController, PrecacheRoute, type PrecacheEntry } from 'workbox-precaching'
import { registerRoute } from 'workbox-routing'

/** Keeps the app's files on the phone, and answers for them and for nothing else: the host may be the platform's own. */

// A worker's own types can't stand beside those of a page.
type WorkerEvent = MessageEvent & { waitUntil(work: Promise<unknown>): void }
declare const self: {
  __WB_MANIFEST: PrecacheEntry[]
  clients: { claim(): Promise<void> }
  skipWaiting(): Promise<void>
  addEventListener(type: string, listener: (event: WorkerEvent) => void): void
}

/** One file uses the line while another waits for its answer. More would crowd out what the user is asking for. */
const lanes = 2

// The pages come first: a user may open one before all is here, and the browser then has it.
const isPages = ({ url }: PrecacheEntry) => Number(url.startsWith('assets/pages-'))
const files = self.__WB_MANIFEST.sort((one, other) => isPages(other) - isPages(one))
const kept = keeperOf(files)

function keeperOf(entries: PrecacheEntry[]): PrecacheController {
  const keeper = new PrecacheController()
  keeper.addToCacheList(entries)
  return keeper
}

self.addEventListener('install', (event) => {
  const waiting = [...files]
  const fetchInTurn = async () => {
    while (waiting.length) await keeperOf(waiting.splice(0, 1)).install(event)
  }
  event.waitUntil(Promise.all(Array.from({ length: lanes }, fetchInTurn)))
})

self.addEventListener('activate', (event) => {
  // The window of the first visit works without a signal too.
  event.waitUntil(kept.activate(event).then(() => self.clients.claim()))
})

// A new version waits until the app lets it in: a restart closes every page.
self.addEventListener('message', ({ data }) => {
  if (data?.type === 'SKIP_WAITING') void self.skipWaiting()
})

registerRoute(new PrecacheRoute(kept, { ignoreURLParametersMatching: [/./], cleanURLs: false }))
