/*
 * Brings two people into one meeting, prints the console and connection statistics of both pages,
 * and expects each to see the other's picture move.
 */
import { people } from './app'
import { expectMoving, join, pictureOf } from './in-meeting'
import { test } from './media-server'
test('two', async ({ app, other, mediaServer, platform }) => {
  for (const { page } of [app, other]) { page.on('console', (m) => console.log(m.text()));
   // Has to be in place before `join`: an init script affects only pages loaded later, and
   // connections made earlier would be missing from `pcs`.
   await page.addInitScript(()=>{ const O = RTCPeerConnection; (window as any).pcs=[]; (window as any).RTCPeerConnection = class extends O { constructor(c: any){ super(c); (window as any).pcs.push(this) } } }) }
  await join(app, platform, people.areaManager)
  await join(other, platform, people.supervisor)
  await app.page.waitForTimeout(8000)
  await app.page.screenshot({ path: '/tmp/two.png' })
  for (const { page } of [app, other]) console.log(await page.evaluate(async () => { const out=[]; for (const pc of (window as any).pcs) { out.push(pc.connectionState+pc.signalingState); for (const x of (await pc.getStats()).values()) if (/bound-rtp/.test(x.type)&&!/remote/.test(x.type)) out.push(JSON.stringify([x.type,x.kind,x.rid,x.frameWidth,x.framesDecoded??x.framesEncoded,x.packetsReceived])) } return out.join('\n') }))
  await expectMoving(pictureOf(app, people.supervisor))
  await expectMoving(pictureOf(other, people.areaManager))
})
