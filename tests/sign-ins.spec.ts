import { projects } from '../server/blocks/projects/projects'
import type { PlanLine } from '../server/features/plans/plans'
import { planOf, signinsOf } from '../server/features/sign-ins/signins'
import type { Platform } from '../server/machinery/platform'
import { workflow } from '../server/machinery/workflow'
import { expect, people, test, type App } from './app'
import { showFace } from './face-camera'
import { bodies, decide, fill, film, isRefused, item, openTask, record, taskUser } from './sign-ins'

const { worker, constructionManager, safetySpecialist, provinceReviewer } = people
const list = 'pages/apps/jsgl/signin_in_list'
const form = 'pages/apps/jsgl/signin_in_edit'
const start = 'js/scene/signin/start-process'
const punchList = 'system/punchlist/jsqdlist'
const uploads = 'blade-resource/oss/endpoint/put-file'
const [overview, briefing, protection] = ['施工总体情况介绍', '安全技术交底', '个人安全防护措施']
const moment = expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/)
const trouble = () => new Response('', { status: 500 })

/** Today's entry and exit of a line. */
const todays = (platform: Platform, line: PlanLine) =>
  signinsOf(platform)
    .filter((one) => one.line === line)
    .slice(0, 2)

const card = (app: App, { projectNum, workTypeName }: Record<string, string | undefined>) =>
  app.shown.locator('.list-card', { hasText: projectNum }).filter({ hasText: `打卡类型：${workTypeName}` })

const answered = (path: string) =>
  (JSON.parse(path) as Record<string, string>[])
    .filter(({ hideRadio, url }) => hideRadio && url)
    .map(({ hideTableName }) => hideTableName)

