/*
 * Drives the app through completions and handovers, from creating a meeting to its closed record,
 * and compares what the page shows with what reached the platform. Each test has a platform of its
 * own, so request counts and indexes such as [0] start from nothing. The area manager works in one
 * browser context and the supervisor gives opinions from a second, with the platform between them.
 * Failures are set up before the tap that meets them.
 */
import { meetingsOf } from '../server/blocks/meetings/meetings'
import { projects } from '../server/blocks/projects/projects'
import { expect, people, test, type App } from './app'
import { video } from './files'
import { chooseWithoutName } from './in-meeting'

test.describe.configure({ timeout: 120_000 })

const { areaManager, supervisor } = people
const completions = 'pages/apps/jsgl/video/js_video_check_list'
const handovers = 'pages/apps/jsgl/videodimensioncheck/js_video_dimens_list'
const handoverApi = 'videodimensioncheck/videodimensioncheck/'
const closeVideo = 'orvex/videoonline/closeVideo'
/**
 * A text matches any part of the name, so items are looked up with /^2\./: the text "2." would
 * also find item 12.
 */
const row = (app: App, name: string | RegExp) => app.shown.getByRole('group', { name })
const link = expect.stringMatching(/^http/)

type Sent = Record<string, Record<string, string>>

/** Finds every item that has no verdict yet in order. */
async function passAll(app: App) {
  // The clicks below reach whatever is there at that moment, so all sixty groups have to be drawn
  // first.
  await expect(app.shown.getByRole('radiogroup', { name: '是否合格：' })).toHaveCount(60)
  // How many are left depends on the caller: the handover by video has judged item 2 before, the
  // one on site none.
  await expect(app.shown.getByText(/共60项，还有\d+项未检查/)).toBeVisible()
  // Groups with a checked answer are left alone, so a 不合格 given before stays. The clicks run
  // inside the page in one go, without Playwright's checks and scrolling for each button.
  await app.shown
    .locator('[aria-label="是否合格："]:not(:has([aria-checked=true])) button:first-child')
    .evaluateAll((buttons) => buttons.forEach((button) => (button as HTMLElement).click()))
  await expect(app.shown.getByText('项未检查')).toBeHidden()
}

async function addSiteEvidence(app: App) {
  await app.photograph('验收过程照片')
  await app.tap('添加视频')
  await app.capture(video(), () => app.page.getByRole('button', { name: '相机' }).last().click())
  await expect(app.shown.getByRole('button', { name: '删除视频' })).toBeVisible({ timeout: 30_000 })
}

test('a project that turns out incomplete holds up no other, also when nobody could tell at first', async ({
  app,
  context,
  platform,
}) => {
  await app.logIn(areaManager, completions)
  await app.tap('发起会议')
  platform.once('project/project/isComplete', () => Response.json({}, { status: 500 }))
  await app.chooseProject(projects[3])
  await expect(app.toast('服务器异常')).toBeVisible()
  await context.setOffline(true)
  await app.refused('创建完工验收', '当前没有网络信号')
  await app.tap('返回')
  // The form is left before the signal returns, so the question about the project is still open
  // when the form is entered again.
  await context.setOffline(false)
  await app.tap('发起会议', app.on(completions))
  // No project has been chosen anew: the dialog is about the one kept from before, whose question
  // now gets its answer.
  await app.confirm('暂不能发起完工验收')
  await app.tap('发起会议', app.on(completions))
  // The refused project must be forgotten, or its dialog would come back and keep another from
  // being chosen.
  await expect(app.shown.getByLabel('项目名称')).toHaveValue('')
})

