/*
 * Plays a person's day with open and finished tasks in a real browser and checks what is shown,
 * what is stored and what is sent. A test usually prepares an answer on the platform first, with
 * once to replace it or hold to delay it, because the app's own action then uses it up. After that
 * it acts through the app and compares the page, the values kept in storage and the requests that
 * the platform has recorded. Expected names and numbers come from the same projects and workflow
 * that the platform works on, so a change to that data moves the page counts these tests rely on.
 */
import type { Platform } from '../server/machinery/platform'
import { projects } from '../server/blocks/projects/projects'
import { workflow } from '../server/machinery/workflow'
import { expect, people, test, type App } from './app'
import { openWith } from './face-camera'

/**
 * These addresses serve twice: to prepare answers and to look up the requests that were sent. The
 * helper deliver also finds a response by such a part of its URL.
 */
const projectList = 'blade-flow/work/todo-project-list-v2'
const complete = 'blade-flow/work/complete-task'
const warning = 'blade-desk/process/projectaiimgreport/detail'
const history = 'blade-flow/process/history-flow-list'
const preTask = 'blade-flow/work/pre-task'
/**
 * A function and not a constant, since the body of a Response can be read only once and several
 * requests are answered with it.
 */
const unavailable = () => new Response('', { status: 503 })
/**
 * Wraps a value as a success. A refusal by the platform also comes with HTTP status 200 and
 * differs only in its code, as in the test that decides a warning.
 */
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

/**
 * Asks for the list again even when the search term is unchanged. The counter at 应用 is renewed
 * along with it, which the first test relies on.
 */
const search = (app: App) => app.shown.getByRole('button', { name: '搜索' }).click()

/** Lets a held answer go, and waits until the app has had its turn with it. */
async function deliver({ page }: App, address: string, letGo: () => void) {
  // The wait has to begin before the answer is let go, or a quick response would pass unseen and
  // the test would hang.
  const answered = page.waitForResponse((response) => response.url().includes(address))
  letGo()
  // The response event comes with the headers, so this waits for the whole body.
  await (await answered).finished()
  // An idle callback runs when the page has nothing more urgent to do. Without it, a check that
  // nothing has changed could pass merely because the app hasn't handled the answer yet.
  await page.evaluate(() => new Promise((done) => requestIdleCallback(done)))
}

/** The app is put away and comes back. */
const lookAway = ({ page }: App) =>
  page.evaluate(async () => {
    // The own property hides the getter that document inherits. It must be configurable, because
    // the second round and later calls define it again.
    for (const value of ['hidden', 'visible']) {
      Object.defineProperty(document, 'visibilityState', { value, configurable: true })
      // Redefining the property fires nothing by itself, so the event is sent by hand.
      document.dispatchEvent(new Event('visibilitychange'))
      // Leaves the app a frame between going and coming back, so that it meets both states one
      // after the other.
      await new Promise(requestAnimationFrame)
    }
  })

/**
 * Ends as soon as the card is tapped, without waiting for the page. An answer that the page should
 * get on opening must be prepared before this call.
 */
async function openWarning(app: App) {
  await app.logIn()
  await app.openProject(warned)
  await app.taskCard('AI智能预警').click()
}

test('the tabs show how much waits: 99 as it is, more as 99+, nothing for nothing', async ({
  app,
  platform,
}) => {
  // Both fields count, one a number and the other a string: 60 and '50' are over 99 together,
  // while neither is alone.
  platform.once('orvex/videoonline/chatroom-listCount', () =>
    data({ videoCountOne: 60, jsVideoCountEight: '50' }),
  )
  platform.once('pushMsg/pushmsg/number', () => data({ pushMsg: 7 }))
  await app.logIn()
  await expect(badge(app, '待办任务')).toHaveText(String(waitingProjects(platform)))
  await expect(badge(app, '应用')).toHaveText('99+')
  await expect(badge(app, '我的')).toHaveText('7')
  // The border lies between these two totals. A prepared answer serves one request, so each round
  // prepares its own and searches again.
  for (const [total, text] of [
    [99, '99'],
    [100, '99+'],
  ] as const) {
    platform.once(projectList, () => data({ records: projects.slice(0, total), total }))
    await search(app)
    await expect(badge(app, '待办任务')).toHaveText(text)
  }
  platform.once(projectList, () => data({ records: [], total: 0 }))
  // The second field is missing here. It has to count as nothing, so that the badge still
  // disappears.
  platform.once('orvex/videoonline/chatroom-listCount', () => data({ videoCountOne: 0 }))
  await search(app)
  await expect(app.toast('暂无任务')).toBeVisible()
  await expect(badge(app, '待办任务')).toBeHidden()
  await expect(badge(app, '应用')).toBeHidden()
})

