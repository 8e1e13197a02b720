/*
 * Moves a phone between the office and a site while pages stay open, and checks that photos,
 * sign-ins, side-stations and pourings go by the place that holds when they are used. `app.phone`
 * sets the place, its accuracy, whether one can be found and whether the phone sleeps. After
 * `sleep` the phone has no position until a test sets `finds: true`, and several tests then wait
 * for the distance answer before they act. Records on the server are changed before the page that
 * reads them is opened.
 */
import { projects } from '../server/blocks/projects/projects'
import { pouringsOf } from '../server/features/pouring/pourings'
import { signinsOf } from '../server/features/sign-ins/signins'
import { workflow } from '../server/machinery/workflow'
import { expect, people, test, type App } from './app'
import { photo } from './files'

/** A day in the field: pages are opened in one place, and used in another. */

const office = { latitude: 30, longitude: 110 }
const distance = 'project/project/getDistance'

/**
 * Projects hold their coordinates as text, while the phone is given numbers.
 */
const siteOf = ({ latitude, longitude }: { latitude: string; longitude: string }) => ({
  latitude: Number(latitude),
  longitude: Number(longitude),
})

/** The phone sleeps meanwhile, and has yet to find its new place when the page shows again. */
async function sleep(app: App, minutes: number, place = {}): Promise<void> {
  await app.phone({ ...place, sleeps: true, finds: false })
  // Reads the page's own clock, so several sleeps add up. Setting the system time fires no timers,
  // which resembles a phone that was off: the page finds the time changed when it wakes.
  const present = await app.page.evaluate(() => Date.now())
  await app.page.clock.setSystemTime(present + minutes * 60_000)
  await app.phone({ sleeps: false })
}

test('a survey that was opened in the office has its camera on site', async ({ app, platform }) => {
  const group = app.shown.getByRole('region', { name: '周围环境照片' })
  const openCamera = async () => {
    await app.tap('添加照片', group)
    await app.tap('相机', app.page.locator('.van-action-sheet').last())
  }
  await app.start()
  await app.phone(office)
  await app.openTask(people.surveyor, projects[21], '地勘报告')
  await app.tap('分配')
  // Only the task that comes next can be missed.
  await app.taskCard('地勘错过申请').getByRole('button').first().click()
  await expect.poll(() => platform.sent(distance)).toHaveLength(2)
  await openCamera()
  await expect(app.toast('偏离站点只能选择相册中的照片')).toBeVisible()

  await sleep(app, 60, siteOf(projects[21]))
  // After an hour the office position no longer counts, so the answer is that the place is being
  // checked, not that the user is off site.
  await openCamera()
  await expect(app.toast('正在校验位置')).toBeVisible()
  // Listening starts before the position is found, since the answer may come at once.
  const measured = app.page.waitForResponse(/getDistance/)
  await app.phone({ finds: true })
  await measured
  await app.capture(photo(), openCamera)
  await expect(group).toContainText('1/4')
})

test('a sign-in that was opened in the office is made on site, and says that it searches until then', async ({
  app,
  platform,
}) => {
  const exit = signinsOf(platform).find(({ line, workType }) => line === 'js' && workType === '2')!
  Object.assign(exit, { faceResults: '1', constructionType: '3' })
  platform.on('GET', 'system/punchlist/jsqdlist', () => [])
  await app.logIn(people.worker)
  await app.phone(office)
  await app.open('pages/apps/jsgl/signin_in_list')
  await app.shown
    .locator('.list-card', { hasText: exit.projectNum })
    .filter({ hasText: `打卡类型：${exit.workTypeName}` })
    .click()
  await app.answer('打卡方式：', '在线')
  await app.confirm('当前偏离项目定位范围内')
  await app.tap('提交资料')
  await app.confirm('打卡请在项目定位范围内进行打卡！')
  const refusal = app.shown.getByText('打卡请在项目定位范围内进行打卡！')
  await expect(refusal).toBeVisible()

  await sleep(app, 60, { latitude: 26.1, longitude: 104.2 })
  // Switching to 离线 and back chooses 在线 afresh. With no position yet, that must bring neither a
  // dialog nor a verdict from the old place.
  await app.answer('打卡方式：', '离线')
  await app.answer('打卡方式：', '在线')
  await app.refused('提交资料', '尚未')
  await expect(app.dialog).toBeHidden()
  const measured = app.page.waitForResponse(/getDistance/)
  await app.phone({ finds: true })
  await measured
  await expect(refusal).toBeHidden()
  // It gets as far as the platform, which misses the entry.
  await app.refused('提交资料', '请先完成进场打卡')
})

