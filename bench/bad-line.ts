import { execFileSync } from 'node:child_process'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { chromium, type Browser, type Page } from '@playwright/test'
import { MediaServer } from '../room-server/media-server'
import { createPlatform } from '../server'
import { mediaServers, rooms } from '../server/blocks/meeting-room/rooms'
import { everybody, type Person } from '../server/blocks/persons/people'
import { serveApp } from '../server/machinery/serve'
import type { Room } from '../src/platform/video-room/room'
import { Crowd } from '../tests/crowd'
import { runningMeeting } from '../tests/in-meeting'
import { isInstalled } from '../tests/machine'
import { hasMediaServer, TestMediaServer } from '../tests/media-server'

/** Six people in a meeting, of whom one sits behind a narrow line: a network of its own, which only root can make. */

export const canNarrowLines = hasMediaServer && process.getuid?.() === 0 && isInstalled('ip', 'tc')

/** What arrives within ten seconds; of several pictures the worst. */
export interface Arrival {
  width: number
  picturesPerSecond: number
  soundPackets: number
  soundPacketsLost: number
}

const here = '198.18.0.1'
const there = '198.18.0.2'

/** The rates are in kbit/s. Of a narrow way up the others see the effect, of a narrow way down the one behind it. */
export async function meetOverNarrowLine(way: 'up' | 'down', rate: number): Promise<Arrival> {
  const network = `narrow-${process.pid}`
  const [near, far] = [`near${process.pid}`, `far${process.pid}`]
  const folder = mkdtempSync(join(tmpdir(), network))
  const closing: (() => unknown)[] = [() => rmSync(folder, { recursive: true })]
  try {
    run(`ip netns add ${network}`)
    closing.push(() => run(`ip netns del ${network}`))
    const within = `ip netns exec ${network}`
    run(`ip link add ${near} type veth peer name ${far} netns ${network}`)
    run(`ip addr add ${here}/30 dev ${near}`)
    run(`ip link set ${near} up`)
    run(`${within} ip addr add ${there}/30 dev ${far}`)
    run(`${within} ip link set ${far} up`)
    run(`${within} ip link set lo up`)
    const narrow = `root tbf rate ${rate}kbit burst 4k latency 400ms`
    run(way === 'up' ? `${within} tc qdisc add dev ${far} ${narrow}` : `tc qdisc add dev ${near} ${narrow}`)

    const server = await TestMediaServer.start()
    closing.push(() => server.remove())
    const platform = await createPlatform()
    platform.state(mediaServers).push(new MediaServer(server.url))
    const { url, close } = await serveApp(platform, { port: 0, hostname: '0.0.0.0' })
    closing.push(close, () => platform.state(rooms).close(runningMeeting(platform).roomId))
    const address = url.replace('localhost', here)

    const command = join(folder, 'browser')
    writeFileSync(command, `#!/bin/sh\nexec ${within} ${process.env.CHROMIUM} "$@"\n`, { mode: 0o755 })
    const site = await open(command, address)
    const office = await open(process.env.CHROMIUM!, address)
    closing.push(() => Promise.all([site.close(), office.close()]))
    const [one, ...others] = everybody.slice(0, 6)
    const crowds = [await Crowd.gather(site, keepCameras), await Crowd.gather(office, keepCameras)]
    await crowds[0].enter(address, platform, [one])
    await crowds[1].enter(address, platform, others)
    return await (way === 'up' ? arrivalAt(crowds[1].pages, [one]) : arrivalAt(crowds[0].pages, others))
  } finally {
    for (const deed of closing.reverse()) await deed()
  }
}

const keepCameras = () => undefined

const run = (command: string) => execFileSync('sh', ['-c', command])

/** Only a safe address may use the camera. */
const open = (executablePath: string, address: string): Promise<Browser> =>
  chromium.launch({
    executablePath,
    args: [
      '--use-fake-ui-for-media-stream',
      '--use-fake-device-for-media-stream',
      `--unsafely-treat-insecure-origin-as-secure=${address}`,
    ],
  })

/** Runs in the page. */
async function readStreams(senders: string[]): Promise<RTCInboundRtpStreamStats[]> {
  const { rooms } = window as unknown as { rooms: Room[] }
  const streams: RTCInboundRtpStreamStats[] = []
  for (const link of rooms.flatMap((room) => senders.map((sender) => room.linkTo(sender)!)))
    for (const each of (await link.statistics()).values())
      if (each.type === 'inbound-rtp') streams.push(each as RTCInboundRtpStreamStats)
  return streams
}

/** How the pictures and the sound of these people arrive. */
async function arrivalAt(pages: Page[], senders: Person[]): Promise<Arrival> {
  const accounts = senders.map(({ account }) => account)
  const look = async () =>
    (await Promise.all(pages.map((page) => page.evaluate(readStreams, accounts)))).flat()
  // By then the phones have found out what their lines carry.
  await wait(40_000)
  const before = await look()
  const seconds = 10
  await wait(seconds * 1000)
  const after = await look()
  const grown = (kind: string, field: 'framesDecoded' | 'packetsReceived' | 'packetsLost') =>
    after.flatMap((each, place) =>
      each.kind === kind ? (each[field] ?? 0) - (before[place][field] ?? 0) : [],
    )
  const sum = (numbers: number[]) => numbers.reduce((total, each) => total + each, 0)
  return {
    width: Math.min(...after.flatMap(({ frameWidth }) => frameWidth ?? [])),
    picturesPerSecond: Math.min(...grown('video', 'framesDecoded')) / seconds,
    soundPackets: sum(grown('audio', 'packetsReceived')),
    soundPacketsLost: sum(grown('audio', 'packetsLost')),
  }
}
