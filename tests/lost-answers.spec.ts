import { createMeeting, meetingsOf, setStatus } from '../server/blocks/meetings/meetings'
import { constructionUnits, workers } from '../server/blocks/persons/directory'
import { projects } from '../server/blocks/projects/projects'
import { diariesOf } from '../server/features/diary/diaries'
import { plansOf } from '../server/features/plans/plans'
import { photoGroups, pouringsOf, videos } from '../server/features/pouring/pourings'
import { signinsOf } from '../server/features/sign-ins/signins'
import type { Platform } from '../server/machinery/platform'
import { workflow } from '../server/machinery/workflow'
import { type App, demoPassword, expect, people, test } from './app'
import { openWith, signInWith, watchCameras } from './face-camera'
import { choosePeople } from './plan-form'

/** The signal breaks off when the platform has done what it was asked, and only the answer never comes. */

const { areaManager, safetySpecialist, supervisor, worker } = people
const noAnswer = '没有收到平台的回复，还不能确定是否成功'
const maybeFiled = '没有收到平台的回复，可能已经提交成功'
const sendAgain = '上次提交没有收到回复，可能已经成功'
const completion = 'blade-flow/work/complete-task'

const openWarning = async (app: App) => {
  await app.openTask(areaManager, projects[0], 'AI智能预警')
  await app.shown.getByLabel('处理意见').fill('已责令整改')
}

const warningOf = (platform: Platform) =>
  workflow(platform)
    .open(areaManager.id)
    .find(({ process }) => process.project === projects[0] && process.flow.key === 'ProjectAiImgReport')