test('a day on the construction line, from the faces of the crew to the audit of the province', async ({
  app,
  other,
  platform,
}) => {
  test.setTimeout(240_000)
  const [entry, exit] = todays(platform, 'js')
  const project = projects[0]
  await app.logIn(worker, list)
  await card(app, entry).click()
  await app.confirm('请施工班组长先进行人脸认证')
  await showFace(app, '还有人员未认证成功', '继续认证')
  const arrival = app.page.waitForResponse(/signin\/detail/)
  await showFace(app, '人脸全部认证成功！', '确定')
  const { data: arrived } = (await (await arrival).json()) as { data: object }

  await isRefused(app, '提交资料', '请选择作业二级类型')
  await app.pick('二级类型', '新建塔基')
  await isRefused(app, '提交资料', '请选择作业三级类型')
  await app.pick('三级类型', '架空')
  const onlyThese = '二级类型为新建塔基、新建塔桅，三级只能选择地面，楼面'
  await expect(app.toast(onlyThese)).toBeVisible()
  await isRefused(app, '提交资料', '请选择作业三级类型')
  await expect(app.shown.getByText(onlyThese)).toBeVisible()
  await app.pick('三级类型', '地面')
  await expect(app.shown.getByText(onlyThese)).toBeHidden()
  await isRefused(app, '提交资料', '请选择打卡方式')
  await app.answer('打卡方式：', '在线')
  await isRefused(app, '提交资料', '请输入施工具体内容')
  await fill(app, '施工具体内容', '基坑开挖')
  await film(app, overview)
  await isRefused(app, '提交资料', `请上传${briefing}检查相关内容包括视频`)
  await expect(item(app, briefing)).toBeInViewport()
  await film(app, briefing)
  platform.once(start, () => Response.json({ code: 200, data: null }))
  await isRefused(app, '提交资料', '操作失败！')
  await app.tap('提交资料')
  await expect(app.on(list)).toBeVisible()
  await expect(app.page.locator('main[data-route$="signin_in_edit"]')).toHaveCount(0)

  const types = { constructionType: '1', workItem: '1', workItemType: '1' }
  const site = {
    address: '云汀市松溪县白沙路18号',
    latitude: expect.closeTo(26.1, 1),
    longitude: expect.closeTo(104.2, 1),
  }
  const signed = bodies(platform, start)[1]
  expect(signed).toEqual({
    ...arrived,
    ...types,
    ...site,
    workItemName: '新建塔基',
    workItemTypeName: '地面',
    workMode: '1',
    workContent: '基坑开挖',
    collectTime: moment,
    path: expect.any(String),
    pathTwo: '[]',
  })
  const filmed = {
    imgIcon: '1',
    imgIconName: '√',
    hideNotes: 1,
    hideRadio: '合格',
    url: expect.stringContaining('/upload/'),
    uploadTime: moment,
  }
  expect(JSON.parse(signed.path)).toEqual([
    { hideTableName: overview, ...filmed },
    { hideTableName: briefing, ...filmed },
    expect.objectContaining({ hideTableName: '人工挖孔桩作业安全措施', url: '' }),
    expect.objectContaining({ hideTableName: '临时用电安全措施', url: '' }),
  ])
  expect(platform.sent(punchList).at(-1)?.fields).toEqual({
    punchType: '1',
    workjobType: '1',
    buildType: '1',
    workMode: '1',
    ...types,
  })

  // Back in town, the signer hands in what was recorded on site.
  await app.phone({ latitude: 30, longitude: 110 })
  await card(app, entry).click()
  await app.taskCard('建设现场打卡').click()
  const { collectTime, address, latitude, longitude } = signed
  const handedIn = {
    consManUser: taskUser(constructionManager),
    projectId: project.id,
    projectName: project.name,
    ...{ collectTime, address, latitude, longitude },
    ...types,
    workContent: '基坑开挖',
    pathTwo: '[]',
  }
  expect(await decide(app, platform, '提交')).toEqual({
    flag: 'ok',
    comment: '',
    variables: { ...handedIn, path: signed.path },
  })

  await other.logIn(constructionManager)
  await openTask(other, project, '建设现场打卡')
  await expect(other.shown.locator('video')).toHaveCount(2)
  await isRefused(other, '不通过', '请填写审核意见')
  await fill(other, '审核意见', '交底视频模糊')
  await other.tap('通过')
  await other.confirm('是否确认数据提交为通过！', '取消')
  expect(await decide(other, platform, '不通过', '是否确认数据提交为不通过！')).toEqual({
    comment: '交底视频模糊',
    variables: { sgxmjlAuditContent: '交底视频模糊', videoStartUser: taskUser(worker) },
  })

  await app.pullDown()
  await app.taskCard('建设现场打卡').click()
  await expect(app.shown).toContainText('交底视频模糊')
  await app.tap('删除视频', item(app, briefing))
  await app.confirm('确定要删除吗？')
  await record(app, item(app, briefing))
  await expect(item(app, briefing).locator('video')).toBeVisible({ timeout: 20_000 })
  // Another mode and back: the record's own list returns, with the new video.
  await app.answer('打卡方式：', '离线')
  await expect(item(app, '现场监理到位检查')).toBeVisible()
  await app.answer('打卡方式：', '在线')
  await expect(item(app, '现场监理到位检查')).toBeHidden()
  await expect(app.mask).toBeHidden()
  const corrected = await decide(app, platform, '提交')
  expect(corrected).toEqual({
    flag: 'ok',
    comment: '交底视频模糊',
    variables: { ...handedIn, path: expect.any(String) },
  })
  const [kept, replaced] = JSON.parse(corrected.variables.path) as { url: string }[]
  expect([signed.path.includes(kept.url), signed.path.includes(replaced.url)]).toEqual([true, false])

  await other.pullDown()
  await other.taskCard('建设现场打卡').click()
  await fill(other, '审核意见', '同意')
  expect(await decide(other, platform, '通过', '是否确认数据提交为通过！')).toEqual({
    flag: 'ok',
    comment: '同意',
    variables: { sgxmjlAuditContent: '同意' },
  })

  exit.faceResults = '1'
  await app.open(list)
  await card(app, exit).click()
  await expect(app.shown.getByLabel('三级类型')).toHaveValue('地面')
  await app.answer('打卡方式：', '离线')
  await isRefused(app, '提交资料', '请选择作业完成后离场检查相关内容包括视频!')
  await film(app, '作业完成后离场')
  await app.tap('提交资料')
  await expect(card(app, exit)).toContainText('已打卡')
  const left = bodies(platform, start)[2]
  expect([left.id, left.path, answered(left.pathTwo)]).toEqual([exit.id, '[]', ['作业完成后离场']])

  const unasked = {
    isCityexamine: '',
    cityExamine: '',
    offlineClock: '',
    isProexamine: '',
    proAuditType: '',
    proAuditTypeCause: '',
    proExamine: '',
  }
  await other.logIn(safetySpecialist)
  await openTask(other, project, '建设完工审核')
  await expect(other.shown.getByRole('article', { name: worker.name })).toBeVisible()
  await isRefused(other, '提交', '请选择合格不合格')
  await other.answer('市公司审核是否合格:', '合格')
  await fill(other, '市公司审核意见', '合格')
  expect(await decide(other, platform, '提交')).toEqual({
    flag: 'ok',
    comment: '合格',
    variables: { ...unasked, auditType: '1', isCityexamine: '0', cityExamine: '合格' },
  })

  // A stored type offers its own causes; another type takes the cause away.
  entry.proAuditType = '3'
  await other.logIn(provinceReviewer)
  await openTask(other, project, '建设完工审核')
  await other.answer('省公司审核是否合格:', '不合格')
  await other.pick('不合格原因', '未设置安全警示')
  await other.pick('不合格类型', '视频问题')
  await isRefused(other, '提交', '请选择不合格原因')
  await other.pick('不合格原因', '视频非当日拍摄')
  await fill(other, '省公司审核意见', '请整改')
  expect(await decide(other, platform, '提交')).toEqual({
    flag: 'ok',
    comment: '请整改',
    variables: {
      ...unasked,
      auditType: '2',
      isProexamine: '1',
      proAuditType: '2',
      proAuditTypeCause: '23',
      proExamine: '请整改',
    },
  })

  await card(app, entry).click()
  await expect(app.shown).toContainText(
    /审核意见同意.*市审核人高飞.*不合格类型视频问题不合格原因视频非当日拍摄.*省审核人徐岚/,
  )
})