test('the inbox loads on at its end and anew when it is pulled down', async ({ app, platform }) => {
  await app.logIn()
  const cards = app.shown.locator('.list-card')
  // A page holds 20 projects. The steps below need more than 20 waiting projects and no more than
  // 40, so that exactly one further page completes the list.
  await expect(cards).toHaveCount(20)
  await cards.last().scrollIntoViewIfNeeded()
  await expect(cards).toHaveCount(waitingProjects(platform))
  await app.pullDown()
  await expect(cards).toHaveCount(20)
  // Pulling down begins again at page 1 and doesn't go on to page 3.
  expect(platform.sent(projectList).map(({ fields }) => fields.current)).toEqual(['1', '2', '1'])
})

test('a list that did not load is asked for again with a tap, from its beginning', async ({
  app,
  platform,
}) => {
  const retry = app.shown.getByRole('button', { name: '点击重试' })
  const cards = app.shown.locator('.list-card')
  platform.once(projectList, unavailable)
  await app.logIn()
  await retry.click()
  await expect(cards).toHaveCount(20)
  // This time the failure meets a search. The single card after the retry shows that the typed
  // term is asked for again, and not the whole list.
  platform.once(projectList, unavailable)
  await app.shown.getByPlaceholder('请输入项目名称搜索').fill(projects[1].name)
  await retry.click()
  await expect(cards).toHaveCount(1)
  await expect(cards).toContainText(projects[1].name)
})

test('who goes back from a page that loads and loads can go on at once', async ({ app, platform }) => {
  await app.logIn()
  // This promise never settles, so the page goes on loading for as long as the test runs.
  platform.once('blade-flow/work/todo-list', () => new Promise(() => {}))
  await app.shown.locator('.list-card').first().click()
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
  await expect(app.mask).toBeVisible()
  await app.page.goBack()
  // The click waits until nothing covers the button, so a mask left behind by the abandoned page
  // would make it time out.
  await app.shown.getByRole('button', { name: '已办结' }).click()
  await expect(app.on('pages/task/donetasklist')).toBeVisible()
})

test('a slow tap opens the row that it began on, and none that has come in its place', async ({
  app,
  platform,
}) => {
  const [first, second, third] = projects
  const answer = (...records: object[]) =>
    platform.once(projectList, () => data({ records, total: records.length }))
  answer(first, second)
  await app.logIn()
  const tapSlowly = async (...records: object[]) => {
    // Pointing and pressing are separate steps here, so that the list can change while the button
    // is held down.
    await app.card(first.name).getByRole('button', { name: '办理' }).hover()
    await app.page.mouse.down()
    // Must be prepared before lookAway, because coming back to the app is what loads the list
    // again.
    answer(...records)
    await lookAway(app)
    // The number of rows shows that the new list has arrived. This works because it differs each
    // time: from 2 to 3, then from 3 to 2.
    await expect(app.shown.getByRole('article')).toHaveCount(records.length)
    // Rows that have come anew hold taps for a moment.
    await app.page.waitForTimeout(1000)
    await app.page.mouse.up()
  }
  // The first project moves from the first row to the second, so the release happens over the
  // third project. Neither of them may open.
  await tapSlowly(third, first, second)
  expect(await app.stored('PROJECT_ID_TEMP')).toBeNull()
  // The first project stays in the second row while the list around it is replaced, so the tap
  // still counts.
  await tapSlowly(third, first)
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
  expect(await app.stored('PROJECT_ID_TEMP')).toBe(first.id)
})

test('a slow answer to an earlier search changes nothing', async ({ app, platform }) => {
  await app.logIn()
  const cards = app.shown.locator('.list-card')
  await expect(cards).toHaveCount(20)
  const field = app.shown.getByPlaceholder('请输入项目名称搜索')
  // Holds the next request for the list, which is the search for 乙. The one after it is answered
  // as usual.
  const answerFirst = platform.hold(projectList)
  await field.fill('乙')
  // Without this wait the second term could replace the first before any request went out, and the
  // held answer would go to the wrong search.
  await expect.poll(() => platform.sent(projectList).at(-1)?.fields.projectName).toBe('乙')
  await field.fill(projects[1].name)
  await expect(cards).toHaveCount(1)
  // The term stands encoded in the URL, and it tells the earlier answer from the later one at the
  // same address.
  await deliver(app, encodeURIComponent('乙'), answerFirst)
  await expect(cards).toHaveCount(1)
  await expect(cards).toContainText(projects[1].name)
  await expect(badge(app, '待办任务')).toHaveText('1')
})

