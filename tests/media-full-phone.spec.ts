/*
 * Runs the app in a browser whose profile survives restarts and whose storage quota can be set, to
 * see what remains when the phone is full, damaged or killed between two writes. Each restart
 * gives a new `App` on the same data, which the test has to use from then on. The tests read and
 * write the app's IndexedDB and localStorage directly where the state they need cannot be reached
 * through the page. What the platform was sent shows whether anything went up twice.
 */
import { randomFillSync } from 'node:crypto'
import type { BrowserContext, CDPSession } from '@playwright/test'
import { App, expect, people, test as base } from './app'
import { photo } from './files'

/** A phone that can be restarted, and told how many bytes it has for the app; one with a lasting profile. */
interface Phone {
  /**
   * Closes the running app and opens it again on the same profile. Without a number the phone has
   * its normal room.
   */
  restart: (room?: number) => Promise<App>
  /**
   * Changes the room while the app runs, so what it holds in memory stays. Without a number the
   * limit is lifted.
   */
  leaveRoom: (room?: number) => Promise<unknown>
}

const test = base.extend<{ phone: Phone }>({
  phone: async ({ playwright, launchOptions, contextOptions, url }, use, testInfo) => {
    let running: BrowserContext | undefined
    let devtools: CDPSession
    const leaveRoom = (quotaSize?: number) =>
      devtools.send('Storage.overrideQuotaForOrigin', { origin: url, quotaSize })
    const restart = async (room?: number) => {
      // Two browsers cannot share a profile, so the old one has to be closed before the new one
      // starts.
      await running?.close()
      // The folder belongs to this test's output, so a profile lasts through restarts but is not
      // shared with another test.
      running = await playwright.chromium.launchPersistentContext(testInfo.outputPath('phone'), {
        ...launchOptions,
        ...contextOptions,
      })
      const [page] = running.pages()
      // A session ends with its browser and its quota with it, so both are set up again at each
      // start, before the test opens the app.
      devtools = await running.newCDPSession(page)
      await leaveRoom(room)
      return new App(page, url)
    }
    await use({ restart, leaveRoom })
    await running?.close()
  },
})

/** A photo that no camera could make smaller. */
function largePhoto(number = 1) {
  const file = photo(number)
  // Overwrites the bytes from 54 on and leaves what stands before them. Random bytes hold no
  // pattern that compression could use.
  randomFillSync(file.buffer, 54)
  return file
}

const takePhoto = (app: App, number = 1) => app.capture(largePhoto(number), () => app.tap('添加照片'))

async function savePhotos(app: App, count: number, title: string) {
  for (let number = 1; number <= count; number++) await takePhoto(app, number)
  // The counter is awaited because a photo may still be in work when the camera has returned.
  await expect(app.shown.getByText(`${count}/4`)).toBeVisible()
  await app.shown.getByPlaceholder('照片描述').fill(title)
  await app.tap('保存')
  await expect(app.on('pages/apps/photo')).toBeHidden()
}

/** What stands in one of the phone's databases under the key that begins so; with a value, that is written there. */
const kept = (app: App, store: string, start: string, value?: unknown) =>
  app.page.evaluate(
    async ([name, beginning, written]) => {
      const result = <T>(request: IDBRequest<T>) =>
        new Promise<T>((resolve) => (request.onsuccess = () => resolve(request.result)))
      // The database and its store have the same name. The transaction is open for writing even if
      // nothing is written, since one helper does both.
      const database = await result(indexedDB.open(name as string))
      const all = database.transaction(name as string, 'readwrite').objectStore(name as string)
      // A written value goes under exactly the text that was passed, so writing needs the whole
      // key, while for reading its beginning is enough.
      if (written !== undefined) await result(all.put(written, beginning as string))
      // Keys come sorted, so of several with this beginning the first in that order is read.
      const keys = (await result(all.getAllKeys())) as string[]
      return result<unknown>(all.get(keys.find((key) => key.startsWith(beginning as string)) ?? ''))
    },
    [store, start, value],
  )

