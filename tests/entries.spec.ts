/*
 * Enters something in a form, changes the platform's data or the clock behind the app's back, and
 * opens the form again. The changes are made in three ways: amend rewrites the next answer, hold
 * delays one, and some tests alter the server's records directly. Restored entries must then be
 * matched to the right person, row or item in the new data, and where the platform's word counts,
 * it wins. The sentence that line looks for tells whether a draft was restored.
 */
import { projects } from '../server/blocks/projects/projects'
import { plansOf, samplePlan } from '../server/features/plans/plans'
import { pouringsOf } from '../server/features/pouring/pourings'
import { signinsOf } from '../server/features/sign-ins/signins'
import type { Platform } from '../server/machinery/platform'
import { workflow } from '../server/machinery/workflow'
import { expect, people, test, type App } from './app'
import { photo } from './files'
import { bodies, fill, film, item, record } from './sign-ins'

/** What was entered comes back right, whatever the platform or the calendar has done meanwhile. */

test.describe.configure({ timeout: 120_000 })

const { worker, supervisor, areaManager, projectManager } = people
const trouble = () => new Response('', { status: 500 })
const row = (app: App, name: string | RegExp) => app.shown.getByRole('group', { name })
const place = (app: App, name: string) => app.shown.getByRole('region', { name, exact: true })
/**
 * Shown when a form was filled from a draft. Its absence is used as proof that no draft was kept.
 */
const line = (app: App) => app.shown.getByText(/^已恢复 .* 未提交的内容$/)

/** The next answer to this path comes as the function changes it. */
function amend<Data>(platform: Platform, path: string, change: (data: Data) => unknown) {
  // Lets the platform answer as usual and hands the parsed data to change, which must alter it in
  // place: what it returns is ignored. This suits reverse() and Object.assign, but not a function
  // that builds a new list.
  platform.once(path, async (usual) => {
    const answer = (await (await usual()).json()) as { data: Data }
    change(answer.data)
    return Response.json(answer)
  })
}

/**
 * Leaves the form with its own button and opens the task from the list behind it. For a task this
 * keeps the draft.
 */
async function reopenTask(app: App, kind: string) {
  await app.tap('返回')
  await app.taskCard(kind).click()
}

test('a verdict stays with its person in another order, until its user drops it', async ({
  app,
  platform,
}) => {
  const verdictOf = (role: string) => row(app, role).getByRole('radio', { checked: true })
  await app.openTask(supervisor, projects[5], /施工人员检查/)
  await app.answer('人证是否相符', '不相符', row(app, '项目经理'))
  await app.photograph('人员持证照片', row(app, '项目经理'))
  await expect(line(app)).toBeHidden()
  // Must be set before the task is opened again, because it applies to the next answer for the
  // detail.
  amend<{ constPersonList: object[] }>(platform, 'blade-desk/process/constpersonreport/detail', (check) =>
    check.constPersonList.reverse(),
  )
  await reopenTask(app, '施工人员检查')
  // Proves that the order was really reversed. Otherwise the checks that follow would also pass
  // for a verdict tied to a position.
  await expect(row(app, /施工人员/).first()).toContainText('专职安全员')
  await expect(verdictOf('项目经理')).toHaveText('不相符')
  await expect(row(app, '项目经理').locator('img')).toHaveCount(1)
  await expect(verdictOf('专职安全员')).toHaveCount(0)

  // Cancelling the question leaves the draft alone; confirming it empties the form and removes the
  // draft for good.
  await app.tap('清除')
  await app.confirm('确定清除吗', '取消')
  await expect(line(app)).toBeVisible()
  await app.tap('清除')
  await app.confirm('确定清除吗')
  await expect(verdictOf('项目经理')).toHaveCount(0)
  await reopenTask(app, '施工人员检查')
  // Waits for the form first, since the sentence is also absent from a page that hasn't loaded.
  await expect(row(app, '项目经理')).toBeVisible()
  await expect(line(app)).toBeHidden()
})

