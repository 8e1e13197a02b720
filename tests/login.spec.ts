/*
 * Drives login in a real browser and checks both ends of it: what reaches the token address, and
 * what the device stores or shows afterwards. The `app` fixture operates the pages, while
 * `platform` counts the requests that arrived and can replace an answer or expire the tokens.
 * Later tests vary one condition each: a hand-over through the address, storage that is full or
 * inconsistent, an old browser, no connection. Offline logins depend on what an earlier online
 * login has left behind, so those tests log in first.
 */
import { version } from '../server/features/session/login'
import { demoPassword, expect, people, test } from './app'

/**
 * Stands in the form body where the typed password would be. The storage test searches for it as
 * well, since whoever reads it could send it in place of the password.
 */
const digest = '793239beed23cff0a99388438be89eae'

test('a login sends the form body of the platform and lands on the to-do tab', async ({ app, platform }) => {
  await app.logIn(people.worker)
  const [sent] = platform.sent('blade-auth/oauth/token')
  expect(sent.text).toBe(
    `isUserCode=1&username=sgytchenyu&password=${digest}&grant_type=password&scope=all&captcha=`,
  )
  expect(sent.headers.get('authorization')).toBe('Basic b3J2ZXg6b3J2ZXhfc2VjcmV0')
  expect(sent.headers.get('blade-auth')).toBeNull()
  expect(await app.stored('role_name')).toBe('施工管理员')
  expect(await app.stored('role_yname')).toBe('constadmin')
})

test('a refused login says why and keeps what was typed', async ({ app }) => {
  await app.start()
  await app.enter(people.worker, 'Wrong@2026')
  await expect(app.toast('用户名或密码错误')).toBeVisible()
  const password = app.shown.getByPlaceholder('请输入密码')
  await expect(password).toHaveValue('Wrong@2026')
  // The first message has to vanish before Enter is pressed, or the next check could pass on the
  // old message without a second refusal.
  await expect(app.toast('用户名或密码错误')).toBeHidden()
  await password.press('Enter')
  await expect(app.toast('用户名或密码错误')).toBeVisible()
  expect(await app.stored('username')).toBeNull()
})

test('every start shows the login page, and an address opens after the login only', async ({ app, page }) => {
  await app.logIn()
  await app.start('', 'pages/my/changepass')
  await expect(app.shown.getByPlaceholder('请输入用户')).toHaveValue(people.areaManager.account)
  await expect(app.shown.getByPlaceholder('请输入密码')).toHaveValue(demoPassword)
  await app.shown.getByRole('button', { name: '登录', exact: true }).click()
  await expect(app.on('pages/my/changepass')).toBeVisible()
  // Going back leads to the home page and not to the login, so the requested page was opened on
  // top of home.
  await page.goBack()
  await expect(app.on('pages/task/home')).toBeVisible()
})

test('the remembered password is not readable on the device', async ({ app, page }) => {
  await app.logIn()
  // Gathers everything in localStorage and IndexedDB into one text, so that the three checks below
  // can simply search it.
  const kept = await page.evaluate(async () => {
    const texts = Object.values({ ...localStorage })
    // Without a version number this opens the database as it stands. The login must have created
    // the `secrets` store already, since a transaction on a missing store throws.
    const open = indexedDB.open('secure')
    const store = await new Promise<IDBObjectStore>((resolve) => {
      open.onsuccess = () => resolve(open.result.transaction('secrets').objectStore('secrets'))
    })
    const all = store.getAll()
    await new Promise((resolve) => (all.onsuccess = resolve))
    for (const value of all.result as unknown[]) {
      // A key object can't be read as text, so only whether it may be exported is noted. Other
      // records have their bytes decoded, and bytes that are not valid UTF-8 become replacement
      // characters instead of an error.
      if (value instanceof CryptoKey) texts.push(`exportable ${value.extractable}`)
      else texts.push(new TextDecoder().decode((value as { text: ArrayBuffer }).text))
    }
    return texts.join('\n')
  })
  expect(kept).toContain('exportable false')
  expect(kept).not.toContain(demoPassword)
  expect(kept).not.toContain(digest)
})

test('on Android another version on the server is offered, and no login passes before', async ({
  app,
  platform,
}) => {
  await app.start('?platform=android&version=1.9.8')
  await expect(app.dialog).toContainText('1.修复已知问题')
  await app.dialog.getByRole('button', { name: '暂不更新' }).click()
  await app.enter()
  await expect(app.toast(`最新版本APP(${version}),当前手机版本为(1.9.8),请更新后版本后登录。`)).toBeVisible()
  // No request at all shows that the app itself stops the login, before any credentials leave the
  // phone.
  expect(platform.sent('blade-auth/oauth/token')).toHaveLength(0)
})

test('a login that another app hands over needs no tap, and holds until its user logs out', async ({
  page,
  url,
  app,
  platform,
}) => {
  const handedOver = { username: people.worker.account, password: demoPassword, code: '', isUserCode: 1 }
  await page.goto(`${url}/#arguments=${encodeURIComponent(JSON.stringify(handedOver))}`)
  await expect(app.on('pages/task/home')).toBeVisible()
  // The address carried the password, so it has to disappear from there once it is read.
  expect(page.url()).not.toContain('arguments')
  await app.tab('我的').click()
  await app.shown.getByRole('button', { name: '退出账号' }).click()
  await app.dialog.getByRole('button', { name: '确定' }).click()
  await expect(app.shown.getByPlaceholder('请输入用户')).toHaveValue(people.worker.account)
  // Still one request after the logout: the login that was handed over has not been used a second
  // time.
  expect(platform.sent('blade-auth/oauth/token')).toHaveLength(1)
})

