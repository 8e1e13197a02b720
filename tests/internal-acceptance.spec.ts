/*
 * Takes internal acceptances held as video meetings through their life: starting, entering,
 * filling in the checklist, judging and closing. The helpers follow the order of the pages, from
 * choosing a project and inviting to opening the checklist over the video. Meetings are looked up
 * in the platform's own data, which some tests change directly to stand for what happens on
 * another phone. The checks then compare both the pages and the exact bodies of the requests sent.
 */
import { meetingsOf, type Meeting } from '../server/blocks/meetings/meetings'
import { projects } from '../server/blocks/projects/projects'
import { passedChecklist } from '../server/features/internal-acceptance/paths'
import type { Platform } from '../server/machinery/platform'
import { expect, people, test, type App } from './app'

const { areaManager, supervisor, constructionManager } = people
const pages = 'pages/apps/whgz/video/'
const [list, room] = [`${pages}video_check_list`, `${pages}video_check_form`]
const api = 'wh/orvex/videoonline/'
const repair = projects[49]

const meetingIn = (app: App, text: string) => app.shown.getByRole('article').filter({ hasText: text }).first()
/**
 * Gives the platform's own object and not a copy, so a test that writes to it changes what the app
 * is told next. A status of '0' is not started, '1' running and '2' closed.
 */
const acceptanceAt = (platform: Platform, status: string): Meeting =>
  meetingsOf(platform).find((one) => one.checkTypeName === '(维护)内部验收' && one.status === status)!

async function chooseProject(app: App) {
  await app.shown.getByLabel('项目名称').click()
  await app.shown.getByPlaceholder('搜索项目名称或者编码').fill(repair.projectCode)
  // The search takes a moment. Until one result is left, the tap could meet another project.
  await expect(app.shown.getByRole('button', { name: '选择' })).toHaveCount(1)
  await app.tap('选择')
  // Choosing a project sets the sub-item to 塔桅, even if another had been picked before.
  await expect(app.shown.getByLabel('验收分项')).toHaveValue('塔桅')
}

async function invite(app: App) {
  await app.chooseParticipant('监理', supervisor.name)
  await app.shown.getByLabel('会议内容：').fill('塔桅整治验收')
  await app.tap('发起会议')
}

/**
 * Needs a list with a running meeting on show, and ends on the checklist above the room.
 */
async function openChecklist(app: App) {
  await meetingIn(app, '会议中').click()
  await app.tap('进入会议')
  await app.tap('操作', app.on(room))
}