test('rows whose save was taken without an answer come back once', async ({ app, platform }) => {
  const names = app.shown.getByLabel('材料名称')
  const report = workflow(platform)
    .open(supervisor.id)
    .find(({ process }) => process.flow.key === 'MaterialReport')!.process.record
  // Gives the rows consecutive ids from first on: withIds(4, '水泥', '砂石', '螺栓') yields 4, 5 and 6.
  const withIds = (first: number, ...all: string[]) =>
    Object.assign(report, { materialDetailList: all.map((name, id) => ({ id: `${first + id}`, name })) })
  withIds(1, '钢筋', '水泥', '砂石')
  await app.openTask(supervisor, projects[0], '材料到场检验')
  await app.tap('删除', row(app, '第1行材料'))
  await app.confirm('确定要删除第1行材料吗？')
  await app.tap('添加材料')
  // Deleting one of three rows and adding one makes the new row the third again, at index 2.
  await names.nth(2).fill('螺栓')
  platform.once('blade-desk/process/materialreport/temp-save', trouble)
  await app.refused('暂存', '服务器异常')
  // Plays a platform that stored the save although its answer was an error: the rows are as the
  // user left them, but under new ids. Applying the draft's deletion and addition once more would
  // lose 水泥 or show 螺栓 twice.
  withIds(4, '水泥', '砂石', '螺栓')
  await reopenTask(app, '材料到场检验')
  await expect(names).toHaveCount(3)
  for (const [index, name] of ['水泥', '砂石', '螺栓'].entries())
    await expect(names.nth(index)).toHaveValue(name)
})

test('what is changed after a save outlives the new ids that the platform gives to the rows', async ({
  app,
  platform,
}) => {
  const reasons = app.shown.getByLabel('不合格原因')
  const { record } = workflow(platform)
    .open(supervisor.id)
    .find(({ process }) => process.flow.key === 'MaterialReport')!.process
  // Two rows with the same names but other ids: numbered(1) gives 1 and 2, numbered(3) gives 3 and
  // 4. A draft can't find its rows again by id alone.
  const numbered = (first: number) =>
    ['钢筋', '水泥'].map((name, id) => ({ id: `${first + id}`, name, qualityFlag: 2 }))
  Object.assign(record, { materialDetailList: numbered(1) })
  await app.openTask(supervisor, projects[0], '材料到场检验')
  await reasons.first().fill('锈蚀')
  // The helper is used here for a message of success, in spite of its name.
  await app.refused('暂存', '暂存成功')
  // After the save one reason is emptied and another typed. Both changes are newer than the saved
  // state, so the emptied reason must not return as 锈蚀.
  await reasons.first().fill('')
  await reasons.last().fill('受潮')
  Object.assign(record, { materialDetailList: numbered(3) })
  await reopenTask(app, '材料到场检验')
  // Comes first because this value appears only with the restored draft; the count and the empty
  // reason are then checked on a finished form.
  await expect(reasons.last()).toHaveValue('受潮')
  await expect(reasons).toHaveCount(2)
  await expect(reasons.first()).toHaveValue('')
})

test('a sign-in takes the level and the list that the platform has now, with the answers of their items', async ({
  app,
  platform,
}) => {
  const [overview, protection] = ['施工总体情况介绍', '个人安全防护措施']
  // The platform's own entry, which the test changes further down as if the level had been set
  // elsewhere.
  const entry = signinsOf(platform).find(({ line }) => line === 'wh')!
  const card = app.card(entry.projectNum!, `打卡类型：${entry.workTypeName}`)
  await app.logIn(worker, 'pages/apps/whgz/signin_in_list')
  await card.click()
  await expect(item(app, overview)).toBeVisible()
  await app.tap('返回')
  // A look leaves nothing behind, and -1 is no level.
  entry.safetyriskType = '-1'
  await card.click()
  await app.refused('提交资料', '请选择风险等级')
  // The first look at the form changed nothing, so it must not have left a draft.
  await expect(line(app)).toBeHidden()
  await app.pick('风险等级', '简单作业')
  await film(app, overview)
  await app.tap('返回')

  // The draft says 简单作业 while the platform now says 高危作业. The platform's level and its list of
  // items win, but the video filmed for 施工总体情况介绍 stays, as that item is in the new list too.
  Object.assign(entry, { safetyriskType: '3', safetyriskTypeStr: '高危作业' })
  await card.click()
  await expect(item(app, protection)).toBeVisible()
  await expect(app.shown).toContainText('风险等级高危作业')
  await expect(item(app, overview).locator('video')).toBeVisible()
})

test('a pouring keeps its draft from step 0 to 1, and a video that waits through a save and three days', async ({
  app,
  platform,
}) => {
  const list = 'pages/task/wh/wh_isagainPlacing_list'
  const pouring = pouringsOf(platform).find(({ projectId }) => projectId === projects[4].id)!
  const card = app.card(projects[4].projectCode)
  await app.logIn(worker, list, '?now=2026-05-01T16:00')
  await card.click()
  await record(app, place(app, '制作内模全程'))
  // Allows for the upload of the film, which takes longer than the usual wait.
  await expect(app.shown.locator('video')).toBeVisible({ timeout: 20_000 })
  platform.once('blade-resource/oss/endpoint/put-file', trouble)
  await record(app, place(app, '二次浇筑灌浆全程'))
  await app.confirm('拍摄的内容已保存在手机上', '稍后上传')
  // The second film wasn't uploaded, so the page has a single video and its address is that of the
  // first.
  const own = await app.shown.locator('video').getAttribute('src')
  await app.tap('返回')

  // The platform moves the pouring on and names another video for the same place. The save must
  // still send the user's own address.
  Object.assign(pouring, { status: '1', makeVideo: 'media/sample.mp4' })
  await card.click()
  await app.tap('暂存')
  await expect(app.on(list)).toBeVisible()
  expect(bodies(platform, 'again/whagainplacing/temp_submit')[0].makeVideo).toBe(own)

  await app.comeBack(worker, list, '?now=2026-05-04T08:00')
  await card.click()
  // Saving didn't forget the film that waits on the phone. Three days later it still blocks the
  // submission until it is uploaded.
  await app.refused('提交审核', '有照片或视频尚未上传')
  await app.tap('视频未上传，重新上传', place(app, '二次浇筑灌浆全程'))
  await expect(app.shown.locator('video')).toHaveCount(2)
})

