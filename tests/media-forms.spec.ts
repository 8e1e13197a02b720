/*
 * Drives the app in a browser through the life of photos and videos that a form collects:
 * choosing, recording, uploading, failing, retrying, deleting and submitting. A fixture builds the
 * app once for each worker, with tests/MediaForm.vue in the place of one page, and a second one
 * serves that build to each test together with the platform that answers it. The tests script or
 * hold the platform's answers before the action that causes a request, then compare what the
 * platform was sent with what the page shows. Groups of the form are found by their label, so one
 * form serves many cases.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { build } from 'vite'
import { serveApp } from '../server/machinery/serve'
import { test as base, expect, people, type App } from './app'
import { hasPicture, largeVideo, photo, video } from './files'

/**
 * Serves twice: as the end of the source path that the build replaces, and as the address at which
 * the tests open the form.
 */
const formPage = 'pages/apps/sqlite'

/** The app with a form at the place of one of its pages. */
const test = base.extend<object, { formApp: string }>({
  formApp: [
    async ({}, use) => {
      // The system adds random characters after the hyphen, so workers that build at the same time
      // do not write into one folder.
      const folder = mkdtempSync(`${tmpdir()}/form-`)
      // The path is relative to the working directory, so the run has to start where `tests` lies.
      const form = readFileSync('tests/MediaForm.vue', 'utf8')
      const plugin = {
        name: 'form',
        enforce: 'pre' as const,
        // The first plugin that returns something decides a module's content. `undefined` passes
        // the module on, so this one page is exchanged and the rest is loaded as usual. An id with
        // a query after `.vue` does not match either.
        load: (id: string) => (id.endsWith(`/src/${formPage}.vue`) ? form : undefined),
      }
      // The folder lies in the system's place for temporary files, usually outside the project,
      // where Vite empties a folder only when told to.
      await build({ logLevel: 'error', plugins: [plugin], build: { outDir: folder, emptyOutDir: true } })
      // Returns when the worker has finished its tests, so the folder must not be removed before.
      await use(folder)
      rmSync(folder, { recursive: true })
    },
    { scope: 'worker', timeout: 60_000 },
  ],
  // Runs for each test, unlike the build. Port 0 lets the system pick a free port, so workers do
  // not compete for one. The answer to the form's submission is registered before the app can be
  // reached.
  url: async ({ platform, formApp }, use) => {
    platform.on('POST', 'media-form', () => null)
    const { url, close } = await serveApp(platform, { port: 0, root: formApp })
    await use(url)
    await close()
  },
})

// One build serves all of them.
test.describe.configure({ mode: 'default' })

const uploads = 'blade-resource/oss/endpoint/put-img-file'
const groupOf = (app: App, label: string) => app.shown.getByRole('region', { name: label })
/**
 * The digit right after 照片 is what counts: "照片1" matches, while "照片未上传，重新上传", "添加照片" and "删除照片1"
 * do not. The count is therefore of photos that stand in the group, without those whose upload has
 * failed.
 */
const photosOf = (app: App, label: string) => groupOf(app, label).getByRole('button', { name: /^照片\d/ })

/**
 * Reads the keys of the files that the app keeps on the phone. The app must have made the store
 * before, as opening a database that does not exist gives an empty one, in which the transaction
 * throws.
 */
const keptFiles = (app: App) =>
  app.page.evaluate(async () => {
    // Only success is listened for. A failed request leaves the promise open, and the test ends by
    // its timeout.
    const done = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve) => (request.onsuccess = () => resolve(request.result)))
    return done((await done(indexedDB.open('files'))).transaction('files').objectStore('files').getAllKeys())
  })

/**
 * The list of sources is looked for on the whole page, not in the group whose button opened it.
 * What follows, an album or the camera, is left to the caller.
 */
async function choose(app: App, label: string, source: string) {
  await groupOf(app, label).getByRole('button', { name: /^添加/ }).click()
  await app.page.getByRole('button', { name: source, exact: true }).click()
}

