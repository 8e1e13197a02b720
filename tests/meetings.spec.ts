/*
 * Follows meetings from the form through the room to the end, on the phone of the one who calls
 * them and, in the long journeys, on a second phone of a participant. The three kinds in `roads`
 * share one test, which takes its paths, texts and expected bodies from the table; the later tests
 * cover searching, failed requests, skipping, drafts and meetings that end elsewhere. Results are
 * checked both by what the page shows and by what `platform.sent` recorded. Failures are arranged
 * with `once` or `hold` before the tap that sends the request.
 */
import { rooms } from '../server/blocks/meeting-room/rooms'
import { createMeeting, meetingsOf, setStatus } from '../server/blocks/meetings/meetings'
import { roomOf } from '../server/blocks/meetings/steps'
import { type App, expect, people, test } from './app'

test.use({ geolocation: { latitude: 26.1387, longitude: 104.2531 } })

const { areaManager, projectManager, supervisor } = people
const room = 'pages/task/videoonline/liveroom_with_from'
const formPage = (number: string) => `pages/task/videofom/videoreport_${number}_handle`

/** The meetings of a list in this state, of one creator or of all. */
/** Joint reviews and completions stand in the same lists, and have journeys of their own. */
const meetingIn = (app: App, status: string, creator = '') =>
  app.shown
    .getByRole('article')
    .filter({ hasText: status, hasNotText: /远程视频会审|完工验收/ })
    .filter({ hasText: creator })

/**
 * One kind of meeting as the shared test needs it. The texts are compared literally, down to the
 * width of an exclamation mark.
 */
interface Road {
  /**
   * Has to equal the `checkTypeName` of the platform, since the started meeting is found by it.
   */
  name: string
  entry: string
  /**
   * The part of the form's path that goes into `formPage`.
   */
  page: string
  /** What is told when the empty form is sent, and what is filled in, by the hints of the fields. */
  missing: string
  /**
   * Hints are matched exactly, and filling starts only after the empty form was refused with
   * `missing`.
   */
  entered: Record<string, string>
  /**
   * `remoteSurvey` becomes `orvex/videoonline/remoteSurvey-start-process`.
   */
  start: string
  /**
   * Told when the answer has code 200 but no data.
   */
  notStarted: string
  /**
   * A part of the start request; further fields in it are allowed. It also holds values that
   * nobody typed, such as `checkDate`.
   */
  form: object
  /** What stands in the in-meeting form. */
  read: string[]
  /**
   * The complete field names of an opinion, in the order in which the test sorts them; 远程核查 sends
   * no `videoOnlineId`.
   */
  opinionNames: string[]
  /** The dialogs before and after the end of the meeting, each answered with "确定". */
  dialogs: string[]
}

/**
 * Shared by two tests: it is told when a survey is ended and also when it is skipped.
 */
const nextStep = '设计单位负责人登录电脑端云平台➜待办处理➜待办项目➜设计图纸传阅处理'

