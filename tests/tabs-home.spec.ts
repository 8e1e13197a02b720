import { expect, people, test } from './app'

test('the dashboard follows its dates and periods', async ({ app, platform }) => {
  const asked = () =>
    platform.sent('project/project/mobileReport').map(({ fields }) => Object.values(fields).join(' '))
  await app.logIn(people.areaManager, 'pages/home/home', '?now=2026-03-05T08:00')
  await expect(app.shown).toContainText('待施工双打卡数量')
  await app.shown.getByRole('button', { name: '本周' }).click()
  await expect(app.shown.getByRole('button', { name: '本周', pressed: true })).toBeVisible()
  await expect(app.mask).toBeHidden()

  // A day in January after today: the period's mark goes, and nothing is asked for.
  await app.shown.getByLabel('结束时间').click()
  const wheels = app.page.locator('.van-picker:visible')
  await wheels.getByText('2025', { exact: true }).click()
  await wheels.getByText('确认').click()
  await expect(app.toast('开始时间不能大于结束时间！')).toBeVisible()
  await expect(app.shown.getByRole('button', { pressed: true })).toHaveCount(0)
  expect(asked()).toEqual(['2026-01-01 2026-03-05 -1', '2026-01-01 2026-03-05 3'])
})

test('a construction unit sees its own figures', async ({ app }) => {
  await app.logIn(people.worker, 'pages/home/home')
  await expect(app.shown.getByRole('heading')).toHaveText(['首页', /施工双打卡/, /施工单位.*91\.2%/])
})

test('the ring chart draws the month that was picked', async ({ app, platform }) => {
  await app.logIn(people.areaManager, 'pages/home/report')
  await expect(app.shown.getByRole('img', { name: '立项20' }).locator('canvas')).toBeVisible()
  await app.shown.getByLabel('统计月份').click()
  const wheel = app.page.locator('.van-picker:visible')
  await wheel.getByText('2026-02').click()
  await wheel.getByText('确认').click()
  await expect(app.shown.getByRole('img', { name: '立项46' })).toBeVisible()
  expect(platform.sent('project/project/projectReport').at(-1)?.fields).toEqual({ yearMonth: '2026-02' })
})
