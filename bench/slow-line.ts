import { connect, createServer, type AddressInfo, type Socket } from 'node:net'
import { setTimeout as wait } from 'node:timers/promises'

/** A bad mobile line: the time there and back in milliseconds, and the bytes a second that all connections share. */
export const line = { roundTrip: 300, bytesPerSecond: 100 * 1024 }

const packet = 4096

interface Rates {
  down?: number
  /** Whatever the phone sends is taken at once by a buffer, and goes on from there as slowly as this. */
  up?: number
}

/** Leads to a server over that line. The browser's own throttling would spare the service worker. */
export async function overSlowLine(
  server: string,
  { down = line.bytesPerSecond, up = Infinity }: Rates = {},
): Promise<{ url: string; close: () => void }> {
  const arrive = (deed: () => void, after = 0) => setTimeout(deed, after + line.roundTrip / 2)
  const [turnDown, turnUp] = [down, up].map(turns)

  async function carryDown(from: Socket, to: Socket): Promise<void> {
    try {
      for await (const bytes of from as AsyncIterable<Buffer>) {
        for (let start = 0; start < bytes.length && !to.destroyed; start += packet) {
          const piece = bytes.subarray(start, start + packet)
          await wait(turnDown(piece.length))
          arrive(() => to.write(piece))
        }
      }
    } catch {
      // A connection that breaks ends like any other.
    }
    arrive(() => to.end())
  }

  function carryUp(from: Socket, to: Socket): void {
    from.on('data', (bytes: Buffer) => {
      for (let start = 0; start < bytes.length; start += packet) {
        const piece = bytes.subarray(start, start + packet)
        arrive(() => to.write(piece), turnUp(piece.length))
      }
    })
    from.on('close', () => arrive(() => to.end(), turnUp(0)))
  }

  const proxy = createServer(async (phone) => {
    phone.on('error', () => undefined)
    // A new connection costs a round trip of its own.
    await wait(line.roundTrip)
    const host = connect(Number(new URL(server).port), 'localhost').on('error', () => undefined)
    carryUp(phone, host)
    void carryDown(host, phone)
  })
  await new Promise<void>((listening) => proxy.listen(0, 'localhost', listening))
  return { url: `http://localhost:${(proxy.address() as AddressInfo).port}`, close: () => proxy.close() }
}

/** Tells in how many milliseconds some bytes are through, behind what the other connections have put on the line. */
function turns(bytesPerSecond: number): (bytes: number) => number {
  let busyUntil = 0
  return (bytes) => {
    // A timer that fires a little late must not cost the line any bytes.
    busyUntil = Math.max(busyUntil, Date.now() - 20) + (bytes / bytesPerSecond) * 1000
    return Math.max(0, busyUntil - Date.now())
  }
}