test('on a full phone the last login still counts, and what was uploaded or deleted stays so', async ({
  phone,
  platform,
}) => {
  test.slow()
  let app = await phone.restart()
  await app.logIn(people.worker, 'pages/apps/photo')
  await savePhotos(app, 4, '塔身吊装')

  app = await phone.restart(30_000)
  await app.logIn(people.worker, 'pages/apps/photolist')
  await app.shown.getByRole('tab', { name: '未上传' }).click()
  await app.tap('全选')
  await app.tap('上传')
  await expect(app.shown.getByText('未检索到数据')).toBeVisible()
  await app.shown.getByRole('tab', { name: '已上传' }).click()
  await app.shown.getByRole('button', { name: '塔身吊装' }).first().click()
  await app.tap('删除', app.page.locator('.van-action-sheet'))
  await app.confirm('确定删除此条记录吗？')
  await expect(app.shown.getByText('塔身吊装')).toHaveCount(3)

  app = await phone.restart(30_000)
  await app.startOffline()
  await app.tap('照相采集')
  await expect(app.shown.getByText('塔身吊装')).toHaveCount(3)
  // Three entries and the tab of the same name make four. Had the phone forgotten an upload, there
  // would be fewer.
  await expect(app.shown.getByText('已上传', { exact: true })).toHaveCount(4)
  expect(platform.sent('scene/media/save')).toHaveLength(4)
})

test('a full phone says so, and nothing is lost until there is room or a connection', async ({ phone }) => {
  test.slow()
  let app = await phone.restart(30_000)
  await app.logIn(people.worker, 'pages/apps/photo')
  const takeLarge = async (title: string) => {
    await takePhoto(app)
    await app.confirm('手机存储空间不足')
    await app.shown.getByPlaceholder('照片描述').fill(title)
  }
  await takeLarge('塔身吊装')
  // The photo found no room on the phone, yet it can go up from memory as long as the app runs.
  await app.tap('上传')
  await expect(app.on('pages/task/home')).toBeVisible()

  // What the platform has is not offered for a second upload.
  await app.open('pages/apps/photo')
  await takeLarge('机柜安装')
  // Only the new photo is counted. The one uploaded before would make it 2 of 4.
  await expect(app.shown.getByText('1/4')).toBeVisible()
  await app.tap('保存')
  await app.confirm('手机存储空间不足')
  // The page stays open after the refused save, so the same photo can be saved as soon as there is
  // room. The restart below shows that it was really written.
  await phone.leaveRoom()
  await app.tap('保存')
  await expect(app.on('pages/task/home')).toBeVisible()
  app = await phone.restart()
  await app.logIn(people.worker, 'pages/apps/photolist')
  await expect(app.shown.getByText('机柜安装')).toBeVisible()
})

test('a full phone without a signal says that a form loses its photo with the app', async ({ phone }) => {
  const app = await phone.restart(30_000)
  await app.logIn(people.supervisor, 'pages/apps/safeCheckList')
  await app.tap('添加')
  await expect(app.shown.getByPlaceholder('请输入检查人姓名')).toBeVisible()
  await app.page.context().setOffline(true)
  // What was entered may have found no room either, and that is told first or last.
  const ofEntries = app.dialog.filter({ hasText: '填写的内容无法暂存在手机上' })
  // That message may come at any moment, so the handler closes it whenever it stands in the way of
  // another step.
  await app.page.addLocatorHandler(ofEntries, () => app.tap('确定', ofEntries))
  await takePhoto(app)
  await app.confirm('上传之前关闭应用将丢失这次拍摄的内容', '稍后上传')
})