/** What has a record of its own: opened as far as the last tap, with a look at what stands on the platform. */
const known: {
  name: string
  path: string
  open: (app: App, platform: Platform) => Promise<() => unknown>
  button: string
  led: (app: App) => Promise<void>
}[] = [
  {
    name: 'a decided task',
    path: completion,
    async open(app, platform) {
      await openWarning(app)
      return () => !warningOf(platform)
    },
    button: '提交',
    async led(app) {
      await expect(app.toast('操作成功')).toBeVisible()
      await expect(app.on('pages/task/projecttasklist')).toBeVisible()
    },
  },
  {
    name: 'the close of concealed works',
    path: 'orvex/videoonline/closeVideo',
    async open(app, platform) {
      const record = workflow(platform)
        .records('ConcealProjectReport')
        .find(({ videoOnlineId }) => videoOnlineId)!
      record.status = '3'
      setStatus(
        platform,
        meetingsOf(platform).find(({ id }) => id === record.videoOnlineId)!,
        '1',
      )
      await app.logIn(supervisor, 'pages/apps/hideProjectVideo')
      await app.card(record.projectName!).click()
      return () => record.status === '4'
    },
    button: '结束会议',
    async led(app) {
      await app.confirm('提交隐蔽工程验收表单')
      await expect(app.taskCard('隐蔽工程验收')).toBeVisible()
    },
  },
  {
    name: 'the close of an internal acceptance',
    path: 'wh/orvex/videoonline/closeVideo',
    async open(app, platform) {
      const running = meetingsOf(platform).find(
        ({ checkTypeName, status }) => checkTypeName === '(维护)内部验收' && status === '1',
      )!
      await app.logIn(areaManager, 'pages/apps/whgz/video/video_check_list')
      await app.card('会议中').click()
      return () => running.status === '2'
    },
    button: '结束会议',
    async led(app) {
      await app.confirm('请在手机端应用页➜交付验收➜继续处理任务！')
      await expect(app.on('pages/apps/whgz/video/video_check_list')).toBeVisible()
    },
  },
  {
    name: 'the start of a remote check',
    path: 'orvex/videoonline/videoRemote-start-process',
    async open(app, platform) {
      const waiting = meetingsOf(platform).find(
        ({ checkType, status }) => checkType === '5' && status === '0',
      )!
      await app.logIn(areaManager, 'pages/apps/video_remote')
      await app.card('未开始').click()
      await app.shown.getByPlaceholder('请输入备注').fill('核查场地恢复情况')
      return () => waiting.status === '1'
    },
    button: '发起会议',
    async led(app) {
      await expect(app.shown.getByRole('button', { name: '挂断' })).toBeVisible()
    },
  },
  {
    name: 'a sign-in',
    path: 'scene/signin/start-process',
    async open(app, platform) {
      const signIn = signinsOf(platform).find(({ line }) => line === 'base')!
      Object.assign(signIn, { constructionType: '1', buildType: '2' })
      await app.logIn(worker, 'pages/apps/signin_in_list')
      await app.card(signIn.projectNum!, '打卡类型：进场').click()
      await app.pick('二级类型', '配套改造')
      await app.pick('三级类型', '简单')
      await app.shown.getByLabel('施工具体内容').fill('更换抱杆')
      await app.answer('是否合格：', '合格')
      await app.tap('添加视频')
      await app.page.getByRole('button', { name: '单位视频' }).click()
      await app.shown.getByRole('button', { name: '选择' }).first().click()
      await expect(app.on('pages/apps/signin_in_edit').locator('video')).toBeVisible()
      return () => signIn.status === '5'
    },
    button: '提交资料',
    async led(app) {
      await expect(app.toast('上传成功')).toBeVisible()
      await expect(app.on('pages/apps/signin_in_list')).toBeVisible()
    },
  },
  {
    name: 'the audit of a sign-in',
    path: 'scene/signin/putCityMsg',
    async open(app, platform) {
      const signIn = signinsOf(platform).find(({ line }) => line === 'base')!
      signIn.status = '5'
      await app.logIn(safetySpecialist, 'pages/apps/signin_in_list')
      await app.tap('市公司审核')
      await app.answer('市公司审核是否合格:', '不合格')
      await app.shown.getByLabel('市公司审核意见').fill('围栏不全')
      return () => signIn.isCityexamine === '1'
    },
    button: '提交',
    async led(app) {
      await expect(app.toast('提交成功')).toBeVisible()
      await expect(app.card('市公司已审核')).toBeVisible()
    },
  },
  {
    name: 'the cancellation of a plan',
    path: 'orvex/js/dailywork/start-process',
    async open(app, platform) {
      await app.logIn(worker, 'pages/apps/jsgl/dailyworklist')
      await app.card('待作业').click()
      await app.tap('取消作业')
      await app.pick('原因类型:', '天气原因')
      await app.shown.getByLabel('原因说明:').fill('雷雨大风')
      return () => plansOf(platform, 'js').some(({ causeReason }) => causeReason === '雷雨大风')
    },
    button: '提交',
    async led(app) {
      await app.confirm('取消作业后,请通知现场监理审核!')
      await expect(app.toast('添加成功')).toBeVisible()
      await expect(app.on('pages/apps/jsgl/dailywork_detail')).toBeVisible()
    },
  },
  {
    name: "the cancellation of a refused crew's plan",
    path: 'orvex/js/dailywork/dailyWorkCancel',
    async open(app, platform) {
      const { id: signInId, dailyWorkId, projectId = '' } = signInWith(platform, '')
      const meeting = createMeeting(platform, { checkType: '12', createUser: worker.id, projectId })
      meeting.form = { signInId, dailyWorkId, workType: '1', agreeEnter: '1' }
      setStatus(platform, meeting, '2')
      await app.logIn(worker)
      await openWith(app, 'pages/apps/jsgl/js_face_meit_list', { CANCELLATION_OWED: meeting.id })
      await app.card('已结束').click()
      return () => plansOf(platform, 'js').find(({ id }) => id === dailyWorkId)!.status === '5'
    },
    button: '取消作业计划',
    async led(app) {
      await expect(app.toast('操作成功')).toBeVisible()
      await expect(app.on('pages/apps/jsgl/signin_in_list')).toBeVisible()
    },
  },
  {
    name: 'a pouring',
    path: 'again/whagainplacing/submit',
    async open(app, platform) {
      const pouring = pouringsOf(platform).find(({ status }) => status === '0')!
      for (const name of [...videos, ...photoGroups]) pouring[name] = 'sample-picture?number=1'
      pouring.remark = '一次浇筑完成'
      await app.logIn(worker, 'pages/task/wh/wh_isagainPlacing_list')
      await app.card('待填报').click()
      return () => pouring.status === '2'
    },
    button: '提交审核',
    async led(app) {
      await app.confirm('请联系施工单位项目经理审核')
      await expect(app.toast('操作成功')).toBeVisible()
      await expect(app.on('pages/task/wh/wh_isagainPlacing_list')).toBeVisible()
    },
  },
  {
    name: 'a new password',
    path: 'blade-user/update-password',
    async open(app) {
      await app.logIn(worker, 'pages/my/changepass')
      await app.shown.getByPlaceholder('原密码').fill(demoPassword)
      await app.shown.getByPlaceholder('新密码', { exact: true }).fill('Next@2027')
      await app.shown.getByPlaceholder('确认密码').fill('Next@2027')
      return () => true
    },
    button: '确定',
    async led(app) {
      await expect(app.toast('修改密码成功,请重新登录')).toBeVisible()
      await expect(app.on('pages/login/login')).toBeVisible()
      await app.enter(worker, 'Next@2027')
      await expect(app.on('pages/task/home')).toBeVisible()
    },
  },
]