test('a photo that is on its way while the room submits reaches its item', async ({ app, platform }) => {
  await app.logIn(areaManager, 'pages/apps/jsgl/videodimensioncheck/js_video_dimens_list')
  await app.card(projects[6].name).click()
  await app.chooseParticipant('监理', supervisor.name)
  await fill(app, '会议内容：', '交维')
  await app.tap('发起会议')
  await app.tap('挂断')
  // Holds back the answer to the upload until arrive is called, so the photo is still under way
  // when the meeting is entered and the form submitted.
  const arrive = platform.hold('blade-resource/oss/endpoint/put-img-file')
  await app.tap('更多', row(app, /^2\./))
  await app.tap('添加照片', row(app, /^2\./))
  await app.capture(photo(), () => app.page.getByRole('button', { name: '相机' }).click())
  await app.tap('进入会议')
  await app.tap('查看')
  const verdicts = app.shown.getByRole('radiogroup', { name: '是否合格：' })
  // evaluateAll takes the elements that are there at that moment and doesn't wait, so the full
  // count has to be reached first. It then clicks the first button of each group, 合格, in one go.
  await expect(verdicts).toHaveCount(60)
  await verdicts.evaluateAll((all) => all.forEach((one) => one.querySelector('button')!.click()))
  await app.answer('验收结论', '通过')
  // Must be set before 提交, as the form asks for its record again right after the send.
  const answer = platform.hold('videodimensioncheck/videodimensioncheck/detail')
  await app.tap('提交')

  // The form stands while its record is asked for again, and only its buttons wait.
  await expect(row(app, /^2\./).getByRole('status', { name: '上传中' })).toBeVisible()
  await expect(app.shown.getByRole('button', { name: '结束会议' })).toBeHidden()
  // The upload ends while the record is still awaited. When the record comes after it, it must not
  // wipe out the photo.
  arrive()
  await expect(row(app, /^2\./).getByRole('button', { name: '照片1', exact: true })).toBeVisible()
  answer()
  await expect(row(app, /^2\./)).toContainText('是否合格：合格')
  await expect(row(app, /^2\./).locator('img')).toHaveCount(1)
  await expect(app.shown.getByRole('button', { name: '结束会议' })).toBeVisible()
})

test('days later a diary is still about its own day, and a plan is refused its past one', async ({ app }) => {
  const planForm = 'pages/apps/jsgl/dailywork_add'
  const openDiary = async () => {
    await app.openProject(projects[0])
    await app.taskCard('监理日记').click()
  }
  await app.logIn(supervisor, '', '?now=2026-07-01T17:00')
  await openDiary()
  await fill(app, '施工工作量', '回填完成')
  await app.open(planForm)
  await app.chooseProject(projects[0])
  await app.pick('作业日期', '2026', '07', '02')

  await app.comeBack(supervisor, '', '?now=2026-07-06T08:00')
  await openDiary()
  // Leaves the minutes open, since the clock runs on from 17:00 while the test fills in the form.
  await expect(line(app)).toContainText('07-01 17:')
  await expect(app.shown.getByLabel('监理日期')).toHaveValue('2026-07-01')
  await app.open(planForm)
  // The plan's day is restored as it was entered, though it has passed by 6 July. It is refused at
  // the send and not silently changed.
  await expect(app.shown.getByLabel('作业日期')).toHaveValue('2026-07-02')
  await app.refused('提交', '请选择当前日期之后的时间日期')
})

