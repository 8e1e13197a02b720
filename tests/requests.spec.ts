/*
 * Checks in a browser what a user meets when a request to the platform succeeds, is refused, gets
 * no usable answer or runs into an ended session. `platform.once` replaces the answer to a coming
 * request, `platform.hold` leaves requests waiting, and `platform.sent` lists what arrived. Such
 * answers have to be arranged before the tap that sends the request. Tokens are expired only after
 * `logInAndWait`, or else a request left over from the login could end the session before the step
 * under test.
 */
import { readFileSync } from 'node:fs'
import { projects } from '../server/blocks/projects/projects'
import { expect, people, test, type App } from './app'

const path = 'blade-user/update-password'

/**
 * Submits without waiting for an outcome, so that each test can watch its own. The form has to be
 * open already.
 */
async function changePassword(app: App, oldPassword: string, newPassword = 'Next@2027') {
  await app.shown.getByPlaceholder('原密码').fill(oldPassword)
  await app.shown.getByPlaceholder('新密码', { exact: true }).fill(newPassword)
  await app.shown.getByPlaceholder('确认密码').fill(newPassword)
  await app.shown.getByRole('button', { name: '确定' }).click()
}

test('a password change is sent as typed, and the app starts over', async ({ app, page, platform }) => {
  // The fake clock has to be in place before the page loads, or the app's timers would run on real
  // time and could not be stopped.
  await page.clock.install()
  await app.logIn(undefined, 'pages/my/changepass')
  // With time standing still, a success text or a change of page that hangs on a timer can't be
  // over before the test has looked.
  await app.stopClock()
  await changePassword(app, 'Demo@2026')
  await expect(app.toast('修改密码成功,请重新登录')).toBeVisible()
  await app.tap('返回')
  await page.clock.resume()
  await expect(app.on('pages/login/login')).toBeVisible()
  const [sent] = platform.sent(path)
  // Form encoding turns `@` into `%40`; apart from that the passwords travel as typed, and the new
  // one is sent twice.
  expect(sent.text).toBe('oldPassword=Demo%402026&newPassword=Next%402027&newPassword1=Next%402027')
  await app.enter(undefined, 'Next@2027')
  await expect(app.on('pages/task/home')).toBeVisible()
})

const html = () => new Response('<html>502 Bad Gateway</html>', { headers: { 'content-type': 'text/html' } })
const status = (code: number, msg = '') => Response.json({ msg }, { status: code })

// Functions rather than responses, since the body of a `Response` can be read just once. The first
// row comes with HTTP 200 and carries its refusal in `code`. A `msg` of the platform is shown as
// it is, as 参数有误 for 400, while 404 without one gets the app's own 访问的资源不存在.
for (const [name, answer, text] of [
  ['a refusal', () => Response.json({ code: '500', msg: '密码不能与前三次相同' }), '密码不能与前三次相同'],
  ['HTTP 204', () => new Response(null, { status: 204 }), '未知错误请稍后重试'],
  ['HTTP 400', () => status(400, '参数有误'), '参数有误'],
  ['HTTP 401', () => status(401), '未知错误请稍后重试'],
  ['HTTP 404', () => status(404), '访问的资源不存在'],
  ['HTTP 405', () => status(405), '不允许的请求方法'],
  ['HTTP 500', () => status(500), '服务器异常请稍后再试'],
] as const) {
  test(`${name} ends in its text, and what was typed stays`, async ({ app, platform }) => {
    await app.logIn(undefined, 'pages/my/changepass')
    platform.once(path, answer)
    await changePassword(app, 'Demo@2026')
    await expect(app.toast(text)).toBeVisible()
    await expect(app.mask).toBeHidden()
    await expect(app.shown.getByPlaceholder('原密码')).toHaveValue('Demo@2026')
    // Nothing stands in the way of a second try.
    await app.shown.getByRole('button', { name: '确定' }).click()
    await expect(app.toast('修改密码成功,请重新登录')).toBeVisible()
  })
}

