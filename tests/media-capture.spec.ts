/*
 * Drives the capture pages for photos and videos in a browser and compares what they show with
 * what arrives at the platform. A test takes pictures through the helpers below, replaces or holds
 * back a platform answer before the tap that asks for it, and then reads the recorded requests by
 * order and content. What must outlive a closed page is checked by starting the app again or by
 * counting the files in IndexedDB. Faults, positions and clocks are therefore set before the step
 * that is to meet them.
 */
import type { Platform } from '../server/machinery/platform'
import { projects } from '../server/blocks/projects/projects'
import { App, demoPassword, expect, people, test } from './app'
import { hasPicture, largeVideo, photo, video } from './files'

const uploads = 'blade-resource/oss/endpoint/put-img-file'
const library = 'scene/media/save'

/**
 * Keeps the order of arrival and drops other requests, so that a whole upload can be compared as
 * one list of files and library entries.
 */
const sentMedia = (platform: Platform) =>
  platform.received.map(({ path }) => path).filter((path) => path === uploads || path === library)

const takePhoto = (app: App, number: number) =>
  app.capture(photo(number), () => app.shown.getByRole('button', { name: '添加照片' }).click())
/**
 * The exact name matters because Playwright otherwise matches parts of names: 采集 would also find
 * 照相采集.
 */
const tap = (app: App, name: string) => app.shown.getByRole('button', { name, exact: true }).click()

/** How many files stand on the phone: two of each photo, and the draft. */
const keptFiles = ({ page }: App) =>
  page.evaluate(async () => {
    // Handles success alone. A request that fails leaves the promise open, and the test then ends
    // by its time limit.
    const result = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve) => (request.onsuccess = () => resolve(request.result)))
    // Opening a database that does not exist would create it empty, without the object store that
    // is counted below. Looking at the names first keeps the check from changing what it checks,
    // and gives 0 before the app has stored anything.
    if (!(await indexedDB.databases()).some(({ name }) => name === 'files')) return 0
    const files = await result(indexedDB.open('files'))
    return result(files.transaction('files').objectStore('files').count())
  })

test.describe('without a connection', () => {
  // With the connection cut, a page can be started again only from what a service worker serves.
  test.use({ serviceWorkers: 'allow' })

  test('photos outlive the closed app and a broken upload', async ({ app, platform, page, context }) => {
    test.slow()
    // Starts the app again without a connection and ends on the page reached by 照相采集, so whatever
    // is found there was read from the phone and not from the memory of the earlier page.
    const enterOffline = async () => {
      await app.start()
      await app.shown.getByPlaceholder('请输入密码').fill(demoPassword)
      await tap(app, '离线登录')
      await tap(app, '照相采集')
    }
    await app.logIn(people.worker)
    // Waits until a worker is active. Going offline earlier could leave the next start with
    // nothing to load from.
    await page.evaluate(() => navigator.serviceWorker.ready)
    await context.setOffline(true)
    await enterOffline()
    await tap(app, '采集')
    for (const number of [1, 2, 3, 4]) await takePhoto(app, number)
    await expect(app.shown.getByText('4/4')).toBeVisible()
    // Four photos are the limit: the button for the last one must be fully in view, and the button
    // for adding must be gone.
    await expect(app.shown.getByRole('button', { name: '删除照片4' })).toBeInViewport({ ratio: 1 })
    await expect(app.shown.getByRole('button', { name: '添加照片' })).toHaveCount(0)

    // The app is closed before anything was saved, and once more.
    await expect.poll(() => keptFiles(app)).toBeGreaterThan(8)
    // The poll above passes at nine files, two for each of the four photos and one draft. The
    // second round shows that opening the draft does not use it up: it is there again after
    // another start without saving.
    for (let start = 0; start < 2; start++) {
      await enterOffline()
      await app.shown.getByText('有拍好的照片还没有保存').click()
      await expect(app.shown.getByText('4/4')).toBeVisible()
    }
    // A missing description is refused and the form stays open with its photos, so the same page
    // can be completed and saved.
    await tap(app, '保存')
    await expect(app.toast('照片描述不能为空')).toBeVisible()
    await app.shown.getByPlaceholder('照片描述').fill('基坑开挖')
    await tap(app, '保存')
    // Photos saved together share the description but become separate entries, hence four matches.
    await expect(app.on('pages/apps/photolist').getByText('基坑开挖')).toHaveCount(4)

    await enterOffline()
    await app.shown.getByRole('tab', { name: '未上传' }).click()
    // The connection returns after the offline login, so the list was opened from the phone and
    // the upload runs in that same session.
    await context.setOffline(false)
    await tap(app, '全选')
    // Each call sets the answer to one request, in order. The two usual answers do nothing but
    // move the failure to the third file; later requests are answered as usual again.
    platform.once(uploads, (usual) => usual())
    platform.once(uploads, (usual) => usual())
    platform.once(uploads, () => new Response('', { status: 500 }))
    await tap(app, '上传')
    await expect(app.toast('服务器异常请稍后再试')).toBeVisible()
    await expect(app.mask).toBeHidden()
    // The two uploaded photos have left the selection and the other two are still ticked, so the
    // next tap goes on without selecting anything.
    await expect(app.shown.getByRole('checkbox', { checked: true })).toHaveCount(2)
    await tap(app, '上传')
    await expect(app.shown.getByText('未检索到数据')).toBeVisible()
    // From the list, each photo sends its file and then its library entry. Photos one and two make
    // two pairs, the third file fails and gets no entry, and the second try sends a pair each for
    // photos three and four: nine requests.
    expect(sentMedia(platform)).toEqual([
      ...[uploads, library],
      ...[uploads, library],
      uploads,
      ...[uploads, library],
      ...[uploads, library],
    ])
    await app.shown.getByRole('tab', { name: '已上传' }).click()
    await expect(app.shown.getByText('基坑开挖')).toHaveCount(4)
  })
})