test('a group takes what was chosen for it, up to its limit', async ({ app, page }) => {
  await app.logIn(people.worker, formPage)
  await choose(app, '安全技术交底', '单位相册')
  // The fourth is ticked before the first, and the first picture in the group must then be
  // sample3: the order of choosing counts, not that of the album.
  for (const place of [3, 0]) await app.shown.getByRole('checkbox').nth(place).click()
  await app.shown.getByRole('button', { name: '选择(2)' }).click()
  await expect(photosOf(app, '安全技术交底')).toHaveCount(2)
  await expect(photosOf(app, '消防器材')).toHaveCount(0)
  await expect(groupOf(app, '安全技术交底').locator('img').first()).toHaveAttribute('src', /sample3/)

  await choose(app, '安全技术交底', '单位相册')
  await app.shown.getByRole('checkbox').first().click()
  // Leaving the album without confirming drops the tick, so the group stays at 2 of 4.
  await page.goBack()
  await expect(groupOf(app, '安全技术交底')).toContainText('2/4')

  await choose(app, '安全技术交底', '单位相册')
  // Two stand already and three are added, which makes five for four places: two go in and the
  // message names the one left out.
  for (const place of [1, 2, 4]) await app.shown.getByRole('checkbox').nth(place).click()
  await app.shown.getByRole('button', { name: '选择(3)' }).click()
  await expect(app.toast('最多4张照片，有1张未添加')).toBeVisible()
  await expect(groupOf(app, '安全技术交底')).toContainText('4/4')
  // A full group has no button to add with. Deleting one photo then brings the count from 4 to 3.
  await expect(groupOf(app, '安全技术交底').getByRole('button', { name: '添加照片' })).toHaveCount(0)
  await groupOf(app, '安全技术交底').getByRole('button', { name: '删除照片1' }).click()
  await app.dialog.getByRole('button', { name: '确定' }).click()
  await expect(groupOf(app, '安全技术交底')).toContainText('3/4')
})

test('photos whose upload breaks are tried again, or wait in their places', async ({
  app,
  context,
  platform,
}) => {
  const takePhoto = (number: number) => app.capture(photo(number), () => choose(app, '消防器材', '相机'))
  const broken = () => new Response('', { status: 500 })
  await app.logIn(people.worker, formPage)
  // Each hold takes one upload and returns the function that lets its answer go. Both are set
  // before the camera is used, so no photo gets the usual answer by chance.
  const failures = [1, 2].map(() => platform.hold(uploads, broken))
  for (const number of [1, 2]) await takePhoto(number)
  // Both uploads must be under way before the first fails, or the app could ask about one photo
  // alone.
  await expect.poll(() => platform.sent(uploads)).toHaveLength(2)
  for (const fail of failures) fail()
  // One question is about both.
  platform.once(uploads, (usual) => usual())
  // Of the two retries one gets the usual answer and the other hangs here. That lets the next
  // lines see one photo in place while the other is still open.
  const failAgain = platform.hold(uploads, broken)
  await app.confirm('拍摄的内容已保存在手机上', '重新上传')
  await expect(photosOf(app, '消防器材')).toHaveCount(1)
  failAgain()
  await app.confirm('拍摄的内容已保存在手机上', '稍后上传')
  // Index 2 is the first request after the two failures, so a retry has to carry the position and
  // project too.
  expect(platform.sent(uploads)[2].fields).toMatchObject({
    latitude: '26.09673',
    longitude: '104.202219',
    projectId: '1459100000000000000',
    projectName: '白沙村北',
  })

  await app.refused('提交', '有照片或视频尚未上传')
  const again = app.shown.getByRole('button', { name: '照片未上传，重新上传' })
  // Without a signal the retry ends in a message, with the button still there and no question
  // asked. It adds nothing to the uploads counted below.
  await context.setOffline(true)
  await again.click()
  await expect(app.toast('当前没有网络信号，已保存在手机上')).toBeVisible()
  await expect(again).toBeVisible()
  await expect(app.dialog).toBeHidden()
  await context.setOffline(false)

  await app.comeBack(people.worker, formPage)
  await expect(photosOf(app, '消防器材')).toHaveCount(1)
  await app.tap('照片未上传，重新上传', groupOf(app, '消防器材'))
  await expect(photosOf(app, '消防器材')).toHaveCount(2)
  // Two first attempts, two retries and the one after the return make five; the tap without a
  // signal would have made six.
  expect(platform.sent(uploads)).toHaveLength(5)

  // They stand in the own album until their form has gone, and no longer.
  const album = async () => {
    await app.open('pages/apps/photoselect')
    return app.shown.getByRole('checkbox', { name: '消防器材' })
  }
  await expect(await album()).toHaveCount(2)
  await app.tap('返回')
  await app.tap('提交')
  // Polled, because the files may go a moment after the form has been sent.
  await expect.poll(() => keptFiles(app)).toEqual([])
  await album()
  await expect(app.shown).toContainText('未检索到数据')
})

