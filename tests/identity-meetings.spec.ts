/*
 * Tests the meetings in which a manager vouches for somebody whose face was not recognised. Most
 * tests build a failed sign-in, open its meeting from storage, start it and give a verdict; the
 * last pair begins from the list. A pass lets the sign-in go on, while a refusal has to cancel the
 * crew's plan. Much of the rest is about answers that get lost: the platform may have acted
 * although the app saw an error, so requests are counted to show that nothing is done twice.
 */
import { meetingsOf } from '../server/blocks/meetings/meetings'
import { plansOf } from '../server/features/plans/plans'
import type { Signin } from '../server/features/sign-ins/signins'
import { refuse, type Platform } from '../server/machinery/platform'
import { type App, expect, people, test } from './app'
import { openWith, signInWith } from './face-camera'
import { giveOpinion, openRoomForm, sendRoomForm } from './in-meeting'

const { worker, areaManager, constructionManager } = people
const list = 'pages/apps/jsgl/js_face_meit_list'
const close = 'orvex/videoonline/closeVideo'
const cancel = 'orvex/js/dailywork/dailyWorkCancel'

/**
 * Builds a sign-in with one failed worker and the overall result 3. The list of faces is a JSON
 * string, the form in which the start request later sends it on.
 */
function unrecognised(platform: Platform): Signin {
  const faceContent = JSON.stringify([{ uname: '张建国', roleName: '普通作业人员', Aistatus: 0 }])
  return Object.assign(signInWith(platform, ''), { faceResults: '3', faceContent })
}

async function openMeetingOf(app: App, signIn: Signin) {
  // The order matters: the empty meeting id is only a default that the sign-in may override, while
  // the type and status at the end override the sign-in.
  const keys = { videoOnlineId: '', ...signIn, signInId: signIn.id, checkType: '12', status: '0' }
  await openWith(app, 'pages/apps/jsgl/js_face_meit_edit', keys)
}

async function start(app: App) {
  await app.chooseParticipant('澜岫', areaManager.name)
  await app.tap('发起会议')
  return openRoomForm(app)
}

/** Gives the verdict, lets the participant agree behind the scenes, and closes the meeting. */
async function hold(app: App, platform: Platform, question: string, verdict: string) {
  const form = await start(app)
  await app.answer(question, verdict, form)
  await sendRoomForm(app, form, '提交')
  // Picks the running meeting whose only participant is the manager. It exists only after start,
  // so the search cannot come earlier.
  const meeting = meetingsOf(platform).find(
    ({ status, joinUsers }) => status === '1' && joinUsers === areaManager.id,
  )!
  // Without an approval the close would be held up by a missing opinion.
  meeting.opinions[areaManager.id] = { result: '0', remark: '同意' }
  await app.photograph('人员认证相关照片')
  await app.tap('结束会议')
  await app.confirm('确定关闭会议吗？')
  return meeting
}

