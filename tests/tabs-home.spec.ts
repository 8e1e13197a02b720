import { expect, people, test } from './app'

test('the dashboard follows its dates and periods', async ({ app, platform }) => {
  const asked = () =>
    platform.sent('project/project/mobileReport').map(({ fields }) => Object.values(fields).join(' '))
  await app.logIn(people.areaManager, 'pages/home/home', '?now=2026-03-05T08:00')
  await expect(app.shown).toContainText('待施工双打卡数量')
  await app.shown.getByRole('button', { name: '本周' }).click()
  await expect(app.shown.getByRole('button', { name: '本周', pressed: true })).toBeVisible()
  await expect(app.mask).toBeHidden()

  // An end before the start: the period's mark goes, and nothing is asked for.
  await app.pick('结束时间:', '2025')
  await expect(app.toast('开始时间不能大于结束时间！')).toBeVisible()
  await expect(app.shown.getByRole('button', { pressed: true })).toHaveCount(0)
  expect(asked()).toEqual(['2026-01-01 2026-03-05 -1', '2026-01-01 2026-03-05 3'])
})

test('a construction unit sees its own figures', async ({ app }) => {
  await app.logIn(people.worker, 'pages/home/home')
  await expect(app.shown.getByRole('heading')).toHaveText(['首页', /施工双打卡/, /施工单位.*91\.2%/])
})

test('the ring chart draws the month that was picked', async ({ app, platform }) => {
  platform.once('project/project/projectReport', () => new Response('', { status: 500 }))
  await app.logIn(people.areaManager, 'pages/home/report')
  await app.shown.getByRole('button', { name: '点击重试' }).click()
  const ring = app.shown.getByRole('img', { name: '立项20' })
  await ring.click({ position: { x: 250, y: 115 } })
  await expect(ring).toContainText('立项:20')
  await app.tap('立项')
  await expect(ring).not.toContainText('立项')
  await app.pick('统计月份', '2026-02')
  await expect(app.shown.getByRole('img', { name: '立项46' })).toBeVisible()
  expect(platform.sent('project/project/projectReport').at(-1)?.fields).toEqual({ yearMonth: '2026-02' })
})