// Unlike the failures above these end in a dialog, not in a toast: HTTP 503 and a web page with
// status 200 are both taken as no reply from the platform.
for (const [name, answer] of [
  ['HTTP 503', () => status(503)],
  ['an answer that is no JSON', html],
] as const) {
  test(`${name} is none of the platform, and what was typed stays`, async ({ app, platform }) => {
    await app.logIn(undefined, 'pages/my/changepass')
    platform.once(path, answer)
    await changePassword(app, 'Demo@2026')
    await app.confirm('没有收到平台的回复', '稍后再试')
    await expect(app.toast('')).toBeHidden()
    await expect(app.shown.getByPlaceholder('原密码')).toHaveValue('Demo@2026')
    await app.tap('确定')
    await expect(app.toast('修改密码成功,请重新登录')).toBeVisible()
  })
}

test('neither without a connection nor without an answer in time does the mask stay', async ({
  app,
  platform,
  page,
  context,
}) => {
  await page.clock.install()
  await app.logIn(undefined, 'pages/my/changepass')
  await expect(app.shown.getByPlaceholder('原密码')).toBeVisible()
  await context.setOffline(true)
  await changePassword(app, 'Demo@2026')
  await expect(app.toast('当前没有网络信号，这次没有提交')).toBeVisible()
  await context.setOffline(false)

  await app.stopClock()
  // A promise that never settles leaves the request open, so nothing but the app's own time limit
  // can end it.
  platform.once(path, () => new Promise(() => undefined))
  await app.shown.getByRole('button', { name: '确定' }).click()
  await expect(app.mask).toBeVisible()
  // After 60 s the app no longer just waits but checks whether the change went through, and one
  // more second has to bring the dialog.
  await page.clock.runFor(60_000)
  await expect(app.mask).toHaveText('正在核对是否成功...')
  await page.clock.runFor(1000)
  await expect(app.dialog).toContainText('没有收到平台的回复')
  await expect(app.mask).toBeHidden()
})

test('an upload that fails ends in its text, and lifts its mask', async ({ app, platform, context }) => {
  const picture = { name: 'me.png', mimeType: 'image/png', buffer: readFileSync('public/static/icon.png') }
  const upload = async (text: string) => {
    await app.capture(picture, () => app.shown.getByText('头像', { exact: true }).click())
    await expect(app.toast(text)).toHaveText(text)
    await expect(app.mask).toBeHidden()
  }
  await app.logIn(undefined, 'pages/my/Individuals')
  // The third row reports success but has an empty link, and still counts as a failure. For 400
  // the `msg` 参数有误 is not shown here, other than in the password form.
  for (const [answer, text] of [
    [() => Response.json({ success: false, msg: '文件过大' }), '文件过大'],
    [() => Response.json({ success: false }), '服务器异常请稍后再试！'],
    [() => Response.json({ success: true, msg: '操作成功', data: { link: '' } }), '服务器异常请稍后再试！'],
    [() => status(400, '参数有误'), '未知错误请稍后重试'],
    [html, '服务器异常请稍后再试！'],
  ] as const) {
    platform.once('blade-resource/oss/endpoint/put-file', answer)
    await upload(text)
  }
  await context.setOffline(true)
  await upload('服务器异常请稍后再试。')
  // Five answers and one lost connection have failed by now, and none may have gone on to change
  // the user's record.
  expect(platform.sent('blade-user/update-info')).toHaveLength(0)
})

test('a question that is asked again does not wait behind the one that hangs', async ({
  app,
  platform,
  page,
}) => {
  const list = 'blade-flow/work/done-list'
  await app.logIn()
  platform.hold(list)
  await app.open('pages/task/donetasklist')
  await expect.poll(() => platform.sent(list)).toHaveLength(1)
  await page.goBack()
  await app.open('pages/task/donetasklist')
  await expect.poll(() => platform.sent(list)).toHaveLength(2)
})

/** Logs in and waits until the to-do tab has all its answers: none of them is there to meet the ended session. */
async function logInAndWait(app: App) {
  await app.logIn()
  // A badge appears once its count has arrived, so with three of them up the requests behind them
  // are done.
  for (const tab of ['待办任务', '应用', '我的'])
    await expect(app.tab(tab).locator('.van-badge')).toBeVisible()
}

