/*
 * Checks what the meeting pages do when the list or form on the phone is behind the state of the
 * platform. The usual way is to load a list first and then change the meeting directly in the
 * platform's state, through `setStatus` or on the object itself, so that the tapped card is out of
 * date. Status '0' is shown as 未开始, '1' as 会议中 and '2' as 已结束, and the buttons on the opened page
 * tell which state the app went by.
 */
import { meetingsOf, setStatus } from '../server/blocks/meetings/meetings'
import { projects } from '../server/blocks/projects/projects'
import { workflow } from '../server/machinery/workflow'
import { expect, people, test, type App } from './app'
import { openWith } from './face-camera'

/** A list is as old as its last load; a meeting may have moved on since, from another phone or by a lost answer. */

const { areaManager, supervisor, worker } = people
const handovers = 'pages/apps/jsgl/videodimensioncheck/js_video_dimens_list'
const running = ['进入会议', '结束会议']
const buttons = (app: App) => app.shown.getByRole('button', { name: /^(发起|跳过|进入|结束)会议$/ })
/**
 * The platform does its work first and only then is its answer replaced by a 504, so the app sees
 * a failure for something that has happened.
 */
const lost = async (usual: () => Promise<Response>) => (await usual()) && new Response('', { status: 504 })

test('a row that still says 未开始 opens the meeting as it runs, with its evidence', async ({
  app,
  platform,
}) => {
  const { name } = projects[5]
  await app.logIn(areaManager, handovers)
  await app.card(name, '会议中').click()
  await app.photograph('验收过程照片')
  await app.page.goBack()

  const meeting = meetingsOf(platform).find((one) => one.projectName === name && one.checkType === '10')!
  // Reloading with '0' and then switching to '1' without another reload leaves a card that says
  // 未开始 for a running meeting.
  setStatus(platform, meeting, '0')
  await app.tap('搜索')
  await expect(app.card(name)).toContainText('未开始')
  setStatus(platform, meeting, '1')
  await app.card(name).click()
  await expect(buttons(app)).toHaveText(running)
  await expect(app.shown.getByRole('button', { name: /^照片\d/ })).toHaveCount(1)

  // A check on site that has been handed in meanwhile is not asked for again.
  await app.page.goBack()
  await app.card(projects[0].name, '未开始').click()
  // The card was opened while its meeting was still waiting, so the page can learn of the end only
  // afterwards; confirming must then lead on to the documents.
  for (const one of meetingsOf(platform)) one.status = '2'
  await app.confirm('现场验收检查')
  await expect(app.shown.getByRole('heading', { name: '交维验收资料' })).toBeVisible()
})

const holders: [{ account: string }, { list: string; type?: number; card: string }[]][] = [
  [
    areaManager,
    [
      { list: 'video', type: 1, card: '视频查勘' },
      { list: 'video', type: 1, card: '远程视频会审' },
      { list: 'video', type: 4, card: '现场交付验收' },
      { list: 'video_remote', card: '远程核查' },
      { list: 'jsgl/video/js_video_check_list', card: projects[6].name },
      { list: 'whgz/video/video_check_list', card: '内部验收' },
    ],
  ],
  [worker, [{ list: 'whgz/wh_special_video_remote', card: '进场' }]],
]

for (const [person, kinds] of holders) {
  test(`no meeting of ${person.account} offers a second start`, async ({ app, platform }) => {
    // Collected before any status changes, since the loop needs the same meetings again to set
    // them back to '0' for the next list.
    const waiting = meetingsOf(platform).filter(({ status }) => status === '0')
    await app.logIn(person)
    for (const { list, type = '', card } of kinds) {
      await openWith(app, `pages/apps/${list}`, { type })
      await expect(app.card(card, '未开始')).toBeVisible()
      for (const one of waiting) Object.assign(one, { status: '1', form: { remarks: '已开始' } })
      await app.card(card, '未开始').click()
      // The second argument names the card in the failure message, as one test goes through
      // several lists.
      await expect(buttons(app), card).toHaveText(running)
      for (const one of waiting) one.status = '0'
    }
  })
}