const roads: Road[] = [
  {
    name: '视频查勘',
    entry: '视频查勘',
    page: 'one',
    missing: '请填写需求经度',
    entered: {
      请输入需求经度: '104.2531',
      请输入需求纬度: '26.1487',
      请输入距离最近的存量站址经度: '104.27',
      请输入距离最近的存量站址纬度: '26.14',
      '请输入挂高要求(米)': '35',
      请输入机房类型: '一体化机柜',
      请输入塔型: '单管塔',
      请输入楼面站: '无',
      请输入地面站: '1.2',
      请输入其他说明: '吊车从村东进场',
    },
    start: 'remoteSurvey',
    notStarted: '发起会议失败！',
    form: {
      detailedAddress: '云汀市松溪县白沙村北',
      actualLongitude: 104.25529,
      offsetDistance: 1.5008,
      otherInstructions: '吊车从村东进场',
    },
    read: ['需求经度:', '104.2531', '外电引入（选填）', '吊车从村东进场'],
    opinionNames: ['checkType', 'projectId', 'remark', 'result', 'roomNum', 'userId', 'videoOnlineId'],
    dialogs: [nextStep],
  },
  {
    name: '现场交付验收',
    entry: '(维护)交付验收',
    page: 'four',
    missing: '请填写天线挂高内容',
    entered: {
      请输入天线挂高内容: '35米',
      请输入天线支臂内容: '6副',
      请输入内容: '不涉及',
      请输入机柜设备安装空间内容: '满足要求',
      请输入直流配电内容: '已上电',
      请输入线缆走道内容: '平直',
      请输入穿线孔内容: '已封堵',
      请输入接地内容: '4.2欧',
      请输入验收结论: '同意交付',
    },
    start: 'deliverCheck',
    notStarted: '发起会议失败!',
    form: { checkDate: '2026-05-06', eightReview: '4.2欧', checkConclusion: '同意交付' },
    read: ['交付验收日期:', '2026-05-06', '接地', '4.2欧', '同意交付'],
    opinionNames: ['checkType', 'projectId', 'remark', 'result', 'roomNum', 'userId', 'videoOnlineId'],
    dialogs: ['任务已结束！'],
  },
  {
    name: '远程核查',
    entry: '远程核查',
    page: 'five',
    missing: '请填写备注',
    entered: { 请输入备注: '核查场地恢复情况' },
    start: 'videoRemote',
    notStarted: '发起会议失败!',
    form: { remarks: '核查场地恢复情况' },
    read: ['会议内容', '核查场地恢复情况'],
    opinionNames: ['checkType', 'projectId', 'remark', 'result', 'roomNum', 'userId'],
    dialogs: ['确定关闭会议吗？'],
  },
]