test('users of one phone see their own photos only', async ({ app }) => {
  await app.logIn(people.worker, 'pages/apps/photo')
  await takePhoto(app, 1)
  await app.shown.getByPlaceholder('照片描述').fill('塔身吊装')
  await tap(app, '保存')
  await expect(app.on('pages/task/home')).toBeVisible()
  // The same phone is used by another person first and then by the worker again, which shows both
  // that the photo is hidden from the one and that it is still there for the other.
  for (const [person, count] of [
    [people.supervisor, 0],
    [people.worker, 1],
  ] as const) {
    for (const list of ['pages/apps/photolist', 'pages/apps/photoselect']) {
      await app.logIn(person, list)
      // Waiting for the message comes before counting none, because a list that has not loaded yet
      // would also show no photo.
      await expect(count ? app.shown.getByText('塔身吊装') : app.toast('未检索到数据')).toBeVisible()
      await expect(app.shown.getByText('塔身吊装')).toHaveCount(count)
    }
  }
})

// Unlike the list, the capture page sends the files of its photos first and the library entries
// after the last file.
test('a failed file leaves all photos of a page out of the library until the next try, which begins there', async ({
  app,
  platform,
  page,
}) => {
  await app.logIn(people.worker, 'pages/apps/photolist')
  await tap(app, '采集')
  await expect(app.shown).toContainText('采集地址云汀市松溪县白沙路18号')
  for (const number of [1, 2, 3]) await takePhoto(app, number)
  await app.shown.getByPlaceholder('照片描述').fill('接地电阻测量')
  platform.once(uploads, (usual) => usual())
  // This refusal comes with status 200 and is told by success being false, so the status alone
  // does not decide whether a file was accepted.
  platform.once(uploads, () => Response.json({ success: false, msg: '文件已损坏' }))
  await tap(app, '上传')
  await expect(app.toast('文件已损坏')).toBeVisible()
  await expect(app.mask).toBeHidden()
  // The third file was not tried after the second had failed, and the first, though accepted, has
  // no library entry.
  expect(sentMedia(platform)).toEqual([uploads, uploads])

  // The library answer is held until arrive is called, which keeps the upload unfinished while the
  // back key is pressed.
  const arrive = platform.hold(library)
  await tap(app, '上传')
  await expect.poll(() => platform.sent(library)).toHaveLength(1)
  await page.goBack()
  await expect(app.mask).toContainText('照片上传中...')
  arrive()
  await expect(app.on('pages/apps/photolist').getByText('接地电阻测量')).toHaveCount(3)
  // Without the two requests of the first try, there remain the files of photos two and three and
  // then three entries. The first file is not sent again.
  expect(sentMedia(platform).slice(2)).toEqual([uploads, uploads, library, library, library])
  expect(platform.sent(library)[0].body).toMatchObject({
    title: '接地电阻测量',
    latitude: '26.09673',
    longitude: '104.202219',
    type: '1',
    timeType: '2',
  })
  // Three photos carry this mark, and the tab of the same name is the fourth match.
  await expect(app.shown.getByText('已上传', { exact: true })).toHaveCount(4)
})

