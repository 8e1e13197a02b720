import { expect, people, test } from './app'

/** A press of the back key is meant for what its user has seen, not for what has come to stand there by itself. */

test('a press that meets a page which closes by itself leaves the form below', async ({ app, page }) => {
  test.slow()
  const form = app.on('pages/apps/supervisionlog_add')
  await app.logIn(people.supervisor, 'pages/apps/supervisionloglist')
  await app.tap('新增')
  await form.getByLabel('施工工作量').fill('完成一半')
  // The album closes after 600 milliseconds.
  for (const [place, moment] of [300, 590, 650, 1400].entries()) {
    await app.tap('添加照片')
    await page.getByRole('button', { name: '单位相册', exact: true }).click()
    await app.shown.getByRole('checkbox').nth(place).click()
    await app.tap('选择(1)')
    await page.waitForTimeout(moment)
    await app.pressBack()
    await expect(form.getByRole('button', { name: /^照片\d/ })).toHaveCount(place + 1)
  }
  await expect(form.getByLabel('施工工作量')).toHaveValue('完成一半')
  await page.goBack()
  await expect(app.on('pages/apps/supervisionloglist')).toBeVisible()
})

test('who knows the way leaves one page after another without a pause', async ({ app, page }) => {
  await app.logIn(people.supervisor, 'pages/apps/supervisionloglist')
  await app.tap('新增')
  await app.open('pages/my/chooseproject')
  await page.goBack()
  await app.pressBack()
  await app.pressBack()
  await expect(app.on('pages/task/home')).toBeVisible()
})

test('a room that opens by itself after a press is left by the next one, and the app is not', async ({
  app,
  page,
  platform,
}) => {
  const start = 'orvex/videoonline/videoRemote-start-process'
  await app.logIn(people.areaManager, 'pages/apps/video_remote')
  await app.card('未开始').click()
  await app.shown.getByPlaceholder('请输入备注').fill('核查场地恢复情况')
  await app.chooseParticipant('监理', people.supervisor.name)
  const arrive = platform.hold(start)
  await app.tap('发起会议')
  await expect.poll(() => platform.sent(start)).toHaveLength(1)
  await page.goBack()
  arrive()
  // Every question to the browser would count as a touch.
  await new Promise((opened) => setTimeout(opened, 3000))
  await page.goBack()
  await app.tap('进入会议')
  await expect(app.on('pages/task/videoonline/liveroom_with_from')).toBeVisible()
})