for (const road of roads) {
  test(`${road.name}: filled in, started, judged by a participant and ended`, async ({
    app,
    platform,
    other: guest,
  }) => {
    // Triples the time limit, as the journey goes through two phones.
    test.slow()
    const startPath = `orvex/videoonline/${road.start}-start-process`
    // The fixed time is what gives the delivery acceptance its `checkDate` of 2026-05-06, which is
    // not among the entered fields.
    await app.logIn(areaManager, 'pages/apps/home', '?now=2026-05-06T09:30')
    await app.shown.getByRole('button', { name: road.entry }).click()
    await meetingIn(app, '未开始').click()
    const start = app.shown.getByRole('button', { name: '发起会议' })
    await start.click()
    await expect(app.toast(road.missing)).toBeVisible()
    for (const [hint, text] of Object.entries(road.entered)) {
      await app.shown.getByPlaceholder(hint, { exact: true }).fill(text)
    }
    await app.chooseParticipant('监理', supervisor.name)

    // Nothing is lost when the platform doesn't start the meeting.
    platform.once(startPath, () => Response.json({ code: 200, msg: '', data: null }))
    await start.click()
    await expect(app.toast(road.notStarted)).toBeVisible()
    // Nothing is filled in again, so `sent[1]` shows that the form survived the failure.
    await start.click()
    await expect(app.on(room)).toBeVisible()
    const [meeting] = meetingsOf(platform).filter(
      ({ createUser, status, checkTypeName }) =>
        createUser === areaManager.id && status === '1' && checkTypeName === road.name,
    )
    const { id, projectId, checkType, roomNum } = meeting
    const sent = platform.sent(startPath)
    // The refused empty form sent nothing: these are the start without data and the one that
    // worked.
    expect(sent).toHaveLength(2)
    expect(sent[1].body).toMatchObject({
      ...road.form,
      projectId,
      checkType,
      roomNum,
      joinUsers: supervisor.id,
    })
    expect(platform.sent('orvex/videoonline/start')[0].body).toEqual({ id, projectId, checkType, roomNum })

    // Who called the meeting reads the form and gives no opinion.
    await app.on(room).getByRole('button', { name: '查看' }).click()
    await expect(app.page.getByText(road.read[0], { exact: true })).toBeVisible()
    await expect(app.page.getByPlaceholder('请输入意见')).toBeHidden()
    // The first step back closes only the form that was opened over the room; 返回 then leaves the
    // room itself.
    await app.page.goBack()
    await expect(app.page.getByText(road.read[0], { exact: true })).toBeHidden()
    await app.shown.getByRole('button', { name: '返回' }).click()
    await expect(app.on(formPage(road.page))).toBeVisible()
    await expect(app.shown.getByRole('button', { name: '进入会议' })).toBeVisible()
    await expect(start).toBeHidden()

    await guest.logIn(supervisor, 'pages/apps/home')
    await guest.shown.getByRole('button', { name: road.entry }).click()
    // Narrowed to the creator, because a click fails when the locator finds more than one card.
    await meetingIn(guest, '会议中', areaManager.name).click()
    await guest.on(room).getByRole('button', { name: '查看' }).click()
    for (const text of road.read) await expect(guest.page.getByText(text, { exact: true })).toBeVisible()
    const agree = guest.page.getByRole('button', { name: '同意', exact: true })
    await agree.click()
    await expect(guest.toast('请填写意见')).toBeVisible()
    await guest.page.getByPlaceholder('请输入意见').fill('现场情况属实')
    await agree.click()
    await expect(guest.toast('成功!')).toBeVisible()
    await expect(guest.on(room)).toBeHidden()
    const [opinion] = platform.sent('orvex/videodetailed/submitContent')
    // Agreeing is sent as 0; disagreeing is 1, as a later test shows.
    expect(opinion.body).toMatchObject({ remark: '现场情况属实', result: 0, userId: supervisor.id, roomNum })
    // `toMatchObject` lets additional fields pass, so the names are compared as a whole.
    expect(Object.keys(opinion.body as object).sort()).toEqual(road.opinionNames)

    await app.shown.getByRole('button', { name: '结束会议' }).click()
    for (const text of road.dialogs) {
      await expect(app.dialog).toContainText(text)
      await app.dialog.getByRole('button', { name: '确定' }).click()
    }
    // One other running meeting stays in the list; the count also waits for the list to be back
    // before the request is read.
    await expect(meetingIn(app, '会议中')).toHaveCount(1)
    const [closed] = platform.sent('orvex/videoonline/closeVideo')
    expect(closed.body).toEqual({ id, projectId, checkType, roomNum, status: 2 })
  })
}

test('surveys are searched on demand, remote checks with every letter', async ({ app, platform }) => {
  const asked = () => platform.sent('orvex/videoonline/chatroom-list').map(({ fields }) => fields)
  const cards = app.shown.getByRole('article')
  const text = app.shown.getByRole('searchbox')
  const search = app.shown.getByRole('button', { name: '搜索' })
  await app.logIn(supervisor, 'pages/apps/home')
  await app.shown.getByRole('button', { name: '视频查勘' }).click()
  await expect(cards).toHaveCount(4)
  // Typed letter by letter: if each letter searched, there would be more requests than the three
  // expected below.
  await text.pressSequentially('白沙村')
  await search.click()
  await expect(cards).toHaveCount(1)
  await text.clear()
  await search.click()
  await expect(cards).toHaveCount(4)
  const survey = { checkType: '1', projectName: '', current: '1', size: '20' }
  expect(asked()).toEqual(['', '白沙村', ''].map((roomName) => ({ ...survey, roomName })))

  await app.open('pages/apps/video_remote')
  await expect(cards).toHaveCount(3)
  // The first three requests belong to the surveys. This list sends its text as `name` instead of
  // `roomName`.
  expect(asked().slice(3)).toEqual([{ checkType: '5', name: '', current: '1', size: '20' }])
  await text.fill('没有这个')
  await expect(app.toast('未检索到数据')).toBeVisible()

  // Elsewhere a text counts only once it has been searched for.
  for (const list of ['video_departaccept', 'jsgl/video/js_video_check_list']) {
    await app.open(`pages/apps/${list}`)
    await expect(cards.first()).toBeVisible()
    const before = asked().length
    await text.fill('没有这个')
    await app.pullDown()
    await expect.poll(() => asked().length).toBe(before + 1)
    // The last two requests are the first load and the pull; neither may carry the text that was
    // only typed.
    expect(
      asked()
        .slice(-2)
        .map(({ roomName }) => roomName),
    ).toEqual([undefined, undefined])
  }
})

