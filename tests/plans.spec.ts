/*
 * Drives the app through filing, reading, refusing and calling off work plans on three lines of
 * pages, and checks both the screen and the request bodies that reached the platform. In most
 * tests `app` is the author's phone, while `other` is a second session in which the supervisor
 * decides the task that a filed or cancelled plan has produced. `platform` keeps what was sent,
 * and its `once` replaces a single answer, after which the usual one returns. The helpers at the
 * top depend on the page that is open: a task has to be opened before it can be decided, and a
 * project is chosen early because other fields draw on it. People and projects are taken from the
 * server's lists by index, so a new order there changes what is chosen here.
 */
import { specialists, workers } from '../server/blocks/persons/directory'
import { plansOf } from '../server/features/plans/plans'
import { projects } from '../server/blocks/projects/projects'
import { expect, people, test, type App } from './app'
import { choosePeople } from './plan-form'

/** A new mast in the forest, and a repair of the power supply in another forest. */
const [inForest, repair] = [projects[0], projects[24]]

async function chooseProject(app: App, { name, projectCode }: { name: string; projectCode: string }) {
  await app.shown.getByLabel('项目名称').click()
  await app.shown.getByPlaceholder('搜索项目名称或者编码').fill(projectCode)
  // The search has to narrow the list to one entry first. A click made while several are still
  // listed would match several buttons, which Playwright refuses.
  await expect(app.shown.getByRole('button', { name: '选择' })).toHaveCount(1)
  await app.shown.getByRole('button', { name: '选择' }).click()
  await expect(app.shown.getByLabel('项目名称')).toHaveValue(name)
}

/**
 * Only taps, and waits for no outcome. The caller has to check the dialog, toast or request that
 * should follow.
 */
const submit = (app: App) => app.tap('提交')

/**
 * The type picked here goes out as causeType '1' and the text as causeReason, which the
 * calling-off test compares. Changing either value means changing that expectation.
 */
async function giveCause(app: App) {
  await app.pick('原因类型:', '天气原因')
  await app.shown.getByLabel('原因说明:').fill('雷雨大风')
}

/**
 * The button decides whether anything is sent: 确定 starts the cancelling, while 取消 closes the
 * dialog and leaves the cause filled in, so that a caller can simply run this again.
 */
async function confirmCancelling(app: App, button: string) {
  await submit(app)
  await expect(app.dialog).toContainText('取消作业后,请通知现场监理审核!')
  await app.dialog.getByRole('button', { name: button }).click()
}

/** The supervisor opens the task that has come in last, on a phone of her own. */
async function openNewestTask(other: App, project: { name: string }, kind: string) {
  await other.logIn(people.supervisor)
  await other.openProject(project)
  await other.taskCard(kind).first().click()
  // Waits for text from the opened task, so that a following decision does not look for its fields
  // on the list.
  await expect(other.shown).toContainText('详细地址描述')
}

/**
 * Labels are matched exactly because one can be part of another: 审核意见 is also the end of 现场监理审核意见.
 * An empty record fills nothing and only taps the button, which is how a result is acknowledged as
 * read.
 */
async function decide(other: App, button: string, opinions: Record<string, string>) {
  for (const [label, text] of Object.entries(opinions)) {
    await other.shown.getByLabel(label, { exact: true }).fill(text)
  }
  await other.tap(button)
  await expect(other.toast('操作成功')).toBeVisible()
}

