/*
 * Opens notices whose attachment is called HTML by its host, can't be read by the app, or sits on
 * a host that is gone, and follows the app through saving, showing and sharing it. One helper puts
 * the notice into the platform's next answer; each test replaces the browser functions or the host
 * that it wants to observe.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { storeFile } from '../server/blocks/media/files'
import type { Platform } from '../server/machinery/platform'
import { expect, people, test, type App } from './app'

/**
 * Run on the app's origin, it would leave a trace in that origin's storage, where the test looks
 * at its end.
 */
const script = `<script>localStorage.setItem('stolen', localStorage.access_token)</script>`

/**
 * Returns after the tap without waiting for the file, so callers listen for a download or a new
 * page beforehand.
 */
async function download(app: App, platform: Platform, noticeFile: string) {
  platform.once('tool/notify/detail', () => Response.json({ code: 200, data: { id: '1', noticeFile } }))
  await app.open('pages/my/notice_detail')
  await app.shown.getByText('附件下载').click()
}

test('an attachment never runs, whatever its host calls it, and waits for a tap where windows are blocked', async ({
  app,
  platform,
  page,
  url,
}) => {
  await app.logIn(people.worker)
  const shownTypes = await page.evaluateHandle(() => {
    const types: string[] = []
    // The first call finds the list still empty and returns null, as for a blocked window. Its
    // type arrives later, so the call after the dialog gets a window.
    window.open = (address) => {
      void fetch(address!).then(({ headers }) => types.push(headers.get('content-type')!))
      return types.length ? ({} as Window) : null
    }
    return types
  })
  await page.route('**/a.*', (route) => route.fulfill({ body: script, contentType: 'text/html' }))
  for (const name of ['a.docx', 'a.pdf']) {
    const saved = page.waitForEvent('download')
    await download(app, platform, `${url}/${name}`)
    expect((await saved).suggestedFilename()).toBe(name)
    await page.goBack()
  }
  await app.dialog.getByRole('button', { name: '打开' }).click()
  await expect.poll(() => shownTypes.jsonValue()).toEqual(['application/pdf', 'application/pdf'])

  // Nor does it run for who follows its link.
  await page.goto(storeFile(platform, new File([script], 'a.html', { type: 'text/html' }), url))
  await app.start()
  expect(await app.stored('stolen')).toBeNull()
})

test('the browser gets the address of a file that the app may not read; a host that is gone is a failure', async ({
  app,
  platform,
  context,
}) => {
  // Another port is another origin, and without CORS headers the app's script can't read the
  // answer.
  const host = createServer((_, answer) => answer.end('值班安排')).listen(0, '127.0.0.1')
  await new Promise((listening) => host.once('listening', listening))
  const address = `http://127.0.0.1:${(host.address() as AddressInfo).port}/plan.txt`
  await app.logIn(people.worker)
  const opening = context.waitForEvent('page')
  await download(app, platform, address)
  const opened = await opening
  await expect(opened).toHaveURL(address)
  expect(await opened.evaluate(() => window.opener as unknown)).toBeNull()
  await expect(app.toast(/下载|plan/)).toHaveCount(0)
  await opened.close()

  // Connections kept alive are cut too, so that the next tap finds nobody.
  host.close().closeAllConnections()
  await app.shown.getByText('附件下载').click()
  await expect(app.toast('下载失败')).toBeVisible()
})

test('an iPhone whose sheet never tells that it has closed shows the next attachment, too', async ({
  app,
  page,
  platform,
  url,
}) => {
  await page.addInitScript(() => {
    const shared: string[] = ((window.top as unknown as { shared: string[] }).shared ??= [])
    const share = ({ files }: { files: File[] }) => {
      // Any further share in this document fails, as while a sheet is open. So b.pdf can join
      // a.pdf in the list only from another frame, with a navigator of its own under the same top
      // window.
      navigator.share = () => Promise.reject(new DOMException('', 'InvalidStateError'))
      shared.push(files[0].name)
      return new Promise(() => {})
    }
    Object.assign(navigator, { standalone: true, share })
  })
  await page.route('**/*.pdf', (route) => route.fulfill({ body: '%PDF' }))
  await app.logIn(people.worker)
  await download(app, platform, `${url}/a.pdf`)
  await page.goBack()
  await download(app, platform, `${url}/b.pdf`)
  await app.confirm('b.pdf', '打开')
  expect(await page.evaluate('shared')).toEqual(['a.pdf', 'b.pdf'])
})