test('what waits for the library stays on the phone when a form has been sent with it', async ({
  app,
  platform,
}) => {
  const library = 'scene/media/save'
  // The loss has to be arranged before the upload starts. The action is passed in because the two
  // photos are uploaded from different pages.
  const uploadLater = async (upload: () => Promise<void>) => {
    await app.lose(library)
    await upload()
    await app.confirm('没有收到平台的回复', '稍后再试')
  }
  const uploadFromList = async (title: string) => {
    await app.shown.getByRole('button', { name: title }).click()
    await app.tap('上传', app.page.locator('.van-action-sheet'))
  }
  await app.logIn(people.worker, 'pages/apps/photo')
  await app.capture(photo(), () => app.tap('添加照片'))
  await app.shown.getByPlaceholder('照片描述').fill('塔身吊装')
  await uploadLater(() => app.tap('上传'))
  await app.open(formPage)
  await choose(app, '消防器材', '个人相册')
  await app.shown.getByRole('checkbox').click()
  await app.tap('选择(1)')
  await app.capture(photo(2), () => choose(app, '消防器材', '相机'))
  // One photo comes from the personal album, where it still waits for the library, the other
  // straight from the camera. The form takes both alike.
  await expect(photosOf(app, '消防器材')).toHaveCount(2)
  await app.open('pages/apps/photolist')
  await uploadLater(() => uploadFromList('消防器材'))
  await app.tap('返回')
  await app.tap('提交')
  await expect(app.shown.getByText('已提交2张')).toBeVisible()

  // Sending the form must not remove what the library has not confirmed: both titles are still in
  // the list and can be uploaded from there.
  await app.comeBack(people.worker, 'pages/apps/photolist')
  for (const title of ['塔身吊装', '消防器材']) {
    await uploadFromList(title)
    await expect(app.shown.getByRole('button', { name: title })).toContainText('已上传')
  }
  expect(platform.sent(library)).toHaveLength(2)
  // Two pictures, two files sent: a later attempt at the library uses the link that it has and
  // does not send the picture again.
  expect(platform.sent(uploads)).toHaveLength(2)
})

test('a photo whose page is left while it uploads is in its group on the next visit', async ({
  app,
  platform,
}) => {
  await app.logIn(people.worker, formPage)
  for (const count of [1, 2]) {
    // Set anew in each round, since a hold takes one upload. The page is left while that upload is
    // still without an answer.
    const arrive = platform.hold(uploads)
    await app.capture(photo(count), () => choose(app, '消防器材', '相机'))
    await expect.poll(() => platform.sent(uploads)).toHaveLength(count)
    await app.tap('返回')
    // The first link comes to a page that stands again, the second to none, before the app's end.
    if (count === 1) await app.open(formPage)
    // The wait begins before the answer is let go, as an event that has passed is not seen
    // afterwards.
    const answer = app.page.waitForEvent('requestfinished', (request) => request.url().endsWith(uploads))
    arrive()
    await answer
    if (count === 2) {
      // The album is read when the phone has noted the link.
      await app.open('pages/apps/photoselect')
      await expect(app.shown.getByRole('checkbox')).toHaveCount(2)
      await app.comeBack(people.worker, formPage)
    }
    await expect(photosOf(app, '消防器材')).toHaveCount(count)
  }
  // One upload for each photo: neither coming back to the form nor a new start of the app sends a
  // picture twice.
  expect(platform.sent(uploads)).toHaveLength(2)
})

