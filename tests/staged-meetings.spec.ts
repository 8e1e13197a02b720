import { meetingsOf } from '../server/blocks/meetings/meetings'
import { projects } from '../server/blocks/projects/projects'
import type { Platform } from '../server/machinery/platform'
import { workflow } from '../server/machinery/workflow'
import { expect, people, test, type App } from './app'
import { video } from './files'
import { chooseWithoutName } from './in-meeting'

test.describe.configure({ timeout: 120_000 })

const { areaManager, supervisor, chiefSupervisor, designer, constructionManager } = people
const completeTask = 'blade-flow/work/complete-task'
const lastBody = (platform: Platform, path: string) =>
  platform.sent(path).at(-1)?.body as Record<string, unknown>
const ofTask = { taskId: expect.any(String), processInstanceId: expect.any(String) }

async function openEntry(app: App, person: { account: string }, name: string) {
  await app.logIn(person, 'pages/apps/home')
  await app.shown.locator('.menu-entry', { hasText: name }).click()
}

test('a joint review waits for its designer, is refused in the room, rectified and passed', async ({
  app,
  other,
  platform,
}) => {
  const project = projects[1]
  await app.openTask(areaManager, project, '远程会审')
  await app.refused('进入视频会议', '会议尚未开始')
  await openEntry(app, areaManager, '视频查勘')
  await app.card('远程视频会审').click()
  await expect(app.shown.getByRole('heading', { name: '远程视频会审' })).toBeVisible()
  await app.refused('发起会议', '请填写站名')
  await expect(app.shown.getByPlaceholder('请输入实际经度')).toHaveValue(/^104/)
  const hints =
    '站名 详细地址 需求经度 需求纬度 距离最近的存量站址经度 距离最近的存量站址纬度 挂高要求(米) 机房类型 塔型 楼面站 地面站'
  for (const hint of hints.split(' ')) await app.shown.getByPlaceholder(`请输入${hint}`).fill('26')
  await app.chooseParticipant('监理', supervisor.name)
  await app.tap('发起会议')
  await app.tap('挂断')
  const started = lastBody(platform, 'orvex/videoonline/remoteSurvey-start-process')
  expect(started).toMatchObject({ stationName: '26', checkType: '2', offsetDistance: expect.any(Number) })
  expect(Object.keys(started)).not.toContain('videoOnlineId')
  await expect(app.shown.getByRole('button', { name: '结束会议' })).toBeVisible()
  await expect(app.shown.getByRole('button', { name: '选择参会人员' })).toHaveCount(0)

  await app.openTask(areaManager, project, '远程会审')
  await app.refused('同意', '设计单位(何俊),不在视频会议中,不能提交')

  // A delivery in the same project is a task of the same process, and none of this room's business.
  const delivery = { checkType: '4', checkTypeStr: '交付验收', reviewer: designer.id }
  workflow(platform).start('VideoReport', { by: areaManager.id, project: project.id, record: delivery })
  await openEntry(other, designer, '视频查勘')
  await other.card('远程视频会审').click()
  await other.tap('查看')
  await expect(other.shown.getByText('本项目没有待您处理的会审任务')).toBeVisible()

  await app.tap('进入视频会议')
  await expect(app.shown.getByRole('figure', { name: designer.account })).toBeVisible()
  await app.tap('查看')
  expect(platform.sent('blade-desk/process/videoreport/sendMsg')[0].fields).toEqual({
    checkType: '2',
    projectId: project.id,
  })
  await app.refused('不同意', '请填写整改说明')
  // The task and its room show one form.
  const note = app.shown.getByPlaceholder('请输入整改说明')
  await note.fill('塔位要东移')
  await app.page.goBack()
  await app.tap('挂断')
  await expect(note).toHaveValue('塔位要东移')
  await note.fill('塔位要东移五米')
  await app.photograph('上传图片:')
  await app.tap('进入视频会议')
  await app.tap('查看')
  await app.tap('不同意')
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
  const variables = { path: expect.stringMatching(/^http/), checkType: '2', reformRemark: '塔位要东移五米' }
  expect(lastBody(platform, completeTask)).toEqual({ ...ofTask, variables })

  await other.openTask(constructionManager, project, '远程检查整改')
  await expect(other.shown.getByText('塔位要东移五米')).toBeVisible()
  await other.refused('处理', '请填写远程查勘1的整改回复')
  await other.shown.getByPlaceholder('请输入整改回复').fill('已重新放线')
  await other.refused('处理', '请上传远程查勘1的整改图片')
  await other.photograph('整改回复图片:')
  await other.tap('处理')
  await expect(other.toast('操作成功')).toBeVisible()
  const { replyJson } = lastBody(platform, completeTask).variables as { replyJson: string }
  expect(JSON.parse(replyJson)).toEqual([
    {
      id: expect.any(String),
      result: 0,
      reformReply: '已重新放线',
      reformPath: expect.stringMatching(/^http/),
    },
  ])

  await app.openTask(areaManager, project, '远程会审')
  await app.tap('同意')
  await expect(app.toast('操作成功')).toBeVisible()
  expect(lastBody(platform, completeTask)).toMatchObject({
    flag: 'ok',
    variables: { path: '', reformRemark: '' },
  })

  await openEntry(app, areaManager, '视频查勘')
  await app.card('远程视频会审').click()
  for (const button of ['取消', '确定']) {
    await app.tap('结束会议')
    await app.confirm('设计图纸传阅报告', button)
  }
  await expect(app.card('远程视频会审')).toContainText('已结束')
  const closed = { projectId: project.id, checkType: '2', roomNum: expect.any(String), status: 2 }
  expect(lastBody(platform, 'orvex/videoonline/closeVideo')).toEqual(closed)
})

