import type { Platform } from '../server/platform'
import { projects } from '../server/projects'
import { workflow } from '../server/workflow'
import { expect, people, test, type App } from './app'

const projectList = 'blade-flow/work/todo-project-list-v2'
const complete = 'blade-flow/work/complete-task'
const data = (value: unknown) => Response.json({ code: 200, msg: '', data: value })

const badge = (app: App, tab: string) => app.tab(tab).locator('.van-badge')

/** A project where a warning waits for the area manager, beside drawings to read. */
const warned = projects[24]
/** A project whose supervisor has checks, an acceptance to watch, and a form that waits for its meeting. */
const accepted = projects[5]

/** How many projects have open tasks for the area manager. */
const waitingProjects = (platform: Platform) =>
  new Set(
    workflow(platform)
      .open(people.areaManager.id)
      .map(({ process }) => process.project),
  ).size

const search = (app: App) => app.shown.getByRole('button', { name: '搜索' }).click()

test('the tabs show how much waits: 99 as it is, more as 99+, nothing for nothing', async ({
  app,
  platform,
}) => {
  platform.once('orvex/videoonline/chatroom-listCount', () =>
    data({ videoCountOne: 60, jsVideoCountEight: '50' }),
  )
  platform.once('pushMsg/pushmsg/number', () => data({ pushMsg: 7 }))
  await app.logIn()
  await expect(badge(app, '待办任务')).toHaveText(String(waitingProjects(platform)))
  await expect(badge(app, '应用')).toHaveText('99+')
  await expect(badge(app, '我的')).toHaveText('7')
  for (const [total, text] of [
    [99, '99'],
    [100, '99+'],
  ] as const) {
    platform.once(projectList, () => data({ records: projects.slice(0, total), total }))
    await search(app)
    await expect(badge(app, '待办任务')).toHaveText(text)
  }
  platform.once(projectList, () => data({ records: [], total: 0 }))
  platform.once('orvex/videoonline/chatroom-listCount', () => data({ videoCountOne: 0 }))
  await search(app)
  await expect(app.toast('暂无任务')).toBeVisible()
  await expect(badge(app, '待办任务')).toBeHidden()
  await expect(badge(app, '应用')).toBeHidden()
})

test('the inbox loads on at its end and anew when it is pulled down', async ({ app, platform }) => {
  await app.logIn()
  const cards = app.shown.locator('.list-card')
  await expect(cards).toHaveCount(20)
  await cards.last().scrollIntoViewIfNeeded()
  await expect(cards).toHaveCount(waitingProjects(platform))
  await app.pullDown()
  await expect(cards).toHaveCount(20)
  expect(platform.sent(projectList).map(({ fields }) => fields.current)).toEqual(['1', '2', '1'])
})

test('a list that did not load is asked for again with a tap, from its beginning', async ({
  app,
  platform,
}) => {
  const unavailable = () => new Response('', { status: 503 })
  const retry = app.shown.getByText('加载失败，点击重试')
  const cards = app.shown.locator('.list-card')
  platform.once(projectList, unavailable)
  await app.logIn()
  await retry.click()
  await expect(cards).toHaveCount(20)
  platform.once(projectList, unavailable)
  await app.shown.getByPlaceholder('请输入项目名称搜索').fill(projects[1].name)
  await retry.click()
  await expect(cards).toHaveCount(1)
  await expect(cards).toContainText(projects[1].name)
})

test('who goes back from a page that loads and loads can go on at once', async ({ app, platform }) => {
  await app.logIn()
  platform.once('blade-flow/work/todo-list', () => new Promise(() => {}))
  await app.shown.locator('.list-card').first().click()
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
  await expect(app.mask).toBeVisible()
  await app.page.goBack()
  await app.shown.getByRole('button', { name: '已办结' }).click()
  await expect(app.on('pages/task/donetasklist')).toBeVisible()
})

test('a slow answer to an earlier search changes nothing', async ({ app, platform }) => {
  await app.logIn()
  const cards = app.shown.locator('.list-card')
  await expect(cards).toHaveCount(20)
  const field = app.shown.getByPlaceholder('请输入项目名称搜索')
  let answerFirst = () => {}
  platform.once(projectList, async (usual) => {
    await new Promise<void>((resolve) => (answerFirst = resolve))
    return usual()
  })
  await field.fill('乙')
  await field.fill(projects[1].name)
  await expect(cards).toHaveCount(1)
  const answered = app.page.waitForResponse((response) => response.url().includes(encodeURIComponent('乙')))
  answerFirst()
  await (await answered).finished()
  await app.page.waitForTimeout(100)
  await expect(cards).toHaveCount(1)
  await expect(cards).toContainText(projects[1].name)
  await expect(badge(app, '待办任务')).toHaveText('1')
})