test('nobody films twice: not after the end of the app, a failed upload, or the turn to offline', async ({
  app,
  platform,
}) => {
  test.setTimeout(120_000)
  const [entry] = todays(platform, 'js')
  entry.faceResults = '1'
  await app.logIn(worker, list)
  await app.phone({ latitude: 30, longitude: 110 })
  await card(app, entry).click()
  await app.pick('二级类型', '新建塔桅')
  await app.pick('三级类型', '楼面')
  await fill(app, '采集定位', '白沙村北山顶')
  await fill(app, '施工具体内容', '塔身吊装')
  await app.answer('打卡方式：', '在线')
  await app.confirm('当前偏离项目定位范围内，打卡将不能提交数据！')
  await film(app, overview, briefing)
  await app.answer('是否合格：', '不合格', item(app, protection))
  platform.once(uploads, trouble)
  await record(app, item(app, protection))
  await app.confirm('拍摄的内容已保存在手机上', '稍后上传')

  await app.comeBack(worker, list)
  await card(app, entry).click()
  await app.confirm('当前偏离项目定位范围内')
  await expect(app.shown.locator('video')).toHaveCount(2)
  await expect(app.shown.getByRole('button', { name: '视频未上传，重新上传' })).toHaveCount(1)
  await app.tap('视频未上传，重新上传', item(app, protection))
  await expect(app.shown.locator('video')).toHaveCount(3)
  // A refusal comes into sight once for each tap, not with each new place.
  const refusal = app.shown.getByText('打卡请在项目定位范围内进行打卡！')
  for (const latitude of [30.01, 30.02]) {
    await app.tap('提交资料')
    await app.confirm('打卡请在项目定位范围内进行打卡！')
    await expect(refusal).toBeInViewport()
    await item(app, protection).scrollIntoViewIfNeeded()
    await expect(refusal).not.toBeInViewport()
    const measured = app.page.waitForResponse(/getDistance/)
    await app.phone({ latitude })
    await (await measured).finished()
    await expect(refusal).toBeVisible()
    await expect(item(app, protection)).toBeInViewport()
    await expect(refusal).not.toBeInViewport()
  }

  // The way over 离线 and a check that fails leads no nearer.
  await app.answer('打卡方式：', '离线')
  await app.lose('js/scene/signin/getDistance')
  await app.answer('打卡方式：', '在线')
  // It needs no new position, which the phone may take long to find.
  await app.phone({ finds: false })
  await app.refused('提交资料', '尚未校验当前位置')
  await app.confirm('当前偏离项目定位范围内')

  platform.once(punchList, trouble)
  await app.answer('打卡方式：', '离线')
  await isRefused(app, '提交资料', '检查项尚未加载')
  await app.tap('检查项加载失败，点击重试')
  await expect(item(app, '现场监理到位检查')).toBeVisible()
  await app.tap('提交资料')
  await expect(app.on(list)).toBeVisible()
  const [signed, ...more] = bodies(platform, start)
  expect(more).toEqual([])
  expect(signed).toMatchObject({
    workMode: '2',
    workItemType: '2',
    address: '白沙村北山顶',
    workContent: '塔身吊装',
    latitude: expect.closeTo(30, 1),
  })
  expect(answered(signed.path)).toEqual([overview, briefing, protection])
  expect(platform.sent(uploads)).toHaveLength(4)
})

