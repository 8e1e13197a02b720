import { expect, people, test } from './app'

/** A press of the back key is meant for what its user has seen, not for what has come to stand there by itself. */

test('a press that meets a page which closes by itself leaves the form below', async ({ app, page }) => {
  test.slow()
  const form = app.on('pages/apps/supervisionlog_add')
  await page.clock.install()
  await app.logIn(people.supervisor, 'pages/apps/supervisionloglist')
  await app.tap('新增')
  await form.getByLabel('施工工作量').fill('完成一半')
  // The album closes after 600 milliseconds.
  for (const [place, moment] of [300, 590, 650, 1400].entries()) {
    await app.tap('添加照片')
    await page.getByRole('button', { name: '单位相册', exact: true }).click()
    await app.shown.getByRole('checkbox').nth(place).click()
    await app.stopClock()
    await app.tap('选择(1)')
    await expect.poll(() => app.stored('temp_pic_paths')).toBeTruthy()
    await page.clock.runFor(moment)
    await app.pressBack()
    await page.clock.resume()
    await expect(form.getByRole('button', { name: /^照片\d/ })).toHaveCount(place + 1)
  }
  await expect(form.getByLabel('施工工作量')).toHaveValue('完成一半')
  await page.goBack()
  await expect(app.on('pages/apps/supervisionloglist')).toBeVisible()
})

test('a press closes only what could be seen, and nobody waits for longer', async ({
  app,
  page,
  platform,
}) => {
  const [form, path] = [app.on('pages/my/changepass'), 'blade-user/update-password']
  await page.clock.install()
  await app.logIn(people.supervisor, 'pages/apps/supervisionloglist')
  await app.open('pages/my/changepass')
  for (const name of ['原密码', '新密码', '确认密码'])
    await form.getByPlaceholder(name, { exact: true }).fill('Demo@2026')
  await app.open('pages/my/chooseproject')
  await app.stopClock()
  for (let press = 0; press < 3; press++) await app.pressBack()
  await expect(form).toBeVisible()

  const answer = platform.hold(path, () => Response.json({ code: 500, msg: '原密码错误' }))
  await page.clock.runFor(400)
  await app.tap('确定')
  await app.pressBack()
  answer()
  await expect(app.toast('原密码错误')).toBeVisible()
  await app.pressBack()
  await expect(form.getByPlaceholder('原密码')).toHaveValue('Demo@2026')

  for (const route of ['pages/apps/supervisionloglist', 'pages/task/home']) {
    await page.clock.runFor(400)
    await app.pressBack()
    await expect(app.on(route)).toBeVisible()
  }
  // Nor does one too many leave the app.
  await app.pressBack()
  await page.clock.resume()
  await app.tab('应用').click()
  await expect(app.on('pages/apps/home')).toBeVisible()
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