test('a worker who failed is vouched for in a meeting, and the sign-in goes on', async ({
  app,
  other: guest,
  platform,
}) => {
  test.slow()
  const signIn = unrecognised(platform)
  await app.logIn(worker)
  await openMeetingOf(app, signIn)
  const form = await start(app)
  // Once the meeting runs, the list of faces must be gone from storage, yet the form still shows
  // it.
  expect(await app.stored('faceContent')).toBeNull()
  await expect(form).toContainText(/1.张建国\(普通作业人员\)\s*是否通过人脸:未通过认证/)
  await app.tap('提交', form)
  await expect(app.toast('请选择认证结果')).toBeVisible()
  await app.answer('协助认证结果', '通过', form)
  await sendRoomForm(app, form, '提交')
  await app.tap('结束会议')
  // Closing is tried too early on purpose: the manager has been invited but has given no opinion.
  await app.confirm('林悦没有填写会议意见')

  await guest.logIn(areaManager, list)
  await guest.shown.getByRole('article').filter({ hasText: '会议中' }).click()
  await giveOpinion(guest, await openRoomForm(guest), '同意')

  await app.tap('结束会议')
  // With the opinion given, the missing photo is the next obstacle.
  await expect(app.toast('请补传人员认证相关照片')).toBeVisible()
  await app.photograph('人员认证相关照片')
  await app.tap('结束会议')
  await app.confirm('确定关闭会议吗？')
  await expect(app.on('pages/apps/jsgl/signin_in_edit')).toBeVisible()
  expect(await app.stored('singinId')).toBe(signIn.id)
  await app.tap('返回')
  await expect(app.on('pages/task/home')).toBeVisible()

  const { id, roomNum, projectId } = meetingsOf(platform)[0]
  const { faceContent, id: signInId } = signIn
  const [started] = platform.sent('orvex/videoonline/videoJsFaceStart')
  // Empty ids show that the page asked for a new meeting and did not reuse one.
  expect(started.body).toMatchObject({
    id: '',
    roomNum: '',
    signInId,
    faceContent,
    joinUsers: areaManager.id,
  })
  const jsFaceMettingVO = expect.objectContaining({
    signInId,
    agreeEnter: '2',
    facePath: expect.stringContaining('/upload/'),
  })
  // A single close is expected, with just these fields, despite the earlier attempts.
  expect(platform.sent(close).map(({ body }) => body)).toEqual([
    { id, roomNum, projectId, checkType: '12', status: 2, jsFaceMettingVO },
  ])
  // The worker was vouched for, so the plan must stay.
  expect(platform.sent(cancel)).toEqual([])
})

test("a refused crew's plan is cancelled; that can be repeated without a second close", async ({
  app,
  platform,
}) => {
  test.slow()
  const signIn = unrecognised(platform)
  // The first cancellation fails without taking effect, which leaves it to be repeated later.
  platform.once(cancel, () => new Response('', { status: 500 }))
  // The close is taken, and its answer lost.
  platform.once(close, async (usual) => (await usual()) && new Response('', { status: 504 }))
  await app.logIn(worker)
  await openMeetingOf(app, signIn)
  await hold(app, platform, '协助认证结果', '不通过')
  await expect(app.toast('服务器异常')).toBeVisible()
  // The meeting counts as ended although the answer to its close was lost, so it cannot be closed
  // again.
  await expect(app.shown.getByRole('button', { name: '结束会议' })).toBeHidden()

  // Nobody else who has this phone owes it.
  const ended = app.shown.getByRole('article').filter({ hasText: '已结束' })
  const cancellation = app.shown.getByRole('button', { name: '取消作业计划' })
  // The manager now uses the same phone. The ended meeting can be read, but the cancellation is
  // offered only to the worker who owes it.
  await app.comeBack(areaManager, list)
  await ended.click()
  await expect(app.shown).toContainText('是否同意进场：')
  await expect(cancellation).toBeHidden()
  await app.comeBack(worker, list)
  await ended.click()
  await cancellation.click()
  await expect(app.on('pages/apps/jsgl/signin_in_list')).toBeVisible()
  // Status 5 on the plan itself shows that the repeated cancellation took effect.
  expect(plansOf(platform, 'js').find(({ id }) => id === signIn.dailyWorkId)?.status).toBe('5')
  // Repeating the cancellation must not send the close again.
  expect(platform.sent(close)).toHaveLength(1)
})

