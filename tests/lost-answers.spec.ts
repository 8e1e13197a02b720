/*
 * Breaks the connection at chosen moments of a submission and checks that nothing is lost, filed
 * twice or wrongly taken for done. `known` lists actions whose effect the app can look up on the
 * platform, and `begun` lists new records, where only the user can tell from the list. Two loops
 * turn these tables into one test per entry, and later tests pick entries by name to combine them
 * with other failures. The order is the same throughout: prepare the form, arrange the failure for
 * the entry's `path`, tap `button`, then compare the screen with what the platform holds and how
 * often it was asked. `lose` stands for a request that never arrives and isn't counted,
 * `loseAnswer` for one that is carried out without a reply.
 */
import { mediaLibrary } from '../server/blocks/media/library-paths'
import { createMeeting, meetingsOf, setStatus } from '../server/blocks/meetings/meetings'
import { constructionUnits, workers } from '../server/blocks/persons/directory'
import { projects } from '../server/blocks/projects/projects'
import { diariesOf } from '../server/features/diary/diaries'
import { knownFaces } from '../server/features/faces/library'
import { filed as highRiskFiles } from '../server/features/high-risk-files/paths'
import { plansOf } from '../server/features/plans/plans'
import { photoGroups, pouringsOf, videos } from '../server/features/pouring/pourings'
import { itemNames } from '../server/features/safety-checks/items'
import { maintenanceStands } from '../server/features/side-stations/maintenance-paths'
import { signinsOf } from '../server/features/sign-ins/signins'
import { remoteChecks } from '../server/features/unannounced-inspections/remote-paths'
import { siteChecks } from '../server/features/unannounced-inspections/site-paths'
import type { Platform } from '../server/machinery/platform'
import { workflow } from '../server/machinery/workflow'
import { type App, demoPassword, expect, people, test } from './app'
import { openWith, signInWith, watchCameras } from './face-camera'
import { photo } from './files'
import { choosePeople } from './plan-form'

/** The signal breaks off when the platform has done what it was asked, and only the answer never comes. */

const { areaManager, safetySpecialist, supervisor, worker } = people
/**
 * Three texts for three situations: the app could not find out and offers another try; a new
 * record may exist already; and a form with such a past is about to be sent again.
 */
const noAnswer = '没有收到平台的回复，还不能确定是否成功'
const maybeFiled = '没有收到平台的回复，可能已经提交成功'
const sendAgain = '上次提交没有收到回复，可能已经成功'
const completion = 'blade-flow/work/complete-task'
const results = 'pages/apps/flight/flightsitesingle/flightsingleapproval_list'

/**
 * Stops short of the last tap, so that each test can arrange its failure between the filled form
 * and the sending.
 */
const openWarning = async (app: App) => {
  await app.openTask(areaManager, projects[0], 'AI智能预警')
  await app.shown.getByLabel('处理意见').fill('已责令整改')
}

/**
 * Finds the warning only while it is among the open tasks of this user. Undefined therefore means
 * that it has been decided, which is what the first entry below relies on.
 */
const warningOf = (platform: Platform) =>
  workflow(platform)
    .open(areaManager.id)
    .find(({ process }) => process.project === projects[0] && process.flow.key === 'ProjectAiImgReport')