test('a side-station begins when the app says so, and where its supervisor is by then', async ({ app }) => {
  const timer = app.shown.getByRole('timer')
  await app.start()
  await app.phone({ finds: false })
  await app.openTask(people.supervisor, projects[0], '基础旁站')
  // A receiver that has been off for long may need a minute: that closes nothing.
  await sleep(app, 1)
  await expect(app.shown).toContainText('正在校验位置')
  await app.phone({ finds: true })
  await expect(app.dialog).toContainText('旁站已开始计时')
  // The 90 minutes pass while the dialog is still open, and the timer then reads 01:30. It counts
  // from the announcement, not from the tap that closes it.
  await sleep(app, 90)
  await app.confirm('旁站已开始计时')
  await expect(timer).toContainText('01:30:')

  await app.phone({ ...office, finds: true })
  await app.openTask(people.supervisor, projects[10], '监理旁站')
  await expect(app.dialog).toContainText('是否继续旁站')
  await sleep(app, 60, siteOf(projects[10]))
  await app.confirm('是否继续旁站')
  // Here an hour has passed as well, yet the timer stands at zero: it starts only once the
  // position is found and the arrival confirmed.
  await expect(timer).toHaveText('00:00:00')
  await app.phone({ finds: true })
  await app.confirm('您已到达实际旁站点位限定距离内')
  await expect(timer).toContainText('00:00:0')
})

test('a side-station takes the better place of its start, and keeps its camera while the phone searches', async ({
  app,
  platform,
}) => {
  const { process } = workflow(platform)
    .open(people.supervisor.id)
    .find(({ process }) => process.flow.key === 'SupervisorReport')!
  Object.assign(process.record, { standType: '5', standDesc: '更换抱杆' })
  const site = siteOf(process.project)
  await app.start()
  // 0.03 degrees of latitude is a little over 3 km, so the first position is coarse. The second,
  // accurate to 10 m, is the one that must be reported, although its distance answer gets lost.
  await app.phone({ ...site, latitude: site.latitude + 0.03, accuracy: 3000 })
  await app.openTask(people.supervisor, process.project, '监理旁站')
  await app.confirm('您已到达实际旁站点位限定距离内')
  await app.lose(distance)
  const lost = app.page.waitForEvent('requestfailed')
  await app.phone({ ...site, accuracy: 10 })
  await lost

  await sleep(app, 30)
  await app.photograph('改造完工后照片:')
  await app.phone({ finds: true })
  await expect(app.shown).not.toContainText('校验位置')
  await app.refused('处理', '操作成功')
  const { variables } = platform.sent('blade-flow/work/complete-task')[0].body as { variables: object }
  const { latitude, longitude } = platform.sent(distance)[1].fields
  // The place must match the second distance request. closeTo(0.5, 0) allows a difference of less
  // than 0.5, so any value between 0 and 1 passes. The 30 comes from the minutes slept.
  expect(variables).toMatchObject({
    ...siteOf({ latitude, longitude }),
    outdis: 1,
    deviate: expect.closeTo(0.5, 0),
    standTime: 30,
  })
})

test('a pouring that is loaded anew for want of an answer says where its user is now', async ({
  app,
  platform,
}) => {
  const save = 'again/whagainplacing/temp_submit'
  const list = 'pages/task/wh/wh_isagainPlacing_list'
  const pouring = pouringsOf(platform).find(({ projectId }) => projectId === projects[4].id)!
  // The stored pouring carries the office position. The saved latitude must be within 0.05 of
  // 26.1, so sending the stored 30 would fail.
  Object.assign(pouring, { ...office, collectTime: '2026-01-01 08:00:00' })
  const card = app.shown.locator('.list-card', { hasText: projects[4].projectCode })
  await app.logIn(people.worker, list)
  await card.click()
  await app.shown.getByLabel('二次浇筑情况说明:').fill('一次浇筑完成')
  await app.lose(save)
  await app.refused('暂存', '服务器异常请稍后再试')
  await app.comeBack(people.worker, list)
  await card.click()
  await app.tap('清除')
  const loaded = app.page.waitForResponse(/whagainplacing\/detail/)
  await app.confirm('确定清除吗')
  // Clearing loads the record anew. The save has to wait until that answer is complete, or it
  // would not test the reloaded form.
  await (await loaded).finished()
  await app.refused('暂存', '暂存成功')
  expect(platform.sent(save)[0].body).toMatchObject({ latitude: expect.closeTo(26.1, 1) })
})
