/*
 * Plays on-site and remote checks through the pages and compares the requests that reached the
 * platform with its records. Each check carries its items as a JSON string, which the helpers
 * unpack, while others find an item by its number and judge it. `platform.state` and
 * `remoteChecks` hand out live records: a test can change one before a page loads it, and clones
 * what it compares after a submission. Records are picked by position, so the tests depend on
 * their order.
 */
import { remoteChecks } from '../server/features/unannounced-inspections/remote-paths'
import { siteChecks } from '../server/features/unannounced-inspections/site-paths'
import type { Platform } from '../server/machinery/platform'
import { type App, expect, people, test } from './app'
import { photo } from './files'

const { safetySpecialist: inspector, projectManager: inspected } = people
const siteList = 'pages/apps/flight/flightsitesingle/flightsitesingle_list'
const remoteList = 'pages/apps/flight/flightvideoonline_list'
const siteApi = 'flight/flightsitesingle/'
const remoteApi = 'flight/flightvideoonline/'

/**
 * The anchor and the escaped dot keep number 1 from matching a name that starts with "11." or has
 * "1." further on.
 */
const item = (app: App, number: number) => app.shown.getByRole('group', { name: new RegExp(`^${number}\\.`) })
/**
 * The HTTP status stays 200 and only `code` in the body tells of the failure. It is a function
 * because the body of a `Response` can be read only once.
 */
const refusal = () => Response.json({ code: 400, msg: '系统繁忙' })
/**
 * Takes the latest request, so after a refused attempt this is the repeated one. It throws if
 * nothing was sent to the path.
 */
const lastBody = (platform: Platform, path: string) =>
  platform.sent(path).at(-1)!.body as Record<string, string>
const itemsIn = ({ checkResultJson }: { checkResultJson?: string }) =>
  JSON.parse(checkResultJson!) as object[]

const starred = '.required, .van-field__label--required'

/** The second item fails. */
async function judge(app: App, numbers: number[]) {
  for (const number of numbers)
    await app.answer('检查结果', number === 2 ? '不合格' : '合格', item(app, number))
}

test('a site is checked with camera and album, refused, sent again and found among the checked', async ({
  app,
  platform,
}) => {
  test.slow()
  const site = structuredClone(platform.state(siteChecks)[0])
  await app.logIn(inspector)
  await app.shown.getByRole('searchbox').fill('飞行')
  await app.card('飞行检查').click()
  await expect(app.card('当前节点：单站检查')).toBeVisible()

  await app.open(siteList)
  await app.card(site.projectCode).click()
  // Item 1 is judged twice, and the same answer given again takes it back. That is why the next
  // step is refused for item 1 although all four were answered.
  await judge(app, [1, 2, 3, 4, 1])
  await app.refused('提交资料', '请选择1、安全管理_登高作业防护_A类')
  await judge(app, [1])
  // Item 1 passes and requires only its result; item 2 fails, which makes a photo and a
  // description required as well.
  await expect(item(app, 1).locator(starred)).toHaveText([/^检查结果/])
  await expect(item(app, 2).locator(starred)).toHaveText([/^检查结果/, /^检查照片/, /^检查描述/])
  await app.photograph('检查照片', item(app, 2))
  await app.tap('添加照片', item(app, 2))
  await app.page.getByRole('button', { name: '单位相册' }).click()
  await app.shown.getByRole('checkbox', { name: '现场交底' }).click()
  await app.tap('选择(1)')
  await expect(item(app, 2)).toContainText('2/4')
  expect(platform.sent('scene/media/page')[0].fields).toMatchObject({
    flightType: '2',
    projectName: site.projectName,
  })
  const [upload] = platform.sent('blade-resource/oss/endpoint/put-flight-img-file')
  expect(upload.fields).toMatchObject({
    timeType: '1',
    projectName: site.projectName,
    latitude: expect.stringMatching(/^26\./),
  })

  // The app is opened anew before anything was submitted. The refusal now concerns the missing
  // description and not an unanswered item, so verdicts and photos were kept as a draft.
  await app.comeBack(inspector, siteList)
  await app.card(site.projectCode).click()
  await app.refused('提交资料', '检查不合格，请上传相关照片及描述')
  await item(app, 2).getByRole('textbox').fill('线缆拖地')
  // Only the next submission gets this answer. The form has to stay filled in, because the second
  // tap sends it without any further input.
  platform.once(`${siteApi}submitCheck`, refusal)
  await app.refused('提交资料', '系统繁忙')
  await app.tap('提交资料')
  await app.shown.getByRole('tab', { name: '已检查' }).click()
  await app.card(site.projectCode, '已检查').click()
  await expect(item(app, 2)).toContainText('线缆拖地')
  await expect(app.shown.getByRole('radio')).toHaveCount(0)

  const sent = lastBody(platform, `${siteApi}submitCheck`)
  expect(sent).toEqual({ ...site, checkResultJson: expect.any(String) })
  // Both pictures share one field, separated by a comma, the camera's before the album's.
  expect(itemsIn(sent)[1]).toEqual({
    ...itemsIn(site)[1],
    checkResult: '不合格',
    rectifyImgBeore: expect.stringMatching(/\/upload\/.*,.*sample5/),
    rectifyImgBeoreRemark: '线缆拖地',
  })
})

