import type { Locator } from '@playwright/test'
import { projects } from '../server/blocks/projects/projects'
import { refuse, type Platform } from '../server/machinery/platform'
import { workflow } from '../server/machinery/workflow'
import { expect, people, test, type App } from './app'
import { photo, video } from './files'

const { supervisor, chiefSupervisor, surveyor, worker } = people
/** The tests' phone stands at this site. */
const [site] = projects
const completion = 'blade-flow/work/complete-task'
const distance = 'project/project/getDistance'
const arrived = '您已到达实际旁站点位限定距离内'
const running = '本次旁站已于 05-13 23:30 开始计时'
const ids = { taskId: expect.any(String), processInstanceId: expect.any(String) }
const upload = expect.stringContaining('/upload/')
const broken = () => new Response('', { status: 500 })

const groupOf = (app: App, label: string) => app.shown.getByRole('region', { name: label })
const stopwatch = (app: App) => app.shown.getByRole('timer')
const description = (app: App) => app.shown.getByPlaceholder('请输入旁站关键部分、关键工序施工情况')
const lastBody = (platform: Platform, path = completion) => platform.sent(path).at(-1)?.body

async function add(app: App, group: Locator, source?: string) {
  await group.getByRole('button', { name: /^添加/ }).click()
  if (source) await app.page.getByRole('button', { name: source, exact: true }).click()
}

async function takePhoto(app: App, label: string) {
  await app.capture(photo(), () => add(app, groupOf(app, label), '相机'))
  await expect(groupOf(app, label)).toContainText('1/4')
}

async function openTask(app: App, kind: string, project = site) {
  await app.openProject(project)
  await app.taskCard(kind).click()
}

async function openFinished(app: App, kind: string, project = site) {
  await app.open('pages/task/donetasklist')
  await app.taskCard(kind).filter({ hasText: project.name }).first().click()
}

test('a plan notice gets its way and its day, which the supervisor moves', async ({ app, platform }) => {
  test.slow()
  const clock = '?now=2026-05-11T09:00'
  await app.logIn(worker, '', clock)
  await openTask(app, '旁站计划通知')
  await app.shown.getByPlaceholder('请输入到站详细路线').fill('过石桥后左转')
  await app.shown.getByPlaceholder('请输入施工班组长电话').fill('13800138000')
  await app.tap('处理')
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
  const named = { projectId: site.id, supervision: `taskUser_${supervisor.id}` }
  expect(lastBody(platform)).toEqual({
    ...ids,
    flag: 'ok',
    variables: { ...named, route: '过石桥后左转', supervisionTel: '13800138000', palnTime: '2026-05-13' },
  })

  await app.logIn(supervisor, '', clock)
  await openTask(app, '旁站计划通知')
  await expect(app.shown).toContainText('过石桥后左转')
  await expect(app.shown.getByPlaceholder('请输入到站详细路线')).toHaveCount(0)
  await app.pick('计划旁站时间', '2026', '05', '15')
  await app.tap('处理')
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
  expect(lastBody(platform)).toEqual({ ...ids, flag: 'ok', variables: { ...named, palnTime: '2026-05-15' } })
  await openFinished(app, '旁站计划通知')
  await expect(app.on('pages/task/standapply_handle_detail')).toContainText('2026-05-15')
})

test('an overdue notice can always have its own day again, and no other that has passed', async ({
  app,
  platform,
}) => {
  const { process } = workflow(platform)
    .open(worker.id)
    .find(({ process }) => process.flow.key === 'StandApply')!
  process.record.palnTime = '2026-05-02'
  await app.logIn(worker, '', '?now=2026-05-03T09:00')
  await openTask(app, '旁站计划通知')
  await app.pick('计划旁站时间', '2026', '05', '04')
  await app.confirm('只能选择原计划日期2026-05-02，或2026-05-05及之后的日期')
  await app.pick('计划旁站时间', '2026', '05', '02')
  await expect(app.shown.getByLabel('计划旁站时间')).toHaveValue('2026-05-02')
})

