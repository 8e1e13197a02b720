import { projects } from '../server/blocks/projects/projects'
import { App, expect, people, test } from './app'

const { areaManager, worker } = people
const inbox = 'pages/task/home'
const opinionOf = (app: App) => app.shown.getByLabel('处理意见')
const routesOf = ({ page }: App) =>
  page.locator('main').evaluateAll((pages) => pages.map(({ dataset }) => dataset.route))

async function openWarning(app: App) {
  await app.openProject(projects[0])
  await app.taskCard('AI智能预警').click()
  await expect(opinionOf(app)).toBeVisible()
}

test('neither a reload nor the forward key reopens a page, and its user finds the draft by the list', async ({
  app,
  page,
}) => {
  await app.logIn()
  await openWarning(app)
  await opinionOf(app).fill('已责令整改')
  await app.restart()
  expect(await routesOf(app)).toEqual([inbox])
  await page.goForward()
  await expect(page).toHaveURL(new RegExp(`${inbox}$`))
  expect(await routesOf(app)).toEqual([inbox])

  await openWarning(app)
  await expect(opinionOf(app)).toHaveValue('已责令整改')
  await page.goBack()
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
  await page.goForward()
  await expect(page).toHaveURL(/projecttasklist\?projectId=/)
  expect(await routesOf(app)).toEqual([inbox, 'pages/task/projecttasklist'])

  // Nothing of the run before the reload lies on the way out.
  await page.goBack()
  await expect(app.on(inbox)).toBeVisible()
  await page.goBack()
  await expect(page).toHaveURL('about:blank')
})

test('on the home screen the back key closes a dialog on a tab, and tells how to leave the app', async ({
  context,
  page,
  url,
}) => {
  const opened = context.waitForEvent('page')
  await page.evaluate((address) => void open(address, '', 'noopener'), `${url}/?platform=android`)
  const app = new App(await opened, url)
  await app.enter()
  await app.tab('我的').click()
  for (let round = 0; round < 2; round++) {
    await app.tap('退出账号')
    await expect(app.dialog).toBeVisible()
    await app.page.goBack()
    await expect(app.dialog).toBeHidden()
    await app.page.goBack()
    await expect(app.toast('再按一次退出应用')).toBeVisible()
    await expect(app.page).toHaveURL(/my\/home$/)
  }
})

test('the next user finds no page and no key of the last one, but the synced projects', async ({
  app,
  page,
}) => {
  await app.logIn()
  await openWarning(app)
  await page.evaluate(() => localStorage.setItem('defaultProjectId', '"7"'))
  await page.evaluate(() => localStorage.setItem('ofAnotherProgram', '1'))
  const ofTheTask = async () =>
    Promise.all(['taskId', 'businessId', 'projectName'].map((key) => app.stored(key)))
  expect(await ofTheTask()).not.toContain(null)
  await app.restart(worker)
  expect(await routesOf(app)).toEqual([inbox])
  expect(await ofTheTask()).toEqual([null, null, null])
  expect(await app.stored('defaultProjectId')).toBe('7')
  expect(await app.stored('ofAnotherProgram')).toBe(1)
})

for (const asleep of [false, true]) {
  test(`a window ${asleep ? 'that sleeps through' : 'that hears of'} another user's login sends nothing in that name`, async ({
    app,
    context,
    platform,
    url,
  }) => {
    if (asleep)
      await app.page.addInitScript(() =>
        addEventListener('storage', (event) => event.stopImmediatePropagation()),
      )
    await app.logIn()
    await openWarning(app)
    await opinionOf(app).fill('已责令整改')
    const second = new App(await context.newPage(), url)
    await second.logIn(areaManager)
    await expect(opinionOf(app)).toBeVisible()

    await second.comeBack(worker)
    if (asleep) await app.tap('提交')
    await expect(app.shown.getByPlaceholder('请输入用户')).toHaveValue(worker.account)
    expect(await routesOf(app)).toEqual(['pages/login/login'])
    expect(platform.sent('blade-flow/work/complete-task')).toEqual([])

    await app.enter(areaManager)
    await openWarning(app)
    await expect(opinionOf(app)).toHaveValue('已责令整改')
  })
}
