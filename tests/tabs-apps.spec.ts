import { meetingCounts } from '../server/blocks/meetings/counts'
import { expect, people, test } from './app'

const forEverybody = ['照相采集', '视频采集', '人脸效验', '上站路线详述', '分部验收']

for (const [person, some, none] of [
  [
    people.worker,
    ['(建设)每日作业填报', '施工人员身份人工认证'],
    ['安全质量检查记录', '视频查勘', '待办任务(飞)'],
  ],
  [people.supervisor, ['安全质量检查记录', '维护改造旁站', '施工人员身份人工认证'], ['待办任务(飞)']],
  [people.designer, ['视频查勘'], ['人脸采集', '(建设)每日作业填报', '完工验收']],
  [people.surveyor, ['视频查勘'], ['人脸采集', '(建设)每日作业填报', '完工验收']],
  [people.areaManager, ['(维护)内部验收', '交维验收'], ['待办任务(飞)', '单站检查']],
  [people.safetySpecialist, ['待办任务(飞)', '单站检查', '远程检查', '认可结果'], []],
] as const) {
  test(`the menu of ${person.roleName} has the functions of this party`, async ({ app }) => {
    await app.logIn(person, 'pages/apps/home')
    for (const text of [...forEverybody, ...some]) {
      await expect(app.shown.getByRole('button', { name: text })).toBeVisible()
    }
    for (const text of none) await expect(app.shown.getByRole('button', { name: text })).toHaveCount(0)
  })
}

test('one set of counts stands on the entries and, added up, on the tab', async ({ app, platform }) => {
  const counts = platform.state(meetingCounts)
  for (const name of Object.keys(counts) as (keyof typeof counts)[]) counts[name] = 0
  Object.assign(counts, { videoCountOne: 150, jsVideoCountEight: 1 })
  await app.logIn(people.safetySpecialist, 'pages/apps/home')
  const badge = (text: string) => app.shown.getByRole('button', { name: text }).locator('.van-badge')
  await expect(badge('视频查勘')).toHaveText('150')
  await expect(badge('(建设)现场作业打卡')).toHaveText('1')
  await expect(badge('隐蔽工程验收')).toHaveCount(0)
  await expect(badge('单站检查')).toHaveText('')
  await expect(app.tab('应用')).toContainText('99+')
  counts.videoCountOne = 98
  await app.tab('我的').click()
  await app.tab('应用').click()
  await expect(badge('视频查勘')).toHaveText('98')
  await expect(app.tab('应用')).toContainText('99')
  await expect(app.tab('应用')).not.toContainText('+')
})

test('who works offline is not kept waiting by a server that does not answer', async ({ app, page }) => {
  await app.logIn(people.worker)
  await page.route('**/api/**', () => undefined)
  await app.startOffline()
  for (const tab of ['首页', '待办任务', '我的', '应用']) await app.tab(tab).click()
  await app.shown.getByRole('button', { name: '照相采集' }).click()
  await expect(app.on('pages/apps/photolist')).toBeVisible()
})

test('an entry tells the opened page what to show', async ({ app, page }) => {
  await app.logIn(people.areaManager, 'pages/apps/home')
  for (const [text, route, type, checkType] of [
    ['(维护)交付验收', 'pages/apps/video', 4, 4],
    ['(维护)内部验收', 'pages/apps/whgz/video/video_check_list', 4, 3],
    ['交维验收', 'pages/apps/jsgl/videodimensioncheck/js_video_dimens_list', 10, 10],
    ['安全质量检查记录', 'pages/apps/safeCheck', 10, 10],
  ] as const) {
    await app.shown.getByRole('button', { name: text }).click()
    await expect(app.on(route)).toBeVisible()
    expect([await app.stored('type'), await app.stored('checkType')]).toEqual([type, checkType])
    await page.goBack()
  }
  await expect(app.on('pages/apps/safeCheckList')).toBeVisible()
  expect(await app.stored('safeCheckAdd')).toBe(false)
})

test('a menu that did not arrive can be asked for again', async ({ app, platform }) => {
  platform.once('blade-system/appmenu/buttons', () => new Response('', { status: 500 }))
  await app.logIn(people.worker, 'pages/apps/home')
  await expect(app.shown.locator('.menu-entry')).toHaveText([/人脸效验/, /上站路线详述/, /分部验收/])
  await app.shown.getByRole('button', { name: '点击重试' }).click()
  await expect(app.shown.getByRole('button', { name: '(建设)每日作业填报' })).toBeVisible()
  await expect(app.shown.getByText('加载失败')).toBeHidden()
})