test('a sign-in without a place gets none at home, unless its signer signs it anew there', async ({
  app,
  platform,
}) => {
  const { process } = workflow(platform)
    .open(worker.id)
    .find(({ process }) => process.flow.key === 'DailyOpention')!
  const signed = { collectTime: '2026-05-01 08:40:00', address: '', latitude: '', longitude: '' }
  Object.assign(process.record, { ...signed, workMode: '2' })
  await app.start()
  await app.phone({ latitude: 30, longitude: 110 })
  await app.openTask(worker, process.project, '建设现场打卡')
  await expect(app.shown).toContainText('采集时间2026-05-01 08:40:00')
  await app.answer('打卡方式：', '在线')
  await app.confirm('当前偏离项目定位范围内')
  await expect(app.shown).toContainText('纬度29.99')
  await expect(app.shown).not.toContainText('2026-05-01 08:40:00')
  await app.tap('提交')
  await app.confirm('打卡请在项目定位范围内进行打卡！')
  await app.answer('打卡方式：', '离线')
  expect((await decide(app, platform, '提交')).variables).toMatchObject(signed)
})

test('a type that was picked before its plan came is judged when it has; unknown faces lead to a meeting', async ({
  app,
  platform,
}) => {
  const [entry, exit] = todays(platform, 'js')
  Object.assign(entry, { faceResults: '1', buildType: '2' })
  exit.faceResults = '3'
  planOf(platform, entry).isSimple = '2'
  // A plan that the platform refuses to tell holds nobody up.
  platform.once('orvex/js/dailywork/detail', trouble)
  await app.logIn(worker, list)
  await card(app, entry).click()
  await app.pick('二级类型', '塔桅改造')
  await isRefused(app, '提交资料', '请选择打卡方式')
  await app.tap('返回')
  // The next answer is lost, and the one that the try to send asks for comes late.
  await app.lose('orvex/js/dailywork/detail')
  const letGo = platform.hold('orvex/js/dailywork/detail')
  await card(app, entry).click()
  await app.pick('二级类型', '塔桅改造')
  await isRefused(app, '提交资料', '作业计划尚未加载')
  letGo()
  const refusal = '作业计划为简单改造，二级类型只能选择土建改造、配套改造'
  await expect(app.on(form)).toContainText(refusal)
  await isRefused(app, '提交资料', refusal)

  await app.tap('返回')
  await app.tap('施工人员身份人工认证')
  await expect(app.on('pages/apps/jsgl/js_face_meit_edit')).toBeVisible()
  expect(await app.stored('signInId')).toBe(exit.id)
})