test('an acceptance is started, filled in over the video, judged and closed', async ({
  app,
  other,
  platform,
}) => {
  test.slow()
  // The query sets the app's clock. The finished report shows this day as its 检查日期.
  await app.logIn(areaManager, list, '?now=2026-05-06T09:30')
  await app.tap('发起会议')
  await app.tap('发起会议', app.on(`${pages}video_check_send`))
  await expect(app.toast('请选择项目')).toBeVisible()
  await chooseProject(app)
  // Only the entry is repeated.
  platform.once(`${api}into-wh-chatroom`, () => Response.json({ code: 200, data: null }))
  // The start succeeds and only the entry fails, because its answer carries no data.
  await invite(app)
  await expect(app.toast('进入会议室失败')).toBeVisible()
  await app.tap('进入会议')
  const { id: projectId, name: projectName, buildType } = repair
  // The list holds a single request: entering again after the failure didn't start a second
  // meeting.
  expect(platform.sent(`${api}start-wh-chatroom`).map(({ body }) => body)).toEqual([
    {
      ...{ projectId, projectName, projectCode: '', address: '', buildType, checkType: 3, roomNum: '' },
      ...{ innerType: '1', innerTypeName: '塔桅', remarks: '塔桅整治验收' },
      ...{ joinUsers: supervisor.id, joinUsersName: supervisor.name },
    },
  ])

  // Whoever looks at the checklist before it is filled in sees it anew afterwards.
  await other.logIn(supervisor, list)
  // The second person opens the checklist while it is still empty, so that an outdated copy would
  // show up later.
  await meetingIn(other, repair.name).click()
  await other.tap('操作', other.on(room))
  await expect(other.shown.getByRole('button', { name: '不同意' })).toBeVisible()
  await other.page.goBack()
  await expect(other.shown.getByRole('button', { name: '不同意' })).toBeHidden()

  await app.tap('操作', app.on(room))
  for (const label of ['整治专项', '检查情况', '设备告警记录核查告警原因'])
    await app.shown.getByLabel(label).fill('正常')
  for (const label of ['是否频繁整改', 'PMS工作量是否一致', '现场采购物资是否一致', '是否接入监控']) {
    await app.answer(label, '是')
  }
  // Doesn't wait for the fields to appear. They are there by now, because the labels above have
  // been filled in.
  const answers = await app.shown.getByLabel(/^(验收结果|内容备注)$/).all()
  // Leaves the tenth field empty, so that the form has to refuse, name that field and bring it
  // fully into sight.
  for (const answer of answers) if (answer !== answers[9]) await answer.fill('合格')
  await app.tap('提交')
  await expect(app.toast('请输入塔靴与基础顶面、法兰连接内容备注2')).toBeVisible()
  await expect(app.shown.locator('.faulty')).toBeInViewport({ ratio: 1 })
  await app.shown.locator('.faulty textarea').fill('贴合率82%')
  await app.tap('提交')
  await expect(app.on(list)).toBeVisible()

  await other.tap('操作', other.on(room))
  await expect(other.shown).toContainText('贴合率82%')
  await other.shown.getByRole('textbox').fill('同意验收')
  await other.tap('同意')
  await expect(other.on(list)).toBeVisible()
  // Read while the meeting still runs. Its form exists by now, because the checklist has been
  // submitted.
  const { id, roomNum, form } = acceptanceAt(platform, '1')
  // Agreement is sent as result 0, and sourceId ties it to the submitted checklist.
  expect(platform.sent('orvex/videodetailed/submitContent')[0].body).toEqual({
    ...{ sourceId: form?.id, videoOnlineId: id, roomNum, checkType: '3', projectId },
    ...{ userId: supervisor.id, remark: '同意验收', result: 0 },
  })

  await meetingIn(app, repair.name).click()
  await app.tap('结束会议')
  await app.confirm('请在手机端应用页➜交付验收➜继续处理任务！')
  await expect(meetingIn(app, repair.name)).toContainText('已结束')
  expect(platform.sent(`${api}closeVideo`)[0].body).toEqual({
    id,
    projectId,
    checkType: '3',
    roomNum,
    status: 2,
  })
  // The second phone learns of the closing only when it asks for the list again.
  await other.tap('搜索')
  await expect(meetingIn(other, repair.name)).toContainText('已结束')
  await meetingIn(other, repair.name).click()
  // Labels and values follow each other without spaces in the text of the page.
  await expect(other.shown).toContainText('检查日期2026-05-06整治专项正常检查情况正常是否频繁整改是')
  await expect(other.shown.getByRole('button', { name: /会议/ })).toHaveCount(0)
})

test('what is typed over the video stays in sight above the keyboard of a small phone', async ({
  app,
  page,
}) => {
  await app.logIn(areaManager, list)
  await openChecklist(app)
  const entries = app.shown.getByLabel(/^(整治专项|检查情况|验收结果|内容备注)$/)
  await entries.first().click()
  for (const height of [240, 245, 322, 420, 480]) {
    await page.setViewportSize({ width: 360, height })
    // An opened keyboard brings the field into sight in this way.
    const covered = await entries.evaluateAll((fields) =>
      fields.filter((field) => {
        ;(field as HTMLElement & { scrollIntoViewIfNeeded(): void }).scrollIntoViewIfNeeded()
        // Looks at the middle of the field: at x 20, y 100, 300 wide and 40 high that is the point
        // 170, 120. If something else lies on top there, or the point is outside the viewport, the
        // field counts as covered.
        const { x, y, width, height } = field.getBoundingClientRect()
        return document.elementFromPoint(x + width / 2, y + height / 2) !== field
      }),
    )
    expect(covered, `${height}px`).toHaveLength(0)
  }
})