test('a completion is created, judged, objected to, agreed, and closed with its problems', async ({
  app,
  other,
  platform,
}) => {
  const site = projects[10]
  await app.logIn(areaManager, completions)
  await app.tap('发起会议')
  await app.chooseProject(projects[3])
  await app.confirm('暂不能发起完工验收')
  await app.tap('发起会议', app.on(completions))
  // A project of which nobody knows whether it is complete is asked about again.
  platform.once('project/project/isComplete', () => Response.json({}, { status: 500 }))
  await app.chooseProject(site)
  await expect(app.toast('服务器异常')).toBeVisible()
  await app.tap('创建完工验收')
  await app.card(site.name, '未开始').click()
  // One question for the incomplete project, one for the site that met the error, and one more at
  // the creation.
  expect(platform.sent('project/project/isComplete')).toHaveLength(3)
  // toMatchObject also compares the length of an array, so this proves that one meeting was
  // created, not two.
  expect(platform.sent('orvex/videoonline/submit').map(({ body }) => body)).toMatchObject([
    { projectId: site.id, checkType: '3', checkMethods: 1 },
  ])
  await app.chooseParticipant('监理', supervisor.name)
  await app.refused('发起会议', '请填写会议内容说明')
  await app.shown.getByLabel('会议内容：').fill('塔基完工')
  await app.tap('发起会议')

  await app.tap('查看')
  await app.refused('提交', '请至少选择一个分项数据！')
  await app.shown.getByRole('checkbox', { name: '塔基' }).click()
  await app.answer('检查结果', '合格', row(app, '基础外观'))
  await app.refused('提交', '请选择塔基分项的接地电阻检查项结果')
  await app.answer('检查结果', '不合格', row(app, '接地电阻'))
  await app.tap('提交')
  await expect(app.on('pages/apps/jsgl/video/js_videoreport_three_handle')).toContainText('检查结果：不合格')

  await other.logIn(supervisor, completions)
  await other.giveOpinion(other.card(site.name), '不同意')
  await app.tap('结束会议')
  // The objection does not end the meeting: it stays open, and the supervisor can still change the
  // opinion.
  await app.confirm('孙梅意见不通过')
  await other.giveOpinion(other.card(site.name), '同意')
  await app.answer('是否存在问题', '是')
  await app.tap('添加问题')
  for (const name of ['问题1', '问题2']) {
    await row(app, name).getByLabel('标题').fill(name)
    await row(app, name).getByLabel('问题描述：').fill('阻值偏大')
    // The message names the first problem without a photo: 1 in the first round, and 2 once
    // problem 1 has its photo.
    await app.refused('结束会议', `请上传第${name.at(-1)}条问题列表的问题照片`)
    await app.photograph('问题照片', row(app, name))
  }
  await app.tap('结束会议')
  await app.confirm('确定关闭会议吗？')
  await app.card(site.name, '已结束').click()
  // This is the first closing that was sent. Had a refused attempt above sent one, it would stand
  // here instead, without both problems complete.
  const { videoAcceptCheckVO: record } = platform.sent(closeVideo)[0].body as Sent
  const problem = { textNotes: '阻值偏大', beforePhotos: link, afterText: '', afterPhoto: '' }
  expect(record.evMap).toEqual({
    problemsList: [
      { ...problem, title: '问题1' },
      { ...problem, title: '问题2' },
    ],
  })
  // These lists must not stand at the top of the record as well: the problems travel inside evMap.
  expect(Object.keys(record).filter((name) => /^(checklist|subItems|problemsList)$/.test(name))).toEqual([])
  await expect(row(app, '问题2')).toContainText('阻值偏大')
  await expect(app.shown.getByRole('textbox')).toHaveCount(0)

  await app.open(completions)
  await app.card('现场', '已结束').click()
  await expect(app.shown).toContainText('验收分项塔基')
})

test('the method that was picked for a handover stays with another project, and goes with its name', async ({
  app,
  platform,
}) => {
  await app.logIn(areaManager, 'pages/apps/jsgl/videodimensioncheck/js_video_dimens_send')
  await app.chooseProject(projects[10])
  const method = app.shown.getByLabel('检查方式')
  await expect(method).toHaveValue(/视频/)
  await app.pick(method, '现场检查')
  await app.chooseProject(projects[11])
  await expect(method).toHaveValue('现场检查')
  await app.pick(method, '远程会议视频检查')
  await app.tap('创建交维验收')
  await expect(app.toast('成功')).toBeVisible()
  // Code and name must belong together: a name left over from the detour by 现场检查 would contradict
  // the '1'.
  expect(platform.sent('orvex/videoonline/submit')[0].body).toMatchObject({
    checkMethods: '1',
    checkMethodsName: expect.stringContaining('视频'),
  })
})