test('a photo outlives an app that ends while it makes the photo smaller', async ({ app, page }) => {
  await app.logIn(people.worker, formPage)
  // Puts in place of the browser's function one that never finishes, and resolves at its first
  // call. It is not awaited here, because that call comes only after the photo is taken; awaiting
  // it later shows that the work has begun and hangs.
  const shrinking = page.evaluate(
    () => new Promise<void>((begun) => (window.createImageBitmap = () => new Promise(() => begun()))),
  )
  await app.capture(photo(), () => choose(app, '消防器材', '相机'))
  await shrinking
  await app.logIn(people.worker, 'pages/apps/photoselect')
  await expect(app.shown.getByRole('checkbox', { name: '消防器材' })).toBeVisible()
  // A width is known only once the browser has decoded the picture, so this proves that the stored
  // file is whole and not merely listed.
  await expect(app.shown.locator('img')).toHaveJSProperty('naturalWidth', 400)
})

test('a video that the app has had no time to make smaller is made smaller before it is sent', async ({
  app,
  page,
  platform,
}) => {
  test.slow()
  await app.logIn(people.worker, formPage)
  const recording = await largeVideo(page)
  // The same means as for photos: `flush` never ends, so the encoder takes frames but the smaller
  // video is not finished before the app is opened again.
  const encoding = page.evaluate(
    () => new Promise<void>((begun) => (VideoEncoder.prototype.flush = () => new Promise(() => begun()))),
  )
  await app.capture(recording, () => choose(app, '现场视频', '相机'))
  await encoding
  await app.comeBack(people.worker, formPage)
  await app.tap('视频未上传，重新上传')
  await expect(groupOf(app, '现场视频').locator('video')).toBeVisible()
  // This is the first upload on record, so a video sent at full size before the smaller one would
  // fail the test.
  const [{ file }] = platform.sent('blade-resource/oss/endpoint/put-file')
  expect(file?.size).toBeLessThan(recording.buffer.length / 2)
})

test('a photo goes up although the phone does not find its place, which joins it later', async ({
  app,
  page,
  platform,
}) => {
  await app.logIn(people.worker)
  await app.phone({ finds: false })
  await app.open(formPage)
  await app.capture(photo(), () => choose(app, '消防器材', '相机'))
  await expect(photosOf(app, '消防器材')).toHaveCount(1)
  // The fields are sent empty rather than left out when there is no position.
  expect(platform.sent(uploads)[0].fields).toMatchObject({ latitude: '', longitude: '' })

  // Also when its upload has failed and its form was opened again meanwhile.
  platform.once(uploads, () => new Response('', { status: 500 }))
  await app.capture(photo(2), () => choose(app, '消防器材', '相机'))
  await app.dialog.getByRole('button', { name: '稍后上传' }).click()
  await app.tap('返回')
  await app.open(formPage)
  const again = groupOf(app, '消防器材').getByRole('button', { name: '照片未上传，重新上传' })
  await expect(again).toBeVisible()
  await app.phone({ finds: true })
  // The retry below has to wait for this. As long as an entry has an empty latitude, the photo
  // could still go up without its place.
  await expect.poll(() => app.latitudes()).not.toContain('')
  await again.click()
  await expect(photosOf(app, '消防器材')).toHaveCount(2)
  // Index 0 went without a place, index 1 failed, and index 2 is the retry, which has the place
  // that was found meanwhile.
  expect(platform.sent(uploads)[2].fields).toMatchObject({ latitude: '26.09673' })

  await app.open('pages/apps/photolist')
  await app.shown.getByRole('button', { name: '未上传' }).last().click()
  await app.tap('上传', page.locator('.van-action-sheet'))
  await expect(app.shown.getByRole('button', { name: '已上传' })).toBeVisible()
  // The library gets the position from the phone's entry as it stands now, not as it was when the
  // picture was taken.
  expect(platform.sent('scene/media/save')[0].body).toMatchObject({ latitude: '26.09673' })
})