for (const { name, path, open, button, led } of known) {
  test(`${name} is looked up, and goes on as after an answer`, async ({ app, platform }) => {
    const isDone = await open(app, platform)
    await app.loseAnswer(path)
    await app.tap(button)
    await led(app)
    expect([isDone(), platform.sent(path).length]).toEqual([true, 1])
  })
}

test('nobody shows a face again because an answer got lost', async ({ app, platform }) => {
  const match = 'system/addvzface/recognitionTwo'
  const write = 'js/scene/signin/upadteFace'
  const { id, dailyWorkId } = signInWith(platform, '')
  const noReply = '没有收到平台的回复，请到信号好的地方重试'
  await watchCameras(app)
  await app.logIn(worker)
  await openWith(app, 'pages/apps/jsgl/facehood/jsgl_face_hood', {
    faceHoodType: '1',
    singinId: id,
    dailyWorkId,
  })
  await app.lose(match)
  await app.loseAnswer(write)
  await app.tap('开始识别')
  await app.confirm(noReply, '重试')
  await app.confirm(noReply, '取消')
  await app.tap('继续识别')
  await app.confirm('人脸全部认证成功！')
  await expect(app.on('pages/apps/jsgl/signin_in_edit')).toBeVisible()
  expect([match, write].map((path) => platform.sent(path).length)).toEqual([1, 2])
})

test('what never arrived goes out again, and is not asked for a second time', async ({ app, platform }) => {
  const close = 'orvex/videoonline/closeVideo'
  const waiting = meetingsOf(platform).find(({ checkType, status }) => checkType === '5' && status === '0')!
  Object.assign(waiting, { form: { remarks: '核查场地恢复情况' } })
  setStatus(platform, waiting, '1')
  await app.logIn(areaManager, 'pages/apps/video_remote')
  await app.card(waiting.roomName).click()
  await app.lose(close)
  await app.tap('结束会议')
  await app.confirm('确定关闭会议吗？')
  await app.confirm(noAnswer, '重试')
  await expect(app.toast('操作成功')).toBeVisible()
  await expect(app.on('pages/apps/video_remote')).toBeVisible()
  expect(platform.sent(close)).toHaveLength(1)
})