test('a warning is decided, refused once, leaves the inbox and can be read again', async ({
  app,
  platform,
}) => {
  await openWarning(app)
  const page = app.on('pages/task/projectaiimgreport_handle')
  await expect(page).toContainText('未带安全帽')
  // Tapping the card stores the businessId, and the page asks for its record with that.
  expect(platform.sent(warning)[0].fields).toEqual({ businessId: await app.stored('businessId') })
  // The locator is looked up at each use, so after the decision it finds the same step on the page
  // of the finished task.
  const ownStep = app.shown.getByRole('listitem').last()
  // A step in progress has a beginning only. Once finished it also shows how long it took and when
  // it ended, which is checked further below.
  await expect(ownStep).toHaveText(/^林悦 在 \[[\d: -]+\] 开始处理 \[处理AI预警\] 环节\s*$/)
  await page.getByRole('button', { name: '提交' }).click()
  await expect(app.toast('请输入处理意见')).toBeVisible()

  await page.getByPlaceholder('处理意见').fill('已要求佩戴安全帽')
  // A refusal with HTTP status 200. It is used up by the first attempt, so the second one reaches
  // the platform's usual handling.
  platform.once(complete, () => Response.json({ code: 500, msg: '流程服务繁忙' }))
  await page.getByRole('button', { name: '提交' }).click()
  await expect(app.toast('流程服务繁忙')).toBeVisible()
  await page.getByRole('button', { name: '提交' }).click()
  await expect(app.toast('操作成功')).toBeVisible()
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
  await expect(app.taskCard('收阅设计图纸')).toBeVisible()
  await expect(app.taskCard('AI智能预警')).toBeHidden()

  const [first, second] = platform.sent(complete)
  // The refusal must leave the form as it was: the second attempt sends exactly what the first
  // did.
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
  await expect(ownStep).toHaveText(/^林悦 在 .+ 环节\s*任务历时 \[.+\]结束时间: \[[\d: -]+\]$/)
  await expect(finished.getByRole('group', { name: '预警图片' }).getByRole('button')).toHaveCount(2)
  // A finished task is for reading only: no field to write in and no way to hand it on.
  await expect(finished.getByRole('textbox')).toHaveCount(0)
  await expect(finished.getByRole('button', { name: '转派' })).toBeHidden()
  await finished.getByRole('button', { name: '关闭' }).click()
  await expect(app.on('pages/task/donetasklist')).toBeVisible()
})

test('an opinion is seen while it is typed on a small phone, and outlives the end of the app', async ({
  app,
  page,
  platform,
}) => {
  await openWarning(app)
  const opinion = app.shown.getByPlaceholder('处理意见')
  await expect(opinion).toBeVisible()
  // A viewport this low leaves about the room that an open keyboard would.
  await page.setViewportSize({ width: 320, height: 300 })
  await opinion.focus()
  await page.keyboard.type('已整改')
  const bar = await app.shown.getByRole('button', { name: '提交' }).boundingBox()
  // Compares upper edges: with the bar at 250, the field has to begin above 226. It is polled
  // because scrolling takes a moment to settle.
  await expect.poll(async () => (await opinion.boundingBox())?.y).toBeLessThan(bar!.y - 24)
  // Read before the restart, since the page that carries it is gone afterwards.
  const route = (await app.shown.getAttribute('data-route'))!
  await app.restart()
  await app.open(route)
  await expect(opinion).toHaveValue('已整改')

  // The same page on another record gets nothing of it, although storage still names the same task.
  const { process } = workflow(platform)
    .open(people.areaManager.id)
    .find(({ process }) => process.flow.key === 'ProjectAiImgReport' && process.project !== warned)!
  // Only the businessId changes, while route and taskId stay. Stored values are JSON, so the id
  // must be written in that form.
  await page.evaluate((id) => localStorage.setItem('businessId', JSON.stringify(id)), process.record.id)
  await app.logIn(people.areaManager, route)
  await expect(app.shown).toContainText(process.project.name)
  await expect(opinion).toHaveValue('')
})