test('a warning is decided, refused once, leaves the inbox and can be read again', async ({
  app,
  platform,
}) => {
  await app.logIn()
  await app.openProject(warned)
  await app.taskCard('AI智能预警').click()
  const page = app.on('pages/task/projectaiimgreport_handle')
  await expect(page).toContainText('未带安全帽')
  await expect(page).toContainText('林悦 在 [')
  await page.getByRole('button', { name: '提交' }).click()
  await expect(app.toast('请输入处理意见')).toBeVisible()

  await page.getByPlaceholder('处理意见').fill('已要求佩戴安全帽')
  platform.once(complete, () => Response.json({ code: 500, msg: '流程服务繁忙' }))
  await page.getByRole('button', { name: '提交' }).click()
  await expect(app.toast('流程服务繁忙')).toBeVisible()
  await page.getByRole('button', { name: '提交' }).click()
  await expect(app.toast('操作成功')).toBeVisible()
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
  await expect(app.taskCard('收阅设计图纸')).toBeVisible()
  await expect(app.taskCard('AI智能预警')).toBeHidden()

  const [first, second] = platform.sent(complete)
  expect(second.body).toEqual(first.body)
  expect(second.body).toEqual({
    taskId: await app.stored('taskId'),
    processInstanceId: await app.stored('processInstanceId'),
    flag: 'ok',
    comment: '',
    variables: { dealOpinion: '已要求佩戴安全帽' },
  })

  await app.shown.getByRole('button', { name: '返回' }).click()
  await app.shown.getByRole('button', { name: '已办结' }).click()
  await app.taskCard('AI智能预警').click()
  const finished = app.on('pages/task/projectaiimgreport_handle_detail')
  await expect(finished).toContainText('已要求佩戴安全帽')
  await expect(finished).toContainText('结束时间:')
  await expect(finished.getByRole('textbox')).toHaveCount(0)
  await expect(finished.getByRole('button', { name: '转派' })).toBeHidden()
  await finished.getByRole('button', { name: '关闭' }).click()
  await expect(app.on('pages/task/donetasklist')).toBeVisible()
})

test('an opinion is seen while it is typed on a small phone, and outlives the end of the app', async ({
  app,
  page,
}) => {
  await app.logIn()
  await app.openProject(warned)
  await app.taskCard('AI智能预警').click()
  const opinion = app.shown.getByPlaceholder('处理意见')
  await expect(opinion).toBeVisible()
  await page.setViewportSize({ width: 320, height: 300 })
  await opinion.focus()
  await page.keyboard.type('已整改')
  const bar = await app.shown.getByRole('button', { name: '提交' }).boundingBox()
  await expect.poll(async () => (await opinion.boundingBox())?.y).toBeLessThan(bar!.y - 24)
  await page.reload()
  await app.enter()
  await expect(opinion).toHaveValue('已整改')
})

test('a task that is handed to a colleague waits in the inbox there', async ({ app, platform }) => {
  await app.logIn()
  await app.openProject(warned)

  // Nobody can be chosen before the candidates are there.
  let answer = () => {}
  platform.once('blade-user/choosepage', async (usual) => {
    await new Promise<void>((resolve) => (answer = resolve))
    return usual()
  })
  await app.taskCard('AI智能预警').click()
  const transfer = app.shown.getByRole('button', { name: '转派' })
  const picker = app.page.locator('.van-picker')
  await transfer.click()
  await picker.getByRole('button', { name: '确认' }).click()
  await expect(app.toast('未选择人员无法转派任务')).toBeVisible()
  answer()

  await transfer.click()
  await picker.getByText('吴昊').click()
  await picker.getByRole('button', { name: '确认' }).click()
  await expect(app.toast('转派成功')).toBeVisible()
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
  await expect(app.taskCard('AI智能预警')).toBeHidden()

  await app.logIn(people.projectManager)
  await app.openProject(warned)
  await app.taskCard('AI智能预警').click()
  await expect(app.shown).toContainText('吴昊 在 [')
})

test('an acceptance is watched after the checks of the people on site', async ({ app, platform }) => {
  await app.logIn(people.supervisor)
  await app.openProject(accepted)
  const task = app.taskCard('监理旁站')
  await task.click()
  await expect(app.toast('请先完成施工、现场作业人员-特种人员检查,才能进行验收旁站')).toBeVisible()

  // Who has gone back in the meantime isn't taken to the task.
  let answer = () => {}
  const late = new Promise<void>((resolve) => (answer = resolve))
  platform.once('blade-flow/work/pre-task', () => late.then(() => data(0)))
  await task.click()
  await expect(app.mask).toBeVisible()
  await app.page.goBack()
  const answered = app.page.waitForResponse(/pre-task/)
  answer()
  await answered
  await app.shown.getByRole('button', { name: accepted.name }).click()
  await expect(task).toBeVisible()

  platform.once('blade-flow/work/pre-task', () => data(0))
  await task.click()
  await expect(app.on('pages/task/supervisorreport_handle')).toBeVisible()
  await app.page.goBack()

  // The button in the card opens its own page only, and leaves the name of the step as it was.
  await app.page.evaluate(() => localStorage.setItem('taskName', '"untouched"'))
  await task.getByRole('button', { name: '旁站错过申请' }).click()
  await expect(app.on('pages/task/standreport_miss')).toBeVisible()
  expect(await app.stored('taskName')).toBe('untouched')
  await app.page.goBack()

  await app.taskCard('分部验收').click()
  await expect(app.dialog).toContainText('请现场监理在手机端应用➜分部验收功能结束视频会议')
  await app.dialog.getByRole('button', { name: '确定' }).click()
  await expect(app.on('pages/apps/video_departaccept')).toBeVisible()
})