/**
 * Sets the current project as the app stores it, with both values as JSON. The trailing undefined
 * keeps evaluate from having to hand the storage object back to the test.
 */
const workOn = (app: App, { id, name }: { id: string; name: string }) =>
  app.page.evaluate((project) => Object.assign(localStorage, project) && undefined, {
    defaultProjectId: JSON.stringify(id),
    defaultProjectName: JSON.stringify(name),
  })

test('a photo keeps its time, place and project whatever comes after it; only its user changes them', async ({
  app,
  platform,
}) => {
  const [former, present] = projects
  const notice = app.shown.getByRole('alert')
  await app.logIn(people.worker, '', '?now=2026-05-01T09:00')
  await workOn(app, former)
  await app.open('pages/apps/photo')
  await expect(app.shown).toContainText('纬度26.09673')
  await takePhoto(app, 1)
  await expect(app.shown.getByText('1/4')).toBeVisible()

  // On the next day the form is about another site, which the phone has yet to find.
  await workOn(app, present)
  // The position is moved but not yet found, so the form opens with the new day and without
  // coordinates. Once found, 27.5 is shown as 27.49 and some more digits, which is why latitudes
  // are compared by their beginning.
  await app.phone({ latitude: 27.5, finds: false })
  await app.logIn(people.worker, 'pages/apps/photolist', '?now=2026-05-02T15:00')
  await app.shown.getByText('有拍好的照片还没有保存').click()
  await expect(notice).toContainText(`1. 2026-05-01 09:00`)
  // The two labels directly after each other mean that both coordinates are empty.
  await expect(app.shown).toContainText(/采集时间2026-05-02 15:.*经度纬度/)
  await takePhoto(app, 2)
  await app.phone({ finds: true })
  await expect(app.shown).toContainText('纬度27.49')
  // The notice numbers the photos that differ from the form. The second photo was taken before the
  // place was known, but received it afterwards, so it is not listed.
  await expect(notice).not.toContainText('2. ')

  await app.shown.getByPlaceholder('照片描述').fill('基坑开挖')
  // The first answer leaves the earlier photo with its former project, and the second moves it to
  // the present one. Both rounds start from the former name in the notice, so the first must not
  // have changed it.
  for (const [answer, project] of [
    ['保留原项目', former],
    ['一起修改', present],
  ] as const) {
    await expect(notice).toContainText(former.name)
    await app.shown.getByLabel('项目名称').click()
    await app.tap('确定')
    await app.confirm('已拍的1张照片属于其他项目', answer)
    await expect(notice).toContainText(project.name)
    if (project === present) continue
    // What goes up with another project than it has in the end goes up anew.
    platform.once(uploads, (usual) => usual())
    // The first photo's file is accepted under the former project and the second fails, so no
    // library entry is made. When the project then changes, that accepted file no longer fits.
    platform.once(uploads, () => new Response('', { status: 500 }))
    await tap(app, '上传')
    await expect(app.toast('服务器异常请稍后再试')).toBeVisible()
  }
  // Also from the list.
  await tap(app, '返回')
  await app.shown.getByRole('tab', { name: '未上传' }).click()
  await tap(app, '全选')
  await tap(app, '上传')
  await expect(app.shown.getByText('未检索到数据')).toBeVisible()
  // The first two rows are the failed try, with the earlier photo under the former project. The
  // last two come from the list: the later photo again, then the earlier one sent anew under the
  // present project. Its hour and latitude stay 09 and 26.0 through both.
  expect(
    platform
      .sent(uploads)
      .map(({ fields }) => [fields.collectTime.slice(0, 13), fields.latitude.slice(0, 4), fields.projectId]),
  ).toEqual([
    ['2026-05-01 09', '26.0', former.id],
    ['2026-05-02 15', '27.4', present.id],
    ['2026-05-02 15', '27.4', present.id],
    ['2026-05-01 09', '26.0', present.id],
  ])
})