/** What has a record of its own: opened as far as the last tap, with a look at what stands on the platform. */
const known: {
  name: string
  path: string
  /**
   * Returns a question to be asked after the sending. It must read the platform's state at that
   * time and not a value remembered from before.
   */
  open: (app: App, platform: Platform) => Promise<() => unknown>
  button: string
  /**
   * Checks the message and the page that an ordinary answer would have brought, so a submission
   * that was looked up has to end in the same place.
   */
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
    name: 'the check of a site',
    path: 'flight/flightsitesingle/submitCheck',
    async open(app, platform) {
      const site = platform.state(siteChecks)[0]
      await app.logIn(people.safetySpecialist, 'pages/apps/flight/flightsitesingle/flightsitesingle_list')
      await app.card(site.projectCode).click()
      // The groups are found by the number that starts their names, such as "1." for the first.
      // All four get a verdict, so that only the tap is left.
      for (const number of [1, 2, 3, 4])
        await app.answer(
          '检查结果',
          '合格',
          app.shown.getByRole('group', { name: new RegExp(`^${number}\\.`) }),
        )
      // `site` was fetched before the sending, so this works only as long as the platform changes
      // that same object in place.
      return () => site.status === 2
    },
    button: '提交资料',
    async led(app) {
      await expect(app.toast('上传成功')).toBeVisible()
      await expect(app.on('pages/apps/flight/flightsitesingle/flightsitesingle_list')).toBeVisible()
    },
  },
  {
    name: 'the acceptance of its result',
    path: 'flight/flightsitesingle/confirmrs',
    async open(app, platform) {
      const site = platform.state(siteChecks)[5]
      await app.logIn(people.projectManager, results)
      await app.card(site.projectCode).click()
      // The acceptance and the appeal concern the same site and differ only in this name, so each
      // checks for its own value and not just for a change.
      return () => site.approvedName === '已认可'
    },
    button: '认可结果',
    async led(app) {
      await app.confirm('确定认可结果吗？')
      await expect(app.toast('操作成功')).toBeVisible()
      await expect(app.on(results)).toBeVisible()
    },
  },
  {
    name: 'an appeal against it',
    path: 'flight/flightsitesingle/explainSubmit',
    async open(app, platform) {
      const site = platform.state(siteChecks)[5]
      await app.logIn(people.projectManager, results)
      await app.card(site.projectCode).click()
      await app.tap('申 述')
      // Item 4 on the screen is index 3 in the stored results, which a later test fills with the
      // same remark.
      const item = app.shown.getByRole('group', { name: /^4\./ })
      await item.getByRole('textbox').fill('围挡当日已恢复')
      await app.photograph('申述照片', item)
      return () => site.approvedName === '申述中'
    },
    button: '提交申述',
    async led(app) {
      await app.confirm('确定提交申述资料？')
      await expect(app.toast('提交成功')).toBeVisible()
      await expect(app.on(results)).toBeVisible()
    },
  },
  {
    name: 'a side-station of the maintenance line',
    path: 'scene/mainsuperstand/submit',
    async open(app, platform) {
      const stand = platform.state(maintenanceStands)[0]
      await app.logIn(supervisor, 'pages/apps/mainsuperstand_list')
      await app.taskCard(stand.projectNum!).click()
      await app.answer('是否涉及旁站', '否')
      // Converted to text first, so that the comparison holds whether the status is kept as a
      // number or as a string.
      return () => String(stand.status) === '2'
    },
    button: '提交旁站',
    async led(app) {
      await expect(app.toast('添加成功')).toBeVisible()
      await expect(app.on('pages/apps/mainsuperstand_list')).toBeVisible()
    },
  },
  {
    name: 'a photo for the library',
    path: 'scene/media/save',
    async open(app, platform) {
      await app.logIn(worker, 'pages/apps/photolist')
      await app.tap('采集')
      await app.capture(photo(), () => app.tap('添加照片'))
      await app.shown.getByPlaceholder('照片描述').fill('接地电阻测量点')
      // The description doubles as the mark by which the photo is found in the library, and `led`
      // looks for the card with the same words.
      return () => platform.state(mediaLibrary).some(({ title }) => title === '接地电阻测量点')
    },
    button: '上传',
    async led(app) {
      await expect(app.card('接地电阻测量点')).toContainText('已上传')
    },
  },
  {
    name: 'the close of concealed works',
    path: 'orvex/videoonline/closeVideo',
    async open(app, platform) {
      const record = workflow(platform)
        .records('ConcealProjectReport')
        .find(({ videoOnlineId }) => videoOnlineId)!
      // The record and its meeting are both moved to the stage at which the meeting can be closed.
      // This has to happen before the login opens the list, where the card is tapped.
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
      // The verdict is written straight into the meeting's form, so the entry can go to the close
      // without filling in the acceptance first.
      running.form = { ...running.form, checkA1: '合格' }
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
    // The hang-up button appears only inside a meeting, so this shows that the user was taken into
    // the one just started.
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
      // Waits until the chosen video is shown on the form, or the last tap could come while the
      // choice is still being made.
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
      // Sets the status in which the entry above ends, so the audit can be tested without going
      // through a whole sign-in.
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
      // The test opens whichever waiting plan comes first and doesn't know its id, so the
      // cancelled one is recognised by the reason typed above.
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
      // Builds the meeting that must precede this cancellation: it is created, tied to the sign-in
      // and the plan through its form, and then ended. In status '2' its card reads 已结束, the text
      // tapped below.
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
      // Every video and photo field gets a value on the platform, so the form opens complete and
      // no upload can interfere with the lost answer.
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
      // Nothing is looked up in the platform's state here. The proof is in `led`, where the login
      // succeeds only if the new password is in force.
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
    // Arranged only once the form is ready, so that the failure hits the submission itself.
    await app.loseAnswer(path)
    await app.tap(button)
    await led(app)
    // Both halves matter: the platform has done the work, and the request arrived exactly once, so
    // the app looked the result up instead of sending again.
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
  // The two requests fail differently: the recognition never arrives, while the writing of its
  // result is carried out and only the reply is missing.
  await app.lose(match)
  await app.loseAnswer(write)
  await app.tap('开始识别')
  // The first question concerns the recognition, which then succeeds at the retry. The second
  // concerns the writing, which the user puts off and resumes with the button below.
  await app.confirm(noReply, '重试')
  await app.confirm(noReply, '稍后再试')
  await app.tap('继续识别')
  await app.confirm('人脸全部认证成功！')
  await expect(app.on('pages/apps/jsgl/signin_in_edit')).toBeVisible()
  // The lost recognition isn't counted, which leaves one, so the face was shown successfully once.
  // The write arrived twice: repeating it is accepted, repeating the recognition is not.
  expect([match, write].map((path) => platform.sent(path).length)).toEqual([1, 2])
})

test('what never arrived goes out again, and is not asked for a second time', async ({ app, platform }) => {
  const close = 'orvex/videoonline/closeVideo'
  const waiting = meetingsOf(platform).find(({ checkType, status }) => checkType === '5' && status === '0')!
  // The meeting is given its remarks and set running on the platform, so the test can begin at the
  // close.
  Object.assign(waiting, { form: { remarks: '核查场地恢复情况' } })
  setStatus(platform, waiting, '1')
  await app.logIn(areaManager, 'pages/apps/video_remote')
  await app.card(waiting.roomName).click()
  await app.lose(close)
  await app.tap('结束会议')
  await app.confirm('确定关闭会议吗？')
  // After this retry the question whether to close is not answered again. If the app asked it once
  // more, the message expected next would not come.
  await app.confirm(noAnswer, '重试')
  await expect(app.toast('操作成功')).toBeVisible()
  await expect(app.on('pages/apps/video_remote')).toBeVisible()
  expect(platform.sent(close)).toHaveLength(1)
})