test('a construction plan in the fire period is filed, read by its author, and refused', async ({
  app,
  other,
  platform,
}) => {
  test.slow()
  // The last argument sets the app's present. The day picked below, 2026-05-02, must not lie
  // before it, since the form turns down a day that has passed.
  await app.logIn(people.worker, 'pages/apps/jsgl/dailyworklist', '?now=2026-05-01T09:00')
  await app.shown.getByRole('button', { name: '新增' }).click()
  // The author's card is there without having been chosen, and it supplies constId and constName
  // in the body below.
  await expect(app.shown.getByRole('article', { name: people.worker.name })).toBeVisible()
  await chooseProject(app, inForest)
  await app.pick('作业日期', '2026', '05', '02')
  await app.pick('施工班组长', '赵刚-sgytzhaogang')
  // The telephone comes with the chosen leader and is not typed, so this waits until it has been
  // filled in.
  await expect(app.shown.getByLabel('施工班组长电话')).toHaveValue(people.constructionManager.phone)
  await app.pick('作业分项风险类型', '人工组立塔桅')
  await app.shown.getByLabel('塔桅设计高度(m)').fill('45')
  await app.pick('火险区域划分', '中火险区域')
  await app.pick('预警等级', '黄色预警')
  await app.answer('监理工作方式：', '巡视')
  await app.answer('是否涉及特种人员：', '涉及')
  await app.shown.getByLabel('具体施工内容').fill('塔身第三节吊装')
  // The third specialist is chosen before the first on purpose: specialId and specialName must
  // list them in the order of choosing, not in that of the register.
  await choosePeople(app, '现场作业人员-特种人员', specialists[2], specialists[0])
  await choosePeople(app, '现场作业人员-非特种人员', workers[1])

  const crew = app.shown.getByRole('region', { name: '现场作业人员-非特种人员' })
  // A tap on a card opens its name for editing. An empty name is refused, and the new one travels
  // as workerName while workerId stays that of the person chosen.
  await crew.getByRole('button', { name: workers[1].name }).click()
  await crew.getByLabel('姓名').fill('')
  await app.refused('提交', '请输入作业人员的姓名')
  await crew.getByLabel('姓名').fill('陈建国')

  // Enter in a field must not file the plan: the count after the dialog is still zero.
  await app.shown.getByLabel('施工班组长电话').press('Enter')
  await submit(app)
  // Filing in this risk zone asks for a confirmation that names the zone. Backing out sends
  // nothing and keeps the form, so the next submit needs no new input.
  await expect(app.dialog).toContainText('“中火险区域”')
  await app.dialog.getByRole('button', { name: '取消' }).click()
  expect(platform.sent('orvex/js/dailywork/submit')).toHaveLength(0)
  await submit(app)
  await app.dialog.getByRole('button', { name: '确定' }).click()
  await expect(app.toast('添加成功')).toBeVisible()
  // An impatient second tap asks nothing, and sends nothing.
  await app.page.evaluate(() => document.querySelector<HTMLElement>('.bottom-bar button')?.click())

  const { name: projectName, projectCode, stationCode, address, latitude, longitude } = inForest
  // Compares the whole list of requests, so it also proves that the refused name, the dismissed
  // dialog and the second tap sent nothing. A field added to the body or left out of it fails
  // here. The project's cityName goes out as cityId and its cityNameStr as cityName, and the area
  // follows the same pattern. The hours were never picked: 08:00 to 18:00 is what this form starts
  // with, sent as JSON inside a string.
  expect(platform.sent('orvex/js/dailywork/submit').map(({ body }) => body)).toEqual([
    {
      projectId: inForest.id,
      projectName,
      pmsCode: projectCode,
      stationCode,
      cityId: inForest.cityName,
      cityName: inForest.cityNameStr,
      areaId: inForest.areaName,
      areaName: inForest.areaNameStr,
      address,
      latitude,
      longitude,
      workDateTime: '2026-05-02',
      workTimes: '["08:00","18:00"]',
      constructionType: '1',
      constructionTypeStr: '塔类',
      buildType: '1',
      buildTypeStr: '新建',
      buildMode: '',
      isSimple: '',
      isSimpleName: '',
      simpleType: '',
      simpleTypeName: '',
      workType: '3',
      orvexHeight: '45',
      specificContents: '塔身第三节吊装',
      isForestGrassland: '2',
      firePeriod: '2',
      firePeriodName: '是',
      fireRisk: '2',
      fireRiskName: '中火险区域',
      warningLevel: '3',
      warningLevelName: '黄色预警',
      checkMethods: '1',
      checkMethodsName: '远程会议视频检查',
      workerCompany: people.worker.deptId,
      workerCompanyName: '云汀恒筑通信工程有限公司',
      workerManager: people.constructionManager.id,
      workerManagerName: '赵刚',
      linkman: '赵刚',
      telephone: people.constructionManager.phone,
      supervisionMode: '2',
      auditCauseUser: people.supervisor.id,
      auditCauseUserName: '孙梅',
      isSpecial: '1',
      isSpecialName: '',
      isNeedScheme: '1',
      isNeedSchemeName: '',
      constId: people.worker.id,
      constName: '陈宇',
      specialId: `${specialists[2].id},${specialists[0].id}`,
      specialName: `${specialists[2].name},${specialists[0].name}`,
      workerId: workers[1].id,
      workerName: '陈建国',
    },
  ])

  await expect(app.on('pages/apps/jsgl/dailyworklist')).toBeVisible()
  await expect(app.dialog).toBeHidden()
  await app.shown.getByPlaceholder('请输入项目名称或作业日期搜索').fill('2026-05-02')
  await app.card('2026-05-02').click()
  await expect(app.shown).toContainText('作业时间段08:00至18:00')
  await expect(app.shown).toContainText('作业计划状态现场监理审核中')
  await expect(
    app.shown.getByRole('region', { name: '现场作业人员-特种人员' }).getByRole('article'),
  ).toHaveCount(2)
  // A plan still under review cannot be called off, not even by its author.
  await expect(app.shown.getByRole('button', { name: '取消作业' })).toBeHidden()

  await openNewestTask(other, inForest, '建设作业计划')
  await expect(other.shown).toContainText('作业日期2026-05-02')
  await decide(other, '不同意', {
    分项设计工作量: '6节',
    当前已完工分项工作量: '2节',
    '剩余还需作业天数（不含当日）': '2',
    审核意见: '缺少登高证',
  })
  await app.tap('返回')
  // Given an array, the check runs over all listed cards and needs one that has the text. A plain
  // string would demand that there be just one card.
  await expect(app.shown.getByRole('article')).toContainText(['任务状态：审核未通过'])
})