test('what the page learns late joins the photo, and what is typed late reaches the library', async ({
  app,
  platform,
}) => {
  const description = app.shown.getByPlaceholder('照片描述')
  await app.start()
  // Refusing the position before the page opens gives a photo that starts without coordinates, and
  // no project has been set either.
  await app.phone({ refused: true })
  await app.logIn(people.worker, 'pages/apps/photo')
  await expect(app.toast('请打开定位或授权定位权限')).toBeVisible()
  await description.fill('基坑开挖')
  // A description is kept even when no photo has been taken yet.
  await app.comeBack(people.worker, 'pages/apps/photo')
  await expect(description).toHaveValue('基坑开挖')
  await takePhoto(app, 1)
  await expect(app.shown.getByText('1/4')).toBeVisible()

  // The user allows the position and syncs the projects, and the app is ended in between.
  await app.phone({ refused: false })
  // The project is set before the page is opened again, so the restored draft meets both a known
  // project and a position that is now allowed.
  await workOn(app, projects[0])
  await app.comeBack(people.worker, 'pages/apps/photo')
  // The place and the project can be there before what was left.
  await expect(app.shown.getByText('1/4')).toBeVisible()
  await expect(app.shown).toContainText('纬度26.09673')
  await expect(app.shown.getByLabel('项目名称')).toHaveValue(projects[0].name)

  platform.once(uploads, () => new Response('', { status: 500 }))
  await tap(app, '上传')
  await expect(app.toast('服务器异常请稍后再试')).toBeVisible()
  // Typed after the failed upload and left without saving. The list and the library entry must
  // show this text and not the one that was there when the upload was tried.
  await description.fill('基坑验槽')
  await tap(app, '返回')
  await app.open('pages/apps/photolist')
  await app.shown.getByRole('tab', { name: '未上传' }).click()
  await expect(app.shown.getByText('基坑验槽')).toBeVisible()
  await tap(app, '全选')
  await tap(app, '上传')
  await expect(app.shown.getByText('未检索到数据')).toBeVisible()
  expect(platform.sent(library)[0].body).toMatchObject({
    title: '基坑验槽',
    latitude: '26.09673',
    projectId: projects[0].id,
  })
})

test('coordinates that were typed stand when the phone finds its own', async ({ app }) => {
  await app.logIn(people.worker)
  await app.phone({ finds: false })
  await app.open('pages/apps/connection')
  // Only the latitude is typed. When the position arrives it fills the empty longitude and leaves
  // 26.5 alone.
  await app.shown.getByLabel('纬度').fill('26.5')
  await app.phone({ finds: true })
  await expect(app.shown.getByLabel('经度')).toHaveValue('104.202219')
  await expect(app.shown.getByLabel('纬度')).toHaveValue('26.5')
})