test('a pour is timed for 61 minutes, reviewed by the chief, and read again', async ({
  app,
  page,
  platform,
}) => {
  test.slow()
  await page.clock.setFixedTime('2026-05-13T09:00:00+08:00')
  await app.logIn(supervisor)
  await openTask(app, '基础旁站')
  await app.confirm(arrived)
  const { fields: checked } = platform.sent(distance)[0]
  expect(checked.projectId).toBe(site.id)
  await description(app).fill('分三层浇筑')
  await takePhoto(app, '主要受力构配件')
  await takePhoto(app, '地基基础土质照片')
  expect(platform.sent('blade-resource/oss/endpoint/put-img-file')[0].fields).toMatchObject({
    ...checked,
    projectName: site.name,
  })
  await app.capture(video(), () => add(app, groupOf(app, '基础浇筑过程视频')))
  await expect(groupOf(app, '基础浇筑过程视频').locator('video')).toBeVisible({ timeout: 30_000 })

  // A report that was not taken leaves the stopwatch running.
  platform.once(completion, broken)
  await app.tap('处理')
  await expect(app.toast('服务器异常请稍后再试')).toBeVisible()
  await page.clock.setFixedTime('2026-05-13T10:01:30+08:00')
  await expect(stopwatch(app)).toHaveText('01:01:30')
  await app.tap('处理')
  await expect(app.dialog).toBeVisible()
  await page.clock.setFixedTime('2026-05-13T10:30:00+08:00')
  await page.waitForTimeout(1100)
  await expect(stopwatch(app)).toHaveText('01:01:30')
  await app.confirm('请联系总监收阅监理旁站-基础旁站任务')
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
  expect(platform.sent(distance)).toHaveLength(1)
  expect(lastBody(platform)).toEqual({
    ...ids,
    flag: 'ok',
    variables: {
      surveyFlag: true,
      projectId: site.id,
      southImg: upload,
      eastImg: upload,
      northImg: upload,
      standDesc: '分三层浇筑',
      starttime: '2026-05-13 09:00:00',
      endtime: '2026-05-13 10:01:30',
      longitude: Number(checked.longitude),
      latitude: Number(checked.latitude),
      standTime: 61,
      deviate: expect.any(Number),
      outdis: 1,
      superScene: supervisor.id,
      superChief: `taskUser_${chiefSupervisor.id}`,
    },
  })

  await app.logIn(chiefSupervisor)
  await openTask(app, '基础旁站')
  await app.answer('是否相符', '否')
  await expect(description(app)).toHaveCount(0)
  await expect(app.shown.getByRole('button', { name: /^(添加|删除)/ })).toHaveCount(0)
  await app.shown.getByPlaceholder('请输入描述内容').fill('局部见回填土')
  await app.shown.getByPlaceholder('请输入处理回复').fill('已换填')
  await app.shown.getByPlaceholder('请输入批复意见').fill('同意')
  await app.tap('处理')
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
  const review = { agreeFlag: '1', remark: '局部见回填土', deal: '已换填', comment: '同意' }
  expect(lastBody(platform)).toEqual({
    ...ids,
    flag: 'ok',
    variables: { ...review, superScene: supervisor.id, status: 'director_attention' },
  })

  await openFinished(app, '基础旁站')
  for (const text of ['61分钟', '分三层浇筑', '是否相符否', '已换填'])
    await expect(app.shown).toContainText(text)
  await expect(groupOf(app, '基础浇筑过程视频')).toContainText('1/4')
  expect(platform.sent(distance)).toHaveLength(1)
})

test('a running side-station outlasts the app’s end, midnight, a visit from afar and a failed fix', async ({
  app,
  page,
  platform,
}) => {
  test.slow()
  await page.clock.setFixedTime('2026-05-13T23:30:00+08:00')
  await app.logIn(supervisor)
  await openTask(app, '基础旁站')
  await app.confirm(arrived)
  await description(app).fill('夜间浇筑')
  await takePhoto(app, '主要受力构配件')
  await app.capture(video(), () => add(app, groupOf(app, '基础浇筑过程视频')))
  await expect(groupOf(app, '基础浇筑过程视频').locator('video')).toBeVisible({ timeout: 30_000 })

  await page.clock.setFixedTime('2026-05-14T00:10:00+08:00')
  await app.comeBack(supervisor)
  await openTask(app, '基础旁站')
  await app.confirm(running, '继续计时')
  await expect(stopwatch(app)).toHaveText('00:40:00')
  await takePhoto(app, '地基基础土质照片')
  await page.goBack()

  platform.once(distance, () => Response.json({ code: 200, data: { outdis: false, deviate: 12 } }))
  await app.taskCard('基础旁站').click()
  await app.confirm(running, '继续计时')
  await expect.poll(() => platform.sent(distance)).toHaveLength(3)
  await add(app, groupOf(app, '地基基础土质照片'), '相机')
  await expect(app.toast('偏离站点10公里只能选择相册中的照片')).toBeVisible()

  await app.phone({ refused: true })
  await page.clock.setFixedTime('2026-05-14T00:31:00+08:00')
  await app.comeBack(supervisor)
  await openTask(app, '基础旁站')
  await expect(app.toast('请打开定位或授权定位权限')).toBeVisible()
  await app.confirm(running, '继续计时')
  await expect(stopwatch(app)).toHaveText('01:01:00')
  await app.tap('处理')
  await app.confirm('请联系总监收阅')
  expect(lastBody(platform)).toMatchObject({
    variables: {
      standDesc: '夜间浇筑',
      northImg: upload,
      eastImg: upload,
      southImg: upload,
      starttime: '2026-05-13 23:30:00',
      endtime: '2026-05-14 00:31:00',
      standTime: 61,
      outdis: 1,
      latitude: Number(platform.sent(distance)[0].fields.latitude),
    },
  })

  // One that has not begun is of no use without a position.
  await app.logIn(supervisor)
  await openTask(app, '监理旁站', projects[10])
  await expect(app.toast('请打开定位或授权定位权限')).toBeVisible()
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
})