test('a close that is still under way is no failure, and neither is the refusal of a second one', async ({
  app,
  platform,
}) => {
  const [{ open, path, button, led }] = known.filter(
    ({ name }) => name === 'the close of an internal acceptance',
  )
  const isDone = await open(app, platform)
  let finishFirst: () => unknown = () => {}
  platform.once(path, (usual) => {
    finishFirst = usual
    return new Response('', { status: 504 })
  })
  platform.once(path, async (usual) => {
    await finishFirst()
    return usual()
  })
  await app.tap(button)
  await app.confirm(noAnswer, '重试')
  await led(app)
  expect([isDone(), platform.sent(path).length]).toEqual([true, 2])
})

test('while nobody can tell, nothing goes out, and a later decision is not taken for the first', async ({
  app,
  platform,
}) => {
  await openWarning(app)
  await app.loseAnswer(completion)
  await app.page.route('**/blade-flow/work/todo-list*', (route) => route.abort())
  await app.tap('提交')
  await app.confirm(noAnswer, '重试')
  await app.confirm(noAnswer, '取消')
  await app.page.unrouteAll()
  await app.shown.getByLabel('处理意见').fill('误报')
  await app.tap('提交')
  await app.confirm('上次的提交已经成功，之后如有改动则没有提交')
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
  expect(platform.sent(completion).map(({ body }) => body)).toMatchObject([
    { variables: { dealOpinion: '已责令整改' } },
  ])
})

test('without a signal nothing has been sent, and nothing is asked', async ({ app, context, platform }) => {
  await openWarning(app)
  await context.setOffline(true)
  await app.refused('提交', '当前没有网络信号')
  await expect(app.mask).toBeHidden()
  await expect(app.dialog).toBeHidden()
  await context.setOffline(false)
  await app.tap('提交')
  await expect(app.toast('操作成功')).toBeVisible()
  expect(platform.sent(completion)).toHaveLength(1)
})

/** What begins a record: the form is filled in, up to its "提交". */
const begun: {
  name: string
  path: string
  list: string
  person: { account: string }
  fill: (app: App) => Promise<void>
  /** The field by which the form is known again. */
  mark: string
  filed: (platform: Platform) => unknown[]
}[] = [
  {
    name: 'diary',
    path: 'scene/supervisionlog/submit',
    list: 'pages/apps/supervisionloglist',
    person: supervisor,
    async fill(app) {
      const { id, name } = projects[0]
      await app.page.evaluate(
        ([id, name]) => {
          localStorage.setItem('defaultProjectId', JSON.stringify(id))
          localStorage.setItem('defaultProjectName', JSON.stringify(name))
        },
        [id, name],
      )
      await app.tap('新增')
      await app.pick('施工单位', constructionUnits[0].deptName)
      await app.pick('日志类型', '日常巡视')
      await app.pick('天气类型', '晴')
      await app.shown.getByLabel('施工工作量').fill('回填完成')
    },
    mark: '施工工作量',
    filed: (platform) => diariesOf(platform).filter(({ workload }) => workload === '回填完成'),
  },
  {
    name: 'plan of the base line',
    path: 'orvex/dailywork/submit',
    list: 'pages/apps/dailyworklist',
    person: worker,
    async fill(app) {
      await app.tap('新增')
      await app.chooseProject(projects[24])
      await app.pick('作业日期', '2026', '06', '01')
      await app.answer('是否属于防火期：', '否')
      await app.pick('作业风险类型', '一般作业')
      await app.pick('整治类型', '蓄电池整治')
      await app.pick('整治内容', '更换蓄电池组')
      await app.shown.getByLabel('施工单位').click()
      await app.shown.getByRole('button', { name: '选择', exact: true }).first().click()
      await app.pick('施工班组长', '王磊-sgytwanglei')
      await choosePeople(app, '现场作业人员-非特种人员', workers[0])
    },
    mark: '项目名称',
    filed: (platform) =>
      plansOf(platform, 'base').filter(({ workDateTime }) => workDateTime === '2026-06-01'),
  },
  {
    name: 'plan of the construction line',
    path: 'orvex/js/dailywork/submit',
    list: 'pages/apps/jsgl/dailyworklist',
    person: worker,
    async fill(app) {
      await app.tap('新增')
      await expect(app.shown.getByRole('article', { name: people.worker.name })).toBeVisible()
      await app.chooseProject(projects[0])
      await app.pick('作业日期', '2026', '06', '01')
      await app.pick('施工班组长', '赵刚-sgytzhaogang')
      await app.pick('作业分项风险类型', '人工组立塔桅')
      await app.shown.getByLabel('塔桅设计高度(m)').fill('45')
      await app.answer('监理工作方式：', '巡视')
      await app.answer('是否涉及特种人员：', '不涉及')
      await app.shown.getByLabel('具体施工内容').fill('塔身第三节吊装')
      await choosePeople(app, '现场作业人员-非特种人员', workers[1])
    },
    mark: '具体施工内容',
    filed: (platform) => plansOf(platform, 'js').filter(({ workDateTime }) => workDateTime === '2026-06-01'),
  },
  {
    name: 'plan of the maintenance line',
    path: 'orvex/wh/dailywork/submit',
    list: 'pages/apps/whgz/dailyworklist',
    person: worker,
    async fill(app) {
      await app.tap('新增')
      await app.chooseProject(projects[24])
      await app.answer('是否属于防火期：', '否')
      await app.pick('开始时间', '09')
      await app.pick('作业日期', '2026', '06', '01')
      await app.answer('是否需要断电割接：', '否')
      await app.pick('施工班组长', '李强-sgytliqiang')
      await choosePeople(app, '项目管理人员', worker)
      await choosePeople(app, '现场作业人员-非特种人员', workers[2])
    },
    mark: '施工班组长',
    filed: (platform) => plansOf(platform, 'wh').filter(({ workDateTime }) => workDateTime === '2026-06-01'),
  },
]

