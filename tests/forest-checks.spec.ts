/*
 * Plays safety checks that are held as meetings, from the card in the list to the closed meeting.
 * The page under test fills in a form and photos, while the supervisor's opinion comes either from
 * a second app on the same platform or is written straight into the meeting. The helper start
 * takes an opened check as far as its form. The submit and close requests are compared at the end,
 * because the two kinds of check close in different ways.
 */
import { meetingsOf } from '../server/blocks/meetings/meetings'
import { refuse, type Platform } from '../server/machinery/platform'
import { type App, expect, people, test } from './app'
import { openWith, showFace } from './face-camera'
import { giveOpinion, openRoomForm, sendRoomForm } from './in-meeting'

const { worker, supervisor } = people
/**
 * These labels serve both to add photos and, in the first test, to predict which one is asked for
 * next.
 */
const groups = ['安全技术交底', '个人安全防护措施', '消防器材', '专职安全员到职情况']
const link = expect.stringContaining('/upload/')
const entryPhotos = { safetyPath: link, personalPath: link, firePreparPath: link, safetyOfficer: link }

/**
 * The filters add up: a card must carry both the step and the status, so the same meeting is found
 * under a new status as it moves on.
 */
const card = (app: App, step: string, status: string) =>
  app.shown
    .getByRole('article')
    .filter({ hasText: `会议类型：${step}` })
    .filter({ hasText: status })
    .first()

/**
 * The step is a place among the meetings of one kind: 0 is the entry, 1 the exit.
 */
const meetingFor = (platform: Platform, kind: string, step: number) =>
  meetingsOf(platform).filter(({ checkType }) => checkType === kind)[step]

/**
 * Expects an opened check that has not started. The first attempt leaves the content empty and
 * must be refused; the second fills it in and enters the form.
 */
async function start(app: App, content: string) {
  await app.chooseParticipant('监理', supervisor.name)
  await app.tap('发起会议')
  await expect(app.toast(`请填写${content}`)).toBeVisible()
  await app.shown.getByPlaceholder(`请输入${content}`).fill('基坑开挖')
  await app.tap('发起会议')
  return openRoomForm(app)
}

test('an entry check from the list through faces, answers, an objection and photos to its close', async ({
  app,
  other: guest,
  platform,
}) => {
  test.setTimeout(150_000)
  const list = 'pages/apps/jsgl/special_video_remote'
  const { id, projectId, roomNum } = meetingFor(platform, '8', 0)
  await app.logIn(worker, list)
  await card(app, '进场', '未开始').click()
  await app.confirm('请施工班组长先进行人脸认证')
  await showFace(app, '还有人员未认证成功，是否继续认证？', '下一步')
  await expect(app.shown.getByRole('listitem').first()).toHaveText(
    /1.陈宇\(施工管理员\)\s*是否通过人脸:通过认证/,
  )

  let form = await start(app, '今日具体施工内容')
  // The anchor and the dot keep the numbers apart: '^1\.' matches '1.' but neither '11.' nor
  // '12.'.
  const answerItem = (number: number, text: string) =>
    app.answer('检查结果', text, form.getByRole('group', { name: new RegExp(`^${number}\\.`) }))
  // Item 2 fails and item 12 stays open on purpose, which gives the two refusals further down.
  for (let number = 1; number <= 11; number++) await answerItem(number, number === 2 ? '不合格' : '合格')
  await app.page.goBack()
  await app.tap('挂断')
  await app.photograph(groups[0])

  // The phone ends the app: the photo and the answers are there again.
  await app.comeBack(worker, list)
  await card(app, '进场', '会议中').click()
  await app.tap('进入会议')
  form = await openRoomForm(app)
  // The missing item 12 is reported before the failed item 2, though both stand in the way.
  await app.tap('提交', form)
  await expect(app.toast('请选择当地政府的其它要求检查项')).toBeVisible()
  await answerItem(12, '不涉及')
  await app.answer('是否同意进场', '是', form)
  await app.tap('提交', form)
  await expect(app.toast('当前消防器材检查项不合格,不能同意进场！')).toBeVisible()
  await answerItem(2, '合格')
  // Entry is agreed to again after the failed item has been corrected, and only then is the form
  // sent.
  await app.answer('是否同意进场', '是', form)
  await sendRoomForm(app, form, '提交')

  await guest.logIn(supervisor, list)
  await card(guest, '进场', '会议中').click()
  const read = await openRoomForm(guest)
  await read.getByRole('button', { name: '共12项，点击查看' }).click()
  await expect(read.getByRole('group', { name: '12.' })).toContainText('不涉及')
  // The participant reads the answers as text and has no radio button to change them.
  await expect(read.getByRole('radio')).toHaveCount(0)
  await giveOpinion(guest, read, '不同意')
  await app.tap('结束会议')
  // An objection blocks the close. The supervisor then replaces it with an approval in the same
  // meeting.
  await app.confirm('孙梅意见不通过')
  await card(guest, '进场', '会议中').click()
  await giveOpinion(guest, await openRoomForm(guest), '同意')

  await app.tap('结束会议')
  // The first photo outlived the restart, so the second label is the first one missing.
  await expect(app.toast('请补传个人安全防护措施!')).toBeVisible()
  for (const label of [...groups.slice(1), '人脸认证相关照片']) await app.photograph(label)
  await app.tap('结束会议')
  await app.confirm('确定关闭会议吗？')
  await expect(card(app, '进场', '已结束')).toBeVisible()

  const [{ body: submitted }] = platform.sent('orvex/videospecialremote/submit')
  const { checkResultJson } = submitted as { checkResultJson: string }
  // Twelve answers in the order of the items: eleven passes, with item 2 corrected, and then
  // '不涉及'.
  expect(JSON.parse(checkResultJson)).toMatchObject(
    [...Array(11).fill('合格'), '不涉及'].map((hideRadio) => ({ hideRadio })),
  )
  const [{ body, text }] = platform.sent('orvex/videoonline/closeVideo')
  const videoSpecialRemoteVO = expect.objectContaining({
    ...entryPhotos,
    facePath: link,
    checkResultJson,
    agreeEnter: '2',
  })
  // The close repeats the submitted checklist as the identical string, next to the photo links.
  expect(body).toEqual({ id, projectId, roomNum, checkType: '8', status: 2, videoSpecialRemoteVO })
  // The raw text is searched because these names must not appear at any depth of the request.
  expect(text).not.toMatch(/"(checklist|faces)"/)
})