test('a sub-part is accepted from the choice of participants to its checklist', async ({
  app,
  other,
  platform,
}) => {
  const project = projects[10]
  await app.openTask(chiefSupervisor, project, '分部验收')
  await app.refused('创建视频会议', '请选择参会人员')
  await app.chooseParticipant('设计', designer.name)
  await app.tap('创建视频会议')
  await app.confirm('请现场监理登录手机云平台APP')
  const named = { joinUsers: designer.id, superScene: `taskUser_${supervisor.id}` }
  expect(lastBody(platform, completeTask)).toEqual({ ...ofTask, flag: 'ok', variables: named })
  await app.card(project.name).click()
  await expect(app.shown.getByText(designer.name)).toBeVisible()
  await expect(app.shown.getByRole('button', { name: /会议/ })).toHaveCount(0)

  await openEntry(other, designer, '分部验收')
  await other.page.clock.install()
  await other.card(project.name).click()
  await expect(other.shown).toContainText('会议尚未开始')
  await other.stopClock()

  await openEntry(app, supervisor, '分部验收')
  await app.card(project.name).click()
  await app.tap('发起会议')
  await expect(app.on('pages/task/videoonline/liveroom')).toContainText('分部验收--基础分部')

  // A guest who waits needn't leave the page, and learns of a bad line only when there is something to do.
  platform.once('blade-desk/process/departaccept/detailByVideo', () => new Response('', { status: 500 }))
  const failure = other.page.waitForResponse(/departaccept\/detailByVideo/)
  await other.page.clock.runFor(20_000)
  await (await failure).finished()
  await expect(other.toast('服务器异常')).toHaveCount(0)
  await other.page.clock.runFor(20_000)
  await expect(other.shown.getByRole('button', { name: /会议/ })).toHaveText(['进入会议'])
  await other.page.clock.resume()
  await other.tap('进入会议')
  await expect(other.shown.locator('video')).toHaveCount(2)
  expect(platform.sent('orvex/videoonline/start')).toEqual([])

  await app.tap('挂断')
  await app.tap('结束会议')
  await app.confirm('确定关闭会议吗？')
  await other.tap('挂断')
  await expect(other.shown).toContainText('会议已经结束')
  await expect(other.shown.getByRole('button', { name: /会议/ })).toHaveCount(0)
  await app.taskCard('分部验收').click()
  expect(lastBody(platform, 'orvex/videoonline/closeVideo')).toMatchObject({ checkType: '1', status: 2 })
  await app.tap('提交表单')
  await app.confirm('全部未判定，确定提交吗？', '取消')
  const item = (name: string) => app.shown.getByRole('group', { name })
  for (const [name, answer] of [
    ['1.图纸完整', '不合格'],
    ['3.地脚螺栓', '合格'],
  ]) {
    await item(name).getByRole('button').click()
    await app.answer('检查结果', answer)
  }
  // The item above closes, and the tapped one stays where it was.
  const next = item('4.现场使用的钢筋').getByRole('button')
  await next.click({ trial: true })
  const { y } = (await next.boundingBox())!
  await app.tapHastily(next)
  await expect(next).toHaveAttribute('aria-expanded', 'true')
  expect((await next.boundingBox())!.y).toBeCloseTo(y, 0)
  const added = app.shown.getByPlaceholder('2.请输入检查项')
  await added.dblclick()
  await expect(added).toBeFocused()
  await added.fill('排水沟')
  await app.answer('检查结果', '不涉及')

  await app.waitASecond()
  await app.openTask(supervisor, project, '分部验收')
  await expect(item('1.图纸完整')).toContainText('不合格')
  await app.tap('提交表单')
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
  const slots = Object.assign(Array(22).fill(''), { 0: '不合理', 7: '合格', 20: '不涉及', 21: '排水沟' })
  expect(lastBody(platform, completeTask).variables).toEqual({
    ...named,
    checkResultJson: JSON.stringify(slots),
  })
})

