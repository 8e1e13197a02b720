import type { Locator } from '@playwright/test'
import { createMeeting } from '../server/blocks/meetings/meetings'
import { projects } from '../server/blocks/projects/projects'
import { expect, people, test, type App } from './app'

const complete = 'blade-flow/work/complete-task'

test('the back key on the notice before an approval approves nothing', async ({ app, page, platform }) => {
  await app.openTask(people.designer, projects[23], '地勘报告')
  await app.shown.getByLabel('处理意见').fill('可以')
  await app.tap('同意')
  await expect(app.dialog.getByRole('button')).toHaveText(['确定'])
  await page.goBack()
  await expect(app.dialog).toBeHidden()

  await app.shown.getByLabel('处理意见').fill('同意报告')
  await app.shown.getByRole('button', { name: '同意' }).evaluate((button: HTMLElement) => {
    button.click()
    button.click()
  })
  await app.confirm('视频查勘功能继续处理')
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
  await expect(app.dialog).toBeHidden()
  expect(platform.sent(complete).map(({ body }) => body)).toMatchObject([{ comment: '同意报告' }])
})

test('no meeting is skipped by "取消", the back key or a double tap', async ({ app, page, platform }) => {
  await app.logIn(people.areaManager, 'pages/apps/home')
  await app.shown.getByRole('button', { name: '视频查勘' }).click()
  await app.card('远程视频会审').click()
  await app.tap('跳过会议')
  await app.confirm('设计图纸传阅报告', '取消')
  await app.tap('跳过会议')
  await expect(app.dialog).toBeVisible()
  await page.goBack()
  await expect(app.dialog).toBeHidden()
  await app.tap('返回')

  // A survey asks twice, and the second "确定" stands where the first stood.
  await app.card('未开始').click()
  await app.tap('跳过会议')
  await app.tapHastily(app.dialog.getByRole('button', { name: '确定' }))
  await expect(app.dialog).toContainText('下一步操作提示')
  await page.goBack()
  await expect(app.dialog).toBeHidden()
  await app.tap('返回')
  expect(platform.sent('orvex/videoonline/skipVideo')).toEqual([])
})

test('a notice that has to be read stands under the back key, and so does its page', async ({
  app,
  page,
}) => {
  await app.logIn(people.safetySpecialist, 'pages/apps/safeCheck')
  await app.shown.getByPlaceholder('请选择检查项目名称').click()
  await expect(app.dialog).toContainText('请等待项目同步成功！')
  // The second press meets the browser on its way.
  const phone = await page.context().newCDPSession(page)
  const { currentIndex, entries } = await phone.send('Page.getNavigationHistory')
  const goBack = (steps: number) =>
    phone.send('Page.navigateToHistoryEntry', { entryId: entries[currentIndex - steps].id })
  await Promise.all([goBack(1), goBack(2)])
  await app.confirm('请等待项目同步成功！')
  await expect(app.on('pages/apps/safeCheck')).toBeVisible()
  await page.goBack()
  await expect(app.on('pages/task/home')).toBeVisible()
})

test('a double tap removes one row, and one with entries only after a question', async ({ app }) => {
  const names = app.shown.getByLabel('材料名称')
  const remove = app.shown.getByRole('group', { name: '第2行材料' }).getByRole('button', { name: '删除' })
  await app.openTask(people.supervisor, projects[0], '材料到场检验')
  await app.tapHastily(app.shown.getByRole('button', { name: '添加材料' }))
  await expect(names).toHaveCount(2)
  for (let count = 2; count < 4; count++) await app.tap('添加材料')
  await names.nth(3).fill('螺栓')
  await app.tapHastily(remove)
  await expect(names).toHaveCount(3)
  await remove.click()
  await expect(names).toHaveCount(2)
  await app.tapHastily(remove)
  await app.confirm('确定要删除第2行材料吗？', '取消')
  await expect(names.nth(1)).toHaveValue('螺栓')
  await remove.click()
  await app.confirm('确定要删除第2行材料吗？')
  await expect(names).toHaveCount(1)
})

test('a double tap opens a page or a form, and meets nothing on it', async ({ app, platform }) => {
  /** Opens what is to come, puts it away by this button, and lets its opener stand where that was. */
  const standWhere = async (opener: Locator, button: Locator, leave: () => Promise<void>) => {
    await opener.click()
    const { x, y, width, height } = (await button.boundingBox())!
    await leave()
    await opener.evaluate(
      (element, place) => {
        element.closest('header')?.style.setProperty('z-index', '0')
        Object.assign(element.style, { position: 'fixed', zIndex: 1, ...place })
      },
      { left: `${x}px`, top: `${y}px`, width: `${width}px`, height: `${height}px` },
    )
  }
  // A tap on "结束会议" would bring up a question.
  await app.logIn(people.areaManager, 'pages/apps/whgz/video/video_check_list')
  const [card, close] = [app.card('会议中'), app.shown.getByRole('button', { name: '结束会议' })]
  await standWhere(card, close, () => app.tap('返回'))
  await app.tapHastily(card)
  await expect(close).toBeVisible()
  await app.tap('进入会议')

  const [open, away] = ['操作', '收起'].map((name) => app.shown.getByRole('button', { name }))
  await standWhere(open, away, () => away.click())
  await app.tapHastily(open)
  await expect(away).toBeVisible()
  expect(platform.sent('wh/orvex/videoonline/closeVideo')).toEqual([])
})

test('rows that come in the place of a failure take no second tap, and can be scrolled at once', async ({
  app,
  page,
  platform,
}) => {
  const called = { projectId: projects[5].id, createUser: people.areaManager.id }
  for (let count = 0; count < 60; count++) createMeeting(platform, { ...called, checkType: '5' })
  await app.logIn(people.areaManager, 'pages/apps/video_remote')
  const rows = app.shown.getByRole('article')
  await expect(rows).toHaveCount(20)
  platform.once('orvex/videoonline/chatroom-list', () => new Response('', { status: 500 }))
  await rows.last().scrollIntoViewIfNeeded()
  const retry = app.shown.getByRole('button', { name: '点击重试' })
  await retry.click({ trial: true })
  const { x, y } = (await retry.boundingBox())!
  const met = page.waitForFunction(
    ([left, top]) =>
      document.querySelectorAll('main:not([style*="none"]) article').length > 20 &&
      (document.elementFromPoint(left, top)?.closest('article') ? 'a row' : 'nothing'),
    [x + 10, y + 10],
  )
  await retry.click()
  const first = await met
  const before = await app.shown.evaluate(({ scrollTop }) => scrollTop)
  await flick(app)
  expect(await first.jsonValue()).toBe('nothing')
  await expect.poll(() => app.shown.evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(before)
})

/** Moves what is shown up, as a finger does. */
async function flick({ page }: App) {
  const phone = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    phone.send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', { x: 200, y: 600 })
  for (let y = 580; y > 300; y -= 40) await touch('touchMove', { x: 200, y })
  await touch('touchEnd')
}
