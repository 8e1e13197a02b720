/*
 * Drives the photo pages of the app in a browser against a simulated platform: the album kept on
 * the phone, the library of the platform, and the choice of photos for a task. The first test
 * bypasses the app and writes its SQLite file and the small pictures straight into IndexedDB, so
 * names, keys and columns must match what the pages read. The other two tick photos and then look
 * at `temp_pic_paths`, the stored value that holds the chosen links for the task and has to stay
 * empty until a choice succeeds.
 */
import startSqlite from 'sql.js'
import { projects } from '../server/blocks/projects/projects'
import { expect, people, test, type App } from './app'
import { photo } from './files'

const tick = (app: App, place: number) => app.shown.getByRole('checkbox').nth(place).click()
const tap = (app: App, name: string | RegExp) => app.shown.getByRole('button', { name, exact: true }).click()

test('a list of 2,000 photos draws only what is seen', async ({ app, page }) => {
  const columns =
    'id,localPath,projectId,projectName,longitude,latitude,collectTime,title,userId,type,isUpload'
  const { Database } = await startSqlite()
  const database = new Database()
  database.run(`CREATE TABLE tb_media (${columns},uploadPath,timeType)`)
  const insertion = database.prepare(`INSERT INTO tb_media (${columns}) VALUES (?,?,?,?,?,?,?,?,?,?,?)`)
  for (let number = 1; number <= 2000; number++) {
    // The number is used as minutes and runs over into hours and days: 2000 gives 2026-04-02
    // 09:20:00. A higher number is thus a later photo, and the list is expected to begin with 2000
    // and end with 1.
    const time = new Date(Date.UTC(2026, 3, 1, 0, number)).toISOString().replace('T', ' ').slice(0, 19)
    const { id, name, longitude, latitude } = projects[number % 50]
    const title = `第${number}张`
    insertion.run([
      ...[`${number}`, `media/${number}`, id, name, longitude, latitude],
      ...[time, title, people.worker.id, '1', '1'],
    ])
  }
  const file = [...database.export()]

  // IndexedDB belongs to an origin, so the page has to be in the app before anything is written
  // for it.
  await app.logIn(people.worker)
  await page.evaluate(async (bytes) => {
    const write = async (name: string, entries: [string, unknown][]) => {
      const opening = indexedDB.open(name)
      opening.onupgradeneeded = () => opening.result.createObjectStore(name)
      await new Promise((opened) => (opening.onsuccess = opened))
      const transaction = opening.result.transaction(name, 'readwrite')
      for (const [path, value] of entries) transaction.objectStore(name).put(value, path)
      // `put` only queues the writes; the photo list may not be opened before the transaction has
      // completed.
      await new Promise((written) => (transaction.oncomplete = written))
      opening.result.close()
    }
    // Its width of 200 comes back below as `naturalWidth`, which proves that a row at the far end
    // has really loaded its stored picture.
    const canvas = new OffscreenCanvas(200, 150)
    canvas.getContext('2d')
    const picture = await canvas.convertToBlob({ type: 'image/jpeg' })
    await write('database', [['app.db', new Uint8Array(bytes)]])
    await write(
      'files',
      Array.from({ length: 2000 }, (_, index) => [`media/${index + 1}/small`, picture]),
    )
  }, file)

  await app.open('pages/apps/photolist')
  await expect(app.shown.getByText('第2000张')).toBeVisible()
  expect(await app.shown.locator('img').count()).toBeLessThan(40)
  await app.shown.evaluate((list) => (list.scrollTop = list.scrollHeight))
  await expect(app.shown.getByText('第1张')).toBeVisible()
  await expect(app.shown.locator('img').last()).toHaveJSProperty('naturalWidth', 200)
  expect(await app.shown.locator('img').count()).toBeLessThan(40)

  // A search is read from its first row.
  await app.shown.getByPlaceholder('输入关键字').fill('第1')
  // 1 + 10 + 100 + 1000 = 1111 titles match, the latest being 1999. The list was at its end
  // before, so seeing this row means that it has gone back to the top.
  await expect(app.shown.getByText('第1999张')).toBeInViewport()
  await app.shown.getByPlaceholder('输入关键字').fill('第1999')
  await expect(app.shown.getByText('第1999张')).toBeVisible()
  await expect(app.shown.getByText('第1998张')).toHaveCount(0)
  // What could be part of a statement never gets to the database.
  await app.shown.getByPlaceholder('输入关键字').fill(`第1998' OR 1=1`)
  await expect(app.shown.getByRole('button', { name: '点击重试' })).toBeVisible()
  await expect(app.shown.getByText('第1999张')).toBeVisible()
  // Rows of another tab, which may have been uploaded already, can't be ticked.
  await app.shown.getByRole('tab', { name: '未上传' }).click()
  await expect(app.shown.getByRole('button', { name: '全选' })).toBeVisible()
  await expect(app.shown.getByRole('checkbox')).toHaveCount(0)
})

