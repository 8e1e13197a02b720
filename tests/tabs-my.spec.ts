import { readFileSync } from 'node:fs'
import { projects } from '../server/blocks/projects/projects'
import { demoPassword, expect, people, test, type App } from './app'
import { phoneWith } from './other-apps'

const sync = (app: App, region: string) => app.pick('同步项目信息', region)
const row = (app: App, title: string) => app.shown.locator('.van-cell', { hasText: title })
const answerWith = (data: unknown) => () => Response.json({ code: 200, data })

test.describe('with the app kept on the phone', () => {
  test.use({ serviceWorkers: 'allow' })

  test('the projects of the last sync and the chosen one are there after a restart without a connection', async ({
    app,
    page,
    context,
    platform,
  }) => {
    const [city, area] = ['1458000000000000101', '1458000000000000111']
    const [elsewhere, ...inArea] = projects.filter(({ cityName }) => cityName === city).slice(0, 41)
    const chosen = inArea[30]
    const search = app.shown.getByPlaceholder('请输入项目名称或项目编码')
    await app.logIn(people.worker, 'pages/my/home')
    await row(app, '选择项目').click()
    await expect(app.toast('请先同步项目信息')).toBeVisible()

    await sync(app, '云汀市')
    await expect(app.toast('同步后项目合计1667个')).toBeVisible()
    platform.once('project/project/mobilelist', answerWith(inArea))
    await sync(app, '松溪县')
    await expect(app.toast('同步后项目合计40个')).toBeVisible()
    expect(platform.sent('project/project/mobilelist').map(({ fields }) => fields)).toEqual([
      { cityName: city, areaName: '' },
      { cityName: '', areaName: area },
    ])
    await row(app, '选择项目').click()
    await search.fill(chosen.projectCode.slice(4).toLowerCase())
    await app.shown.getByRole('radio', { name: chosen.projectCode }).click()
    await app.shown.getByRole('button', { name: '确定' }).click()
    await expect(row(app, '选择项目')).toContainText(chosen.name)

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
    await expect(row(app, '项目切换')).toContainText(chosen.name)
    await row(app, '项目切换').click()
    await search.fill(elsewhere.projectCode)
    await expect(app.toast('未检索到数据')).toBeVisible()
    await search.fill(chosen.projectCode)
    await expect(app.shown.getByRole('radio', { checked: true })).toContainText(chosen.name)
  })
})

test('the chooser pages through all projects, and its choice shows wherever it was opened', async ({
  app,
  page,
  platform,
}) => {
  const radios = app.shown.getByRole('radio')
  await app.logIn(people.worker, 'pages/my/home')
  platform.once('project/project/mobilelist', answerWith(projects.slice(0, 45)))
  await sync(app, '云汀市')
  await expect(row(app, '选择项目')).toContainText(projects[0].name)
  await app.tab('应用').click()
  await row(app, '项目切换').click()
  for (const count of [20, 40, 45]) {
    await expect(radios).toHaveCount(count)
    await app.shown.evaluate((list) => (list.scrollTop = list.scrollHeight))
  }
  await radios.last().click()
  await app.shown.getByRole('button', { name: '确定' }).click()
  await expect(row(app, '项目切换')).toContainText(projects[44].name)

  // This list takes the reload flag for itself.
  await app.shown.getByRole('button', { name: '照相采集' }).click()
  await expect.poll(() => app.stored('IS_NEED_UPDATE')).toBe(false)
  await page.goBack()
  await app.tab('我的').click()
  await expect(row(app, '选择项目')).toContainText(projects[44].name)
})

test('regions that did not arrive can be asked for again', async ({ app, page, platform }) => {
  platform.once('system/city/chooseCity', () => new Response('', { status: 500 }))
  await app.logIn(people.worker, 'pages/my/home')
  await app.shown.getByPlaceholder('沧屿省分公司').click()
  await page.getByRole('button', { name: '重新加载' }).click()
  await expect(app.picker).toContainText('云汀市')
  await app.tap('确认', app.picker)
  await expect(app.toast('同步后项目合计1667个')).toBeVisible()
})

