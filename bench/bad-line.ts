/*
 * Measures how picture and sound arrive in a meeting of six while the line of one of them is
 * throttled. It joins a network namespace to the machine by a pair of virtual interfaces, limits
 * the rate at one end, then starts a media server, the platform and two browsers, of which one
 * runs inside the namespace. The pages on the side that feels the limit are asked for their WebRTC
 * statistics again and again, and the differences are added up. Whatever is set up puts its
 * undoing on one list, which runs backwards at the end.
 */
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

/** What arrives of somebody's picture and sound. */
export interface Arrival {
  /**
   * The smallest width at the last look; earlier widths do not count.
   */
  width: number
  /**
   * Averaged over the whole time, interruptions included: 90 pictures in 10 seconds give 9.
   */
  picturesPerSecond: number
  /**
   * Added up over all pairs of a looking page and a sender, whereas the other figures come from
   * the worst pair.
   */
  soundPackets: number
  soundPacketsLost: number
  /** In seconds. */
  longestSilence: number
  /** How often this person has gone meanwhile. */
  exits: number
}

/**
 * The two usable addresses of one /30 network: the machine's end of the pair and the end inside
 * the namespace.
 */
const here = '198.18.0.1'
const there = '198.18.0.2'

/**
 * The rates are in kbit/s. Of a narrow way up the others see the effect, of a narrow way down the one behind it. Of
 * what arrives within these seconds it gives the worst, and all pieces of sound.
 */
export async function meetOverNarrowLine(way: 'up' | 'down', rate: number, seconds = 10): Promise<Arrival> {
  // The process id keeps the names of two runs apart. Linux allows 15 characters for an interface,
  // and near with seven digits takes 11.
  const network = `narrow-${process.pid}`
  const [near, far] = [`near${process.pid}`, `far${process.pid}`]
  const folder = mkdtempSync(join(tmpdir(), network))
  // Undone last first: the browsers close before the servers they talk to, and the namespace goes
  // once nothing of ours runs in it.
  const closing: (() => unknown)[] = [() => rmSync(folder, { recursive: true })]
  try {
    run(`ip netns add ${network}`)
    closing.push(() => run(`ip netns del ${network}`))
    const within = `ip netns exec ${network}`
    // Deleting the namespace destroys the far end and with it the near one, so the pair needs no
    // undoing of its own.
    run(`ip link add ${near} type veth peer name ${far} netns ${network}`)
    run(`ip addr add ${here}/30 dev ${near}`)
    run(`ip link set ${near} up`)
    run(`${within} ip addr add ${there}/30 dev ${far}`)
    run(`${within} ip link set ${far} up`)
    run(`${within} ip link set lo up`)
    // A token bucket: 4 KB may pass at once, the rest leaves at the rate, and what would wait
    // longer than 400 ms is dropped.
    const narrow = `root tbf rate ${rate}kbit burst 4k latency 400ms`
    // The limit holds for what an interface sends. So the far end slows the way up, and the near
    // end, sending into the namespace, the way down.
    run(way === 'up' ? `${within} tc qdisc add dev ${far} ${narrow}` : `tc qdisc add dev ${near} ${narrow}`)

    const server = await TestMediaServer.start()
    closing.push(() => server.remove())
    const platform = await createPlatform()
    platform.state(mediaServers).push(new MediaServer(server.url))
    const { url, close } = await serveApp(platform, { port: 0, hostname: '0.0.0.0' })
    // The running meeting is looked up when closing, not now, and it ends before the server does.
    closing.push(close, () => platform.state(rooms).close(runningMeeting(platform)))
    // Within the namespace localhost is the namespace itself, so the browsers need the machine's
    // end of the pair.
    const address = url.replace('localhost', here)

    const command = join(folder, 'browser')
    // Playwright wants one executable, so a script enters the namespace and hands on all
    // arguments. With exec the browser takes the place of the shell and gets the signals meant for
    // it.
    writeFileSync(command, `#!/bin/sh\nexec ${within} ${process.env.CHROMIUM} "$@"\n`, { mode: 0o755 })
    const site = await open(command, address)
    const office = await open(process.env.CHROMIUM!, address)
    closing.push(() => Promise.all([site.close(), office.close()]))
    const [one, ...others] = everybody.slice(0, 6)
    const crowds = [await Crowd.gather(site, keepCameras), await Crowd.gather(office, keepCameras)]
    await crowds[0].enter(address, platform, [one])
    await crowds[1].enter(address, platform, others)
    // Up, five pages look at one sender; down, one page looks at five.
    return await (way === 'up'
      ? arrivalAt(crowds[1].pages, [one], seconds)
      : arrivalAt(crowds[0].pages, others, seconds))
  } finally {
    for (const deed of closing.reverse()) await deed()
  }
}