test('a photo has the place where it was taken, also when none was known before', async ({
  app,
  platform,
}) => {
  // A function, so that polling reads the uploads afresh. It lists all of them, which makes a
  // missing or doubled upload fail too.
  const places = () =>
    platform
      .sent('blade-resource/oss/endpoint/put-flight-img-file')
      .map(({ fields }) => fields.latitude.slice(0, 4))
  const [opened, next] = platform.state(siteChecks)
  await app.logIn(inspector, siteList)
  await app.card(opened.projectCode).click()
  await expect(item(app, 1)).toBeVisible()
  // The phone moves after the page has opened, so a position remembered from the opening would be
  // the wrong one. The upload starts with 27.0 and not 27.1: the position is not sent as the phone
  // reports it.
  await app.phone({ latitude: 27.1 })
  await app.photograph('检查照片', item(app, 1))
  await expect.poll(places).toEqual(['27.0'])
  await app.page.goBack()

  // The position is refused and allowed again while the camera is open.
  await app.card(next.projectCode).click()
  await app.tap('添加照片', item(app, 1))
  // The wait begins before the tap and is not awaited yet, else the event could pass before
  // anybody listens.
  const camera = app.page.waitForEvent('filechooser')
  await app.page.getByRole('button', { name: '相机' }).click()
  const shot = await camera
  await app.phone({ refused: true })
  await app.phone({ refused: false, sleeps: true })
  await app.phone({ sleeps: false })
  await shot.setFiles(photo())
  await expect(item(app, 1)).toContainText('1/4')
  await expect.poll(places).toEqual(['27.0', '27.0'])
})

test('one result is accepted, one appealed against, and a damaged one neither', async ({ app, platform }) => {
  test.slow()
  // Copies of records 5, 6 and 7, taken before the last of them is damaged in the platform's state
  // on the next line.
  const [accepted, contested, damaged] = structuredClone(platform.state(siteChecks).slice(5))
  platform.state(siteChecks)[7].checkResultJson = '[{'
  await app.logIn(inspected, 'pages/apps/home')
  await app.shown.getByRole('button', { name: '认可结果' }).click()
  await app.card(damaged.projectCode).click()
  await app.refused('认可结果', '检查项数据已损坏')
  await app.page.goBack()

  await app.card(accepted.projectCode).click()
  await expect(app.shown.locator('.state-mark.refused')).toHaveText(['不合格', '不合格'])
  await expect(item(app, 1)).not.toContainText('检查照片')
  platform.once(`${siteApi}confirmrs`, refusal)
  // The first round cancels and sends nothing, the second meets the prepared refusal, the third
  // succeeds. Three rounds therefore leave two requests, both with the whole unchanged record.
  for (const button of ['取消', '确定', '确定']) {
    await app.tap('认可结果')
    await app.confirm('确定认可结果吗？', button)
  }
  await expect(app.card(accepted.projectCode)).toContainText('已认可')
  await expect(app.card(accepted.projectCode).locator('.state-mark')).toHaveClass(/finished/)
  await expect(app.card(contested.projectCode).locator('.state-mark')).toHaveClass(/waiting/)
  expect(platform.sent(`${siteApi}confirmrs`).map(({ body }) => body)).toEqual([accepted, accepted])

  await app.card(contested.projectCode).click()
  await app.tap('申 述')
  await app.refused('提交申述', '请至少完成一条检查项的申述资料填写！')
  // Only the failed items are offered for an appeal, and they keep their numbers from the full
  // list.
  await expect(app.shown.getByRole('heading', { level: 3 })).toHaveText([/^\s*2\./, /^\s*4\./])
  await item(app, 4).getByRole('textbox').fill('围挡当日已恢复')
  await app.photograph('申述照片', item(app, 4))
  await app.tap('提交申述')
  await app.confirm('确定提交申述资料？')
  await expect(app.card(contested.projectCode)).toContainText('申述中')
  const appeal = { explainRemark: '围挡当日已恢复', explainPhoto: expect.stringContaining('/upload/') }
  const items = itemsIn(contested)
  // One completed item is enough: item 2 failed as well but goes back as it was. The full list is
  // sent, with the two new fields on the fourth entry alone.
  expect(itemsIn(lastBody(platform, `${siteApi}explainSubmit`))).toEqual([
    ...items.slice(0, 3),
    { ...items[3], ...appeal },
  ])
})