test('a login that is handed to the running app counts too, and its password reaches no output', async ({
  app,
  page,
  url,
}) => {
  const written: string[] = []
  page.on('console', (message) => written.push(message.text()))
  const handOver = async ({ account }: { account: string }) => {
    const text = JSON.stringify({ username: account, password: demoPassword, code: '', isUserCode: 1 })
    await page.goto(`${url}/#arguments=${encodeURIComponent(text)}`)
    await expect.poll(() => app.stored('username')).toBe(account)
    await expect(app.on('pages/task/home')).toBeVisible()
    expect(page.url()).not.toContain('arguments')
  }
  await app.start()
  await handOver(people.worker)
  await app.open('pages/my/changepass')
  await handOver(people.supervisor)
  await app.open('pages/my/help')
  // The second hand-over arrived while the first user's password page was open. Going back must
  // reach home and not that page.
  await page.goBack()
  await expect(app.on('pages/task/home')).toBeVisible()
  expect(written.join()).not.toContain('Demo')
})

test('an answer that names no version keeps nobody out', async ({ app, platform }) => {
  // Covers a missing value, an empty object, a text, a number, and the current version with a
  // number as its notes. Each round queues one such answer and then needs a complete login.
  for (const data of [null, {}, '', -1, { version, updateContent: -1 }]) {
    platform.once('api/appversion/updateapp', () => Response.json({ code: 200, data }))
    await app.logIn(people.worker, '', '?platform=android')
  }
})

test('a phone without any room left lets its user in, and offers nobody the password of the one before', async ({
  app,
  page,
}) => {
  await app.logIn(people.worker)
  // The script applies to documents loaded from here on, so the first login was still stored
  // normally and only the later one finds no room.
  await page.addInitScript(() => {
    IDBObjectStore.prototype.put = () => {
      throw new DOMException('full', 'QuotaExceededError')
    }
  })
  await app.logIn()
  await app.start()
  // Both users have the same password here. A check against what the first one left behind would
  // therefore succeed, and the refusal proves that it isn't used.
  await app.shown.getByPlaceholder('请输入密码').fill(demoPassword)
  await app.shown.getByRole('button', { name: '离线登录' }).click()
  await expect(app.toast('至少联网登录->我的->同步项目一次！')).toBeVisible()
})

test('nobody works under another name, also when the phone has lost who logged in last', async ({
  app,
  page,
}) => {
  await app.logIn(people.worker)
  const stored = await page.evaluate(() => ({ ...localStorage }))
  await app.logIn()
  // Waits until the second login has written its name, or that write could land on top of the
  // restored storage.
  await expect.poll(() => app.stored('username')).toBe(people.areaManager.account)
  // Only localStorage goes back to the first user. IndexedDB keeps what the second login left, so
  // the two stores now disagree about who was last.
  await page.evaluate((former) => {
    localStorage.clear()
    Object.assign(localStorage, former)
  }, stored)
  await app.start()
  await expect(app.shown.getByPlaceholder('请输入用户')).toHaveValue(people.worker.account)
  await app.shown.getByPlaceholder('请输入密码').fill(demoPassword)
  await app.shown.getByRole('button', { name: '离线登录' }).click()
  await expect(app.toast('至少联网登录->我的->同步项目一次！')).toBeVisible()
})

test('an ended session leaves the ways to capture to who works offline', async ({ app, platform }) => {
  await app.logIn()
  platform.expireTokens()
  await app.startOffline()
  await expect(app.toast('登录失效，请重新登录')).toBeVisible()
  await app.shown.getByRole('button', { name: '照相采集' }).click()
  await expect(app.on('pages/apps/photolist')).toBeVisible()
})

test('a browser that is too old is told so, and not left on the splash', async ({ page, url }) => {
  await page.addInitScript(() => Reflect.deleteProperty(RegExp.prototype, 'hasIndices'))
  await page.goto(url)
  await expect(page.getByRole('alert')).toContainText('浏览器版本过低')
  await expect(page.locator('#splash, main')).toHaveCount(0)
})

test.describe('without a connection', () => {
  test.use({ serviceWorkers: 'allow' })

  test('the app opens, lets its last user in and shows pages that were never opened', async ({
    app,
    page,
    context,
  }) => {
    await app.start()
    await app.enter()
    await expect(app.on('pages/task/home')).toBeVisible()
    // Resolves once a service worker is active. Cut off any earlier, the next start might find
    // nothing to load from.
    await page.evaluate(() => navigator.serviceWorker.ready)
    await context.setOffline(true)
    await app.start()
    // A wrong password comes first, to show that the offline login really compares it.
    await app.shown.getByPlaceholder('请输入密码').fill('Other@2026')
    await app.shown.getByRole('button', { name: '离线登录' }).click()
    await expect(app.toast('至少联网登录->我的->同步项目一次！')).toBeVisible()
    await app.shown.getByPlaceholder('请输入密码').fill(demoPassword)
    await app.shown.getByRole('button', { name: '离线登录' }).click()
    await expect(app.on('pages/apps/home')).toBeVisible()
    expect(await app.stored('offState')).toBe(true)
    await app.open('pages/my/changepass')
    await expect(app.shown.getByLabel('原密码')).toBeVisible()
  })
})
