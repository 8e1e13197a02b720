/*
 * Checks that a media server which takes requests but never answers is given up, and then comes
 * after its neighbour. Both addresses lead to one HTTP server, and the path tells which was asked.
 * The time limit runs in real time, 8 seconds, hence the longer limit of the test.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { expect, test, vi } from 'vitest'
import { attachToOneOf, MediaServer, MediaServerDown } from './media-server'

test('one that hangs is given up whatever garbage is collected meanwhile, and asked last from then on', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const asked: (string | undefined)[] = []
  const hanging = createServer(({ url }) => asked.push(url)).listen(0, '127.0.0.1')
  await once(hanging, 'listening')
  const { port } = hanging.address() as AddressInfo
  const [one, another] = ['one', 'another'].map(
    (path) => new MediaServer(`http://127.0.0.1:${port}/${path}`, ''),
  )
  // The flag is set while Node already runs, so `gc` is found only in a new context.
  setFlagsFromString('--expose-gc')
  const collecting = setInterval(runInNewContext('gc') as () => void, 100)
  await expect(one.attach('videoroom')).rejects.toThrow(MediaServerDown)
  clearInterval(collecting)
  void attachToOneOf([one, another], 'videoroom').catch(() => undefined)
  // Both have no load, so only the failure of `one` puts `another` first.
  await expect.poll(() => asked).toEqual(['/one', '/another'])
  hanging.closeAllConnections()
  hanging.close()
  log.mockRestore()
}, 15_000)