test('a maintenance plan asks what its repair needs, is filed, and refused', async ({
  app,
  other,
  platform,
}) => {
  test.slow()
  await app.logIn(people.worker, 'pages/apps/whgz/dailyworklist', '?now=2026-06-01T08:00')
  await app.tap('新增')
  await chooseProject(app, repair)
  const firePeriod = app.shown.getByRole('radiogroup', { name: '是否属于防火期：' })
  // The answer is preset once the project is chosen. The fire questions, such as the way of
  // checking, come up only after a change to 是.
  await expect(firePeriod.getByRole('radio', { name: '否' })).toBeChecked()
  await app.answer('是否属于防火期：', '是')
  await expect(app.shown.getByLabel('三方检查方式')).toHaveValue('远程会议视频检查')
  await app.pick('预警等级', '黄色预警')
  // Giving the same answer again must not reset what hangs on it: the warning level picked a
  // moment ago has to survive.
  await app.answer('是否属于防火期：', '是')
  await expect(app.shown.getByLabel('预警等级')).toHaveValue('黄色预警')
  // Going back to 否 hides the fire questions and also empties them: fireRisk and checkMethods are
  // expected as '' below, although the latter had been filled in.
  await app.answer('是否属于防火期：', '否')
  await expect(app.shown.getByLabel('三方检查方式')).toBeHidden()
  await app.shown.getByRole('button', { name: '开始时间' }).click()
  // Only the first wheel of the start time is moved, and the end is left alone. That gives
  // '["09:00","00:00"]', as this form does not fill in the hours of a whole day.
  await app.page.locator('.van-picker-column').nth(0).getByText('09', { exact: true }).click()
  await app.page.locator('.van-picker').getByText('确认').click()
  // The day is the same as the app's present one, which is still allowed.
  await app.pick('作业日期', '2026', '06', '01')
  await app.answer('是否需要断电割接：', '是')
  await app.pick('施工班组长', '李强-sgytliqiang')
  await submit(app)
  // A repair that needs the power cut cannot be filed on the phone. The dialog leaves the form as
  // it was, so changing this one answer to 否 is enough to go on.
  await expect(app.dialog).toContainText('该作业计划涉及上传割接申请报告，请使用PC端进行计划填报！')
  await app.dialog.getByRole('button', { name: '确定' }).click()
  await app.answer('是否需要断电割接：', '否')
  await choosePeople(app, '项目管理人员', people.worker)
  // Two workers are chosen and the first is removed again, so workerId must hold the id of the
  // other one alone.
  await choosePeople(app, '现场作业人员-非特种人员', workers[0], workers[2])
  await app.shown
    .getByRole('article', { name: workers[0].name })
    .getByRole('button', { name: '删除' })
    .click()
  await app.confirm(`确定要删除${workers[0].name}吗？`)
  await submit(app)
  await expect(app.toast('添加成功')).toBeVisible()

  // Takes the first request, so a plan sent in spite of the power-cut dialog would be the one
  // compared, and would fail on isCutoff, where '1' stands for 否. Only the fields named here are
  // checked; others may be present.
  const [{ body }] = platform.sent('orvex/wh/dailywork/submit')
  expect(body).toMatchObject({
    projectId: repair.id,
    workTimes: '["09:00","00:00"]',
    firePeriod: '1',
    fireRisk: '',
    checkMethods: '',
    repairType: '3',
    isCutoff: '1',
    isOltlibrary: '1',
    isAgain: '',
    constId: people.worker.id,
    specialId: '',
    workerId: workers[2].id,
    // What the form never asked for travels, too.
    simpleTypeName: '',
    updateSafetyriskType: '',
  })

  await expect(app.on('pages/apps/whgz/dailyworklist')).toBeVisible()
  await openNewestTask(other, repair, '维护作业计划')
  await decide(other, '不通过', { 现场监理审核意见: '作业时间不合理' })
  // The author's list was loaded before the supervisor decided, so it has to be searched again to
  // show the new state.
  await app.tap('搜索')
  await expect(app.shown.getByRole('article').filter({ hasText: repair.name })).toContainText('审核未通过')
})