test('a start without an answer is found again, and a crew that has passed since keeps its plan', async ({
  app,
  platform,
}) => {
  test.slow()
  const start = 'orvex/videoonline/videoJsFaceStart'
  // The meeting is really created, but the app gets a 504 and has to find out by itself.
  platform.once(start, async (usual) => (await usual()) && new Response('', { status: 504 }))
  await app.logIn(worker)
  await openMeetingOf(app, unrecognised(platform))
  await app.tap('选择参会人员')
  await app.shown.getByRole('tab', { name: '施工' }).click()
  // Wait for the list to fill first, or the user's own name would be missing simply because
  // nothing has loaded yet.
  await expect(app.shown.getByRole('checkbox').first()).toBeVisible()
  await expect(app.shown.getByText(worker.name)).toBeHidden()
  await app.tap('返回')
  await app.chooseParticipant('澜岫', areaManager.name)
  await app.tap('发起会议')
  const form = await openRoomForm(app)
  // The meeting was looked up after the error, not started a second time.
  expect(platform.sent(start)).toHaveLength(1)

  const [meeting] = meetingsOf(platform)
  expect(platform.sent('orvex/videoonline/start')).toMatchObject([{ body: { roomNum: meeting.roomNum } }])
  // The user is now listed as a participant without a result. That must not block the close, as
  // only the other person's opinion counts.
  meeting.joinUsers = `${worker.id},${areaManager.id}`
  platform.on('GET', 'orvex/videoonline/videoJoinUserList', () => [
    { userName: worker.name },
    { userName: areaManager.name, result: '0' },
  ])
  await app.answer('协助认证结果', '不通过', form)
  await sendRoomForm(app, form, '提交')
  await app.photograph('人员认证相关照片')
  // Unlike the lost answers, this failure never reaches the usual handler, so the meeting stays
  // open.
  platform.once(close, () => new Response('', { status: 500 }))
  await app.tap('结束会议')
  await app.confirm('确定关闭会议吗？')
  await expect(app.toast('服务器异常')).toBeVisible()

  // The crew is looked at again, and the meeting closed on another phone.
  Object.assign(meeting, { status: '2', statusName: '已结束' })
  // The value 2 is shown as '是'. The verdict in the meeting now differs from the refusal given on
  // this phone, and the plan must not be cancelled.
  Object.assign(meeting.form!, { agreeEnter: '2' })
  await app.comeBack(worker, list)
  await app.shown.getByRole('article').filter({ hasText: '已结束' }).click()
  await expect(app.shown).toContainText('是否同意进场：是')
  await expect(app.shown.getByRole('button', { name: '取消作业计划' })).toBeHidden()
  expect(platform.sent(cancel)).toEqual([])
})

test('a meeting that has started is known by its ids before anybody is in its room', async ({
  app,
  platform,
}) => {
  // Whether its sign-in knows of an earlier start, the platform may refuse to tell.
  platform.on('GET', 'js/scene/signin/detail', () => refuse('没有权限'))
  // The meeting itself has started by then; only the step that opens its room fails.
  platform.once('orvex/videoonline/start', () => new Response('', { status: 500 }))
  await app.logIn(worker)
  await openMeetingOf(app, unrecognised(platform))
  await app.chooseParticipant('澜岫', areaManager.name)
  await app.tap('发起会议')
  await expect(app.shown.getByRole('button', { name: '进入会议' })).toBeVisible()
  const { id, roomNum } = meetingsOf(platform)[0]
  // With both ids stored, the user can enter the room without starting another meeting.
  expect([await app.stored('videoOnlineId'), await app.stored('TEMP_ROOM_NUM')]).toEqual([id, roomNum])
})

// A pass leads on to the sign-in's task, a refusal back to the project's task list.
for (const [verdict, next] of [
  ['通过', 'pages/task/jsgl/js_signin_in_handle'],
  ['不通过', 'pages/task/projecttasklist'],
]) {
  test(`the meeting about a project manager ends with ${verdict} on ${next}`, async ({ app, platform }) => {
    test.slow()
    await app.logIn(constructionManager, list)
    await app.shown.getByRole('article').filter({ hasText: '未开始' }).click()
    const { projectId, form } = await hold(app, platform, '是否通过审核', verdict)
    // Only a refusal shows this dialog before leaving, so waiting for it after a pass would fail.
    if (verdict === '不通过') await app.confirm('审核不通过，即将返回待办页面！')
    await expect(app.on(next)).toBeVisible()
    expect(await app.stored('PROJECT_ID_TEMP')).toBe(projectId)
    // The task page finds its record by this id, which has to be the sign-in's and not the
    // meeting's.
    if (verdict === '通过') expect(await app.stored('businessId')).toBe(form?.signInId)
    await app.tap('返回')
    await expect(app.on(list)).toBeVisible()
  })
}
