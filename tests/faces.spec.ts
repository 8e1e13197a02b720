/*
 * Tests the pages that compare faces with a camera, and the library of ID cards behind them. A
 * sign-in or meeting is first created on the platform, its ids are put into storage as an opener
 * would, and the page is then driven through its dialogs. The outcome is judged twice: by what the
 * page shows, and by the requests the platform has recorded. Where the camera itself matters,
 * watchCameras counts the open streams and can darken or refuse them.
 */
import { createMeeting } from '../server/blocks/meetings/meetings'
import { workers } from '../server/blocks/persons/directory'
import { cities } from '../server/blocks/persons/people'
import type { Platform } from '../server/machinery/platform'
import { workflow } from '../server/machinery/workflow'
import { type App, expect, people, test } from './app'
import { openWith, showFace, signInWith, watchCameras } from './face-camera'
import { photo } from './files'

const gate = 'pages/apps/jsgl/facehood/jsgl_face_hood'
const match = 'system/addvzface/recognitionTwo'
const write = 'js/scene/signin/upadteFace'
const notAll = '还有人员未认证成功，请继续认证！'
const all = '人脸全部认证成功！'

const bodies = (platform: Platform, path: string) =>
  platform.sent(path).map(({ body }) => body as Record<string, string>)
/**
 * The exact name keeps '切换' from also matching a button called '切换摄像头'.
 */
const button = (app: App, name: string) => app.shown.getByRole('button', { name, exact: true })

test('a crew of two passes the gate one after the other, with a failed match between', async ({
  app,
  platform,
}) => {
  test.slow()
  const { id, dailyWorkId } = signInWith(platform, workers[0].id)
  // Must come before the login loads the app, because an init script only affects documents loaded
  // after it was added.
  const camera = await watchCameras(app)
  await app.logIn(people.worker)
  const keys = { faceHoodType: '1', singinId: id, dailyWorkId }
  // Who leaves while a face is compared has given that check up.
  const answerLate = platform.hold(match)
  await openWith(app, gate, keys)
  await button(app, '开始识别').click()
  // The page is closed only once the comparison is under way, otherwise nothing would be given up.
  await expect.poll(() => platform.sent(match)).toHaveLength(1)
  await button(app, '关闭').click()
  // The wait is registered before the answer is released, so the response cannot slip by
  // unnoticed.
  const answer = app.page.waitForResponse(`**/${match}`)
  answerLate()
  await answer
  await openWith(app, gate, keys)

  await showFace(app, notAll, '继续认证')
  await expect(app.shown.getByRole('status')).toHaveText('人脸认证成功')
  await expect(app.shown).toContainText('需认证:2已认证:1未认证:1')
  expect(await camera.lit()).toBe(0)
  // The lens setting is read when a camera is opened, so covering it takes effect only with the
  // switch that follows.
  await camera.set('covered')
  await button(app, '切换').click()
  await expect.poll(camera.lit).toBe(1)
  await showFace(app, notAll, '继续认证')
  await expect(app.shown.getByRole('status')).toHaveText('人脸认证失败')
  // A failed match of the second person leaves the first one verified.
  await expect(app.shown.getByRole('listitem')).toHaveText([/陈宇.*认证成功/, /张建国.*未认证/])

  // The page stays with its sign-in, whatever another page has left since.
  await openWith(app, 'pages/my/help', { singinId: 'another' })
  await app.page.goBack()
  // Without an argument the lens is neither covered nor refused, and the next opening gets the
  // browser's own camera again.
  await camera.set()
  await showFace(app, all, '确定')
  await expect(app.on('pages/apps/jsgl/signin_in_edit')).toBeVisible()
  // The other page had stored 'another', so the page must have put its own sign-in back before
  // moving on.
  expect(await app.stored('singinId')).toBe(id)
  await app.tap('返回')
  await expect(app.on('pages/task/home')).toBeVisible()

  const written = bodies(platform, write)
  // Three writes and no more: 3 after one of two has passed, 3 after the dark picture, 1 when both
  // have passed. A write from the abandoned comparison would make the list longer.
  expect(written).toMatchObject([3, 3, 1].map((faceResults) => ({ id, faceResults })))
  const { name: uname, card, id: ucard } = workers[0]
  const worker = { uname, card, ucard, roleName: '普通作业人员', Aistatus: 1, score: '93.6' }
  // The content is a JSON string with one entry per person. Place 1 is the worker, and toEqual
  // allows no further fields.
  expect(JSON.parse(written[2].faceContent)[1]).toEqual(worker)
  // Taking pictures must not upload a file.
  expect(platform.received.filter(({ file }) => file)).toEqual([])
})