test('a base plan of a repair is filed for a chosen company, and its supervisor keeps it on', async ({
  app,
  other,
  platform,
}) => {
  test.slow()
  await app.logIn(people.worker, 'pages/apps/dailyworklist', '?now=2026-06-01T08:00')
  await app.shown.getByRole('button', { name: '新增' }).click()
  await chooseProject(app, repair)
  await app.pick('作业日期', '2026', '06', '01')
  await app.answer('是否属于防火期：', '否')
  await app.pick('作业风险类型', '一般作业')
  await app.pick('整治类型', '蓄电池整治')
  await app.pick('整治内容', '更换蓄电池组')
  // Takes the first company in the list each time, so a second run chooses the same one again.
  const chooseUnit = async () => {
    await app.shown.getByLabel('施工单位').click()
    await app.shown.getByRole('button', { name: '选择', exact: true }).first().click()
  }
  await chooseUnit()
  await app.pick('施工班组长', '王磊-sgytwanglei')
  // The leaders were asked for once, for the company chosen. That the second choice leaves the
  // leader in place is proved by workerManagerName in the body below.
  expect(platform.sent('blade-user/getWorkManagerList')).toHaveLength(1)
  // The same unit again keeps its leader.
  await chooseUnit()
  await choosePeople(app, '现场作业人员-非特种人员', workers[0])

  // Nobody leaves by the back key while nobody knows whether the plan was saved.
  let answerLate: (answer: Response) => void = () => {}
  // Holds the answer open until the test releases it. answerLate does nothing until the request
  // has arrived and put its resolve there, so the poll below must come before the call; otherwise
  // the answer would never be given.
  platform.once('orvex/dailywork/submit', () => new Promise((resolve) => (answerLate = resolve)))
  await submit(app)
  await expect.poll(() => platform.sent('orvex/dailywork/submit')).toHaveLength(1)
  // The back key is pressed while the answer is still out. The form has to stay, since the next
  // two submits are made from it with the same input.
  await app.page.goBack()
  // Code 200 alone does not count as saved: with data null the form reports a failure, and the
  // plan can be submitted again.
  answerLate(Response.json({ code: 200, data: null }))
  await expect(app.toast('添加失败！')).toBeVisible()
  platform.once('orvex/dailywork/submit', () => Response.json({ code: 200 }))
  await submit(app)
  await expect.poll(() => platform.sent('orvex/dailywork/submit')).toHaveLength(2)
  // This second answer has no data at all. The mask has to be gone before the third submit, which
  // would otherwise be tapped while the form is still busy.
  await expect(app.mask).toBeHidden()
  await submit(app)
  await expect(app.toast('添加成功')).toBeVisible()
  const { name: projectName, projectCode, address, latitude, longitude, cityName, areaName } = repair
  // Index 2 is the third request, the first to get the platform's usual answer. The leader's id
  // must be a string of 19 digits: as a JavaScript number it would lose its last digits, being far
  // above 2^53, which has 16.
  expect(platform.sent('orvex/dailywork/submit')[2].body).toEqual({
    projectId: repair.id,
    projectName,
    pmsCode: projectCode,
    cityId: cityName,
    cityName: repair.cityNameStr,
    areaId: areaName,
    areaName: repair.areaNameStr,
    address,
    latitude,
    longitude,
    isForestGrassland: '2',
    buildType: '3',
    buildTypeStr: '维护整治',
    constructionType: '1',
    constructionTypeStr: '塔类',
    workDateTime: '2026-06-01',
    workTimes: '["08:00","18:00"]',
    firePeriod: '1',
    firePeriodName: '',
    safetyriskType: '2',
    safetyriskTypeStr: '一般作业',
    repairType: '4',
    repairTypeStr: '蓄电池整治',
    repairContent: '4',
    repairContentStr: '更换蓄电池组',
    isSimpleName: '',
    simpleTypeName: '',
    workerCompany: people.worker.deptId,
    workerCompanyName: '云汀恒筑通信工程有限公司',
    workerManager: expect.stringMatching(/^\d{19}$/),
    workerManagerName: '王磊',
    linkman: '王磊',
    telephone: expect.stringMatching(/^1\d{10}$/),
    isSpecial: '2',
    isSpecialName: '',
    isNeedScheme: '1',
    isNeedSchemeName: '',
    constId: '',
    specialId: '',
    workerId: workers[0].id,
  })
  await expect(app.on('pages/apps/dailyworklist')).toBeVisible()

  await app.shown.getByRole('button', { name: repair.name }).click()
  await app.tap('取消作业')
  await giveCause(app)
  await confirmCancelling(app, '确定')
  await expect(app.on('pages/apps/dailywork_detail')).toBeVisible()
  await app.tap('返回')
  // The locator is evaluated anew at each use, so the same constant serves again at the end, after
  // the author has logged in once more.
  const listed = app.shown.getByRole('article').filter({ hasText: repair.name })
  await expect(listed).toContainText('取消审核中')
  await openNewestTask(other, repair, '取消作业')
  // Opened by its route alone, the page must still hold the task that was chosen before, because
  // the decision that follows is made on it.
  await other.open('pages/task/dailywork_handle')
  await decide(other, '不同意', { 审核意见: '天气已转好' })
  await app.logIn(people.worker)
  await app.openProject(repair)
  // The refusal comes back to the author as a task to be read. Acknowledging it takes no opinion,
  // hence the empty record.
  await app.taskCard('取消作业').click()
  await expect(app.shown).toContainText('审核意见天气已转好')
  await decide(app, '收阅', {})
  await app.open('pages/apps/dailyworklist')
  // A refused cancellation puts the plan back to waiting for its work, instead of leaving it in
  // review.
  await expect(listed).toContainText('待作业')
})