test('who drops the entries of a running side-station keeps its clock, and alone it is no entry', async ({
  app,
  page,
}) => {
  const dropped = app.shown.getByText(/^已恢复/)
  const reopen = async () => {
    await app.comeBack(supervisor)
    await openTask(app, '基础旁站')
    await app.confirm(running, '继续计时')
  }
  await page.clock.setFixedTime('2026-05-13T23:30:00+08:00')
  await app.logIn(supervisor)
  await openTask(app, '基础旁站')
  await app.confirm(arrived)
  await page.clock.setFixedTime('2026-05-13T23:40:00+08:00')
  await reopen()
  await expect(stopwatch(app)).toHaveText('00:10:00')
  await expect(dropped).toBeHidden()
  await description(app).fill('夜间浇筑')
  await reopen()
  await app.tap('清除')
  await app.confirm('确定清除吗')
  await expect(description(app)).toHaveValue('')
  await expect(stopwatch(app)).toHaveText('00:10:00')
  await app.waitASecond()
  await expect(app.dialog).toBeHidden()
  await reopen()
  await expect(dropped).toBeHidden()
})

test('a side-station that was only looked at from afar begins anew on site', async ({
  app,
  page,
  platform,
}) => {
  const offSite = '偏离实际旁站点位，是否继续旁站'
  await page.clock.setFixedTime('2026-05-13T23:30:00+08:00')
  await app.logIn(supervisor)
  for (const button of ['取消', '确定']) {
    platform.once(distance, () => Response.json({ code: 200, data: { outdis: false, deviate: 12 } }))
    await (button === '取消' ? openTask(app, '基础旁站') : app.taskCard('基础旁站').click())
    await app.confirm(offSite, button)
  }
  await description(app).fill('浇筑')
  await page.goBack()

  await page.clock.setFixedTime('2026-05-15T09:00:00+08:00')
  platform.once(distance, () => Response.json({ code: 200, data: { outdis: false, deviate: 12 } }))
  await app.taskCard('基础旁站').click()
  await app.confirm(running, '重新开始')
  // Who then declines the new place still has the running one.
  await app.confirm(offSite, '取消')
  // The page asks as it opens, and again for the new beginning.
  for (let question = 0; question < 2; question++) await app.lose(distance)
  await app.taskCard('基础旁站').click()
  await app.confirm(running, '重新开始')
  // While its new place is not known, nothing goes with the former beginning, also after the app's end.
  await expect(app.toast('服务器异常')).toBeVisible()
  await expect(stopwatch(app)).toHaveText('00:00:00')
  await app.lose(distance)
  await app.tap('处理')
  await expect(app.shown).toContainText('位置校验未完成')
  await app.comeBack(supervisor)
  await openTask(app, '基础旁站')
  await app.confirm(arrived)
  await takePhoto(app, '主要受力构配件')
  await takePhoto(app, '地基基础土质照片')
  await app.capture(video(), () => add(app, groupOf(app, '基础浇筑过程视频')))
  await expect(groupOf(app, '基础浇筑过程视频').locator('video')).toBeVisible({ timeout: 30_000 })
  await page.clock.setFixedTime('2026-05-15T10:00:00+08:00')
  await app.tap('处理')
  await app.confirm('请联系总监收阅')
  expect(lastBody(platform)).toMatchObject({
    variables: { standDesc: '浇筑', starttime: '2026-05-15 09:00:00', standTime: 60, outdis: 1 },
  })
})