for (const { name, path, list, person, fill, mark, filed } of begun) {
  test(`a new ${name} waits until its user has looked into the list`, async ({ app, platform }) => {
    test.slow()
    await app.logIn(person, list, '?now=2026-06-01T08:00')
    const before = filed(platform).length
    await fill(app)
    const written = await app.shown.getByLabel(mark, { exact: true }).inputValue()
    await app.loseAnswer(path)
    await app.tap('提交')
    await app.confirm(maybeFiled)
    await app.tap('返回')
    await expect(app.on(list)).toBeVisible()

    await app.tap('新增')
    await expect(app.shown.getByLabel(mark, { exact: true })).toHaveValue(written)
    await expect(app.shown).toContainText('的提交没有收到回复')
    await app.tap('提交')
    await app.confirm(sendAgain, '取消')
    await app.tap('清除')
    await app.confirm('如果列表中已有这条记录')
    await expect(app.shown.getByLabel(mark, { exact: true })).toHaveValue('')
    expect([filed(platform).length - before, platform.sent(path).length]).toEqual([1, 1])
  })
}

test('the phone ends the app before the answer, and the form still asks before it goes out again', async ({
  app,
  platform,
}) => {
  const [{ path, list, fill }] = begun
  await app.logIn(supervisor, list)
  await fill(app)
  platform.hold(path)
  await app.tap('提交')
  await expect.poll(() => platform.sent(path)).toHaveLength(1)
  await app.comeBack(supervisor, list)
  await app.tap('新增')
  await expect(app.shown).toContainText('的提交没有收到回复')
  await app.tap('提交')
  await app.confirm(sendAgain, '再次提交')
  await expect(app.toast('添加成功')).toBeVisible()
  await app.tap('新增')
  await expect(app.shown.getByLabel('施工工作量')).toHaveValue('')
  await expect(app.shown).not.toContainText('的提交没有收到回复')
})