test('a page that closes for want of a position takes along the list that stands over it', async ({
  app,
  page,
}) => {
  const list = 'pages/apps/flight/flightsitesingle/flightsitesingle_list'
  await app.logIn(people.safetySpecialist, list)
  await app.phone({ finds: false })
  await app.shown.getByRole('article').first().click()
  await app.shown.getByRole('button', { name: '添加照片' }).first().click()
  // Looked for on the whole page, as the list lies over the form. If it outlived the form, it
  // would stand over a page that it does not belong to.
  const sources = page.getByRole('button', { name: '单位相册' })
  await expect(sources).toBeVisible()
  await app.phone({ refused: true })
  await expect(app.on(list)).toBeVisible()
  await expect(sources).toBeHidden()
})

test('a photo on its way keeps its place, and the form waits for it', async ({ app, platform }) => {
  await app.logIn(people.worker, formPage)
  const arrive = platform.hold(uploads)
  await app.capture(photo(), () => choose(app, '消防器材', '相机'))
  await app.shown.getByRole('button', { name: '提交' }).click()
  await expect(app.toast('照片或视频正在上传，请稍候再提交')).toBeVisible()
  await choose(app, '消防器材', '单位相册')
  for (const place of [0, 1, 2, 3]) await app.shown.getByRole('checkbox').nth(place).click()
  await app.shown.getByRole('button', { name: '选择(4)' }).click()
  // Four were chosen, but the photo on its way holds one of the four places, so three go in. When
  // its answer arrives the count reaches four without pushing out another.
  await expect(photosOf(app, '消防器材')).toHaveCount(3)
  arrive()
  await expect(photosOf(app, '消防器材')).toHaveCount(4)
  await app.shown.getByRole('button', { name: '提交' }).click()
  await expect(app.shown.getByText('已提交4张')).toBeVisible()
})

test('a video goes up beside its form, which can be left meanwhile, and ends when it is deleted', async ({
  app,
  page,
  platform,
}) => {
  const videos = 'blade-resource/oss/endpoint/put-file'
  const place = groupOf(app, '现场视频')
  const film = () => app.capture(video(), () => choose(app, '现场视频', '相机'))
  await app.logIn(people.worker, formPage)
  // The function that would let the answer go is not kept: this upload can end only by being cut
  // off, which the failed request below proves.
  platform.hold(videos)
  await film()
  await expect(place.getByRole('status')).toContainText('正在上传')
  await app.refused('提交', '照片或视频正在上传')
  const ended = page.waitForEvent('requestfailed', (request) => request.url().endsWith(videos))
  await app.tap('删除未上传的视频', place)
  await app.confirm('确定要删除吗？')
  await ended
  // An upload that the user has ended is not a failure to ask about.
  await expect(app.dialog).toBeHidden()

  const arrive = platform.hold(videos)
  await film()
  await expect.poll(() => platform.sent(videos)).toHaveLength(2)
  await page.goBack()
  await app.open('pages/apps/connectionlist')
  await app.shown.getByRole('button', { name: '现场视频' }).click()
  // The same video is offered in the list while the form sends it. A second upload from there is
  // refused, so the file does not go up twice.
  await app.tap('上传', page.locator('.van-action-sheet'))
  await expect(app.toast('正在随表单上传')).toBeVisible()
  await app.open(formPage)
  await expect(place.getByRole('status')).toContainText('正在上传')
  // The page that began the upload has been left. The answer must reach the form that was opened
  // since.
  arrive()
  await expect(place.locator('video')).toBeVisible()
})