test('record, history and diagram each come by themselves, and can be asked for again', async ({
  app,
  platform,
}) => {
  const submit = app.shown.getByRole('button', { name: '提交' })
  const retry = app.shown.getByRole('button', { name: '点击重试' })
  const steps = app.shown.getByRole('listitem')
  platform.once(warning, unavailable)
  await openWarning(app)
  // Only the record has failed. The history stands there with its two steps, but without a record
  // there is nothing to submit.
  await expect(retry).toHaveCount(1)
  await expect(steps).toHaveCount(2)
  await expect(submit).toBeHidden()

  // An answer that a later question has overtaken is no failure.
  const answerFirst = platform.hold(warning)
  const answerSecond = platform.hold(warning)
  await retry.click()
  // The failed request and the retry make two. Coming back to the app then sends a third, which
  // takes the second held answer.
  await expect.poll(() => platform.sent(warning).length).toBe(2)
  await lookAway(app)
  await deliver(app, warning, answerFirst)
  await expect(retry).toBeHidden()
  answerSecond()
  await expect(submit).toBeVisible()

  await app.page.goBack()
  platform.once(history, unavailable)
  platform.once('blade-flow/process/diagram-view', unavailable)
  await app.taskCard('AI智能预警').click()
  // Typed before the retry, so that the last line can show that loading the other parts again
  // doesn't clear it.
  await app.shown.getByPlaceholder('处理意见').fill('已整改')
  await expect(retry).toHaveCount(2)
  // One tap is enough for both parts: the steps and the diagram are expected after it.
  await retry.first().click()
  await expect(steps).toHaveCount(2)
  // An image has a natural width only once its picture has really loaded.
  await expect(app.shown.getByRole('img', { name: '流程图' })).toHaveJSProperty('naturalWidth', 360)
  await expect(app.shown.getByPlaceholder('处理意见')).toHaveValue('已整改')
})

test('finished tasks load on by their number, and a kind without a page opens nothing', async ({
  app,
  platform,
}) => {
  const running = workflow(platform)
  const { id } = people.areaManager
  // Completed directly on the platform before the login, so that the finished list is long enough
  // to need several pages.
  const decided = running.open(id).filter(({ process }) => /AiImg|VideoReport/.test(process.flow.key))
  for (const task of decided)
    running.complete(id, { taskId: task.id, processInstanceId: task.process.id, flag: 'ok' })
  await app.logIn(people.areaManager, 'pages/task/donetasklist')
  const cards = app.shown.locator('.list-card')
  // This list comes 10 at a time. The 10th and the 20th card each end a page and bring the next,
  // so the three requests below need 21 to 30 finished tasks.
  for (const count of [10, 20]) await cards.nth(count - 1).scrollIntoViewIfNeeded()
  await expect(cards).toHaveCount(decided.length)
  expect(platform.sent('blade-flow/work/done-list').map(({ fields }) => fields)).toEqual(
    ['1', '2', '3'].map((pageNum) => ({ projectName: '', pageNum })),
  )

  await app.shown.getByPlaceholder('请输入项目名称').fill(projects[1].name)
  await expect(cards).toHaveCount(1)
  await app.taskCard('远程会审').click()
  await expect(app.toast('该任务没有可查看的详情')).toBeVisible()
  // The kind of the task is stored, but the task itself isn't, since no page was opened for it.
  expect([await app.stored('category'), await app.stored('taskId')]).toEqual(['flow_15', null])
  await expect(app.on('pages/task/donetasklist')).toBeVisible()
})

test('a project without an id opens nothing, an unannounced inspection its own list', async ({
  app,
  platform,
}) => {
  // The first record has no id. The second has one, but its fType leads it to a list of its own.
  const records = [{ name: '未入库项目' }, { ...projects[0], name: '飞行检查', fType: 'Y' }]
  platform.once(projectList, () => data({ records, total: 2 }))
  await app.logIn()
  await app.taskCard('未入库项目').click()
  // That this card is still on show also proves that the tap on the project without an id led
  // nowhere.
  await expect(app.taskCard('飞行检查')).toHaveText(/^飞行检查\s*点击进入查看具体待办任务\s*办理$/)
  await app.taskCard('飞行检查').getByRole('button', { name: '办理' }).click()
  await expect(app.on('pages/apps/flight/task/flight_process_todo')).toBeVisible()
  expect(await app.stored('PROJECT_ID_TEMP')).toBeNull()
})