test('a start whose answer was lost has started, and an unknown status has ended', async ({
  app,
  platform,
}) => {
  await app.logIn(areaManager, 'pages/apps/video_remote')
  await app.card('未开始').click()
  await app.shown.getByPlaceholder('请输入备注').fill('核查场地恢复情况')
  platform.once('orvex/videoonline/videoRemote-start-process', lost)
  await app.tap('发起会议')
  // The room is reached in spite of the 504, which is why there is something to hang up.
  await app.tap('挂断')
  await expect(buttons(app)).toHaveText(running)

  // '3' lies outside the statuses '0' to '2' used elsewhere here; the card must still read 已结束 and
  // the page offer no button.
  meetingsOf(platform).find(({ checkType, status }) => checkType === '8' && status === '2')!.status = '3'
  await app.open('pages/apps/jsgl/special_video_remote')
  await app.card('已结束').click()
  await expect(app.shown).toContainText('基坑回填，清理现场枯枝')
  await expect(buttons(app)).toHaveCount(0)
})

test('who starts a meeting, is not let into it or ends it learns that it has ended already', async ({
  app,
  platform,
}) => {
  const waiting = meetingsOf(platform).find(({ checkType, status }) => checkType === '5' && status === '0')!
  await app.logIn(areaManager, 'pages/apps/video_remote')
  await app.card('未开始').click()
  await app.shown.getByPlaceholder('请输入备注').fill('核查场地恢复情况')
  // The form is open and filled in by now, so only the start itself can find out that the meeting
  // is over.
  setStatus(platform, waiting, '2')
  await app.refused('发起会议', '会议已经结束')
  await expect(buttons(app)).toHaveCount(0)

  const { name } = projects[5]
  const meeting = meetingsOf(platform).find((one) => one.projectName === name && one.checkType === '10')!
  await app.open(handovers)
  for (const button of running) {
    // A round leaves the meeting at '2', so it is set running and the list reloaded before the
    // other button is tried.
    setStatus(platform, meeting, '1')
    await app.tap('搜索')
    await app.card(name, '会议中').click()
    await expect(buttons(app)).toHaveText(running)
    setStatus(platform, meeting, '2')
    await app.refused(button, '会议已经结束')
    await expect(app.shown).toContainText('验收结论')
    await expect(buttons(app)).toHaveCount(0)
    await app.tap('返回')
  }
  // Even 结束会议 was refused before a close went out.
  expect(platform.sent('orvex/videoonline/closeVideo')).toEqual([])
})

test('a close that never went out is none: the next tap learns that the meeting has ended meanwhile', async ({
  app,
  context,
  platform,
}) => {
  const meeting = meetingsOf(platform).find(({ checkType, status }) => checkType === '5' && status === '0')!
  Object.assign(meeting, { status: '1', form: { remarks: '已开始' } })
  await app.logIn(areaManager, 'pages/apps/video_remote')
  await app.card(meeting.roomName).click()
  await app.tap('结束会议')
  await expect(app.dialog).toBeVisible()
  // Cut only once the dialog is up, so that the loss of network hits the confirmation and not the
  // tap that opened it.
  await context.setOffline(true)
  await app.confirm('确定关闭会议吗？')
  await expect(app.toast('当前没有网络信号，这次没有提交')).toBeVisible()
  await context.setOffline(false)
  setStatus(platform, meeting, '2')
  await app.refused('结束会议', '会议已经结束')
  expect(platform.sent('orvex/videoonline/closeVideo')).toEqual([])
})

test('the meeting of an acceptance follows its record alone', async ({ app, platform }) => {
  const { name } = projects[5]
  const record = workflow(platform)
    .records('DepartAccept')
    .find(({ projectName }) => projectName === name)!
  // The record points to its meeting by `videoOnlineId`. Only the meeting is ended here, and the
  // page still offers a start because the record is unchanged.
  meetingsOf(platform).find(({ id }) => id === record.videoOnlineId)!.status = '2'
  await app.logIn(supervisor, 'pages/apps/video_departaccept')
  await app.card(name).click()
  await expect(buttons(app)).toHaveText(['发起会议', '跳过会议'])
})

test('a review without a form can be ended while it runs, and read afterwards', async ({ app, platform }) => {
  setStatus(
    platform,
    meetingsOf(platform).find(({ checkType }) => checkType === '2')!,
    '1',
  )
  await app.logIn(areaManager)
  await openWith(app, 'pages/apps/video', { type: 1 })
  await app.card('远程视频会审').click()
  await expect(buttons(app)).toHaveText(running)
  await app.tap('结束会议')
  await app.confirm('设计图纸传阅报告')
  await app.card('远程视频会审', '已结束').click()
  await expect(app.shown).toContainText('站名：')
  await expect(buttons(app)).toHaveCount(0)
})