test('a pouring that goes out again from elsewhere still tells where it was handed in', async ({
  app,
  platform,
}) => {
  const { open, path, button } = known.find(({ name }) => name === 'a pouring')!
  await open(app, platform)
  await app.lose(path)
  await app.tap(button)
  await app.confirm('请联系施工单位项目经理审核')
  await expect(app.dialog).toContainText(noAnswer)
  // The phone moves while the question is still open, between the failed sending and its
  // repetition.
  await app.phone({ latitude: 30, longitude: 110 })
  // Gives the app time to take in the new position. Without the pause the old latitude could be
  // sent merely because the new one was not known yet.
  await app.page.waitForTimeout(3000)
  await app.confirm(noAnswer, '重试')
  await expect(app.toast('操作成功')).toBeVisible()
  // With a precision of 1 the value may be off by less than 0.05, so 26.1 passes and the new
  // latitude of 30 fails. The repeated request has to carry the place of the first tap.
  expect(platform.sent(path).map(({ body }) => body)).toMatchObject([{ latitude: expect.closeTo(26.1, 1) }])
})

// Each row pairs an entry of `known` with a state that resembles its success but has another
// cause. The request never arrives in these tests, so every look at the platform must end in
// doubt.
for (const [name, unlike, meddle] of [
  [
    'a decided task',
    'its list is missing',
    (platform) => platform.once('blade-flow/work/todo-list', () => Response.json({ code: 200, data: null })),
  ],
  [
    'the check of a site',
    'a colleague has handed in another',
    (platform) => (platform.state(siteChecks)[0].status = 2),
  ],
  [
    'an appeal against it',
    'a colleague has accepted the result',
    (platform) => (platform.state(siteChecks)[5].approvedName = '已认可'),
  ],
  [
    'an appeal against it',
    'an earlier one had the same words',
    (platform) => {
      const site = platform.state(siteChecks)[5]
      const items = JSON.parse(site.checkResultJson) as object[]
      // The earlier appeal has exactly the words that the entry types into item 4. Equal text
      // alone must not pass for the user's own submission.
      items[3] = { ...items[3], explainPhoto: 'earlier.jpg', explainRemark: '围挡当日已恢复' }
      site.checkResultJson = JSON.stringify(items)
    },
  ],
] satisfies [string, string, (platform: Platform) => unknown][]) {
  test(`${name} that never arrived is not taken for done because ${unlike}`, async ({ app, platform }) => {
    const { open, path, button } = known.find((one) => one.name === name)!
    await open(app, platform)
    // Changed only after the form has opened, so the page still shows the former state and the
    // difference appears first in the look that follows the failure.
    meddle(platform)
    await app.lose(path)
    await app.tap(button)
    // Only the appeal asks for consent before it is sent; for the other rows there is no such
    // dialog to answer.
    if (path.endsWith('explainSubmit')) await app.confirm('确定提交申述资料？')
    await expect(app.dialog).toContainText(noAnswer)
  })
}

test('a close that is still under way is no failure, and neither is the refusal of a second one', async ({
  app,
  platform,
}) => {
  const [{ open, path, button, led }] = known.filter(
    ({ name }) => name === 'the close of an internal acceptance',
  )
  const isDone = await open(app, platform)
  // Does nothing until the first request has come in and put its own processing here.
  let finishFirst: () => unknown = () => {}
  // Keeps the processing back instead of running it, so the app gets a 504 while the meeting is
  // still open. A look at this moment finds no close.
  platform.once(path, (usual) => {
    finishFirst = usual
    return new Response('', { status: 504 })
  })
  // Completes the held close first and then handles the second request. That one meets a meeting
  // that is already closed, and its refusal has to count as success.
  platform.once(path, async (usual) => {
    await finishFirst()
    return usual()
  })
  await app.tap(button)
  await app.confirm(noAnswer, '重试')
  await led(app)
  // Two requests are right here: when the user tapped to retry, the first had not taken effect
  // yet.
  expect([isDone(), platform.sent(path).length]).toEqual([true, 2])
})

test('who comes back to a meeting whose close got no answer is still led on', async ({ app, platform }) => {
  for (const name of ['the close of concealed works', 'the close of an internal acceptance']) {
    const { open, path, button, led } = known.find((one) => one.name === name)!
    const looks = /detailByVideo|videoOnlineDetail/
    await open(app, platform)
    // The looks are blocked only when the close arrives, since the page needs them to open. The
    // close is then carried out, but neither its reply nor a look can tell the app so.
    platform.once(path, async (usual) => {
      await app.page.route(looks, (route) => route.abort())
      await usual()
      return new Response('', { status: 504 })
    })
    await app.tap(button)
    await app.confirm(noAnswer, '稍后再试')
    // The looks work again from here, yet nothing has prompted one. Letting the phone sleep and
    // wake does.
    await app.page.unroute(looks)
    await app.phone({ sleeps: true })
    // The wait is set up before the phone wakes, or a quick response could pass unnoticed and
    // leave the test hanging.
    const look = app.page.waitForResponse(looks)
    await app.phone({ sleeps: false })
    await look
    await app.tap(button)
    // The second tap sends nothing: the app now knows of the close, says so and leads on as after
    // an answer. The count of 1 below confirms it.
    await app.confirm('上次的提交已经成功')
    await led(app)
    expect(platform.sent(path)).toHaveLength(1)
  }
})

test('an identity meeting is not called again while nobody can tell whether its sign-in has one', async ({
  app,
  platform,
}) => {
  const path = 'orvex/videoonline/videoJsFaceStart'
  const { id: signInId } = signInWith(platform, '')
  await app.logIn(worker)
  const keys = { videoOnlineId: '', signInId, checkType: '12', status: '0' }
  await openWith(app, 'pages/apps/jsgl/js_face_meit_edit', keys)
  await app.chooseParticipant('澜岫', areaManager.name)
  await app.loseAnswer(path)
  // The sign-in is what would reveal whether the meeting exists. As long as it can't be read, the
  // app has no ground for calling again.
  await app.page.route('**/js/scene/signin/detail*', (route) => route.fulfill({ status: 504 }))
  await app.tap('发起会议')
  await app.confirm(noAnswer, '重试')
  // The question returns because the look failed once more. A retry therefore means looking first,
  // and the count stays at 1.
  await expect(app.dialog).toContainText(noAnswer)
  expect(platform.sent(path)).toHaveLength(1)
  await app.page.unrouteAll()
  await app.confirm(noAnswer, '重试')
  await expect(app.shown.getByRole('button', { name: '挂断' })).toBeVisible()
  expect(platform.sent(path)).toHaveLength(1)
})