test('nothing goes before the check has answered; away from the site only the albums serve', async ({
  app,
  page,
  platform,
}) => {
  test.slow()
  const faraway = projects[10]
  await page.clock.setFixedTime('2026-05-13T09:00:00+08:00')
  await app.logIn(supervisor)
  await app.lose(distance)
  await openTask(app, '监理旁站', faraway)
  await expect(app.toast('服务器异常请稍后再试')).toBeVisible()
  await description(app).fill('分三段吊装')
  await app.tap('处理')
  await expect(app.toast('位置校验未完成')).toBeVisible()
  await app.confirm('偏离实际旁站点位10公里以上')

  const documents = groupOf(app, '现场交底文档资料')
  await add(app, documents, '相机')
  await expect(app.toast('偏离站点10公里只能选择相册中的照片，无法现场拍照')).toBeVisible()
  await add(app, documents, '单位相册')
  await app.shown.getByRole('checkbox').first().click()
  await app.tap('选择(1)')
  await expect(documents).toContainText('1/4')
  await page.clock.setFixedTime('2026-05-13T09:20:00+08:00')
  await app.tap('处理')
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
  expect(platform.sent(completion).map(({ body }) => body)).toEqual([
    {
      ...ids,
      flag: 'ok',
      variables: {
        projectId: faraway.id,
        eastImg: '',
        northImg: expect.stringContaining(faraway.projectCode),
        standDesc: '分三段吊装',
        southImg: '',
        westImg: '',
        disclosure: '',
        starttime: '2026-05-13 09:00:00',
        endtime: '2026-05-13 09:20:00',
        longitude: expect.any(Number),
        latitude: expect.any(Number),
        standTime: 20,
        deviate: expect.any(Number),
        outdis: 2,
      },
    },
  ])

  await openFinished(app, '监理旁站', faraway)
  await expect(groupOf(app, '塔身(现场交底文档资料)')).toContainText('1/4')
  await expect(app.shown).toContainText('20分钟')
})

test('a side-station that the platform won’t measure is handed in without a clock', async ({
  app,
  platform,
}) => {
  const { process } = workflow(platform)
    .open(supervisor.id)
    .find(({ process }) => process.flow.key === 'SupervisorReport')!
  Object.assign(process.record, { standType: '5', northImg: 'media/a.jpg', outdis: '2', deviate: 12 })
  platform.on('POST', distance, () => refuse('项目没有坐标'))
  await app.openTask(supervisor, process.project, '监理旁站')
  await expect(app.shown).toContainText('平台无法校验位置')
  await description(app).fill('更换抱杆')
  await app.refused('处理', '操作成功')
  expect(lastBody(platform)).toMatchObject({
    variables: { standDesc: '更换抱杆', starttime: '', standTime: 0, outdis: '2', deviate: 12 },
  })
})

test('a missed side-station and a missed survey are excused', async ({ app, platform }) => {
  test.slow()
  const application = { id: expect.any(String), taskId: expect.any(String) }
  await app.logIn(supervisor)
  await app.openProject(projects[3])
  await app.tap('旁站错过申请')
  await expect(app.shown).toContainText('结果:不通过不通过原因:佐证图片看不出道路中断')
  // The foundation's path has refused this report's id, which is nothing to worry the user with.
  expect(await app.toast('记录不存在').count()).toBe(0)
  await app.tap('删除照片1')
  await app.confirm('确定要删除吗？')
  await app.shown.getByPlaceholder('请输入旁站错过原因').fill('暴雨封路')
  await app.tap('提交申请')
  await expect(app.toast('操作成功,等待管理员审核')).toBeVisible()
  await expect(app.taskCard('监理旁站')).toBeVisible()
  expect(lastBody(platform, 'blade-desk/process/standreport/submit')).toEqual({
    ...application,
    missReason: '暴雨封路',
    missImg: '',
  })

  await app.logIn(surveyor)
  await app.openProject(projects[22])
  await app.tap('地勘错过申请')
  await app.shown.getByPlaceholder('请输入地勘错过原因').fill('钻机故障')
  await app.tap('提交申请')
  await expect(app.toast('请上传佐证图片')).toBeVisible()
  await takePhoto(app, '佐证图片')
  await app.tap('提交申请')
  await app.confirm('地勘错过审核')
  await expect(app.toast('操作成功,等设计单位负责人审核')).toBeVisible()
  expect(lastBody(platform, 'blade-desk/process/surveyreport/submit')).toEqual({
    ...application,
    missReason: '钻机故障',
    missImg: upload,
  })
})
