import { readFileSync } from 'node:fs'
import { projects } from '../server/projects'
import { demoPassword, expect, people, test, type App } from './app'

async function sync(app: App, region: string) {
  await app.shown.getByLabel('同步项目信息').click()
  const wheel = app.page.locator('.van-picker:visible')
  await wheel.getByText(region, { exact: true }).click()
  await wheel.getByText('确认').click()
}

const row = (app: App, title: string) => app.shown.locator('.van-cell', { hasText: title })

test('a sync brings the projects of a city or an area, and the default project is found by its code', async ({
  app,
  platform,
}) => {
  await app.logIn(people.worker, 'pages/my/home')
  await row(app, '选择项目').click()
  await expect(app.toast('请先同步项目信息')).toBeVisible()

  await sync(app, '云汀市')
  await expect(app.toast('同步后项目合计1667个')).toBeVisible()
  await sync(app, '松溪县')
  await expect.poll(() => platform.sent('project/project/mobilelist').length).toBe(2)
  const [city, area] = platform.sent('project/project/mobilelist').map(({ fields }) => fields)
  expect([city, area]).toEqual([
    { cityName: '1458000000000000101', areaName: '' },
    { cityName: '', areaName: '1458000000000000111' },
  ])
  const chosen = projects[60]
  await row(app, '选择项目').click()
  await app.shown.getByPlaceholder('请输入项目名称或项目编码').fill(chosen.projectCode.slice(4).toLowerCase())
  await expect(app.shown.getByRole('radio')).toHaveCount(1)
  await app.shown.getByRole('radio').click()
  await app.shown.getByRole('button', { name: '确定' }).click()
  await expect(row(app, '选择项目')).toContainText(chosen.name)
})

test('the back key closes the list of regions, and leaves the app only after that', async ({ app, page }) => {
  await app.logIn(people.worker, 'pages/my/home')
  await app.shown.getByLabel('同步项目信息').click()
  const wheel = page.locator('.van-picker:visible')
  await expect(wheel).toBeVisible()
  await page.goBack()
  await expect(wheel).toBeHidden()
  await expect(app.on('pages/my/home')).toBeVisible()
  await page.goBack()
  await expect(page).toHaveURL('about:blank')
})

test('a region without projects leaves none; a sync that fails leaves the old ones', async ({
  app,
  platform,
}) => {
  await app.logIn(people.worker, 'pages/my/home')
  await sync(app, '云汀市')
  await expect(row(app, '选择项目')).toContainText(projects[0].name)
  const twice = { id: '1', name: '重复的项目' }
  platform.once('project/project/mobilelist', () => Response.json({ code: 200, data: [twice, twice] }))
  await sync(app, '云汀市')
  await expect(app.toast('项目未能存入手机')).toBeVisible()
  expect(await app.stored('allProjectSync')).toBe(false)
  await expect(row(app, '选择项目')).toContainText(projects[0].name)
  await row(app, '选择项目').click()
  await expect(app.shown.getByRole('radio')).toHaveCount(20)
  await app.page.goBack()

  platform.once('project/project/mobilelist', () => Response.json({ code: 200, data: [] }))
  await sync(app, '云汀市')
  await expect(app.toast('同步后项目合计0个')).toBeVisible()
  await expect(row(app, '选择项目')).toContainText('请先同步项目')
  expect(await app.stored('defaultProjectId')).toBeNull()
  expect(await app.stored('allProjectSync')).toBe(true)
})

test('a logout forgets the password; after work without a connection it stays', async ({ app }) => {
  const logOut = async () => {
    await app.shown.getByRole('button', { name: '退出账号' }).click()
    await app.dialog.getByRole('button', { name: '确定' }).click()
  }
  const password = app.shown.getByPlaceholder('请输入密码')
  await app.logIn(people.worker, 'pages/my/home')
  await logOut()
  await expect(app.shown.getByPlaceholder('请输入用户')).toHaveValue(people.worker.account)
  await expect(password).toHaveValue('')
  expect(await app.stored('access_token')).toBeNull()

  await app.enter(people.worker)
  await expect(app.on('pages/task/home')).toBeVisible()
  await app.startOffline()
  await app.tab('我的').click()
  await logOut()
  await expect(password).toHaveValue(demoPassword)
  expect(await app.stored('access_token')).not.toBeNull()
})