test('what was entered outlives a complaint and the end of the app, until the page is left', async ({
  app,
  platform,
}) => {
  const route = 'pages/apps/jsgl/dailywork_add'
  await app.logIn(people.worker, route)
  await chooseProject(app, inForest)
  const content = app.shown.getByLabel('具体施工内容')
  await content.fill('塔身第三节吊装')
  await choosePeople(app, '现场作业人员-非特种人员', workers[1])
  await app.shown.getByRole('button', { name: workers[1].name }).click()
  await app.shown.getByLabel('姓名').fill('陈建国')
  await submit(app)
  await expect(app.toast('请选择作业日期')).toBeVisible()
  // The complaint also scrolls to the field it is about, which lies outside the part of the form
  // that was being filled in.
  await expect(app.shown.getByLabel('作业日期')).toBeInViewport()

  // The app is started again on the same page. Project, text, the edited name and the supervisor
  // must return, though nothing was ever sent to the platform.
  await app.comeBack(people.worker, route)
  await expect(app.shown.getByRole('article', { name: '陈建国' })).toBeVisible()
  await expect(content).toHaveValue('塔身第三节吊装')
  await expect(app.shown.getByLabel('项目名称')).toHaveValue(inForest.name)
  await expect(app.shown.getByLabel('现场监理')).toHaveValue('孙梅')

  // Leaving by the page's own button drops what was kept, so the same route opens empty
  // afterwards.
  await app.shown.getByRole('button', { name: '返回' }).click()
  await app.open(route)
  await expect(content).toHaveValue('')
  expect(platform.sent('orvex/js/dailywork/submit')).toHaveLength(0)
})