test('the meeting of a sub-part can be skipped, but not by mistake', async ({ app, platform }) => {
  await openEntry(app, supervisor, '分部验收')
  await app.card(projects[5].name).click()
  for (const button of ['取消', '确定']) {
    await app.tap('跳过会议')
    await app.confirm('确定跳过流程吗？', button)
  }
  await expect(app.taskCard('分部验收')).toBeVisible()
  for (const record of workflow(platform).records('DepartAccept')) record.superScene = ''
  await app.taskCard('分部验收').click()
  await expect(app.shown.getByRole('heading', { name: '设计文件检查' })).toBeVisible()
  await app.refused('提交表单', '缺少下一步处理人')
  expect(platform.sent('blade-desk/process/departaccept/skipVideoOnline').map(({ body }) => body)).toEqual([
    { departacceptId: expect.any(String), videoOnlineId: expect.any(String), skipProcess: '1' },
  ])
})

test('concealed works go from their participants over their meeting to their check table', async ({
  app,
  other,
  platform,
}) => {
  const project = projects[5]
  await app.openTask(supervisor, project, '隐蔽工程验收')
  await chooseWithoutName(app, platform, '施工', constructionManager.name, '发起视频会议')
  await app.tap('发起视频会议')
  await app.confirm('隐蔽工程验收功能中继续处理')
  await app.card(project.name, '状态：未开始').click()
  const ofRecord = { ...ofTask, processEntityId: expect.any(String) }
  const variables = { joinUsers: constructionManager.id, joinUsersName: constructionManager.name }
  expect(lastBody(platform, completeTask)).toEqual({ ...ofRecord, checkType: '6', variables })

  await openEntry(other, constructionManager, '隐蔽工程验收')
  await other.card(project.name).click()
  await expect(other.toast('会议尚未开始')).toBeVisible()

  meetingsOf(platform)[0].checkTypeName = '隐蔽验收会议'
  await app.tap('发起会议')
  await expect(app.on('pages/task/videoonline/liveroom')).toContainText('隐蔽验收会议')
  await other.card(project.name).click()
  await expect(other.shown.locator('video')).toHaveCount(2)
  await app.tap('挂断')
  await app.tap('结束会议')
  await app.confirm('提交隐蔽工程验收表单')
  expect(lastBody(platform, 'orvex/videoonline/closeVideo')).toMatchObject({ checkType: 6, status: '2' })

  await app.taskCard('隐蔽工程验收').click()
  await app.confirm('如无法操作数据')
  const rows = app.shown.getByRole('group', { name: /^\d\./ })
  await app.refused('提交表单', '请选择完必填项单选')
  for (const [place, answer] of ['合格', '合格', '不合格', '不涉及', '合格', '合格'].entries())
    await app.answer('是否合格：', answer, rows.nth(place))
  await rows.nth(2).getByLabel('备注：').fill('宽度不足')
  await app.tap('提交表单')
  await expect(app.toast('操作成功')).toBeVisible()
  expect(lastBody(platform, completeTask)).toEqual({
    ...ofRecord,
    variables: {
      checkResult: JSON.stringify([...'112311', ...Array<string>(24).fill('')]),
      checkResultNote: '["","","宽度不足","","",""]',
    },
  })
})