test('a photo has the place where it was taken, also when the phone finds that after it was saved', async ({
  app,
  page,
  platform,
}) => {
  await app.logIn(people.worker, 'pages/apps/photolist')
  // The page was opened in the office.
  await tap(app, '采集')
  await expect(app.shown).toContainText('纬度26.09673')
  // Plays a drive during which the phone sleeps. After waking, the coordinates must be empty, as
  // the old place no longer counts.
  const driveTo = async (latitude: number) => {
    await app.phone({ sleeps: true, finds: false, latitude })
    // The page's clock is set ten minutes ahead of the test's own for each degree above 26: 27
    // gives ten minutes and 28 gives twenty, so the second drive also moves time forward.
    await page.clock.setSystemTime(Date.now() + (latitude - 26) * 10 * 60_000)
    await app.phone({ sleeps: false })
    await expect(app.shown).toContainText('经度纬度')
  }
  await driveTo(27)
  await takePhoto(app, 1)
  // The photo was taken without coordinates and receives these. The next drive, to 28, must not
  // change them.
  await app.phone({ finds: true })
  await expect(app.shown).toContainText('纬度26.99')
  await driveTo(28)
  // What is saved waits a while for its place.
  await app.stopClock()
  await takePhoto(app, 2)
  await app.shown.getByPlaceholder('照片描述').fill('塔身吊装')
  await tap(app, '保存')
  // Neither the back key nor a slow satellite takes anything away.
  await page.goBack()
  // With the clock stopped, exactly half a second passes for the page. The saving must still be
  // waiting for the place then, although the back key was pressed.
  await page.clock.runFor(500)
  await expect(app.mask).toHaveText('保存中...')
  await page.clock.resume()
  await expect(app.on('pages/apps/photolist').getByText('塔身吊装')).toHaveCount(2)
  await app.shown.getByRole('tab', { name: '未上传' }).click()
  await tap(app, '全选')
  // Both photos are already saved when the phone finds its place. The poll waits until no stored
  // latitude is empty, as an earlier upload could go without one.
  await app.phone({ finds: true })
  await expect.poll(() => app.latitudes()).not.toContain('')
  await tap(app, '上传')
  await expect(app.shown.getByText('未检索到数据')).toBeVisible()
  const latitudes = platform
    .sent(library)
    .map(({ body }) => (body as { latitude: string }).latitude.slice(0, 4))
  // Sorted, because the order of upload does not matter here: one photo belongs to the stop at 27
  // and the other to the stop at 28.
  expect(latitudes.sort()).toEqual(['26.9', '27.9'])
})

test('what is deleted or filmed anew is gone from the phone, also after a failed upload', async ({
  app,
  platform,
}) => {
  await app.logIn(people.worker, 'pages/apps/photo')
  for (const number of [1, 2]) await takePhoto(app, number)
  await app.shown.getByPlaceholder('照片描述').fill('塔身吊装')
  platform.once(uploads, () => new Response('', { status: 500 }))
  await tap(app, '上传')
  await expect(app.toast('服务器异常请稍后再试')).toBeVisible()
  await tap(app, '删除照片1')
  await app.confirm('是否要删除该图片')
  // The two files left belong to the second photo. Those of the deleted one are gone, and no draft
  // is kept beside it.
  await expect.poll(() => keptFiles(app)).toBe(2)
  await tap(app, '返回')
  await app.open('pages/apps/photolist')
  await expect(app.shown.getByText('塔身吊装')).toHaveCount(1)

  await app.open('pages/apps/connection')
  // The count must be four after both rounds: two files of the photo, one video and one draft. A
  // first recording that stayed on the phone would make it five.
  for (const button of ['添加视频', '重新录制']) {
    await app.capture(video(), () => tap(app, button))
    // The video and the draft stand beside the photo that is left.
    await expect(app.mask).toBeHidden()
    await expect.poll(() => keptFiles(app)).toBe(4)
  }
})

test('a saved photo that the phone is slow to make smaller leaves the next one in its draft', async ({
  app,
  page,
}) => {
  await app.logIn(people.worker, 'pages/apps/photolist')
  const phone = await page.evaluateHandle(() => {
    // The bound copy is needed because the browser's function refuses to run when it is called
    // without its window.
    const usual = window.createImageBitmap.bind(window) as (photo: Blob) => Promise<ImageBitmap>
    let goOn = () => {}
    const held = new Promise<void>((released) => (goOn = released))
    // The first call waits until goOn is called, and swaps the function at once so that the next
    // photo's call never settles. On release the usual function is put back before the first photo
    // is processed.
    const slow = (photo: Blob) => {
      // The next photo never gets that far.
      window.createImageBitmap = () => new Promise(() => undefined)
      return held.then(() => (window.createImageBitmap = usual as never)).then(() => usual(photo))
    }
    window.createImageBitmap = slow as never
    return { goOn: () => goOn() }
  })
  await tap(app, '采集')
  await takePhoto(app, 1)
  await app.shown.getByPlaceholder('照片描述').fill('塔身吊装')
  await tap(app, '保存')
  await expect(app.on('pages/apps/photolist').getByText('塔身吊装')).toBeVisible()
  await tap(app, '采集')
  await takePhoto(app, 2)
  await expect(app.shown.getByText('1/4')).toBeVisible()
  // Two files each for the saved photo and the next one, and the draft. The slow work on the saved
  // photo is released only after these are stored, so that its late end meets a draft that already
  // exists.
  await expect.poll(() => keptFiles(app)).toBe(5)
  await phone.evaluate(({ goOn }) => goOn())
  await app.comeBack(people.worker, 'pages/apps/photo')
  await expect(app.shown.getByText('1/4')).toBeVisible()
})