test('a remote check goes from its start through verdicts and a disagreement to its close', async ({
  app,
  other: guest,
  platform,
}) => {
  test.setTimeout(150_000)
  const { id, roomNum, projectCode } = remoteChecks(platform)[0]
  await app.logIn(inspector, remoteList)
  await app.card(projectCode).click()
  await app.refused('发起会议', '请选择参会人员！')
  await app.chooseParticipant('澜岫', inspected.name)
  await app.shown.getByPlaceholder('请输入会议说明').fill('抽查临时用电')
  // A double tap must start one meeting only; the count of `flightVideoStart` requests at the end
  // checks it.
  await app.shown.getByRole('button', { name: '发起会议' }).dblclick()
  await expect(app.shown.getByRole('heading', { name: '远程检查（飞）' })).toBeVisible()
  await app.tap('查看')
  await judge(app, [1, 2, 3])
  await app.refused('提交', '请选择4、现场管理_围挡与警示_C类_(')
  await judge(app, [4])
  await app.tap('提交')

  await app.photograph('检查照片', item(app, 2))
  await expect(item(app, 2)).toContainText('不合格')
  await guest.logIn(inspected, remoteList)
  // A disagreement keeps the inspector from ending the meeting. The same person can give another
  // opinion later, and the agreement that follows lifts the block.
  await guest.giveOpinion(guest.card(projectCode, '会议中'), '不同意')
  await app.tap('结束会议')
  await app.confirm('吴昊意见不通过')
  await guest.giveOpinion(guest.card(projectCode, '会议中'), '同意')

  // The position is lost on the way back from the room: the page stays, with its photo.
  await app.tap('进入会议')
  await expect(app.shown.getByText('已进入会议室')).toBeVisible()
  await app.phone({ refused: true })
  await app.tap('挂断')
  // Item 2 has its photo but no description yet, so the refusal names it. The description alone
  // then suffices, which shows that the photo outlasted the room.
  await app.refused('结束会议', '当前2、安全管理_临时用电_B类')
  await item(app, 2).getByRole('textbox').fill('未装漏电保护器')
  await app.tap('结束会议')
  await app.confirm('确定关闭会议吗？')

  // An ended meeting needs no position.
  await app.shown.getByRole('tab', { name: '已检查' }).click()
  await app.card(projectCode, '已结束').click()
  await expect(item(app, 2)).toContainText('未装漏电保护器')
  await expect(app.shown.getByText('我同意')).toBeVisible()
  await expect(app.shown.getByRole('button', { name: /添加照片|会议/ })).toHaveCount(0)

  expect(platform.sent(`${remoteApi}flightVideoStart`)).toHaveLength(1)
  for (const path of ['videoStart', 'IntoVideoStart'])
    expect(lastBody(platform, remoteApi + path)).toEqual({ id, roomNum })
  // The disagreement went to this path before, so the last body has to be the agreement.
  expect(lastBody(platform, 'flight/flightvideodetailed/submitFlightContent')).toEqual({
    ...{ sourceId: id, flightVideoOnlineId: id, roomNum },
    ...{ remark: '我同意', result: 0, userId: inspected.id },
  })
  const closed = lastBody(platform, `${remoteApi}closeVideo`)
  expect(closed).toMatchObject({ id, status: '2', evMap: {}, remarks: '抽查临时用电' })
  expect(itemsIn(closed)[1]).toMatchObject({ rectifyImgBeore: expect.stringContaining('/upload/') })
})

test('a remote check takes the verdicts that its room owes, and no others', async ({ app, platform }) => {
  const [check] = remoteChecks(platform)
  const opinions = { [inspected.id]: { result: '0', remark: '同意' } }
  // Puts the live record into a running meeting before the list is loaded. The opinion already
  // agrees, so only missing verdicts can keep the meeting from ending.
  Object.assign(check, { status: '1', joinUsers: inspected.id, opinions })
  await app.logIn(inspector, remoteList)
  await app.card(check.projectCode).click()
  await app.refused('结束会议', '请选择1、安全管理_登高作业防护_A类')
  await app.answer('是否合格', '不合格', item(app, 1))

  // Meanwhile all but the last are judged over the video, from another phone.
  const judged = itemsIn(check).map((one, place) => ({ ...one, checkResult: place < 3 ? '合格' : '' }))
  check.checkResultJson = JSON.stringify(judged)
  await app.comeBack(inspector, remoteList)
  await app.card(check.projectCode).click()
  await expect(item(app, 1)).toContainText('是否合格：合格')
  await app.answer('是否合格', '合格')
  await app.tap('结束会议')
  await app.confirm('确定关闭会议吗？')
  // Reads the platform's own record, which changes only once the request has arrived, hence the
  // polling.
  await expect.poll(() => itemsIn(check)).toEqual(judged.map((one) => ({ ...one, checkResult: '合格' })))
})