test('a completion is accepted with its video, unless the project is unfinished', async ({
  app,
  platform,
}) => {
  const [finished, unfinished] = meetingsOf(platform).filter(({ listedAs }) => listedAs === '4')
  await openEntry(app, areaManager, '(维护)交付验收')
  await app.card(unfinished.roomName).click()
  await app.confirm('暂不能发起完工验收')

  // Where nobody knows yet whether the project is complete, the start asks.
  const isComplete = 'project/project/isComplete'
  platform.once(isComplete, () => new Response('', { status: 504 }))
  await app.card(finished.roomName).click()
  await app.refused('发起会议', '请填写澜岫基础分项验收内容')
  for (const field of await app.shown.getByPlaceholder('请输入验收项目及内容').all())
    await field.fill('符合设计')
  await app.refused('发起会议', '请上传验收视频')
  await app.capture(video(), () => app.tap('添加视频'))
  await expect(app.shown.locator('video')).toBeVisible({ timeout: 30_000 })
  await app.shown.getByPlaceholder('请输入验收结论').fill('同意验收')
  platform.once(isComplete, () => new Response('', { status: 504 }))
  await app.chooseParticipant('监理', supervisor.name)
  const data = { isComplete: false, msg: '尚有作业未完成' }
  platform.once(isComplete, () => Response.json({ code: 200, data }))
  await app.tap('发起会议')
  await app.confirm(data.msg)
  await app.card(finished.roomName).click()
  await app.tap('发起会议')
  await app.tap('查看')
  await expect(app.shown.getByText('检查内容')).toBeVisible()
  expect(platform.sent('orvex/videoonline/insideCheck-start-process')).toHaveLength(1)
  expect(lastBody(platform, 'orvex/videoonline/insideCheck-start-process')).toMatchObject({
    videoOnlineId: finished.id,
    xxhAddress: finished.address,
    VIDEO_TITLE: '完工验收',
    longitude: expect.closeTo(104, 0),
    fiveCheckSituation: '符合设计',
    threeCheckPath: expect.stringMatching(/^http/),
  })
  await app.page.goBack()
  await app.tap('挂断')
  await app.tap('结束会议')
  await app.confirm('会议中还没有提交任何检查结果', '取消')

  // A sub-item whose items need no verdict is handed in by its tick alone.
  const { form } = finished
  form!.checkResultJson = String(form!.checkResultJson).replaceAll('"imgIcon":"1"', '"imgIcon":"2"')
  await app.tap('进入会议')
  await app.tap('查看')
  await app.shown.getByRole('checkbox', { name: '塔基' }).click()
  await app.tap('提交')
  await app.tap('结束会议')
  await app.confirm('继续处理任务')
  await expect(app.card(finished.roomName)).toContainText('已结束')
})