test('the camera is asked for again, turns round, and is given back when the page is out of sight', async ({
  app,
  platform,
}) => {
  test.slow()
  const camera = await watchCameras(app)
  await app.logIn(people.worker)
  await camera.set('refused')
  await app.open('pages/apps/falsehood')
  await expect(app.shown.getByRole('alert')).toContainText('没有摄像头权限')
  await expect(button(app, '开始识别')).toBeHidden()
  await camera.set()
  await button(app, '重试').click()
  await expect(app.shown.getByRole('status')).toHaveText('摄像头就绪')
  await button(app, '切换摄像头').click()
  // The refused attempt is missing here because it throws before its side is recorded. The two
  // entries are the retry and the switch.
  await expect.poll(camera.sides).toEqual(['user', 'environment'])
  // Two cameras have been opened by now, so one lit camera means that switching gave the first one
  // back.
  expect(await camera.lit()).toBe(1)

  const setSeen = (value: string) =>
    app.page.evaluate((value) => {
      // The property has to be configurable, or the second call, which sets 'visible', would
      // throw.
      Object.defineProperty(document, 'visibilityState', { value, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }, value)
  await setSeen('hidden')
  // Read once without polling, unlike the reopening below: the camera has to be released promptly
  // when the page is hidden.
  expect(await camera.lit()).toBe(0)
  await setSeen('visible')
  await expect.poll(camera.lit).toBe(1)

  await button(app, '开始识别').click()
  await expect(app.shown.getByRole('status')).toHaveText('人脸认证成功', { timeout: 15_000 })
  await button(app, '再次识别').click()
  await expect.poll(camera.lit).toBe(1)
  await button(app, '关闭').click()
  await expect.poll(camera.lit).toBe(0)
  // The repeated check was closed before its comparison, so just the first one reached the
  // platform.
  expect(platform.sent(match)).toHaveLength(1)
})

test('nothing is checked without the list of persons, and a failed match can be repeated', async ({
  app,
  platform,
}) => {
  test.slow()
  // An empty worker id leaves the user alone in the crew, so a single match completes it.
  const { id } = signInWith(platform, '')
  const trouble = () => new Response('', { status: 500 })
  // Each path fails for its first request only. The retry button and the second attempt then get
  // the usual answers.
  platform.once('js/scene/signin/checkAiUserList', trouble)
  platform.once('js/scene/signin/signface', trouble)
  await app.logIn(people.worker)
  await openWith(app, 'pages/apps/jsgl/jsgl_face_hood', { singinId: id, baseType: '1' })
  await expect(button(app, '开始识别')).toBeDisabled()
  await button(app, '人员加载失败，点击重试').click()
  await button(app, '开始识别').click()
  await expect.poll(() => platform.sent('js/scene/signin/signface')).toHaveLength(1)
  // A failed request returns the page to its ready state; it does not count as a face that failed
  // to match.
  await expect(app.shown.getByRole('status')).toHaveText('摄像头就绪')
  await showFace(app, all, '确定')
  await expect(app.on('pages/apps/jsgl/signin_in_edit')).toBeVisible()
  // One write in total shows that the failed request recorded no result.
  expect(bodies(platform, write)).toMatchObject([{ id, faceResults: 1 }])
})

// With '1' the page reports results in dialogs and writes them to the platform; with an empty type
// it shows only a status and writes nothing.
for (const faceHoodType of ['1', '']) {
  test(`a manager reaches the task of the sign-in only after a match (flow "${faceHoodType}")`, async ({
    app,
    platform,
  }) => {
    const manager = people.constructionManager
    const task = workflow(platform)
      .open(manager.id)
      .find(({ process }) => process.flow.key === 'DailyOpention')!
    const { record, project } = task.process
    // The request succeeds but its data is empty, which the page has to take as no match.
    platform.once('js/scene/signin/signface', () => Response.json({ code: 200, data: '' }))
    await app.logIn(manager)
    // The task id is wrong on purpose. The page must replace it, as the check after the handover
    // shows.
    const keys = { faceHoodType, businessId: record.id, PROJECT_ID_TEMP: project.id, taskId: 'another' }
    await openWith(app, 'pages/apps/all_face_hood', keys)
    if (faceHoodType) {
      await showFace(app, '人脸认证失败，是否重新认证？', '重新认证')
      await showFace(app, '人脸认证成功！', '确定')
    } else {
      await button(app, '开始识别').click()
      await expect(app.shown.getByRole('status')).toHaveText('人脸认证失败')
      await button(app, '再次识别').click()
    }
    await expect(app.on('pages/task/jsgl/js_signin_in_handle')).toBeVisible()
    expect(await app.stored('businessId')).toBe(record.id)
    expect(await app.stored('taskId')).not.toBe('another')
    expect(bodies(platform, write).map((body) => body.sgxmjlFaceResults)).toEqual(faceHoodType ? [3, 1] : [])
  })
}

test('the forest page writes to its meeting, and lets an incomplete crew go on', async ({
  app,
  platform,
}) => {
  // The crew has two members and one face is shown, so it is still incomplete when the user
  // chooses to go on.
  const { projectId = '', dailyWorkId } = signInWith(platform, workers[0].id)
  const { id } = createMeeting(platform, { projectId, checkType: '8', createUser: people.worker.id })
  await app.logIn(people.worker)
  await openWith(app, 'pages/apps/jsgl/special_face_hood', { videoOnlineId: id, dailyWorkId })
  await showFace(app, '还有人员未认证成功，是否继续认证？否则继续下一步！', '下一步')
  await expect(app.on('pages/task/videofom/videoreport_eight_handle')).toBeVisible()
  // The result 3 goes to the meeting's own record, not to the sign-in.
  expect(bodies(platform, 'orvex/videoonline/update')).toMatchObject([{ id, faceResults: 3 }])
  await app.tap('返回')
  await expect(app.on('pages/task/home')).toBeVisible()
})

test('the demonstration ends verified without asking the platform', async ({ app, platform }) => {
  test.slow()
  await app.logIn(people.worker, 'pages/apps/component')
  await expect(app.shown.getByText('认证成功')).toBeVisible({ timeout: 30_000 })
  // Looks through the text of each received request, so a picture sent to any path would be found.
  expect(platform.received.filter(({ text }) => text.includes('base64Str'))).toEqual([])
})

test('an ID card is read into the library and found by its search', async ({ app, platform }) => {
  const read = 'blade-desk/process/specialreport/tool/ocr-idcard'
  const refused = async (text: string) => {
    await app.tap('提交')
    await expect(app.toast(text)).toBeVisible()
  }
  await app.logIn(people.worker, 'pages/apps/facevz_list')
  await app.tap('新增')
  await refused('请输入姓名')
  await app.shown.getByLabel('姓名').fill('宋')
  await app.shown.getByLabel('身份证号').fill('110105199003078275')
  // The answer reports success and even a name, yet its result is 'blurred'. The page must go by
  // the result and still ask for a card to be read.
  platform.once(read, () => Response.json({ success: true, data: { result: 'blurred', name: '某' } }))
  await app.capture(photo(), () => app.tap('识别身份证'))
  await expect(app.toast('身份证识别失败')).toBeVisible()
  await refused('请重新上传识别身份证号')
  await app.capture(photo(), () => app.tap('识别身份证'))
  // The name read from the card replaces the typed '宋'. The typed number gives way too: it ended
  // in 8275, and 8270 is submitted.
  await expect(app.shown.getByLabel('姓名')).toHaveValue('宋长河')
  await app.pick('地市', '青岚市')
  await refused('请上传身份证正面照或自拍照')
  await app.tap('添加照片')
  await app.page.getByRole('button', { name: '手机相册' }).click()
  await app.capture(photo(2), () => app.confirm('请选择清晰的身份证照片！'))
  await expect(button(app, '照片1')).toBeVisible()
  await app.tap('提交')

  await app.shown.getByPlaceholder('请输入姓名等关键字搜索').fill('长河')
  await expect(app.shown.getByRole('article')).toHaveText([/宋长河.*青岚市.*110105199003078270/])
  // The comparison is exact, so the unused area and picture fields must be sent as empty strings.
  expect(bodies(platform, 'system/addvzface/submit')).toEqual([
    {
      uname: '宋长河',
      card: '110105199003078270',
      cityId: cities[1].id,
      cityName: '青岚市',
      cardFile: expect.stringContaining('/upload/'),
      ...{ areaId: '', areaName: '', obverseUrl: '', reverseUrl: '' },
    },
  ])
  // Three photos were captured, but only the one attached to the person goes to this endpoint.
  expect(platform.sent('blade-resource/oss/endpoint/put-card-file-no')).toHaveLength(1)
  await app.open('pages/apps/photoselect')
  await expect(app.shown.locator('.van-empty')).toBeVisible()
})