test('lists that did not arrive are loaded again, and late answers bring nobody back', async ({
  app,
  platform,
}) => {
  await app.logIn(people.worker)
  // The failure is set up before the page opens and holds for one request. The picker then offers
  // to load again, and that second request gets the usual answer.
  platform.once('blade-user/myInfo', () => new Response('', { status: 500 }))
  await app.open('pages/apps/jsgl/dailywork_add')
  await app.shown.getByLabel('施工班组长', { exact: true }).click()
  await app.page.getByRole('button', { name: '重新加载' }).click()
  await app.picker.getByRole('radio').first().click()
  await app.tap('确认', app.picker)
  await expect(app.shown.getByLabel('施工班组长', { exact: true })).not.toHaveValue('')

  await choosePeople(app, '项目管理人员', people.constructionManager)
  let answerLate = () => {}
  // Holds back one lookup of people and then lets the usual answer through. The way to the project
  // list and back sets it off, so the person is removed while an answer about him is still out.
  platform.once('blade-user/listById', async (usual) => {
    await new Promise<void>((resolve) => (answerLate = resolve))
    return usual()
  })
  await app.shown.getByLabel('项目名称').click()
  await app.page.goBack()
  const cards = app.shown.getByRole('article')
  await cards.filter({ hasText: '赵刚' }).getByRole('button', { name: '删除' }).click()
  await app.confirm('确定要删除赵刚吗？')
  // The wait is set up before the answer is released, or the response could pass unseen. Its body
  // must have arrived in full before the cards are counted, since the count is already right while
  // the answer is out.
  const answered = app.page.waitForResponse(/listById/)
  answerLate()
  await (await answered).finished()
  await expect(cards).toHaveCount(1)
})

test('a plan waits for the people who were chosen, and refuses a day that has passed', async ({
  app,
  platform,
}) => {
  await app.logIn(people.worker, 'pages/apps/jsgl/dailywork_add', '?now=2026-06-02T08:00')
  await chooseProject(app, inForest)
  let answerLate = () => {}
  // This promise exists before the request does, so answerLate works from the start and may be
  // called whether or not the request has arrived.
  const late = new Promise<void>((resolve) => (answerLate = resolve))
  platform.once('system/workerrealname/listById', (usual) => late.then(usual))
  const crew = app.shown.getByRole('region', { name: '现场作业人员-非特种人员' })
  await crew.getByRole('button', { name: '请选择' }).click()
  await app.shown.getByRole('checkbox', { name: workers[0].name }).click()
  await app.shown.getByRole('button', { name: '确定' }).click()
  await expect(crew).toContainText('加载中...')
  await submit(app)
  await expect(app.toast('人员信息正在加载，请稍候再提交')).toBeVisible()
  answerLate()
  await expect(crew.getByRole('article')).toBeVisible()
  // Of what a card tells, only the name travels with the plan.
  await crew.getByRole('button', { name: workers[0].name }).click()
  await expect(crew.getByRole('textbox')).toHaveCount(1)

  // The app's present is 2026-06-02, so this is the day before. The refused day must not stay in
  // the field: the next submit complains that no day has been chosen.
  await app.pick('作业日期', '2026', '06', '01')
  await expect(app.dialog).toContainText('请选择当前日期之后的时间日期')
  await app.dialog.getByRole('button', { name: '确定' }).click()
  await submit(app)
  await expect(app.toast('请选择作业日期')).toBeVisible()
})