test('a check starts also where the platform refuses to tell of its meeting', async ({ app, platform }) => {
  const { id, projectId, projectName, roomNum } = meetingFor(platform, '8', 0)
  // Applies to each request for the details, so the page has only the stored values to start from.
  platform.on('GET', 'orvex/videoonline/detail', () => refuse('没有权限'))
  await app.logIn(worker)
  await openWith(app, 'pages/task/videofom/videoreport_eight_handle', {
    ...{ videoOnlineId: id, projectId, projectName, TEMP_ROOM_NUM: roomNum },
    ...{ checkType: '8', status: '0', workType: '1' },
  })
  await start(app, '今日具体施工内容')
})

test('the maintenance line closes its entry and its exit with requests of their own', async ({
  app,
  platform,
}) => {
  test.setTimeout(120_000)
  const api = 'videospecialremote/whvideospecialremote'
  // The code of an answer tells that the check is closed, whatever comes with it.
  platform.once(`${api}/whPhoneCloseVideo`, async (usual) => {
    // The usual handler still closes the meeting; only the answer is replaced by one whose data is
    // false.
    await usual()
    return Response.json({ code: 200, data: false })
  })
  await app.logIn(worker, 'pages/apps/whgz/wh_special_video_remote')
  for (const [place, step] of ['进场', '离场'].entries()) {
    await card(app, step, '未开始').click()
    const form = await start(app, '会议内容')
    // Waiting for the full number matters, since all() below takes the items present at that
    // moment. The entry has twelve, the exit three.
    await expect(form.getByRole('group')).toHaveCount(place ? 3 : 12)
    for (const item of await form.getByRole('group').all()) await app.answer('检查结果', '合格', item)
    await app.answer(`是否同意${step}`, '是', form)
    await sendRoomForm(app, form, '提交')
    // Stands in for the supervisor's own app, so that the close finds an approval.
    meetingFor(platform, '11', place).opinions[supervisor.id] = { result: '0', remark: '同意' }
    if (!place) for (const label of groups) await app.photograph(label)
    await app.tap('结束会议')
    await app.confirm('确定关闭会议吗？')
    await expect(app.on('pages/apps/whgz/wh_special_video_remote')).toBeVisible()
  }

  const [entry, { id, projectId, roomNum }] = [0, 1].map((place) => meetingFor(platform, '11', place))
  const bodies = (path: string) => platform.sent(path).map(({ body }) => body)
  expect(bodies('wh/orvex/videoonline/whVideoSpecialRemote-start-process')).toMatchObject([
    {
      videoOnlineId: entry.id,
      workType: '1',
      joinUsers: supervisor.id,
      dailyWorkId: expect.stringMatching(/\d/),
    },
    { videoOnlineId: id, workType: '2', remarks: '基坑开挖' },
  ])
  // One submit for each step, in order: the entry first, then the exit.
  expect(bodies(`${api}/submit`)).toMatchObject([{ joinUsersName: '孙梅' }, { agreeEnter: '2' }])
  expect(bodies(`${api}/whPhoneCloseVideo`)).toMatchObject([{ videoOnlineId: entry.id, ...entryPhotos }])
  // Only the exit uses the common close, and it carries no photo links. The entry went through the
  // line's own request above.
  expect(bodies('orvex/videoonline/closeVideo')).toEqual([
    { id, projectId, roomNum, checkType: '11', status: 2 },
  ])
})