test('a video that goes up while its user logs out waits for that user, and disturbs nobody else', async ({
  app,
  page,
  platform,
}) => {
  const videos = 'blade-resource/oss/endpoint/put-file'
  const logOut = async () => {
    await app.open('pages/my/home')
    await app.tap('退出账号')
    await app.confirm('确定退出登录吗？')
    await expect(app.on('pages/login/login')).toBeVisible()
  }
  await app.logIn(people.worker, formPage)
  const fail = platform.hold(videos, () => new Response('', { status: 500 }))
  await app.capture(video(), () => choose(app, '现场视频', '相机'))
  await expect.poll(() => platform.sent(videos)).toHaveLength(1)
  await logOut()
  // The failure comes when nobody is logged in, so it shows a message only. The question whether
  // to upload again waits for the worker's next login.
  fail()
  await expect(app.toast('服务器异常')).toBeVisible()
  await app.enter(people.worker)
  platform.hold(videos)
  await app.confirm('拍摄的内容已保存在手机上', '重新上传')
  await expect.poll(() => platform.sent(videos)).toHaveLength(2)

  await logOut()
  // Begins after the logout, so the request must still be running then. It is cut off only as
  // another user enters, who must not carry on the upload of someone else.
  const ended = page.waitForEvent('requestfailed', (request) => request.url().endsWith(videos))
  await app.enter(people.supervisor)
  await ended
  await logOut()
  await app.enter(people.worker)
  await expect(app.on('pages/task/home')).toBeVisible()
  await app.open(formPage)
  await app.tap('视频未上传，重新上传')
  await expect(groupOf(app, '现场视频').locator('video')).toBeVisible()
})

test('who deletes from the list what a form still waits for is told so, and the form goes without', async ({
  app,
  platform,
}) => {
  await app.logIn(people.worker, formPage)
  platform.once(uploads, () => new Response('', { status: 500 }))
  await app.capture(photo(), () => choose(app, '消防器材', '相机'))
  await app.confirm('拍摄的内容已保存在手机上', '稍后上传')
  await app.open('pages/apps/photolist')
  await app.shown.getByRole('button', { name: '消防器材' }).click()
  await app.tap('删除', app.page.locator('.van-action-sheet'))
  await app.confirm('未提交的表单中也会删除')
  await app.tap('返回')
  // The one button left is the one that adds: neither the photo nor the offer to upload it again
  // remains.
  await expect(groupOf(app, '消防器材').getByRole('button')).toHaveCount(1)
  expect(await keptFiles(app)).toEqual([])
})

test('a photo whose session has ended is uploaded after the next login', async ({ app, platform }) => {
  await app.logIn(people.worker, formPage)
  await app.capture(photo(), async () => {
    await choose(app, '消防器材', '相机')
    // The tokens end when the camera has been asked for but the upload has not begun, so the
    // upload itself meets the ended session.
    platform.expireTokens()
  })
  await expect(app.on('pages/login/login')).toBeVisible()
  await app.enter(people.worker)
  await app.dialog.getByRole('button', { name: '重新上传' }).click()
  await expect(photosOf(app, '消防器材')).toHaveCount(1)
})

test('a video is recorded, removed, and chosen from the library with its time', async ({ app, platform }) => {
  await app.logIn(people.worker, formPage, '?now=2026-05-01T12:59')
  await app.capture(video(), () => choose(app, '现场视频', '相机'))
  const player = groupOf(app, '现场视频').locator('video')
  // Polled, since the player needs a moment to load and decode before it has a picture to show.
  await expect.poll(() => player.evaluate(hasPicture)).toBe(true)
  await expect(app.shown.locator('output')).toContainText('2026-05-01 12:59')
  expect(platform.sent('blade-resource/oss/endpoint/put-file')).toHaveLength(1)
  await groupOf(app, '现场视频').getByRole('button', { name: '删除视频' }).click()
  await app.dialog.getByRole('button', { name: '确定' }).click()
  await expect(app.shown.locator('output')).toBeEmpty()
  await choose(app, '现场视频', '单位视频')
  await app.shown.getByRole('button', { name: '选择' }).last().click()
  await expect(groupOf(app, '现场视频').locator('video')).toHaveAttribute('src', /sample.mp4/)
  // A video from the library brings its own time of recording; the app's clock stands at the first
  // of May.
  await expect(app.shown.locator('output')).toHaveText('2026-04-21 10:11:00')
  expect(platform.sent('scene/media/page')[0].fields).toMatchObject({
    type: '2',
    projectId: '1459100000000000000',
  })
})