test('a chosen person whose record did not come holds the plan back, until that person is there or removed', async ({
  app,
  platform,
}) => {
  await app.logIn(people.worker, 'pages/apps/whgz/dailywork_add')
  const crew = app.shown.getByRole('region', { name: '现场作业人员-非特种人员' })
  // The index picks the worker and also tells the rounds apart. Round 0 chooses the first worker,
  // and 重试 loads the record: one card. Round 1 chooses the second, and 移除 drops that person after
  // a confirmation, which leaves the one card of round 0.
  for (const [place, button] of ['重试', '移除'].entries()) {
    platform.once('system/workerrealname/listById', () => new Response('', { status: 500 }))
    await crew.getByRole('button', { name: '请选择' }).click()
    await app.shown.getByRole('checkbox', { name: workers[place].name }).click()
    await app.shown.getByRole('button', { name: '确定' }).click()
    await expect(crew).toContainText('1位人员的信息未能加载')
    await submit(app)
    await expect(app.toast('有人员的信息未能加载')).toBeVisible()
    await app.tap(button)
    if (place) await app.confirm('确定要移除这1位人员吗？')
    await expect(crew.getByRole('article')).toHaveCount(1)
    await submit(app)
    // The complaint about the hours is the sign that people no longer hold the plan back: the form
    // has moved on to its next gap.
    await expect(app.toast('请选择作业时间段！')).toBeVisible()
  }
})

test('people who are in no register show on the base line only', async ({ app, platform }) => {
  await app.logIn(people.worker)
  for (const [line, pages, count] of [
    ['base', 'pages/apps', 1],
    ['wh', 'pages/apps/whgz', 0],
  ] as const) {
    // The list is JSON inside a string and begins with null, which the page has to pass over
    // without failing. The record is changed on the server before the page asks for it.
    plansOf(platform, line)[0].tempWorker = '[null,{"name":"临时工"}]'
    await app.open(`${pages}/dailyworklist`)
    await app.shown.getByRole('button', { name: '项目名称' }).first().click()
    // Waiting for a registered worker first gives the count below its meaning: on a page that has
    // not loaded yet, a count of 0 would hold by itself.
    await expect(app.shown.getByRole('article', { name: workers[0].name })).toBeVisible()
    await expect(app.shown.getByRole('article', { name: '临时工' })).toHaveCount(count)
    await expect(app.shown).toContainText('作业时间段08:00至18:00')
  }
})

test('another project never offers the supervisors of the one before', async ({ app, platform }) => {
  await app.logIn(people.worker, 'pages/apps/jsgl/dailywork_add')
  await chooseProject(app, inForest)
  const supervisor = app.shown.getByLabel('现场监理')
  await expect(supervisor).toHaveValue('孙梅')
  const list = 'orvex/js/dailywork/getSuperSenceList'
  // The error comes in the body, with an HTTP status of 200, and its msg is what the toast shows.
  platform.once(list, () => Response.json({ code: 500, msg: '查询失败' }))
  await chooseProject(app, projects[1])
  await expect(app.toast('查询失败')).toBeVisible()
  expect(platform.sent(list)).toHaveLength(2)
  await supervisor.click()
  await app.page.getByRole('button', { name: '重新加载' }).click()
  // Both projects end up with the same name here, so the name alone proves little. That the field
  // had to be loaded again shows the earlier list was not offered.
  await expect(supervisor).toHaveValue('孙梅')
})

test('who may not file or cancel plans can still read them, also when the first try fails', async ({
  app,
  platform,
}) => {
  await app.logIn(people.supervisor, 'pages/apps/jsgl/dailyworklist')
  // The user's id is sent as bare text. Until the request has been made, the first entry is
  // undefined and the poll goes on.
  await expect.poll(() => platform.sent('orvex/js/dailywork/getAddPer')[0]?.text).toBe(people.supervisor.id)
  await expect(app.shown.getByRole('button', { name: '新增' })).toBeHidden()
  platform.once('orvex/js/dailywork/detail', () => new Response('', { status: 500 }))
  await app.shown.getByRole('button', { name: '项目名称' }).first().click()
  await app.shown.getByRole('button', { name: '点击重试' }).click()
  await expect(app.shown).toContainText('作业计划状态待作业')
  // An author may call off a plan in this state, so it is the user, not the state, that hides the
  // button.
  await expect(app.shown.getByRole('button', { name: '取消作业' })).toBeHidden()
})