test('a start that fails loses nothing, not even to the back key', async ({ app, platform, page }) => {
  const path = 'orvex/videoonline/videoRemote-start-process'
  await app.logIn(areaManager, 'pages/apps/video_remote')
  await meetingIn(app, '未开始').click()
  await app.shown.getByPlaceholder('请选择参会人员').fill('村委会王主任')
  await app.shown.getByPlaceholder('请输入备注').fill('核查场地恢复情况')
  const fail = platform.hold(path, () => Response.json({}, { status: 500 }))
  const start = app.shown.getByRole('button', { name: '发起会议' })
  await start.click()
  await expect(app.mask).toBeVisible()
  // Going back while the request is pending must not leave the form, or the next tap on 发起会议 would
  // find nothing.
  await page.goBack()
  fail()
  await expect(app.toast('服务器异常请稍后再试')).toBeVisible()
  await start.click()
  await expect(app.on(room)).toBeVisible()
  // Names that were typed invite nobody.
  const entered = { remarks: '核查场地恢复情况', joinUsersName: '村委会王主任', joinUsers: '' }
  expect(platform.sent(path)[1].body).toMatchObject(entered)
})

test('an opinion that was not taken stays, and can be sent again', async ({ app, platform }) => {
  const path = 'orvex/videodetailed/submitContent'
  await app.logIn(supervisor, 'pages/apps/home')
  await app.shown.getByRole('button', { name: '视频查勘' }).click()
  await meetingIn(app, '会议中').click()
  await app.on(room).getByRole('button', { name: '查看' }).click()
  const disagree = app.shown.getByRole('button', { name: '不同意' })
  const opinion = app.shown.getByPlaceholder('请输入意见')
  await expect(disagree).toBeInViewport()
  await disagree.click()
  await expect(opinion).toBeInViewport({ ratio: 1 })
  await opinion.fill('挂高不足')
  // Folding the form away and opening it again must keep the text; it is not typed a second time
  // before either attempt.
  await app.tap('收起')
  await expect(opinion).toBeHidden()
  await app.tap('查看')
  platform.once(path, () => Response.json({ code: 200, msg: '', data: null }))
  await disagree.click()
  await expect(app.toast('失败！')).toBeVisible()
  await disagree.click()
  await expect(app.on('pages/apps/video')).toBeVisible()
  expect(platform.sent(path)[1].body).toMatchObject({ remark: '挂高不足', result: 1 })
})

test('the record of a meeting shows without its status, and with it that it has ended', async ({
  app,
  platform,
}) => {
  await app.logIn(projectManager, 'pages/apps/home')
  await app.shown.getByRole('button', { name: '(维护)交付验收' }).click()
  const answer = platform.hold('orvex/videoonline/detail')
  await meetingIn(app, '会议中').click()
  await expect(app.shown).toContainText('验收结论：验收合格，同意交付')
  const enter = app.shown.getByRole('button', { name: '进入会议' })
  await expect(enter).toBeVisible()
  // The answer is still held, so the meetings are over by the time it is let go, and it brings
  // '2'.
  for (const meeting of meetingsOf(platform)) meeting.status = '2'
  answer()
  await expect(enter).toBeHidden()
  await expect(app.shown.getByAltText('流程图')).toHaveAttribute('src', /deliverythree/)
})

