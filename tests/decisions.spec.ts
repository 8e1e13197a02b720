import { meetingsOf, setStatus } from '../server/blocks/meetings/meetings'
import { projects } from '../server/blocks/projects/projects'
import { App, expect, people, test } from './app'

const { areaManager, worker } = people
const handovers = 'pages/apps/jsgl/videodimensioncheck/js_video_dimens_list'

test('from the tap to the answer a decision holds its page, and nothing of it reaches another', async ({
  app,
  page,
  platform,
}) => {
  // A review first asks who is in its meeting.
  await app.openTask(areaManager, projects[1], '远程会审')
  const whoIsThere = platform.hold('orvex/videoonline/detail')
  await app.tap('同意')
  await expect(app.mask).toContainText('加载中...')
  await page.goBack()
  await expect(app.shown.getByRole('button', { name: '不同意' })).toBeVisible()
  whoIsThere()
  await expect(app.toast('请先进入视频会议才能提交').or(app.toast('不能提交'))).toBeVisible()
  await expect(app.mask).toBeHidden()

  // A handover asks for the opinions, and then its creator, who can decline.
  await app.open(handovers)
  await app.card(projects[5].name, '会议中').click()
  const opinions = platform.hold('orvex/videoonline/videoJoinUserList', () =>
    Response.json({ code: 200, data: [{ userName: '孙梅', result: '1' }] }),
  )
  await app.tap('结束会议')
  await expect(app.mask).toBeVisible()
  await page.goBack()
  await expect(app.shown.getByRole('button', { name: '结束会议' })).toBeVisible()
  opinions()
  await app.confirm('孙梅意见不通过')
  await expect(app.mask).toBeHidden()

  // A typed address leads away all the same. The meeting that it opens is asked nothing in the place of the first.
  const late = platform.hold('orvex/videoonline/videoJoinUserList')
  await app.tap('结束会议')
  await app.open('pages/apps/video_remote')
  await expect(app.mask).toBeHidden()
  late()
  await app.card('会议中').click()
  await app.tap('挂断')
  await expect(app.dialog).toBeHidden()
  expect(platform.sent('orvex/videoonline/closeVideo')).toEqual([])
})

test('one call goes out to a meeting, whichever of its two requests is answered first', async ({
  app,
  platform,
}) => {
  const review = meetingsOf(platform).find(({ checkType }) => checkType === '2')!
  setStatus(platform, review, '1')
  await app.openTask(areaManager, projects[1], '远程会审')
  const called = platform.hold('blade-desk/process/videoreport/sendMsg')
  const entered = platform.hold('orvex/videoonline/start')
  await app.tap('进入视频会议')
  called()
  await expect.poll(() => platform.sent('orvex/videoonline/start').length).toBe(1)
  await app.page.waitForTimeout(500)
  await expect(app.mask).toBeVisible()
  entered()
  await app.tap('挂断')

  // The room doesn't wait for the call.
  platform.hold('blade-desk/process/videoreport/sendMsg')
  await app.tap('进入视频会议')
  await expect(app.shown.getByRole('button', { name: '挂断' })).toBeVisible()
  await expect(app.mask).toBeHidden()
})

test('a window that wakes up on its way back to a list starts over for the new user', async ({
  app,
  context,
  url,
}) => {
  await app.page.addInitScript(() => addEventListener('storage', (event) => event.stopImmediatePropagation()))
  await app.logIn()
  await app.openProject(projects[0])
  await app.taskCard('AI智能预警').click()
  await expect(app.shown.getByLabel('处理意见')).toBeVisible()
  await new App(await context.newPage(), url).logIn(worker)
  await app.tap('返回')
  await expect(app.shown.getByPlaceholder('请输入用户')).toHaveValue(worker.account)
})