// The last column is workTimes as it goes back on cancelling. The maintenance line returns the
// JSON as stored, while the other two send the hours in their readable form.
for (const [line, pages, path, hours] of [
  ['construction', 'pages/apps/jsgl', 'orvex/js/dailywork', '08:00至18:00'],
  ['maintenance', 'pages/apps/whgz', 'orvex/wh/dailywork', '["08:00","18:00"]'],
  ['base', 'pages/apps', 'orvex/dailywork', '08:00至18:00'],
]) {
  test(`a ${line} plan is called off once its author is sure, also at the second try, and reviewed`, async ({
    app,
    other,
    platform,
  }) => {
    await app.logIn(people.worker, `${pages}/dailyworklist`)
    await app.shown.getByRole('button', { name: '项目名称' }).first().click()
    await app.shown.getByRole('button', { name: '取消作业' }).click()
    await submit(app)
    await expect(app.toast('请选择原因类型！')).toBeVisible()
    await giveCause(app)
    await confirmCancelling(app, '取消')
    // Code 200 with success false is a failure too. The cause must stay in the form, because the
    // next attempt does not enter it again.
    platform.once(`${path}/start-process`, () => Response.json({ code: 200, data: { success: false } }))
    await confirmCancelling(app, '确定')
    await expect(app.toast('提交失败,请联系总监分配项目现场监理人员！')).toBeVisible()
    await confirmCancelling(app, '确定')
    await expect(app.toast('添加成功')).toBeVisible()
    await expect(app.on(`${pages}/dailywork_detail`)).toBeVisible()
    await expect(app.shown.getByRole('button', { name: '取消作业' })).toBeHidden()

    const sent = platform.sent(`${path}/start-process`).map(({ body }) => body as { projectName: string })
    // Three dialogs, two requests: the one answered with 取消 sent nothing. The id compared next is
    // the one with which the detail was asked for.
    expect(sent).toHaveLength(2)
    expect(sent[1]).toMatchObject({
      id: platform.sent(`${path}/detail`)[0].fields.id,
      isCancel: '0',
      status: 1,
      workTimes: hours,
      causeType: '1',
      causeReason: '雷雨大风',
    })
    await app.shown.getByRole('button', { name: '返回' }).click()
    await expect(app.shown.getByText('任务状态：取消审核中')).toBeVisible()

    // The plan was simply the first in the list, so its project is known only from what was sent.
    await openNewestTask(other, { name: sent[1].projectName }, '取消作业')
    await expect(other.shown).toContainText('原因类型:天气原因')
    await decide(other, '同意', { 审核意见: '已核实天气' })
    await app.tap('搜索')
    await expect(app.shown.getByText('任务状态：取消已审核')).toBeVisible()
  })
}

test('hours that are damaged show empty, and go back to the platform as they came', async ({
  app,
  platform,
}) => {
  // The text breaks off in the middle of the second hour and cannot be parsed as JSON.
  plansOf(platform, 'js')[0].workTimes = '["08:00","18'
  await app.logIn(people.worker, 'pages/apps/jsgl/dailyworklist')
  await app.shown.getByRole('button', { name: '项目名称' }).first().click()
  // toHaveText compares the whole row, so the label alone means an empty value. A check for
  // contained text would also pass with the damaged hours beside it.
  await expect(app.shown.locator('.read-row', { hasText: '作业时间段' })).toHaveText('作业时间段')
  await app.tap('取消作业')
  await giveCause(app)
  await confirmCancelling(app, '确定')
  await expect(app.toast('添加成功')).toBeVisible()
  // The construction line otherwise sends readable hours. What cannot be read goes back unchanged,
  // so cancelling does not wipe the stored value.
  expect(platform.sent('orvex/js/dailywork/start-process')[0].body).toMatchObject({
    workTimes: '["08:00","18',
  })
})
