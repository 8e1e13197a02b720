import { connect, createServer, type AddressInfo, type Socket } from 'node:net'
import { setTimeout as wait } from 'node:timers/promises'

/** A bad mobile line: the time there and back in milliseconds, and the bytes a second that all connections share. */
export const line = { roundTrip: 300, bytesPerSecond: 100 * 1024 }

const packet = 4096

/** Leads to a server over that line. The browser's own throttling would spare the service worker. */
export async function overSlowLine(server: string): Promise<{ url: string; close: () => void }> {
  let busyUntil = 0

  /** The moment when these bytes are through, behind what the other connections have put on the line. */
  function turnOf(bytes: number): number {
    // A timer that fires a little late must not cost the line any bytes.
    busyUntil = Math.max(busyUntil, Date.now() - 20) + (bytes / line.bytesPerSecond) * 1000
    return busyUntil
  }

  async function carry(from: Socket, to: Socket, isNarrow: boolean): Promise<void> {
    const arrive = (deed: () => void) => setTimeout(deed, line.roundTrip / 2)
    try {
      for await (const bytes of from as AsyncIterable<Buffer>) {
        for (let start = 0; start < bytes.length && !to.destroyed; start += packet) {
          const piece = bytes.subarray(start, start + packet)
          if (isNarrow) await wait(Math.max(0, turnOf(piece.length) - Date.now()))
          arrive(() => to.write(piece))
        }
      }
    } catch {
      // A connection that breaks ends like any other.
    }
    arrive(() => to.end())
  }

  const proxy = createServer(async (phone) => {
    phone.on('error', () => undefined)
    // A new connection costs a round trip of its own.
    await wait(line.roundTrip)
    const host = connect(Number(new URL(server).port), 'localhost').on('error', () => undefined)
    void carry(phone, host, false)
    void carry(host, phone, true)
  })
  await new Promise<void>((listening) => proxy.listen(0, 'localhost', listening))
  return { url: `http://localhost:${(proxy.address() as AddressInfo).port}`, close: () => proxy.close() }
}