test('a session that ends in the middle of some work goes on after the login', async ({
  app,
  page,
  platform,
}) => {
  await page.clock.install()
  await logInAndWait(app)
  await app.open('pages/my/changepass')
  platform.expireTokens()
  await changePassword(app, 'Demo@2026')
  await expect(app.toast('登录失效，请重新登录')).toBeVisible()
  await expect(app.on('pages/login/login')).toBeVisible()
  // The phone's back key leads nobody past the login.
  await page.goBack()
  await expect(app.on('pages/login/login')).toBeVisible()
  await app.enter()
  await expect(app.shown.getByPlaceholder('原密码')).toHaveValue('Demo@2026')
  await app.stopClock()
  await app.shown.getByRole('button', { name: '确定' }).click()
  await expect(app.toast('修改密码成功,请重新登录')).toBeVisible()
  // A second tap neither sends it again nor hides that it went well.
  await app.shown.getByRole('button', { name: '确定' }).click()
  await expect(app.toast('修改密码成功,请重新登录')).toBeVisible()
  // One was refused for the ended session, one went through after the login; the second tap added
  // none.
  expect(platform.sent(path)).toHaveLength(2)
})

test('a session that ended goes on without a connection, and leaves nothing to another user', async ({
  app,
  platform,
  context,
}) => {
  await logInAndWait(app)
  await app.tab('我的').click()
  await expect(app.shown).toContainText(people.areaManager.account)
  await app.open('pages/my/changepass')
  platform.expireTokens()
  await changePassword(app, 'Demo@2026')
  await expect(app.on('pages/login/login')).toBeVisible()
  await context.setOffline(true)
  await app.shown.getByRole('button', { name: '离线登录' }).click()
  await expect(app.shown.getByPlaceholder('原密码')).toHaveValue('Demo@2026')
  await context.setOffline(false)
  // The offline login brought no new token, so this request meets the ended session again and
  // leads to the login.
  await app.shown.getByRole('button', { name: '确定' }).click()
  // The newcomer's count never arrives, so a badge at 应用 could only be left over from the user
  // before.
  platform.hold('orvex/videoonline/chatroom-listCount')
  await app.enter(people.worker)
  await expect(app.on('pages/task/home')).toBeVisible()
  await expect(app.tab('应用').locator('.van-badge')).toBeHidden()
  await app.tab('我的').click()
  await expect(app.shown).toContainText(people.worker.account)
})

test('three requests that meet an ended session together open one login page, and the user comes back', async ({
  app,
  platform,
}) => {
  await logInAndWait(app)
  await app.openProject(projects[24])
  const warning = app.taskCard('AI智能预警')
  await expect(warning).toBeVisible()
  const before = platform.received.length
  platform.expireTokens()
  // The page of a task asks for its record, its history and the colleagues at once.
  await warning.click()
  await expect(app.toast('登录失效，请重新登录')).toBeVisible()
  await expect(app.page.locator('main[data-route="pages/login/login"]')).toHaveCount(1)
  const refused = platform.received.slice(before).filter(({ headers }) => headers.get('blade-auth'))
  expect(refused).toHaveLength(3)
  await app.enter()
  await expect(app.on('pages/task/projectaiimgreport_handle')).toContainText('预警类型')
  await expect(app.shown).toContainText('林悦 在 [')
})

test('a session that ends behind an open list closes the list, so that the login can be reached', async ({
  app,
  platform,
}) => {
  await logInAndWait(app)
  let end = () => {}
  // The executor runs at once, so `end` is the real `resolve` before anything can call it.
  const ended = new Promise<void>((resolve) => (end = resolve))
  platform.once('orvex/videoonline/chatroom-listCount', () => ended.then(() => Response.json({ code: 401 })))
  await app.tab('我的').click()
  await app.shown.getByLabel('同步项目信息').click()
  await expect(app.picker).toBeVisible()
  // Released only now, so that the refusal arrives while the list covers the page.
  end()
  await expect(app.on('pages/login/login')).toBeVisible()
  await app.enter()
  await expect(app.on('pages/my/home')).toBeVisible()
})