test('a task that is handed to a colleague waits in the inbox there', async ({ app, platform }) => {
  await app.logIn()
  await app.openProject(warned)

  // Nobody can be chosen before the candidates are there.
  const answer = platform.hold('blade-user/choosepage')
  // The candidates are held back from before the page opens, so the picker is still empty when it
  // is confirmed.
  await app.taskCard('AI智能预警').click()
  const transfer = app.shown.getByRole('button', { name: '转派' })
  await transfer.click()
  await app.tap('确认', app.picker)
  await expect(app.toast('未选择人员无法转派任务')).toBeVisible()
  answer()

  await transfer.click()
  await app.picker.getByText('吴昊').click()
  await app.tap('确认', app.picker)
  await expect(app.toast('转派成功')).toBeVisible()
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
  await expect(app.taskCard('AI智能预警')).toBeHidden()

  await app.logIn(people.projectManager)
  await app.openProject(warned)
  await app.taskCard('AI智能预警').click()
  // The history names the colleague as the one now at work on the step.
  await expect(app.shown).toContainText('吴昊 在 [')
})

test('an acceptance is watched after the checks of the people on site', async ({ app, platform }) => {
  await app.logIn(people.supervisor)
  await app.openProject(accepted)
  const task = app.taskCard('监理旁站')
  await task.click()
  await expect(app.toast('请先完成施工、现场作业人员-特种人员检查,才能进行验收旁站')).toBeVisible()
  // The result names what is still missing: 0 nothing, 2 the workers on site, 3 the construction
  // crew. It may come as a number or as a string.
  for (const [result, missing] of [
    [2, '请先完成现场作业人员-特种人员检查,才能进行验收旁站'],
    ['3', '请先完成施工人员检查,才能进行验收旁站'],
  ] as const) {
    platform.once(preTask, () => data(result))
    await task.click()
    await expect(app.toast(missing)).toBeVisible()
  }
  expect(platform.sent(preTask)[0].text).toBe(`projectId=${accepted.id}`)

  // Coming back to the app loads the list anew. Its answer doesn't lift the mask: no other task can be tapped meanwhile.
  let answer = platform.hold(preTask, () => data(0))
  await task.click()
  await expect(app.mask).toBeVisible()
  // Nothing is held here. Coming back to the app is itself what sends the request whose answer is
  // awaited.
  await deliver(app, 'blade-flow/work/todo-list', () => lookAway(app))
  await expect(app.mask).toBeVisible()
  answer()
  await expect(app.on('pages/task/supervisorreport_handle')).toBeVisible()
  await app.page.goBack()

  // Who has gone back in the meantime isn't taken to the task.
  answer = platform.hold(preTask, () => data(0))
  await task.click()
  await expect(app.mask).toBeVisible()
  await app.page.goBack()
  // Waits until the app has handled the late answer. Otherwise the next lines could pass before it
  // had a chance to lead to the task.
  await deliver(app, preTask, answer)
  await app.shown.getByRole('button', { name: accepted.name }).click()
  await expect(task).toBeVisible()

  // The abandoned attempt must not block the card: the next tap works as usual.
  platform.once(preTask, () => data(0))
  await task.click()
  await expect(app.on('pages/task/supervisorreport_handle')).toBeVisible()
  await app.page.goBack()

  // The button in the card opens its own page only, and leaves the name of the step as it was.
  await app.page.evaluate(() => localStorage.setItem('taskName', '"untouched"'))
  await task.getByRole('button', { name: '旁站错过申请' }).click()
  await expect(app.on('pages/task/standreport_miss')).toBeVisible()
  // A tap that also reached the card around the button would have overwritten this.
  expect(await app.stored('taskName')).toBe('untouched')
  await app.page.goBack()

  await app.taskCard('分部验收').click()
  await expect(app.dialog).toContainText('请现场监理在手机端应用➜分部验收功能结束视频会议')
  await app.dialog.getByRole('button', { name: '确定' }).click()
  await expect(app.on('pages/apps/video_departaccept')).toBeVisible()
})

test("a task leads back to its own project's tasks, whatever other project has been opened on top", async ({
  app,
}) => {
  const [own, other] = projects
  await app.logIn(people.chiefSupervisor)
  await app.openProject(own)
  await expect(app.taskCard('人员分配')).toBeVisible()
  // As at the end of a meeting.
  await openWith(app, 'pages/task/projecttasklist', { PROJECT_ID_TEMP: other.id })
  // The page underneath belongs to the first project, while storage now names the other one.
  await app.page.goBack()
  await app.taskCard('人员分配').click()
  await app.pick('专监', '周涛')
  for (const label of ['现场监理', '安全监理']) await app.pick(label, '孙梅')
  await app.tap('分配')
  // The next task carries the name of the first project, so the page went by its own project and
  // not by the stored id.
  await expect(app.taskCard('收阅设计图纸')).toContainText(own.name)
})