test('a photo that can’t be saved before the app has arrived whole is kept, and saved later', async ({
  app,
  page,
}) => {
  // Aborting these requests lets the page open and take photos while saving fails. The photo then
  // stays in the draft, through a new start as well.
  await page.route('**/*.wasm', (route) => route.abort())
  await app.logIn(people.worker, 'pages/apps/photo')
  await takePhoto(app, 1)
  await app.shown.getByPlaceholder('照片描述').fill('塔身吊装')
  await tap(app, '保存')
  await app.confirm('拍摄的内容已留在手机上')
  await app.comeBack(people.worker, 'pages/apps/photo')
  await expect(app.shown.getByText('1/4')).toBeVisible()
  await tap(app, '保存')
  await app.confirm('拍摄的内容已留在手机上')
  // From here the requests go through. The next save works without a new start, so a failed load
  // must not be remembered as final.
  await page.unrouteAll()
  await tap(app, '保存')
  await expect(app.on('pages/task/home')).toBeVisible()
  await app.open('pages/apps/photolist')
  await expect(app.shown.getByText('塔身吊装')).toBeVisible()
})

test('photos are kept, and shown again, while the app is still arriving', async ({ app, page }) => {
  // A handler that does nothing leaves the requests open: they neither arrive nor fail, unlike the
  // aborted ones in the test before.
  await page.route('**/*.wasm', () => undefined)
  await app.logIn(people.worker, 'pages/apps/photo')
  // The second round adds to a draft that was itself restored, so the count must go from 1/4 to
  // 2/4.
  for (const number of [1, 2]) {
    await takePhoto(app, number)
    await app.comeBack(people.worker, 'pages/apps/photo')
    await expect(app.shown.getByText(`${number}/4`)).toBeVisible()
  }
})

test('a store that never answers ends in a message', async ({ app, page }) => {
  await page.clock.install()
  await app.logIn(people.worker, 'pages/apps/photo')
  await expect(app.shown).toContainText('纬度26.09673')
  // The empty setter swallows the handler that is assigned to a transaction, so its completion is
  // never reported. The 0 gives evaluate a plain value to return.
  await page.evaluate(() => Object.defineProperty(IDBTransaction.prototype, 'oncomplete', { set() {} }) && 0)
  await takePhoto(app, 1)
  // The waiting time may not have begun at the first jump of the clock, so jump and check are
  // repeated, with a short timeout for each look at the dialog.
  await expect(async () => {
    await page.clock.fastForward(30_000)
    await expect(app.dialog).toContainText('还没有存入手机', { timeout: 100 })
  }).toPass({ intervals: [50] })
})

test('a photo is uploaded without the map service, and without an address', async ({ app, platform }) => {
  // Two failures are prepared, one for the question asked on opening and one for the button that
  // locates again.
  for (let question = 0; question < 2; question++)
    platform.once('map/address', () => new Response('', { status: 502 }))
  await app.logIn(people.worker, 'pages/apps/photo')
  await takePhoto(app, 1)
  await app.shown.getByPlaceholder('照片描述').fill('基坑开挖')
  await expect.poll(() => platform.sent('map/address')).toHaveLength(1)
  await tap(app, '重新定位')
  await expect.poll(() => platform.sent('map/address')).toHaveLength(2)
  // The label of the address is followed directly by that of the longitude, so the address is
  // empty.
  await expect(app.shown).toContainText('采集地址经度')
  await tap(app, '上传')
  await expect(app.on('pages/task/home')).toBeVisible()
  expect(platform.sent(uploads)[0].fields).toMatchObject({ latitude: '26.09673', longitude: '104.202219' })
})