test.describe('after a restart without a connection', () => {
  test.use({ serviceWorkers: 'allow' })

  test('the projects and the ways to capture are there', async ({ app, page, context }) => {
    await app.logIn(people.worker, 'pages/my/home')
    await sync(app, '松溪县')
    await expect(row(app, '选择项目')).toContainText(projects[0].name)
    await page.evaluate(() => navigator.serviceWorker.ready)
    await context.setOffline(true)
    await app.startOffline()
    await expect(app.shown.getByRole('heading')).toHaveText([
      '应用',
      '常用工具',
      '项目实施',
      '项目验收',
      '视频监控',
    ])
    await expect(app.shown.locator('.menu-entry')).toHaveText(['照相采集', '视频采集'])
    await app.shown.getByText('项目切换').click()
    await expect(app.shown.getByRole('radio', { checked: true })).toContainText(projects[0].name)
  })
})

test('a message that is marked as read leaves both counts', async ({ app, page, platform }) => {
  await app.logIn(people.worker, 'pages/my/home')
  await expect(row(app, '推送消息')).toContainText('3')
  await row(app, '推送消息').click()
  const first = app.shown.locator('article').first()
  await expect(first).toContainText('未读')
  await first.getByRole('button', { name: '标为已读' }).click()
  await expect(first).toContainText('已读')
  await expect(first.getByRole('button')).toHaveCount(0)
  expect(platform.sent('pushMsg/pushmsg/list')).toHaveLength(1)
  await page.goBack()
  await expect(row(app, '推送消息')).toContainText('2')
  await expect(app.tab('我的')).toContainText('2')
})

test('each article opens its own text, and its attachment where it has one', async ({ app, page }) => {
  await app.logIn(people.worker, 'pages/my/home')
  await row(app, '查阅知识').click()
  await app.shown.getByText('基坑开挖与支护要点').click()
  await expect(app.shown).toContainText('坑边一米内不得堆土')
  await expect(app.shown.getByText('附件下载')).toHaveCount(0)
  await page.goBack()
  await app.shown.getByText('登高作业安全须知').click()
  await expect(app.shown).toContainText('持有效登高证上岗')
  await app.shown.getByText('附件下载').click()
  await expect(app.toast('下载失败')).toBeVisible()
})

const picture = { name: 'me.png', mimeType: 'image/png', buffer: readFileSync('public/static/icon.png') }

test('a new picture shows on both pages, and a refused one on none', async ({ app, page, platform }) => {
  const choosePicture = async () => {
    const chooser = page.waitForEvent('filechooser')
    await row(app, '头像').click()
    await (await chooser).setFiles(picture)
  }
  const shownPicture = () => app.shown.getByRole('img', { name: '头像' }).getAttribute('src')
  await app.logIn(people.worker, 'pages/my/home')
  await app.shown.getByRole('button', { name: '头像' }).click()
  platform.once('blade-user/update-info', () => Response.json({ code: 200, data: null }))
  await choosePicture()
  await expect(app.toast('头像修改成功失败！')).toBeVisible()
  expect(await shownPicture()).toContain('/static/avatar.png')

  await choosePicture()
  await expect(app.toast(/^头像修改成功$/)).toBeVisible()
  const [, sent] = platform.sent('blade-user/update-info')
  const { avatar } = sent.body as { avatar: string }
  expect(await shownPicture()).toBe(avatar)
  await page.goBack()
  expect(await shownPicture()).toBe(avatar)
})

test('an app that is missing is fetched; one that does not open says so', async ({ app, page }) => {
  await app.logIn(people.worker, 'pages/my/home', '?platform=android')
  const download = page.waitForEvent('download')
  await row(app, '切换应用').click()
  await expect(app.toast('澜岫助手未安装,开始后台下载...')).toBeVisible()
  expect((await download).url()).toContain('/packages/construction.apk')

  await page.evaluate(() => {
    const apps = [{ platform: 'play', id: 'com.example.camera' }]
    Object.assign(navigator, { getInstalledRelatedApps: () => Promise.resolve(apps) })
  })
  await row(app, '沧屿澜岫监控版本').click()
  await expect(app.toast('打开失败')).toBeVisible()
})