test('while nobody can tell, nothing goes out, and a later decision is not taken for the first', async ({
  app,
  platform,
}) => {
  await openWarning(app)
  await app.loseAnswer(completion)
  // The list of open tasks is where a decision would show, so blocking it keeps the outcome
  // unknown through the retry.
  await app.page.route('**/blade-flow/work/todo-list*', (route) => route.abort())
  await app.tap('提交')
  await app.confirm(noAnswer, '重试')
  await app.confirm(noAnswer, '稍后再试')
  await app.page.unrouteAll()
  // A different opinion, so that the submission after the blocked looks is clearly a new one and
  // not a repetition.
  await app.shown.getByLabel('处理意见').fill('误报')
  await app.tap('提交')
  await app.confirm('上次的提交已经成功，这次没有再提交')
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
  // Just one request, with the first opinion. The second was never sent, which is why the message
  // has to say so, or the user would believe that it counted.
  expect(platform.sent(completion).map(({ body }) => body)).toMatchObject([
    { variables: { dealOpinion: '已责令整改' } },
  ])
})

test('of a form that is found to be filed, only the photos that it has carried count as sent', async ({
  app,
  platform,
}) => {
  const { open, path, button } = known.find(({ name }) => name === 'an appeal against it')!
  await open(app, platform)
  await app.loseAnswer(path)
  await app.page.route('**/flight/flightsitesingle/detail*', (route) => route.abort())
  await app.tap(button)
  await app.confirm('确定提交申述资料？')
  await app.confirm(noAnswer, '稍后再试')
  await app.page.unrouteAll()
  // Added after the appeal had already reached the platform, so this photo is not part of what was
  // filed.
  await app.photograph('申述照片', app.shown.getByRole('group', { name: /^4\./ }))
  await app.tap(button)
  await app.confirm('确定提交申述资料？')
  await app.confirm('上次的提交已经成功')
  await expect(app.on(results)).toBeVisible()
  await app.open('pages/apps/photolist')
  // Of the two photos one remains as not uploaded: the one taken afterwards. Marking both as sent
  // would hide a picture that the platform never received with the form.
  await expect(app.shown.getByRole('button', { name: '未上传' })).toHaveCount(1)
})

test('a plan whose cancellation got no answer is asked for anew when its user goes back to it', async ({
  app,
  platform,
}) => {
  const { open, path, button } = known.find(({ name }) => name === 'the cancellation of a plan')!
  await open(app, platform)
  await app.loseAnswer(path)
  await app.page.route('**/orvex/js/dailywork/detail*', (route) => route.abort())
  await app.tap(button)
  await app.confirm('取消作业后,请通知现场监理审核!')
  await app.confirm(noAnswer, '稍后再试')
  // Lifted before going back, because the page of the plan can learn of the cancellation only by
  // asking for its details again.
  await app.page.unrouteAll()
  await app.tap('返回')
  await expect(app.on('pages/apps/jsgl/dailywork_detail')).toBeVisible()
  // The cancelled plan no longer offers to be cancelled. If the page had kept its former details,
  // the button would still be there.
  await expect(app.shown.getByRole('button', { name: '取消作业' })).toBeHidden()
})

test('without a signal nothing has been sent, and nothing is asked', async ({ app, context, platform }) => {
  await openWarning(app)
  await context.setOffline(true)
  // Without a signal it is certain that nothing left the phone, so a plain message suffices and no
  // question about the outcome may follow.
  await app.refused('提交', '当前没有网络信号')
  await expect(app.mask).toBeHidden()
  await expect(app.dialog).toBeHidden()
  await context.setOffline(false)
  await app.tap('提交')
  await expect(app.toast('操作成功')).toBeVisible()
  // Only the tap after the signal came back is counted, which shows that the refused one was not
  // kept and sent later.
  expect(platform.sent(completion)).toHaveLength(1)

  // A meeting asks where it stands before it is started.
  await known.find(({ name }) => name === 'the start of a remote check')!.open(app, platform)
  await context.setOffline(true)
  await app.refused('发起会议', '当前没有网络信号')
})

