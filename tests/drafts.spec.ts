/*
 * Checks what becomes of unsent text when the browser is killed, days pass, another user logs in,
 * a video call ends or the phone's storage is full. Most tests type into the opinion on a warning
 * or into a new plan, leave in some way, and look at the field again. Drafts lie encrypted in the
 * IndexedDB database 'drafts', which one test reads directly. The first test launches its own
 * browser on a folder that outlasts it; the others use the app they are given.
 */
import { chromium, type BrowserContext } from '@playwright/test'
import { projects } from '../server/blocks/projects/projects'
import { App, expect, people, test } from './app'

const { areaManager, projectManager, supervisor, worker } = people
const planForm = 'pages/apps/jsgl/dailywork_add'
const opinionOf = (app: App) => app.shown.getByLabel('处理意见')

/**
 * Returns once the opinion field is visible. A restored text may come a moment later, so callers
 * read it with toHaveValue, which retries.
 */
async function openWarning(app: App, project: { name: string }) {
  await app.open('pages/task/home')
  await app.openProject(project)
  await app.taskCard('AI智能预警').click()
  await expect(opinionOf(app)).toBeVisible()
}

/** Ends the browser as a phone does: without a word to the page. */
async function kill(context: BrowserContext) {
  // The list of processes is to be had from a session with the browser itself, not with a page.
  // The entry of type 'browser' is the main process.
  const devtools = await context.browser()!.newBrowserCDPSession()
  const { processInfo } = await devtools.send('SystemInfo.getProcessInfo')
  // Listens before the kill, as the close event could otherwise pass unnoticed and the wait never
  // end.
  const closed = new Promise((done) => context.once('close', done))
  // SIGKILL can't be caught, so no handler of the page gets a last chance to save.
  process.kill(processInfo.find(({ type }) => type === 'browser')!.id, 'SIGKILL')
  await closed
}

test('a browser that is killed gives back a plan and an opinion on the next day', async ({
  url,
  launchOptions,
}, info) => {
  test.slow()
  const phone = async () => {
    // Both launches use the same folder, which is how the second browser finds the storage of the
    // first.
    const context = await chromium.launchPersistentContext(info.outputPath('phone'), launchOptions)
    return new App(await context.newPage(), url)
  }
  let app = await phone()
  await app.logIn(areaManager, '', '?now=2026-06-01T23:50')
  await openWarning(app, projects[0])
  await opinionOf(app).fill('已责令整改')
  await app.open(planForm)
  await app.shown.getByLabel('具体施工内容').pressSequentially('塔身第三节吊装')
  // Leaves time for the last characters to be stored before the process dies.
  await app.waitASecond()
  await kill(app.page.context())

  app = await phone()
  await app.logIn(areaManager, planForm, '?now=2026-06-02T07:00')
  await expect(app.shown.getByLabel('具体施工内容')).toHaveValue('塔身第三节吊装')
  await openWarning(app, projects[0])
  await expect(opinionOf(app)).toHaveValue('已责令整改')
  // This context was launched by the test itself, so the test has to close it.
  await app.page.context().close()
})

test('each task keeps its own draft, sealed, for a week or until it is sent', async ({ app, page }) => {
  test.slow()
  const drafts = () =>
    page.evaluate(async () => {
      const done = <T>(request: IDBRequest<T>) =>
        new Promise<T>((resolve) => (request.onsuccess = () => resolve(request.result)))
      // Opened without a version, an existing database keeps the one it has and no upgrade starts.
      const database = await done(indexedDB.open('drafts'))
      const kept = await done(database.transaction('drafts').objectStore('drafts').getAll())
      return kept.map(({ sealed }) => new TextDecoder().decode(sealed.text))
    })
  await app.logIn(areaManager, '', '?now=2026-06-01T08:00')
  // Both tasks are warnings with the same field, so the second must open empty although the first
  // already has a draft.
  for (const place of [0, 2]) {
    await openWarning(app, projects[place])
    await expect(opinionOf(app)).toHaveValue('')
    await opinionOf(app).fill(`意见${place}`)
  }
  await openWarning(app, projects[0])
  await expect(opinionOf(app)).toHaveValue('意见0')
  await expect.poll(drafts).toHaveLength(2)
  // Both opinions contain 意见, so a draft stored as plain text would show it. Decoding encrypted
  // bytes yields gibberish but doesn't throw.
  expect((await drafts()).join()).not.toContain('意见')
  await app.tap('提交')
  await expect.poll(drafts).toHaveLength(1)

  // Eight days after the entry, one more than a draft is kept. Opening the task without typing
  // must not make a new draft either.
  await app.logIn(areaManager, '', '?now=2026-06-09T08:00')
  await openWarning(app, projects[2])
  await expect(opinionOf(app)).toHaveValue('')
  await expect.poll(drafts).toHaveLength(0)
})

test('a new plan waits for its own user, and goes when that user leaves it', async ({ app }) => {
  test.slow()
  const content = app.shown.getByLabel('具体施工内容')
  // Waits until the person's data is on the page. An empty field proves nothing before that,
  // because a draft might still be on its way.
  const isLoaded = (person: { name: string }) =>
    expect(app.shown.getByRole('article', { name: person.name })).toBeVisible()
  await app.logIn(worker, planForm)
  await content.fill('基坑开挖')
  await app.comeBack(projectManager, planForm)
  await isLoaded(projectManager)
  await expect(content).toHaveValue('')
  await app.comeBack(worker, planForm)
  await expect(content).toHaveValue('基坑开挖')
  // Leaving with the form's own button drops the draft, while comeBack above kept it.
  await app.tap('返回')
  await app.comeBack(worker, planForm)
  await isLoaded(worker)
  await expect(content).toHaveValue('')
})

test('an opinion over the video outlives the hang-up', async ({ app }) => {
  const opinion = app.shown.getByPlaceholder('请输入意见')
  const openForm = async () => {
    await app.shown.getByRole('article').filter({ hasText: '会议中' }).click()
    await app.tap('查看')
  }
  await app.logIn(supervisor, 'pages/apps/video_remote')
  await openForm()
  await opinion.fill('回填不密实')
  await app.page.goBack()
  await app.tap('挂断')
  await openForm()
  await expect(opinion).toHaveValue('回填不密实')
})

test('a full phone is told once, and the form goes on', async ({ app, page, platform }) => {
  await app.logIn()
  await openWarning(app, projects[0])
  // Makes writes by put to IndexedDB fail in this page. It has to follow openWarning, since
  // loading the page anew would undo it.
  await page.evaluate(() => {
    IDBObjectStore.prototype.put = () => {
      throw new DOMException('', 'QuotaExceededError')
    }
  })
  await opinionOf(app).fill('已')
  await app.confirm('手机存储空间不足')
  await opinionOf(app).fill('已整改')
  // The second fill fails to be stored too. The pause gives a second notice time to appear, which
  // the test doesn't expect.
  await page.waitForTimeout(700)
  await app.tap('提交')
  await expect(app.toast('操作成功')).toBeVisible()
  expect(platform.sent('blade-flow/work/complete-task')[0].body).toMatchObject({
    variables: { dealOpinion: '已整改' },
  })
})