test('a handover by video keeps the evidence that came before the verdicts, and its own id', async ({
  app,
  other,
  platform,
}) => {
  const site = projects[6]
  await app.logIn(areaManager, handovers)
  await app.card(site.name).click()
  await app.shown.getByLabel('会议内容：').fill('交维')
  await chooseWithoutName(app, platform, '监理', supervisor.name, '发起会议')
  await app.tap('发起会议')
  await app.tap('挂断')
  await app.tap('更多', row(app, /^2\./))
  await app.photograph('检查照片', row(app, /^2\./))
  await row(app, /^2\./).getByLabel('检查描述').fill('螺栓松动')
  await addSiteEvidence(app)
  await app.answer('是否存在问题', '否')

  await app.tap('进入会议')
  await app.tap('查看')
  await app.answer('是否合格', '不合格', row(app, /^2\./))
  await passAll(app)
  await app.answer('验收结论', '通过')
  await app.tap('提交')
  await expect(row(app, /^2\./).getByLabel('检查描述')).toHaveValue('螺栓松动')
  await other.logIn(supervisor, handovers)
  await other.giveOpinion(other.card(site.name), '同意')

  // Another meeting is opened above it, and left again.
  await app.open('pages/apps/video_remote')
  await app.card('会议中').click()
  await app.tap('挂断')
  await app.tap('返回', app.on('pages/apps/video_remote'))
  await app.tap('结束会议')
  await app.confirm('确定关闭会议吗？')
  await expect(app.card(site.name)).toContainText('已结束')
  const { id, roomNum } = meetingsOf(platform).find(
    (one) => one.projectId === site.id && one.checkType === '10',
  )!
  // Another meeting was opened in between, so id and room number prove that the right one was
  // closed.
  const closed = platform.sent(closeVideo)[0].body as Sent
  expect(closed).toMatchObject({
    id,
    roomNum,
    checkType: '10',
    videoDimensionCheckVO: { sitePhotos: link, siteVideos: link },
  })
  // The results are a JSON text inside the JSON body. The item shown as "2." is the second entry,
  // and must hold its verdict, photo and remark together.
  const [, second] = JSON.parse(closed.videoDimensionCheckVO.checkResultJson) as object[]
  expect(second).toMatchObject({
    id: '001',
    hideRadio: '不合格',
    checkPhoto: link,
    checkPhotoRemark: '螺栓松动',
  })
})

test('a handover on site outlives the signal and the app, and a result gives its sheet', async ({
  app,
  context,
  page,
  platform,
}) => {
  async function open() {
    await app.card(projects[0].name).click()
    await app.confirm('是否确认需要在现场使用移动app进行现场验收检查？')
  }
  await app.logIn(areaManager, handovers)
  await open()
  await app.shown.getByText('完工验收详情点击查看').click()
  await expect(app.shown).toContainText('场地未清理')
  await addSiteEvidence(app)
  await context.setOffline(true)
  await passAll(app)
  await app.answer('验收结论', '通过')
  await app.answer('是否存在问题', '否')
  await app.refused('提交资料', '当前没有网络信号')
  await context.setOffline(false)
  // The app starts anew here, so the verdicts, the conclusion and the evidence submitted below
  // come from what the phone has kept.
  await app.comeBack(areaManager, handovers)
  // The scale of the design is still on its way.
  const answer = platform.hold(`${handoverApi}getAcceptRequir`)
  await open()
  await app.tap('提交资料')
  await expect(app.card(projects[0].name)).toContainText('已结束')
  // Let through only after the card shows the end, so the submission can't have waited for this
  // answer, nor can the 35米单管塔 below come from it.
  answer()
  const sent = platform.sent(`${handoverApi}videoDimensionCheckSubmit`)[0].body as Record<string, string>
  expect(sent).toMatchObject({
    mainAcceptResult: '2',
    problems: '1',
    siteVideos: link,
    evMap: { problemsList: [] },
    repairContent: expect.stringContaining('35米单管塔'),
  })
  expect(Object.keys(sent)).not.toContain('remarks')
  // Sixty matches mean that no verdict given offline was lost in the restart.
  expect(sent.checkResultJson.match(/"hideRadio":"合格"/g)).toHaveLength(60)

  // The meeting says whether the network management has a part, whatever its record says.
  const held = meetingsOf(platform).find((one) => one.projectId === projects[1].id && one.checkType === '10')!
  // Changes the platform's own object, so it has to happen before the card is opened.
  Object.assign(held, { acceptRequir: '2', form: { ...held.form, acceptRequir: '1' } })
  await app.card(projects[1].name).click()
  await expect(app.shown).toContainText('网管验收数据详情点击查看')
  await expect(app.shown).toContainText('1.姓名 孙梅结果同意')
  // Of sixty photos, those far below are not asked for.
  expect(platform.sent('sample-picture').length).toBeLessThan(30)
  const download = page.waitForEvent('download')
  await app.shown.getByText('交维验收记录表.pdf').click()
  expect((await download).suggestedFilename()).toBe('交维验收记录表.pdf')
})