test('a maintenance entry with its risk level, an exit that waits for its pouring, and both audits', async ({
  app,
  other,
  platform,
}) => {
  test.setTimeout(150_000)
  const [entry, exit] = todays(platform, 'wh')
  const project = projects[4]
  const whList = 'pages/apps/whgz/signin_in_list'
  const whStart = 'wh/scene/signin/start-process'
  const reminder = '当前计划涉及二次浇筑任务，请及时完成二次浇筑任务！'
  await app.logIn(worker, whList)
  await card(app, exit).click()
  await app.confirm('该任务二次浇筑未完成，请及时完成二次浇筑任务')
  await card(app, entry).click()
  await film(app, overview)
  await isRefused(app, '提交资料', '请选择风险等级')
  await app.pick('风险等级', '简单作业')
  await expect(item(app, briefing)).toBeHidden()
  await expect(app.shown.getByLabel('风险等级')).toBeHidden()
  expect(platform.sent('system/punchlist/whqdlist').map(({ fields }) => fields)).toEqual(
    ['2', '1'].map((typeLevel) => ({ punchType: '2', workjobType: '1', repairType: '1', typeLevel })),
  )
  await fill(app, '施工具体内容', '基础加固')
  // The form has been opened in the office, and is sent from the site, where the map service is out of reach.
  await expect(app.shown.getByLabel('采集定位')).not.toHaveValue('')
  await app.phone({ sleeps: true, finds: false, latitude: 27 })
  await app.page.route('**/api/map/address*', (route) => route.abort())
  await app.page.clock.setSystemTime(Date.now() + 10 * 60_000)
  await app.phone({ sleeps: false })
  await isRefused(app, '提交资料', '尚未获取到当前位置')
  await app.phone({ finds: true })
  await expect(app.shown).toContainText('纬度26.99')
  await app.tap('提交资料')
  await app.confirm(reminder, '取消')
  await app.tap('提交资料')
  // The question is answered when its signer may have left.
  await app.phone({ sleeps: true, finds: false })
  await app.page.clock.setSystemTime(Date.now() + 20 * 60_000)
  await app.phone({ sleeps: false })
  await app.confirm(reminder)
  await expect(app.toast('尚未获取到当前位置')).toBeVisible()
  await app.phone({ finds: true })
  await app.tap('提交资料')
  await app.confirm(reminder)
  await expect(card(app, entry)).toContainText('已打卡')
  const [signed, ...more] = bodies(platform, whStart)
  expect([more, signed.safetyriskType, answered(signed.path)]).toEqual([[], '1', [overview]])

  await card(app, entry).click()
  await app.taskCard('维护现场打卡').click()
  const { collectTime, address, latitude, longitude, path } = signed
  expect([address, latitude]).toEqual(['', expect.closeTo(27, 1)])
  expect((await decide(app, platform, '提交')).variables).toEqual({
    consManUser: taskUser(constructionManager),
    projectId: project.id,
    projectName: project.name,
    ...{ collectTime, address, latitude, longitude, path },
    constructionType: '1',
    buildType: '3',
    repairType: '1',
    safetyriskType: '1',
    workContent: '基础加固',
    pathTwo: '[]',
  })
  await other.logIn(constructionManager)
  await openTask(other, project, '维护现场打卡')
  await fill(other, '审核意见', '同意')
  await decide(other, platform, '通过')

  await other.logIn(safetySpecialist)
  await openTask(other, project, '维护完工审核')
  await other.answer('市公司审核是否合格:', '不合格')
  await fill(other, '市公司审核意见', '围栏不全')
  expect((await decide(other, platform, '提交')).variables).toEqual({
    auditType: '1',
    isCityexamine: '1',
    cityExamine: '围栏不全',
    isProexamine: '',
    proAuditType: '',
    proExamine: '',
  })

  entry.collectTime = ''
  await other.logIn(provinceReviewer, whList)
  await expect(card(other, entry)).toContainText('市公司已审核')
  await other.tap('省公司审核', card(other, entry))
  await expect(other.shown).toContainText('围栏不全')
  await other.answer('省公司审核是否合格:', '合格')
  await other.tap('提交')
  await expect(card(other, entry)).toContainText('省公司已审核')
  expect(bodies(platform, 'wh/scene/signin/putCityMsg')).toEqual([
    expect.objectContaining({
      id: entry.id,
      checkType: '1',
      isProexamine: '0',
      isCityexamine: '1',
      collectTime: expect.stringMatching(/^\d{4}-\d\d-\d\d$/),
      path,
    }),
  ])
})