test('a video is compressed, can be recorded again, and is played and uploaded from its list', async ({
  app,
  platform,
  page,
}) => {
  test.slow()
  await app.logIn(people.worker, 'pages/apps/connection')
  const record = () => app.shown.getByRole('button', { name: '添加视频' }).click()
  await app.capture(video(), record)
  const recording = await largeVideo(page)
  await expect(app.mask).toBeHidden()
  // A quick machine would be done before anybody has seen how far it is.
  const encoder = await page.evaluateHandle(() => {
    // Holds back the end of the encoding until finish is called, so that the percentage can be
    // seen. The replacement is a function and not an arrow because flush needs the encoder it was
    // called on.
    const { flush } = VideoEncoder.prototype
    let finish = () => {}
    const allowed = new Promise<void>((allow) => (finish = allow))
    VideoEncoder.prototype.flush = function () {
      return allowed.then(() => flush.call(this))
    }
    return { finish }
  })
  await app.capture(recording, record)
  await expect(app.mask).toContainText(/视频压缩中... \d+%/)
  await encoder.evaluate(({ finish }) => finish())
  await expect(app.mask).toBeHidden()
  await expect(app.shown.locator('video')).toHaveCount(1)
  // An iPhone never loads a file of its own whose address has a fragment.
  await expect(app.shown.locator('video')).toHaveAttribute('src', /^blob:[^#]+$/)
  // Having an address does not mean that a frame is decoded yet, hence the poll.
  await expect.poll(() => app.shown.locator('video').evaluate(hasPicture)).toBe(true)
  await app.shown.getByPlaceholder('视频描述').fill('基础浇筑过程')
  await app.shown.getByLabel('项目名称').fill('白沙村北')
  await tap(app, '保存')
  await expect(app.on('pages/task/home')).toBeVisible()

  await app.open('pages/apps/connectionlist')
  await app.shown.getByRole('button', { name: '白沙村北' }).click()
  await page.getByRole('button', { name: '预览' }).click()
  await expect(app.on('pages/apps/video_preview').locator('video')).toBeVisible()
  await tap(app, '返回')
  await app.shown.getByRole('button', { name: '白沙村北' }).click()
  // The file has been sent by the time the library is asked. Holding that answer shows that the
  // mask stays until the entry is made as well.
  const arrive = platform.hold(library)
  await page.getByRole('button', { name: '上传', exact: true }).click()
  await expect.poll(() => platform.sent(library)).toHaveLength(1)
  await expect(app.mask).toBeVisible()
  arrive()
  await expect(app.shown.getByRole('button', { name: '已上传' })).toBeVisible()
  const [{ file }] = platform.sent('blade-resource/oss/endpoint/put-file')
  expect(file?.type).toBe('video/mp4')
  // Less than half the size of the recording shows that the compressed video was sent and not the
  // original.
  expect(file?.size).toBeLessThan(recording.buffer.length / 2)
  expect(platform.sent(library)[0].body).toMatchObject({ projectName: '白沙村北', type: '2' })
})

/**
 * These functions run inside the page and can use nothing from this scope. The second settles only
 * when flush is first called, which tells the test that the encoder is now stuck.
 */
const brokenEncoders = {
  'is missing': () => void Object.assign(window, { VideoEncoder: undefined }),
  'never answers': () =>
    new Promise<void>((stuck) => (VideoEncoder.prototype.flush = () => new Promise(() => stuck()))),
}
for (const [fault, breakEncoder] of Object.entries(brokenEncoders)) {
  test(`a recording goes on as it is when the encoder ${fault}`, async ({ app, platform, page }) => {
    test.slow()
    await page.clock.install()
    await app.logIn(people.worker, 'pages/apps/connection')
    const recording = await largeVideo(page)
    // Not awaited here: for the encoder that never answers it settles only after the capture below
    // has started encoding, so waiting now would block for good.
    const broken = page.evaluate<void>(breakEncoder)
    await app.capture(recording, () => tap(app, '添加视频'))
    await broken
    // Jumps over the app's waiting time, and only once the encoder is known to be stuck. A missing
    // encoder needs no jump.
    if (fault === 'never answers') await page.clock.fastForward(30_000)
    await expect(app.toast('视频无法压缩，将使用原视频')).toBeVisible()
    await app.shown.getByPlaceholder('视频描述').fill('基础浇筑过程')
    await tap(app, '上传')
    await expect(app.on('pages/task/home')).toBeVisible()
    // The same number of bytes as the recording means that the original was sent.
    expect(platform.sent('blade-resource/oss/endpoint/put-file')[0].file?.size).toBe(recording.buffer.length)
  })
}