test('a reviewer who is no longer offered gets no task, and holds up no refusal', async ({
  app,
  platform,
}) => {
  const project = projects[20]
  // The same object goes into the list of plans and into the workflow as its record, so both speak
  // of one plan.
  const plan = { ...samplePlan(project.id), id: platform.newId() }
  plansOf(platform, 'js').unshift(plan)
  workflow(platform).start('DailyWorkPlan', { by: worker.id, project: project.id, record: plan })
  await app.openTask(supervisor, project, '建设作业计划')
  await app.pick('澜岫区域经理审核人', areaManager.name)
  // Fills the texts that can be typed, so that nothing but the missing reviewer can hold up the
  // consent.
  for (const box of await app.shown.locator('textarea:not([readonly])').all()) await box.fill('1')
  // The list now offers just one other manager, so the reviewer in the draft is no longer a valid
  // choice.
  amend(platform, 'orvex/js/dailywork/detail', (detail: object) =>
    Object.assign(detail, { qypersonList: [projectManager] }),
  )
  await reopenTask(app, '建设作业计划')
  await expect(app.shown.getByLabel('澜岫区域经理审核人')).toHaveValue('')
  await app.refused('同意', '请重新选择澜岫区域经理审核人')
  // The consent was stopped in the app, before any request. The refusal below needs no reviewer
  // and goes through.
  expect(platform.sent('blade-flow/work/complete-task')).toEqual([])
  await app.refused('不同意', '操作成功')
})

test('a report keeps its lines and its cursor, a name takes no line break, and a chosen field no cursor', async ({
  app,
  page,
}) => {
  const { keyboard } = page
  await app.logIn(worker, 'pages/apps/jsgl/dailywork_add')
  const content = app.shown.getByLabel('具体施工内容')
  await content.fill('1.电阻4\n2.合格')
  // Puts the cursor before the whole text, not just before its line. If the field were rewritten
  // at a key and the cursor sent to the end, 乙 would land behind 合格.
  await content.press('ControlOrMeta+Home')
  await keyboard.type('甲')
  await keyboard.press('Enter')
  await keyboard.type('乙')
  await expect(content).toHaveValue('甲\n乙1.电阻4\n2.合格')

  await app.shown.getByLabel('作业日期').click()
  await expect(app.picker).toBeVisible()
  // The field opens a picker, so no text area may hold the focus, which on a phone would bring up
  // the keyboard.
  await expect(app.shown.locator('textarea:focus')).toHaveCount(0)
  await app.tap('取消', app.picker)

  const address = app.shown.getByLabel('详细地址描述')
  await address.fill('白沙村18号')
  await address.press('Home')
  // In a field of one line, Enter must neither add a break nor move the cursor: 东 still lands at
  // the front.
  await keyboard.press('Enter')
  await keyboard.type('东')
  await expect(address).toHaveValue('东白沙村18号')
})

test('a photo that did not go with its task stays on the phone', async ({ app }) => {
  await app.openTask(supervisor, projects[0], '基础旁站')
  await app.confirm('您已到达')
  await app.photograph('地基基础土质照片:')
  // Hands the task to someone else, which ends it for this user without sending the photo. It must
  // then be found among the phone's own photos.
  await app.tap('转派')
  await app.picker.getByRole('radio').first().click()
  await app.tap('确认', app.picker)
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
  await app.open('pages/apps/photoselect')
  await expect(app.shown.getByRole('checkbox', { name: '地基基础土质照片' })).toBeVisible()
})

test('a refused pouring has one draft, whose waiting photo holds up its page as it does its task', async ({
  app,
  platform,
}) => {
  const { constructionManager } = people
  const { id, process } = workflow(platform)
    .open(constructionManager.id)
    .find(({ process }) => process.flow.key === 'againPlacingKey')!
  // Names the worker as the one to whom the refused task returns, in the form of taskUser_
  // followed by the id.
  const variables = { createUser: `taskUser_${worker.id}` }
  // Refuses the pouring directly in the workflow, without going through the manager's pages, so
  // the worker finds the task open.
  workflow(platform).complete(constructionManager.id, {
    taskId: id,
    processInstanceId: process.id,
    flag: 'unOk',
    variables,
  })
  await app.openTask(worker, process.project, '二次浇筑')
  platform.once('blade-resource/oss/endpoint/put-img-file', trouble)
  await app.tap('添加照片', place(app, '垂直度检测'))
  await app.capture(photo(), () => app.page.getByRole('button', { name: '相机' }).click())
  await app.confirm('拍摄的内容已保存在手机上', '稍后上传')
  // Opens the same pouring from its list instead of from the task. The waiting photo was added in
  // the task, so a refusal here shows that both pages share one draft.
  await app.open('pages/task/wh/wh_isagainPlacing_list')
  await app.card(process.project.projectCode).click()
  await app.refused('提交审核', '有照片或视频尚未上传')
  await app.tap('照片未上传，重新上传')
  // One photo was added in this test, so the other button belongs to a photo that came with the
  // record.
  await expect(place(app, '垂直度检测').getByRole('button', { name: /^照片\d/ })).toHaveCount(2)
})