const keepCameras = () => undefined

/**
 * Throws when the command fails, so a set-up that stops halfway goes straight to the undoing.
 */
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

/** What has come from somebody so far. */
interface Seen {
  /** Another one after an interruption. */
  connection: string
  width: number
  /**
   * A total since the connection began, like the sound counts; only the difference of two looks
   * tells a rate.
   */
  pictures: number
  soundPackets: number
  soundPacketsLost: number
}

/** Runs in the page. */
async function look(senders: string[]): Promise<Seen[]> {
  // Playwright sends the function's text to the page, so nothing else of this module can be used
  // in here.
  const { rooms } = window as unknown as { rooms: Room[] }
  const seen: Seen[] = []
  for (const link of rooms.flatMap((room) => senders.map((sender) => room.linkTo(sender)))) {
    // Somebody without a link still gets an entry, with an empty id and zeros, so that places
    // match from look to look.
    const connection = link?.stream.id ?? ''
    const all = { connection, width: 0, pictures: 0, soundPackets: 0, soundPacketsLost: 0 }
    for (const each of (await link?.statistics())?.values() ?? []) {
      if (each.type !== 'inbound-rtp') continue
      const stream = each as RTCInboundRtpStreamStats
      all.width ||= stream.frameWidth ?? 0
      all.pictures += stream.framesDecoded ?? 0
      if (stream.kind !== 'audio') continue
      all.soundPackets = stream.packetsReceived ?? 0
      all.soundPacketsLost = stream.packetsLost ?? 0
    }
    seen.push(all)
  }
  return seen
}

/** How the pictures and the sound of these people arrive. */
async function arrivalAt(pages: Page[], people: Person[], seconds: number): Promise<Arrival> {
  const senders = people.map(({ account }) => account)
  const lookAtAll = async () => (await Promise.all(pages.map((page) => page.evaluate(look, senders)))).flat()
  // By then the phones have found out what their lines carry.
  await wait(40_000)
  const start = Date.now()
  let seen = await lookAtAll()
  const arrivals = seen.map(() => ({ pictures: 0, packets: 0, lost: 0, heard: start, silence: 0, exits: 0 }))
  while (Date.now() < start + seconds * 1000) {
    await wait(100)
    const now = await lookAtAll()
    for (const [place, arrival] of arrivals.entries()) {
      const isSame = now[place].connection === seen[place].connection
      // A new connection counts from zero again: 12 packets after 900 on the old one are 12 more,
      // not 888 fewer.
      const before = isSame ? seen[place] : { pictures: 0, soundPackets: 0, soundPacketsLost: 0 }
      arrival.pictures += now[place].pictures - before.pictures
      arrival.packets += now[place].soundPackets - before.soundPackets
      arrival.lost += now[place].soundPacketsLost - before.soundPacketsLost
      if (now[place].soundPackets !== before.soundPackets) arrival.heard = Date.now()
      arrival.silence = Math.max(arrival.silence, Date.now() - arrival.heard)
      // Losing a connection or changing it counts once; coming back from none does not count
      // again.
      if (!isSame && seen[place].connection) arrival.exits++
    }
    seen = now
  }
  const all = (field: keyof (typeof arrivals)[0]) => arrivals.map((arrival) => arrival[field])
  const sum = (numbers: number[]) => numbers.reduce((total, each) => total + each, 0)
  return {
    width: Math.min(...seen.map(({ width }) => width)),
    picturesPerSecond: Math.min(...all('pictures')) / seconds,
    soundPackets: sum(all('packets')),
    soundPacketsLost: sum(all('lost')),
    longestSilence: Math.max(...all('silence')) / 1000,
    exits: Math.max(...all('exits')),
  }
}