test('a video whose upload failed is sent again days later, and can still enter the library', async ({
  app,
  platform,
}) => {
  const videos = 'blade-resource/oss/endpoint/put-file'
  const failLater = async (send: () => Promise<void>) => {
    platform.once(videos, () => new Response('', { status: 500 }))
    await send()
    await app.dialog.getByRole('button', { name: '稍后上传' }).click()
    // The question must be gone before the next round, where the same button would otherwise be
    // found too early.
    await expect(app.dialog).toBeHidden()
  }
  await app.logIn(people.worker, formPage, '?now=2026-05-01T09:00')
  await failLater(() => app.capture(video(), () => choose(app, '现场视频', '相机')))
  await failLater(() => app.shown.getByRole('button', { name: '视频未上传，重新上传' }).click())

  await app.comeBack(people.worker, formPage, '?now=2026-05-04T11:00')
  await app.tap('视频未上传，重新上传')
  await expect(app.shown.locator('output')).toContainText('2026-05-01 09:00')
  // Two failures and one success give three files of one size: a retry sends the stored video and
  // does not make it smaller once more.
  expect(new Set(platform.sent(videos).map(({ file }) => file?.size)).size).toBe(1)

  await app.open('pages/apps/connectionlist')
  await app.shown.getByRole('button', { name: '未上传' }).click()
  // Without `exact` the name would also match 未上传 and 已上传, which contain it.
  await app.page.getByRole('button', { name: '上传', exact: true }).click()
  await expect(app.shown.getByRole('button', { name: '已上传' })).toBeVisible()
  expect(platform.sent('scene/media/save')[0].body).toMatchObject({
    path: expect.stringContaining('/upload/'),
  })
})

test('a failed photo is promised no album that its form lacks; a video out of sight is not loaded', async ({
  app,
  platform,
}) => {
  await app.logIn(people.worker, formPage)
  platform.once(uploads, () => new Response('', { status: 500 }))
  // The group has a single button, and it leads straight to the camera without a list of sources.
  // That is why the question must not mention an album.
  await app.capture(photo(), () => groupOf(app, '人员照片').getByRole('button').click())
  await expect(app.dialog).toContainText('拍摄的内容已保存在手机上')
  await expect(app.dialog).not.toContainText('相册')
  expect(platform.sent('media/sample.mp4')).toHaveLength(0)
  // The count is zero just before, so the request must come from scrolling the group into view.
  await groupOf(app, '历史视频').scrollIntoViewIfNeeded()
  await expect.poll(() => platform.sent('media/sample.mp4')).not.toHaveLength(0)
})

test('a dictionary gives key and text, the entries below a choice, and nothing for a refused one', async ({
  app,
}) => {
  await app.logIn(people.worker, formPage)
  await app.pick('不合格类型', '视频问题')
  await app.pick('不合格原因', '视频内容与检查项不符')
  // The key 22 and its text stand together, which shows that the form receives both.
  await expect(app.shown.getByText('原因:22视频内容与检查项不符')).toBeVisible()
  await app.pick('不合格原因', '视频非当日拍摄')
  await expect(app.toast('不能选择这个原因')).toBeVisible()
  // A refused choice empties the field and does not bring back the reason chosen before. The label
  // without anything behind it shows that the key has gone as well.
  await expect(app.shown.getByLabel('不合格原因')).toHaveValue('')
  await expect(app.shown.getByText('原因:', { exact: true })).toBeVisible()
})