test('a meeting whose record is missing can not be closed', async ({ app, platform }) => {
  await app.logIn(projectManager, 'pages/apps/home')
  await app.shown.getByRole('button', { name: '(维护)交付验收' }).click()
  // Code 200 without data counts as a load that failed, not as an empty record. It applies once,
  // so the retry gets the real one.
  platform.once('orvex/videodelivercheck/detail', () => Response.json({ code: 200, data: null }))
  await meetingIn(app, '会议中').click()
  const close = app.shown.getByRole('button', { name: /关闭会议|结束会议/ })
  const retry = app.shown.getByRole('button', { name: '点击重试' })
  await expect(retry).toBeVisible()
  await expect(close).toHaveCount(0)
  await retry.click()
  await expect(close).toBeVisible()
})

test('a survey goes on without a meeting only when its creator says so', async ({ app, platform }) => {
  await app.logIn(areaManager, 'pages/apps/home')
  await app.shown.getByRole('button', { name: '视频查勘' }).click()
  await meetingIn(app, '未开始').click()
  const skip = app.shown.getByRole('button', { name: '跳过会议' })
  await skip.click()
  await app.dialog.getByRole('button', { name: '取消' }).click()
  await skip.click()
  await app.dialog.getByRole('button', { name: '确定' }).click()
  await expect(app.dialog).toContainText(nextStep)
  // The second dialog only informs, yet the request waits for its 确定.
  expect(platform.sent('orvex/videoonline/skipVideo')).toHaveLength(0)
  await app.dialog.getByRole('button', { name: '确定' }).click()
  // Waiting for the list makes sure that the request has arrived before it is read.
  await expect(meetingIn(app, '已结束')).toHaveCount(2)
  const [{ id, projectId, checkType }] = meetingsOf(platform).filter((one) => one.checkType === '1')
  expect(platform.sent('orvex/videoonline/skipVideo')[0].body).toEqual({ id, projectId, checkType })
})

test('a survey can only be opened where the phone knows its position', async ({ app }) => {
  await app.logIn(areaManager, 'pages/apps/home')
  await app.phone({ refused: true })
  await app.shown.getByRole('button', { name: '视频查勘' }).click()
  await meetingIn(app, '未开始').click()
  await expect(app.toast('请打开定位或授权定位权限')).toBeVisible()
  await expect(app.on('pages/apps/video')).toBeVisible()
})

test('a form outlives the end of the app in the background, for its own meeting', async ({
  app,
  platform,
}) => {
  createMeeting(platform, {
    projectId: '',
    roomName: '自定义会议',
    checkType: '5',
    createUser: areaManager.id,
  })
  await app.logIn(areaManager, 'pages/apps/video_remote')
  // Two meetings match; the last is not the one just created, which is opened at the end to show
  // that it did not inherit the draft.
  await meetingIn(app, '未开始').last().click()
  const remarks = app.shown.getByPlaceholder('请输入备注')
  await remarks.fill('核查场地恢复情况')
  await app.comeBack(areaManager, formPage('five'))
  await expect(remarks).toHaveValue('核查场地恢复情况')

  await app.start('', 'pages/apps/video_remote')
  await app.enter(areaManager)
  // `meetingIn` filters by whatever text is on the card, so a room name serves as well as a
  // status.
  await meetingIn(app, '自定义会议').click()
  await expect(remarks).toHaveValue('')
})

test('without whole credentials nobody enters, and nothing is kept', async ({ app, platform }) => {
  await app.logIn(supervisor, 'pages/apps/video_remote')
  // One empty credential out of three is enough to refuse. The others must not be kept either,
  // hence the check of `TEMP_APP_ID` although `appId` came as '1'.
  platform.once('orvex/videoonline/start', () =>
    Response.json({ code: 200, msg: '', data: { appId: '1', roomNum: '2', userSign: '' } }),
  )
  await meetingIn(app, '会议中').click()
  await expect(app.toast('连线失败')).toBeVisible()
  await expect(app.on('pages/apps/video_remote')).toBeVisible()
  expect(await app.stored('TEMP_APP_ID')).toBeNull()
})