/** What begins a record: the form is filled in, up to its "提交". */
const begun: {
  name: string
  path: string
  list: string
  person: { account: string }
  /**
   * Opens the form as well as filling it in, so the app has to be on the entry's list beforehand.
   * The tap that sends is left to the test.
   */
  fill: (app: App) => Promise<void>
  /** What opens the form, and what sends it, where they have names of their own. */
  opener?: string
  button?: string
  /** The field by which the form is known again. */
  mark: string
  /**
   * Tests compare the length of this list before and after, so records that already match do no
   * harm.
   */
  filed: (platform: Platform) => unknown[]
}[] = [
  {
    name: 'diary',
    path: 'scene/supervisionlog/submit',
    list: 'pages/apps/supervisionloglist',
    person: supervisor,
    async fill(app) {
      // The form takes its project from these stored values. They are set before the form opens;
      // without them its submission stops with 请选择项目！, which a later test makes use of.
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
    name: 'completion acceptance',
    path: 'orvex/videoonline/submit',
    list: 'pages/apps/jsgl/video/js_video_check_list',
    person: areaManager,
    async fill(app) {
      await app.tap('发起会议')
      await app.chooseProject(projects[10])
    },
    ...{ opener: '发起会议', button: '创建完工验收' },
    mark: '项目名称',
    filed: (platform) => meetingsOf(platform).filter(({ checkType }) => checkType === '3'),
  },
  {
    name: 'internal acceptance',
    path: 'wh/orvex/videoonline/start-wh-chatroom',
    list: 'pages/apps/whgz/video/video_check_list',
    person: areaManager,
    async fill(app) {
      await app.tap('发起会议')
      await app.chooseProject(projects[49])
      // This value comes with the chosen project. Waiting for it keeps the rest of the form from
      // being filled before the project's details are there.
      await expect(app.shown.getByLabel('验收分项')).toHaveValue('塔桅')
      await app.chooseParticipant('监理', supervisor.name)
      await app.shown.getByLabel('会议内容：').fill('塔桅整治验收')
    },
    ...{ opener: '发起会议', button: '发起会议' },
    mark: '会议内容：',
    filed: (platform) =>
      meetingsOf(platform).filter(({ checkTypeName }) => checkTypeName === '(维护)内部验收'),
  },
  {
    name: 'high-risk file',
    path: 'scene/dangerfile/submit',
    list: 'pages/apps/dangerfile',
    person: supervisor,
    async fill(app) {
      await app.tap('新增')
      await app.shown.getByPlaceholder('请选择项目名称').click()
      await app.shown.getByText(projects[5].name).click()
      await app.shown.getByPlaceholder('请选择危险性文件').click()
      await app.shown.getByRole('button', { name: '选择', exact: true }).last().click()
      await app.pick('检查时间')
      await app.capture(photo(), () => app.tap('添加照片'))
      // The counter shows that the photo is on the form. Sent any sooner, the record could be
      // refused for an upload still running.
      await expect(app.shown).toContainText('1/8')
    },
    mark: '危险性文件',
    filed: (platform) => platform.state(highRiskFiles),
  },
  {
    name: 'face',
    path: 'system/addvzface/submit',
    list: 'pages/apps/facevz_list',
    person: worker,
    async fill(app) {
      await app.tap('新增')
      await app.shown.getByLabel('姓名').fill('宋长河')
      await app.shown.getByLabel('身份证号').fill('110105199003078270')
      await app.pick('地市', '青岚市')
      await app.tap('添加照片')
      await app.page.getByRole('button', { name: '手机相册' }).click()
      await app.capture(photo(), () => app.confirm('请选择清晰的身份证照片！'))
      // Waits for the picture of the identity card to appear before the form counts as filled.
      await expect(app.shown.getByRole('button', { name: '照片1', exact: true })).toBeVisible()
    },
    mark: '姓名',
    filed: (platform) => platform.state(knownFaces),
  },
  {
    name: 'plan of the base line',
    path: 'orvex/dailywork/submit',
    list: 'pages/apps/dailyworklist',
    person: worker,
    async fill(app) {
      await app.tap('新增')
      await app.chooseProject(projects[24])
      // The day picked is that of the `now` in the address with which the tests open the app, and
      // `filed` searches for the same day. All three have to change together.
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
      // The user's own entry appears without a tap, and the test waits for it before it chooses
      // anything.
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

for (const { name, path, list, person, fill, opener = '新增', button = '提交', mark, filed } of begun) {
  test(`a new ${name} waits until its user has looked into the list`, async ({ app, platform }) => {
    // Triples the time limit, since each of these tests fills in a complete form and opens it
    // twice.
    test.slow()
    await app.logIn(person, list, '?now=2026-06-01T08:00')
    // Counted before the form is filled, so that the last check measures only what this test has
    // added.
    const before = filed(platform).length
    await fill(app)
    // Read from the form instead of being written down in the table, so an entry has to name only
    // the field and not its value.
    const written = await app.shown.getByLabel(mark, { exact: true }).inputValue()
    await app.loseAnswer(path)
    await app.tap(button)
    await app.confirm(maybeFiled)
    await app.tap('返回')
    await expect(app.on(list)).toBeVisible()

    await app.tap(opener)
    await expect(app.shown.getByLabel(mark, { exact: true })).toHaveValue(written)
    // On reopening, the content is back together with a note about the unanswered submission, so
    // the user is warned before tapping anything.
    await expect(app.shown).toContainText('的提交没有收到回复')
    await app.tap(button)
    await expect(app.dialog).toContainText(sendAgain)
    // The note stays while the question is open: asking again settles nothing about the first
    // submission.
    await expect(app.shown).toContainText('的提交没有收到回复')
    await app.confirm(sendAgain, '取消')
    await app.tap('清除')
    // Clearing needs consent too, because if the record is not in the list, the content on the
    // phone is the only copy.
    await app.confirm('如果列表中已有这条记录')
    await expect(app.shown.getByLabel(mark, { exact: true })).toHaveValue('')
    // One record more and one request in all: the cancelled second attempt sent nothing.
    expect([filed(platform).length - before, platform.sent(path).length]).toEqual([1, 1])
  })
}

// The second value says how the sending fails: with no network at all, or with a status of 500
// from the platform. In both cases the form is known not to be filed.
for (const [name, failure] of [
  ['plan of the construction line', 'offline'],
  ['diary', 'offline'],
  ['completion acceptance', 'offline'],
  ['high-risk file', 'status'],
]) {
  test(`a new ${name} that could not be sent waits until it is, and nobody asks about it`, async ({
    app,
    context,
    platform,
  }) => {
    test.slow()
    const {
      path,
      list,
      person,
      fill,
      opener = '新增',
      button = '提交',
      mark,
    } = begun.find((one) => one.name === name)!
    // Locators search anew at each use, so they can be defined before the form is open and still
    // fit when it has been closed and reopened.
    const field = app.shown.getByLabel(mark, { exact: true })
    const photos = app.shown.getByRole('button', { name: /^照片\d/ })
    const day = '?now=2026-06-01T08:00'
    await app.logIn(person, list, day)
    await fill(app)
    const [written, count] = [await field.inputValue(), await photos.count()]
    if (failure === 'offline') {
      await context.setOffline(true)
      await app.refused(button, '当前没有网络信号')
    } else {
      platform.once(path, () => new Response('', { status: 500 }))
      await app.refused(button, '服务器异常')
    }
    await app.tap('返回')
    await expect(app.on(list)).toBeVisible()
    await context.setOffline(false)

    await app.comeBack(person, list, day)
    // The first round opens the form and leaves it untouched, the second one sends it. Both end on
    // the list, so the content must survive being looked at without being sent.
    for (const look of ['返回', button]) {
      await app.tap(opener)
      await expect(field).toHaveValue(written)
      await expect(photos).toHaveCount(count)
      await expect(app.shown).toContainText('未提交的内容')
      await app.tap(look)
      await expect(app.on(list)).toBeVisible()
    }
    await app.tap(opener)
    // After the successful submission the third opening shows an empty form, so what was kept goes
    // away once it is filed.
    await expect(field).toHaveValue('')
    // The offline attempt never reached the platform, which leaves 1. The one answered with 500
    // did arrive and counts with the later success, which makes 2.
    expect(platform.sent(path)).toHaveLength(failure === 'offline' ? 1 : 2)
  })
}

test('a new form waits for whoever lacks the network to complete it', async ({ app, context }) => {
  const { list, mark } = begun.find(({ name }) => name === 'diary')!
  await app.logIn(supervisor, list)
  await app.tap('新增')
  // Only this field is filled and no project is chosen, so the form is incomplete when it is
  // submitted.
  await app.shown.getByLabel(mark).fill('回填完成')
  await context.setOffline(true)
  // The form complains about the project and not about the network. It must be kept all the same,
  // since its user may be unable to complete it until the signal returns.
  await app.refused('提交', '请选择项目！')
  await app.tap('返回')
  await context.setOffline(false)
  await app.tap('新增')
  await expect(app.shown.getByLabel(mark)).toHaveValue('回填完成')
})

test('a new form that the platform has refused goes when its user leaves it', async ({ app, platform }) => {
  const { path, list, fill, mark } = begun.find(({ name }) => name === 'diary')!
  await app.logIn(supervisor, list)
  await fill(app)
  // A 500 on its own would keep the form for later. It comes first to show that the clear refusal
  // after it overrides that.
  platform.once(path, () => new Response('', { status: 500 }))
  await app.refused('提交', '服务器异常')
  // Here the platform has understood the form and declined it, so keeping it would only bring back
  // content that can't be filed.
  platform.once(path, () => Response.json({ code: 400, msg: '今日日记已填报' }))
  await app.refused('提交', '今日日记已填报')
  await app.tap('返回')
  await app.tap('新增')
  await expect(app.shown.getByLabel(mark)).toHaveValue('')
})

test('a new form whose photo is still going up goes when its user leaves it', async ({ app, platform }) => {
  const { list, mark } = begun.find(({ name }) => name === 'diary')!
  await app.logIn(supervisor, list)
  await app.tap('新增')
  await app.shown.getByLabel(mark).fill('回填完成')
  // The upload stays open until the returned function is called, which lets the test leave the
  // form in the middle of it.
  const arrive = platform.hold('blade-resource/oss/endpoint/put-img-file')
  await app.tap('添加照片')
  await app.capture(photo(), () => app.page.getByRole('button', { name: '相机' }).click())
  await expect(app.shown.getByRole('status', { name: '上传中' })).toBeVisible()
  await app.tap('返回')
  await app.tap('新增')
  await expect(app.shown.getByLabel(mark)).toHaveValue('')
  // The upload ends only now, when a fresh form is open. Its photo belongs to the form that was
  // left and must not turn up here.
  arrive()
  // A count of 0 is true at once, so without this pause the check would pass before the late photo
  // had a chance to appear.
  await app.waitASecond()
  await expect(app.shown.getByRole('button', { name: /^照片/ })).toHaveCount(0)
})

test('a new form waits for whoever was told that its photo is still going up', async ({ app, platform }) => {
  const { list, fill, mark } = begun.find(({ name }) => name === 'diary')!
  await app.logIn(supervisor, list)
  await fill(app)
  platform.hold('blade-resource/oss/endpoint/put-img-file')
  await app.tap('添加照片')
  await app.capture(photo(), () => app.page.getByRole('button', { name: '相机' }).click())
  await expect(app.shown.getByRole('status', { name: '上传中' })).toBeVisible()
  // This attempt is what differs from the test before: the user wanted to submit and was held up,
  // so leaving the form no longer discards it.
  await app.refused('提交', '正在上传')
  await app.tap('返回')
  await app.tap('新增')
  await expect(app.shown.getByLabel(mark)).not.toHaveValue('')
})

test('a new form waits for a photo that could not be uploaded', async ({ app, platform }) => {
  const { list, fill } = begun.find(({ name }) => name === 'high-risk file')!
  await app.logIn(supervisor, list)
  await fill(app)
  // Set after `fill`, whose own photo has to upload normally. Only the second photo meets the
  // error.
  platform.once('blade-resource/oss/endpoint/put-file', () => new Response('', { status: 500 }))
  await app.capture(photo(), () => app.tap('添加照片'))
  await app.confirm('拍摄的内容已保存在手机上', '稍后上传')
  await app.refused('提交', '尚未上传')
  await app.tap('返回')
  await app.tap('新增')
  // The counter still says 1 although two photos were taken: the failed one is not counted but
  // shown separately with an offer to upload it again.
  await expect(app.shown).toContainText('1/8')
  await expect(app.shown).toContainText('未上传 点击重传')
})

test('a question that the platform never answers in time holds up nobody who can do without it', async ({
  app,
  platform,
}) => {
  const { path, list, fill, button } = begun.find(({ name }) => name === 'completion acceptance')!
  // Whether the project is complete can't be found out. The app may do without that answer, so the
  // acceptance has to go out as usual.
  await app.page.route('**/project/project/isComplete*', (route) => route.fulfill({ status: 504 }))
  await app.logIn(areaManager, list)
  await fill(app)
  await app.tap(button!)
  await expect(app.on(list)).toBeVisible()
  expect(platform.sent(path)).toHaveLength(1)
})

test('the phone ends the app before the answer, and the form still asks before it goes out again', async ({
  app,
  platform,
}) => {
  const [{ path, list, fill }] = begun
  await app.logIn(supervisor, list)
  await fill(app)
  platform.hold(path)
  await app.tap('提交')
  // The app may be ended only after the request has arrived, or this would test a submission that
  // was never made.
  await expect.poll(() => platform.sent(path)).toHaveLength(1)
  await app.comeBack(supervisor, list)
  await app.tap('新增')
  // No error was ever reported to the app, so it must have noted the submission before waiting for
  // the answer. A note written on failure would be missing here.
  await expect(app.shown).toContainText('的提交没有收到回复')
  await app.tap('提交')
  await app.confirm(sendAgain, '再次提交')
  await expect(app.toast('添加成功')).toBeVisible()
  await app.tap('新增')
  await expect(app.shown.getByLabel('施工工作量')).toHaveValue('')
  // The answered second submission removes both the content and the note, so the next diary starts
  // clean.
  await expect(app.shown).not.toContainText('的提交没有收到回复')
})

test('a photo that enters the library at the second try has the place that the phone has found meanwhile', async ({
  app,
  platform,
}) => {
  const { open, path, button, led } = known.find(({ name }) => name === 'a photo for the library')!
  await app.start()
  // Set before the form is filled in, so the photo is taken and first sent without a position.
  await app.phone({ finds: false })
  await open(app, platform)
  await app.lose(path)
  await app.tap(button)
  await expect(app.dialog).toContainText(noAnswer)
  await app.phone({ finds: true })
  // Waits until the app has a position at all; a retry before that would again go out without one.
  await expect.poll(() => app.latitudes()).not.toContain('')
  await app.confirm(noAnswer, '重试')
  await led(app)
  // Less than 0.05 away from 26.1 passes. An empty latitude would become 0 and fail, so the
  // repeated request must have been given the position found since the first try.
  expect(Number((platform.sent(path)[0].body as { latitude: string }).latitude)).toBeCloseTo(26.1, 1)
})

test('a photo whose entry got no answer is neither uploaded nor entered again, also after a restart', async ({
  app,
  platform,
}) => {
  const [{ path, open }] = known.filter(({ name }) => name === 'a photo for the library')
  await open(app, platform)
  await app.loseAnswer(path)
  // The library's list is what would show the entry. Blocked, it leaves the app unable to tell
  // before the restart.
  await app.page.route('**/scene/media/page*', (route) => route.abort())
  await app.tap('上传')
  await app.confirm(noAnswer, '稍后再试')
  await app.page.unrouteAll()
  await app.comeBack(worker, 'pages/apps/photolist')
  // Whether it has been entered can't be told at first.
  platform.once('scene/media/page', () => new Response('', { status: 504 }))
  // In the first round the look gets the 504, so the app reports an error and sends nothing. In
  // the second it finds the photo in the library and marks it as uploaded.
  for (const told of [app.toast('未知错误'), app.card('接地电阻测量点', '已上传')]) {
    await app.card('接地电阻测量点').click()
    await app.page.getByRole('button', { name: '上传', exact: true }).click()
    await expect(told).toBeVisible()
  }
  expect(platform.sent(path)).toHaveLength(1)
  // The picture was uploaded once, before the restart. Neither round repeats the upload, as it
  // isn't needed to find out about the entry.
  expect(platform.sent('blade-resource/oss/endpoint/put-img-file')).toHaveLength(1)
})

test('a safety check asks before it begins twice; without an answer to its items it can be ended, and the next begins', async ({
  app,
  platform,
}) => {
  const list = 'pages/apps/safeCheckList'
  const [task, items] = ['report/safechecktask/submit', 'report/safecheckdetail/submit']
  const maybeEnded = '上次提交的检查可能已经成功'
  const fillIn = async () => {
    await app.shown.getByPlaceholder('请输入检查人姓名').fill(supervisor.name)
    await app.capture(photo(), () => app.tap('添加照片'))
    // The delete button appears with the photo, so waiting for it makes sure that the form is
    // complete before it is sent.
    await expect(app.shown.getByRole('button', { name: '删除照片1' })).toBeVisible()
  }
  await app.logIn(supervisor, list)
  await app.tap('添加')
  await fillIn()
  await app.loseAnswer(task)
  await app.tap('提 交')
  await app.confirm(maybeFiled)
  await app.tap('返回')
  await app.tap('添加')
  await app.tap('提 交')
  await app.confirm(sendAgain, '再次提交')
  await expect(app.on('pages/apps/safeCheckDetail')).toBeVisible()
  await app.shown.getByRole('group', { name: '主控项', exact: true }).locator('.counts').click()
  // Every item of this group gets its own verdict, and the two other groups are skipped as a
  // whole, which completes the check.
  for (const item of itemNames[1]) {
    const row = app.shown.getByRole('group', { name: item, exact: true })
    await row.getByText(item).click()
    await app.answer('结论:', '合格', row)
  }
  await app.answer('检查非主控项', '跳过')
  await app.answer('日常管理项', '跳过')
  await app.loseAnswer(items)
  await app.tap('提交')
  await app.confirm(maybeFiled)
  await expect(app.shown).toContainText('的提交没有收到回复')
  await app.tap('提交')
  await app.confirm(sendAgain, '再次提交')
  // Sending the items again does not settle the matter, so the app offers to end the check. The
  // user declines, and the doubt has to remain.
  await app.confirm(maybeEnded, '取消')
  await app.tap('清除')
  // Declined as well, so the note is still there when the app is started again.
  await app.confirm('如果列表中已有这条记录', '取消')

  await app.comeBack(supervisor, list)
  await app.tap('添加')
  await expect(app.shown).toContainText('的提交没有收到回复')
  // The tap would begin a new check, but the former one is still unsettled. The app therefore asks
  // about that one first, and only ending it clears the note.
  await app.tap('提 交')
  await app.confirm(maybeEnded, '结束检查')
  await expect(app.shown).not.toContainText('的提交没有收到回复')
  await fillIn()
  await app.tap('提 交')
  await expect(app.on('pages/apps/safeCheckDetail')).toBeVisible()
  expect(platform.sent(items)).toHaveLength(2)
  // The next check goes out with an empty id. Carrying over the id of the ended one would attach
  // it to the old check.
  expect(platform.sent(task).at(-1)!.body).toMatchObject({ id: '' })
})

test('verdicts that were sent over the video stand on the page of the meeting, and an opinion can be given again', async ({
  app,
  other,
  platform,
}) => {
  test.slow()
  const list = 'pages/apps/flight/flightvideoonline_list'
  const check = remoteChecks(platform)[0]
  await app.logIn(people.safetySpecialist, list)
  await app.card(check.projectCode).click()
  await app.chooseParticipant('澜岫', people.projectManager.name)
  await app.shown.getByPlaceholder('请输入会议说明').fill('抽查临时用电')
  await app.tap('发起会议')
  await app.tap('挂断')
  await app.tap('进入会议')
  await app.tap('查看')
  for (const number of [1, 2, 3, 4])
    await app.answer('检查结果', '合格', app.shown.getByRole('group', { name: new RegExp(`^${number}\\.`) }))
  await app.loseAnswer('flight/flightvideoonline/submit')
  await app.refused('提交', '服务器异常')
  // Back to the video and out of it by hanging up, so the page of the meeting shows the verdicts
  // that did arrive, although the sending had reported an error.
  await app.page.goBack()
  await app.tap('挂断')
  await expect(app.shown.getByRole('definition').getByText('合格', { exact: true })).toHaveCount(4)

  const opinions = 'flight/flightvideodetailed/submitFlightContent'
  // A second, separate app plays the project manager, so that the first user's session is not
  // disturbed.
  await other.logIn(people.projectManager, list)
  await other.card(check.projectCode).click()
  await other.tap('查看')
  await other.shown.getByPlaceholder('请输入意见').fill('同意')
  await other.loseAnswer(opinions)
  await other.refused('同意', '服务器异常')
  await other.tap('同意')
  await expect(other.on(list)).toBeVisible()
  // Both submissions arrived, yet only one opinion stands: the second replaced the first, which is
  // why simply tapping again is allowed here.
  expect(Object.values(check.opinions)).toEqual([{ result: '0', remark: '同意' }])
})

test('a meeting that was called from the list of projects, or by its name, is not called twice', async ({
  app,
  platform,
}) => {
  const path = 'orvex/videoonline/start-chatroom'
  await app.logIn(areaManager, 'pages/apps/projectchooselist')
  // The two buttons belong to different projects in the list. The doubt about the first must not
  // hold up the second.
  const [first, second] = [0, 1].map((place) => app.shown.getByRole('button', { name: '发起' }).nth(place))
  await app.loseAnswer(path)
  await first.click()
  await app.confirm(maybeFiled)
  await first.click()
  await app.confirm(sendAgain, '取消')
  await second.click()
  await expect(app.toast('会议室创建成功')).toBeVisible()
  // One request for each project; the cancelled repetition of the first is not among them.
  expect(platform.sent(path)).toHaveLength(2)

  await app.open('pages/apps/customproject')
  await app.shown.getByPlaceholder('请输入').fill('汛期巡查')
  await app.loseAnswer(path)
  await app.tap('提交')
  await app.confirm(maybeFiled)
  await app.tap('返回')
  await app.open('pages/apps/customproject')
  // The name typed earlier is still there, and with it the knowledge that this meeting may exist
  // already.
  await expect(app.shown.getByPlaceholder('请输入')).toHaveValue('汛期巡查')
  await app.tap('提交')
  await app.confirm(sendAgain, '取消')
  // Two from the list and one from this page. The repetition under the same name stopped at the
  // question.
  expect(platform.sent(path)).toHaveLength(3)
})

test('a listed acceptance that was started for another project is not started twice', async ({
  app,
  platform,
}) => {
  const { path, list, filed } = begun.find(({ name }) => name === 'internal acceptance')!
  await app.logIn(areaManager, list)
  await app.card('未开始').click()
  await expect(app.shown.getByLabel('验收分项')).toHaveValue('塔桅')
  // The acceptance was opened from its place in the list but is now started for another project,
  // so its old place says nothing about whether it was filed.
  await app.chooseProject(projects[49])
  await expect(app.shown.getByLabel('验收分项')).toHaveValue('塔桅')
  await app.chooseParticipant('监理', supervisor.name)
  await app.shown.getByLabel('会议内容：').fill('塔桅整治验收')
  const before = filed(platform).length
  await app.loseAnswer(path)
  await app.tap('发起会议')
  await app.confirm(maybeFiled)
  await app.tap('发起会议')
  await app.confirm(sendAgain, '取消')
  await expect(app.dialog).toBeHidden()
  // One meeting more and one request: after the cancelled question nothing further went out.
  expect([filed(platform).length - before, platform.sent(path).length]).toEqual([1, 1])
})