test('a base sign-in with its built-in checklist, audited from the list and in a task', async ({
  app,
  platform,
}) => {
  test.setTimeout(120_000)
  const [entry] = todays(platform, 'base')
  const baseList = 'pages/apps/signin_in_list'
  Object.assign(entry, { constructionType: '1', buildType: '2' })
  await app.logIn(worker, baseList)
  await card(app, entry).click()
  await expect(app.shown.getByRole('group')).toHaveCount(13)
  // A verdict that a type has hidden holds nothing up.
  await app.answer('是否合格：', '合格', item(app, overview))
  await app.pick('二级类型', '配套改造')
  await expect(app.shown.getByRole('group')).toHaveCount(5)
  await app.pick('三级类型', '简单')
  await fill(app, '施工具体内容', '更换抱杆')
  await app.comeBack(worker, baseList)
  await card(app, entry).click()
  await isRefused(app, '提交资料', '请上传简单改造作业前检查检查相关内容包括视频')
  await expect(app.shown.getByRole('group')).toHaveCount(1)
  await app.answer('是否合格：', '合格')
  await app.tap('添加视频')
  await app.page.getByRole('button', { name: '单位视频' }).click()
  await app.shown.getByRole('button', { name: '选择' }).first().click()
  await expect(app.on('pages/apps/signin_in_edit').locator('video')).toBeVisible()
  await app.tap('提交资料')
  await expect(card(app, entry)).toContainText('已完成')
  const [{ path, pathTwo }] = bodies(platform, 'scene/signin/start-process')
  expect(JSON.parse(path)).toHaveLength(13)
  expect(JSON.parse(pathTwo)).toHaveLength(2)
  expect(answered(path)).toEqual(['简单改造作业前检查'])

  for (const [auditor, name] of [
    [safetySpecialist, '市'],
    [provinceReviewer, '省'],
  ] as const) {
    await app.logIn(auditor, baseList)
    await app.tap(`${name}公司审核`)
    await isRefused(app, '提交', '请选择是否审核合格')
    await app.answer(`${name}公司审核是否合格:`, '不合格')
    await isRefused(app, '提交', '不合格请填写审核意见！')
    await fill(app, `${name}公司审核意见`, `${name}里的意见`)
    await app.tap('提交')
    await expect(card(app, entry)).toContainText(`${name}公司已审核`)
  }
  const byCity = { id: entry.id, path, isCityexamine: '1', cityExamine: '市里的意见' }
  expect(bodies(platform, 'scene/signin/putCityMsg')).toMatchObject([
    { ...byCity, checkType: '0' },
    { ...byCity, checkType: '1', isProexamine: '1', proExamine: '省里的意见' },
  ])

  // No inbox leads to the base line's task: it works with the task that was opened last.
  workflow(platform).start('DailyWorkAudit', {
    by: worker.id,
    project: entry.projectId!,
    record: entry,
    step: 'province',
  })
  await app.logIn(provinceReviewer)
  await app.openProject(projects[2])
  await app.taskCard('建设完工审核').click()
  await app.open('pages/task/dailyworkaudit_handle')
  await isRefused(app, '提交', '请选择不合格原因')
  await app.pick('不合格原因', '视频问题')
  expect((await decide(app, platform, '提交')).variables).toEqual({
    auditType: '2',
    isCityexamine: '',
    cityExamine: '',
    isProexamine: '1',
    proAuditType: '2',
    proExamine: '省里的意见',
  })
})

test('a sign-in whose items can’t be read or are missing is refused, but never passed', async ({
  app,
  platform,
}) => {
  const kind = '建设现场打卡'
  const task = workflow(platform)
    .open(constructionManager.id)
    .find(({ process, step }) => process.name === '现场作业打卡(建设)' && step === 'manager')!
  for (const [items, text] of [
    [null, '检查项尚未加载'],
    ['[{', '检查项数据已损坏'],
  ] as const) {
    platform.once('js/scene/signin/detail', async (usual) => {
      const answer = (await (await usual()).json()) as { data: object }
      return Response.json({ ...answer, data: { ...answer.data, path: items, pathTwo: items } })
    })
    await app.logIn(constructionManager)
    await openTask(app, task.process.project, kind)
    await fill(app, '审核意见', '请重新上传')
    await isRefused(app, '通过', text)
  }
  const { flag } = await decide(app, platform, '不通过', '是否确认数据提交为不通过！')
  expect(flag).toBeUndefined()
})