test('a listed meeting started for another project goes on as the meeting that the start answers', async ({
  app,
  platform,
}) => {
  const listed = acceptanceAt(platform, '0')
  await app.logIn(areaManager, list)
  await meetingIn(app, '未开始').click()
  await expect(app.shown.getByLabel('验收分项')).toHaveValue('塔桅')
  // Picked only to be undone: choosing the project afterwards sets the sub-item back, so the start
  // is sent with innerType '1'.
  await app.pick('验收分项', '外市电')
  await chooseProject(app)
  await invite(app)
  await app.tap('挂断')
  await app.tap('结束会议')
  await app.confirm('会议中还没有提交任何检查结果', '取消')
  // Cancelling the question must not close the meeting.
  expect(platform.sent(`${api}closeVideo`)).toEqual([])
  await app.tap('结束会议')
  await app.confirm('会议中还没有提交任何检查结果')
  await expect(app.dialog).toBeVisible()
  const { projectCode, address } = repair
  // Started from a listed meeting, the request carries the project's code and address, which stay
  // empty when a new one is started.
  expect(platform.sent(`${api}start-wh-chatroom`)[0].body).toMatchObject({
    projectCode,
    address,
    innerType: '1',
  })
  // The closed meeting is the one that the start created for the chosen project. The listed one
  // keeps its status.
  const { id, roomNum, projectId } = acceptanceAt(platform, '2')
  expect(platform.sent(`${api}closeVideo`)[0].body).toMatchObject({ id, roomNum, projectId })
  expect([projectId, listed.status]).toEqual([repair.id, '0'])

  await app.logIn(constructionManager, list)
  await expect(meetingIn(app, '已结束')).toBeVisible()
  await expect(app.shown.getByRole('button', { name: '发起会议' })).toBeHidden()
})

test('an acceptance that has been started on another phone is not started again', async ({
  app,
  platform,
}) => {
  const listed = acceptanceAt(platform, '0')
  await app.logIn(areaManager, list)
  await meetingIn(app, '未开始').click()
  await expect(app.shown.getByLabel('验收分项')).toHaveValue('塔桅')
  // Stands for the start on the other phone: the app still shows the form of a meeting that hasn't
  // begun.
  listed.status = '1'
  await invite(app)
  await expect(app.shown.getByRole('button', { name: '结束会议' })).toBeVisible()
  expect(platform.sent(`${api}start-wh-chatroom`)).toEqual([])

  // A start that is answered without an id was that of the listed meeting.
  listed.status = '0'
  await app.tap('返回')
  await meetingIn(app, '未开始').click()
  // The platform handles the start as usual, so the meeting really runs. Only the answer is
  // replaced by one without an id, and the entry has to use the id of the listed meeting.
  platform.once(`${api}start-wh-chatroom`, async (usual) => {
    await usual()
    return Response.json({ code: 200, data: true })
  })
  await app.tap('发起会议')
  await expect(app.on(room)).toBeVisible()
  expect(platform.sent(`${api}into-wh-chatroom`)[0].body).toEqual({ id: listed.id })
})

test('each sub-item has its own checklist, which goes back whole to its own path', async ({
  app,
  platform,
}) => {
  test.slow()
  const meeting = acceptanceAt(platform, '1')
  const { form } = meeting
  await app.logIn(areaManager, list)
  await meetingIn(app, '会议中').click()
  // The sub-item comes as a number or as a string, and both have to find the right checklist.
  for (const [innerType, path] of [
    [1, 'install'],
    ['2', 'basic'],
    [3, 'room'],
    ['4', 'external'],
    [5, 'power'],
  ]) {
    // The additional field must come back as well: what the form doesn't know may not be dropped
    // on submitting.
    const record = { ...form, ...passedChecklist(Number(innerType)), unknown: null }
    Object.assign(meeting, { innerType, form: record })
    await app.tap('进入会议')
    await app.tap('操作', app.on(room))
    await app.tap('提交')
    // Submitting ends on this page, from which the next round enters the meeting again.
    await expect(app.on(`${pages}wh_videoreport_three_handle`)).toContainText('现场核对无误')
    expect(platform.sent(`wh/orvex/videoinner${path}/submit`).map(({ body }) => body)).toEqual([record])
  }
})

test("forty answers are there after a hang-up and after the app's end", async ({ app, page }) => {
  test.slow()
  const answers = app.shown.getByLabel(/^(验收结果|内容备注)$/)
  // The last twelve of the 52 fields stay empty, so the comparison also notices an answer that
  // returns in the wrong place.
  const typed = Array.from({ length: 52 }, (_, index) => (index < 40 ? `第${index}条` : ''))
  const shown = () => answers.evaluateAll((all) => all.map((one) => (one as HTMLTextAreaElement).value))
  await app.logIn(areaManager, list)
  await openChecklist(app)
  for (const [index, text] of typed.slice(0, 40).entries()) await answers.nth(index).fill(text)
  await page.goBack()
  await app.tap('挂断')
  await app.tap('进入会议')
  await app.tap('操作', app.on(room))
  // Polled, since the answers may return a moment after the fields appear.
  await expect.poll(shown).toEqual(typed)
  // The hang-up left the app running. Now the answers have to outlive the app itself.
  await app.comeBack(areaManager, list)
  await openChecklist(app)
  await expect.poll(shown).toEqual(typed)
})