test('the back key closes the list of regions, and leaves the app only after that', async ({ app, page }) => {
  await app.logIn(people.worker, 'pages/my/home')
  await app.shown.getByLabel('同步项目信息').click()
  await expect(app.picker).toBeVisible()
  await page.goBack()
  await expect(app.picker).toBeHidden()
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
  for (const [data, text] of [
    [null, '服务器异常请稍后再试'],
    [[twice, twice], '项目未能存入手机'],
  ] as const) {
    platform.once('project/project/mobilelist', answerWith(data))
    await sync(app, '云汀市')
    await expect(app.toast(text)).toBeVisible()
    expect(await app.stored('allProjectSync')).toBe(false)
    await expect(row(app, '选择项目')).toContainText(projects[0].name)
  }
  await row(app, '选择项目').click()
  await expect(app.shown.getByRole('radio')).toHaveCount(20)
  await app.page.goBack()

  platform.once('project/project/mobilelist', answerWith([]))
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

for (const { list, plain, attached } of [
  {
    list: '查阅知识',
    plain: ['基坑开挖与支护要点', '坑边一米内不得堆土'],
    attached: ['登高作业安全须知', '持有效登高证上岗'],
  },
  {
    list: '通知公告',
    plain: ['关于加强汛期站址巡查的通知', '发现隐患当日上报'],
    attached: ['五一假期作业报备安排', '值班安排见附件'],
  },
]) {
  test(`each card of ${list} opens its own text, and its attachment where it has one`, async ({
    app,
    page,
  }) => {
    const read = async ([title, words]: string[]) => {
      await app.shown.getByRole('button', { name: title }).click()
      await expect(app.shown).toContainText(words)
    }
    await app.logIn(people.worker, 'pages/my/home')
    await row(app, list).click()
    await read(plain)
    await expect(app.shown.getByText('附件下载')).toHaveCount(0)
    await page.goBack()
    await read(attached)
    const download = page.waitForEvent('download')
    await app.shown.getByText('附件下载').click()
    expect(readFileSync(await (await download).path(), 'utf8')).toContain(attached[1])

    await page.route('**/upload/*', (route) => route.fulfill({ status: 404 }))
    await app.shown.getByText('附件下载').click()
    await expect(app.toast('下载失败')).toBeVisible()
  })
}

const picture = { name: 'me.png', mimeType: 'image/png', buffer: readFileSync('public/static/icon.png') }

test('a new picture shows on both pages, and a refused one on none', async ({ app, page, platform }) => {
  const choosePicture = () => app.capture(picture, () => row(app, '头像').click())
  const shownPicture = (route: string) => app.on(route).getByRole('img', { name: '头像' })
  await app.logIn(people.worker, 'pages/my/home')
  await app.shown.getByRole('button', { name: '头像' }).click()
  platform.once('blade-user/update-info', answerWith(null))
  await choosePicture()
  await expect(app.toast('头像修改成功失败！')).toBeVisible()
  await expect(shownPicture('pages/my/Individuals')).toHaveAttribute('src', /static\/avatar\.png/)

  await choosePicture()
  await expect(app.toast(/^头像修改成功$/)).toBeVisible()
  const [, sent] = platform.sent('blade-user/update-info')
  const { avatar } = sent.body as { avatar: string }
  await expect(shownPicture('pages/my/Individuals')).toHaveAttribute('src', avatar)
  await page.goBack()
  await expect(shownPicture('pages/my/home')).toHaveAttribute('src', avatar)
})

test('the app beside this one opens with its user’s login', async ({ app }) => {
  await app.logIn(people.worker, 'pages/my/home', '?platform=android')
  const addresses = await phoneWith(app, 'com.example.construction')
  await row(app, '切换应用').click()
  await expect
    .poll(() => decodeURIComponent(addresses.join()))
    .toContain(`S.username=${people.worker.account};S.password=${demoPassword};S.code=;i.isUserCode=1;`)
  await expect(app.mask).toBeHidden()
  await expect(app.toast('未安装')).toHaveCount(0)
})

test('an app that is missing is fetched; one that does not open says so', async ({ app, page }) => {
  await app.logIn(people.worker, 'pages/my/home', '?platform=android')
  await phoneWith(app)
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

test('a newer version is offered, and a package out of reach leaves the app standing', async ({
  app,
  context,
  platform,
}) => {
  await app.logIn(people.worker, 'pages/my/home', '?platform=android')
  await expect(row(app, '沧屿澜岫监控版本')).toContainText('3.2.1')
  await row(app, '当前版本').click()
  await expect(app.toast('当前为最新版本')).toBeVisible()

  const url = 'https://packages.example.com/app.apk'
  await context.route(url, (route) => route.fulfill({ status: 404, contentType: 'text/html', body: '404' }))
  platform.once(
    'api/appversion/updateapp',
    answerWith({ version: '99.0.0', updateContent: '', showUpdate: '1', url }),
  )
  await row(app, '当前版本').click()
  const answered = context.waitForEvent('requestfinished', (request) => request.url() === url)
  await app.dialog.getByRole('button', { name: '立即更新' }).click()
  await answered
  await row(app, '帮助信息').click()
  await expect(app.shown).toContainText('安卓二维码')
})

test('on an iPhone the user is told where the apps are to be had', async ({ app }) => {
  await app.logIn(people.worker, 'pages/my/home', '?platform=ios')
  await row(app, '当前版本').click()
  await expect(app.toast('苹果版本请到苹果应用商店下载最新版本！')).toBeVisible()
  await row(app, '切换应用').click()
  await expect(app.toast('苹果二维码下载最新版本！')).toBeVisible()
})