test('photos of the library go back in the order of ticking, and none after a change of mind', async ({
  app,
  platform,
  page,
}) => {
  await app.logIn(people.worker)
  await app.open('pages/apps/photonetselect')
  await tap(app, '选择')
  await expect(app.toast('请选择照片')).toBeVisible()
  for (const place of [2, 0, 1, 0]) await tick(app, place)
  await page.goBack()
  expect(await app.stored('temp_pic_paths')).toBeNull()

  await app.open('pages/apps/photonetselect')
  await app.shown.getByPlaceholder('输入关键字').fill('没有这张')
  await tap(app, '搜索')
  await expect(app.toast('未检索到数据')).toBeVisible()
  await app.shown.getByPlaceholder('输入关键字').focus()
  await app.shown.locator('.van-field__clear').tap()
  // Places count from 0. Place 3 is ticked and unticked, which leaves three photos in the order 2,
  // 0, 1 and not in that of the list.
  for (const place of [2, 0, 1, 3, 3]) await tick(app, place)
  await tap(app, '选择(3)')
  await expect(app.on('pages/task/home')).toBeVisible()
  const chosen = (await app.stored('temp_pic_paths')) as string
  expect(chosen.split(',').map((link) => /sample\d/.exec(link)?.[0])).toEqual([
    'sample2',
    'sample0',
    'sample1',
  ])
  expect(platform.sent('scene/media/page')[0].fields).toEqual({
    current: '1',
    size: '20',
    type: '1',
    projectId: '',
  })
})

test('photos that are only on the phone are uploaded when they are chosen', async ({
  app,
  platform,
  page,
}) => {
  const uploads = 'blade-resource/oss/endpoint/put-img-file'
  await app.logIn(people.worker, 'pages/apps/photo')
  for (const number of [1, 2]) await app.capture(photo(number), () => tap(app, '添加照片'))
  await app.shown.getByPlaceholder('照片描述').fill('塔身吊装')
  await tap(app, '保存')
  await expect(app.on('pages/task/home')).toBeVisible()
  await app.open('pages/apps/photoselect')
  await tick(app, 1)
  await tick(app, 0)
  platform.once(uploads, (usual) => usual())
  // The first upload goes through and the second fails, so the choice as a whole fails with one
  // photo already uploaded. The next try sends just one more: 2 + 1 = 3 uploads.
  platform.once(uploads, () => new Response('', { status: 500 }))
  await tap(app, '选择(2)')
  await expect(app.toast('服务器异常请稍后再试')).toBeVisible()
  expect(await app.stored('temp_pic_paths')).toBeNull()
  // Held back so that the back key is pressed while the upload is under way; the mask has to stay.
  const arrive = platform.hold(uploads)
  await tap(app, '选择(2)')
  await page.goBack()
  await expect(app.mask).toContainText('照片上传中...')
  arrive()
  await expect(app.on('pages/task/home')).toBeVisible()
  expect(((await app.stored('temp_pic_paths')) as string).split(',')).toHaveLength(2)
  // What has its link keeps it.
  expect(platform.sent(uploads)).toHaveLength(3)
  // They stand in the user's own album only, as before.
  expect(platform.sent('scene/media/save')).toHaveLength(0)
  await app.open('pages/apps/photolist')
  // The label of the tab and one mark on each of the two photos.
  await expect(app.shown.getByText('未上传', { exact: true })).toHaveCount(3)
})