test('a meeting that has ended is offered to no guest, and whoever comes late learns why', async ({
  app,
  platform,
}) => {
  // Both halves are needed: the status is what lists and later entries go by, closing the room is
  // what reaches the person inside.
  const end = (name: string) => {
    const meeting = meetingsOf(platform).find((one) => one.status === '1' && one.checkTypeName === name)!
    setStatus(platform, meeting, '2')
    platform.state(rooms).close(roomOf(meeting))
  }
  await app.logIn(supervisor, 'pages/apps/home')
  await app.shown.getByRole('button', { name: '视频查勘' }).click()
  await meetingIn(app, '会议中').click()
  await expect(app.shown.getByText('等待其他人加入')).toBeVisible()
  end('视频查勘')
  await expect(app.shown.getByText('会议已经结束')).toBeVisible()
  await app.tap('挂断')
  // Checked first because it waits for the reloaded list; a count of 0 would also hold for a list
  // that is still empty.
  await expect(meetingIn(app, '已结束')).not.toHaveCount(0)
  await expect(meetingIn(app, '会议中')).toHaveCount(0)

  await app.open('pages/apps/video_remote')
  const running = meetingIn(app, '会议中')
  await expect(running).toBeVisible()
  // The card was loaded before this end, so it is the attempt to enter that learns of it, and the
  // list must then stop showing it as running.
  end('远程核查')
  await running.click()
  await expect(app.toast('会议已经结束')).toBeVisible()
  await expect(running).toHaveCount(0)
})

test('a page keeps to its own meeting while another one is entered', async ({ app, platform, page }) => {
  const [own] = meetingsOf(platform).filter(({ status, checkType }) => status === '1' && checkType === '1')
  // Of the same project but another kind, so a page that went by the project alone would mix the
  // two up.
  const other = createMeeting(platform, {
    projectId: own.projectId,
    checkType: '5',
    createUser: areaManager.id,
    status: '1',
  })
  await app.logIn(projectManager, 'pages/apps/home')
  await app.shown.getByRole('button', { name: '视频查勘' }).click()
  platform.once('orvex/videoremotesurvey/detail', () => Response.json({}, { status: 500 }))
  await meetingIn(app, '会议中').click()
  // Nothing is decided about a record that has not arrived.
  await expect(app.shown.getByText('加载失败')).toBeVisible()
  await expect(app.shown.getByRole('button', { name: '结束会议' })).toBeHidden()
  await app.shown.getByRole('button', { name: '点击重试' }).click()
  await expect(app.shown.getByRole('button', { name: '结束会议' })).toBeVisible()

  await app.open('pages/apps/video_remote')
  await meetingIn(app, '会议中', areaManager.name).click()
  await expect(app.on(room)).toBeVisible()
  expect(await app.stored('videoOnlineId')).toBe(other.id)
  // Back from the room to the list and from there to the survey, whose page must enter `own`
  // although `videoOnlineId` was overwritten meanwhile.
  await page.goBack()
  await page.goBack()
  await app.shown.getByRole('button', { name: '进入会议' }).click()
  await expect(app.on(room)).toBeVisible()
  expect(await app.stored('videoOnlineId')).toBe(own.id)
  await page.goBack()

  // An end that was declined or has failed can be tried again.
  const end = async (answer: string) => {
    await app.shown.getByRole('button', { name: '结束会议' }).click()
    await app.dialog.getByRole('button', { name: answer }).click()
  }
  platform.once('orvex/videoonline/closeVideo', () => Response.json({}, { status: 500 }))
  // Declining sends nothing and so leaves the prepared failure for the next end; the third one
  // succeeds.
  await end('取消')
  await end('确定')
  await expect(app.toast('服务器异常请稍后再试')).toBeVisible()
  await end('确定')
  await expect(app.toast('操作成功!')).toBeVisible()
  // `own` and `other` are the platform's live objects, so they show the state after the close: one
  // ended, the other still running.
  expect([own.status, other.status]).toEqual(['2', '1'])
})