test('uploaded photos make room for new ones, whose list outlives a damaged database', async ({ phone }) => {
  test.slow()
  let app = await phone.restart()
  await app.logIn(people.worker, 'pages/apps/photo')
  await savePhotos(app, 4, '塔身吊装')
  await app.open('pages/apps/photolist')
  await app.shown.getByRole('tab', { name: '未上传' }).click()
  await app.tap('全选')
  await app.tap('上传')
  await expect(app.shown.getByText('未检索到数据')).toBeVisible()
  app = await phone.restart(800_000)
  await app.logIn(people.worker, 'pages/apps/photo')
  // There is room for this photo only if the files of the four uploaded ones give way; their
  // entries must stay in the list.
  await savePhotos(app, 1, '机柜安装')

  // Puts 9000 equal bytes where the app keeps its database. The entries seen below must therefore
  // come from elsewhere on the phone.
  await kept(app, 'database', 'app.db', new Uint8Array(9000).fill(7))
  app = await phone.restart()
  await app.logIn(people.worker, 'pages/apps/photo')
  await savePhotos(app, 1, '接地电阻测量')
  await app.open('pages/apps/photolist')
  await expect(app.shown.getByText('塔身吊装')).toHaveCount(4)
  for (const title of ['机柜安装', '接地电阻测量']) await expect(app.shown.getByText(title)).toBeVisible()
  // The two new photos and the tab of that name make three, so the four old ones still count as
  // uploaded.
  await expect(app.shown.getByText('未上传', { exact: true })).toHaveCount(3)
})

test('a phone that is killed between two writes shows and uploads each photo once', async ({
  phone,
  platform,
}) => {
  test.slow()
  let app = await phone.restart(30_000)
  await app.logIn(people.worker, 'pages/apps/photo')
  // The place in localStorage where the list stands while the database finds no room, and which is
  // empty again once it has been written.
  const stored = () => app.page.evaluate(() => localStorage.getItem('unwrittenTables'))
  await app.capture(photo(), () => app.tap('添加照片'))
  await app.shown.getByPlaceholder('照片描述').fill('塔身吊装')
  await expect.poll(() => kept(app, 'files', 'media/')).toBeTruthy()
  await app.tap('保存')
  await expect(app.on('pages/apps/photo')).toBeHidden()
  const list = await stored()
  expect(list).toContain('塔身吊装')

  // There is room again, but what goes from the key-value store is gone seconds later only.
  await phone.leaveRoom()
  await app.open('pages/apps/photo')
  await takePhoto(app)
  await app.shown.getByPlaceholder('照片描述').fill('机柜安装')
  const draftPath = `draft/1/${people.worker.id}`
  await expect.poll(() => kept(app, 'files', draftPath)).toMatchObject({ form: { title: '机柜安装' } })
  // Copied before saving, because the save ends the draft.
  const draft = await kept(app, 'files', draftPath)
  await app.tap('保存')
  await expect(app.on('pages/apps/photo')).toBeHidden()
  expect(await stored()).toBeNull()
  // Puts back the old list, and the next line the old draft, as if the phone had died after the
  // database was written but before both were removed.
  await app.page.evaluate((text) => localStorage.setItem('unwrittenTables', text!), list)
  await kept(app, 'files', draftPath, draft)

  app = await phone.restart()
  await app.logIn(people.worker, 'pages/apps/photolist')
  await app.shown.getByRole('tab', { name: '未上传' }).click()
  // The first title is now in the database and in the list put back; it must be shown once.
  for (const title of ['塔身吊装', '机柜安装']) await expect(app.shown.getByText(title)).toHaveCount(1)
  await app.tap('全选')
  await app.tap('上传')
  await expect(app.shown.getByText('未检索到数据')).toBeVisible()
  await app.tap('采集')
  // The draft put back belongs to a photo that is already saved. Offering it again would lead to a
  // second upload, so the page opens empty.
  await expect(app.shown.getByPlaceholder('照片描述')).toHaveValue('')
  await expect(app.shown.getByText('0/4')).toBeVisible()
  expect(platform.sent('scene/media/save')).toHaveLength(2)
})
