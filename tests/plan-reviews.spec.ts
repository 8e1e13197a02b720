/*
 * Takes work plans through their reviews, person by person, and checks both what the app sends
 * when a step ends and how the plan then looks to the next one. `startReview` puts a plan and its
 * workflow on the platform, `openTask` logs in as whoever has the turn, and `decide` ends the step
 * and returns what was sent. The steps of a test build on each other, since the next person finds
 * a task only after the decision before it. Tables hold what differs between the lines of work, so
 * that they share the same tests.
 */
import type { Person } from '../server/blocks/persons/people'
import type { Platform } from '../server/machinery/platform'
import { storm } from '../server/features/plan-reviews/plan-reviews'
import { plansOf, samplePlan, urgent, type PlanLine } from '../server/features/plans/plans'
import { projects } from '../server/blocks/projects/projects'
import { signinsOf } from '../server/features/sign-ins/signins'
import { workflow } from '../server/machinery/workflow'
import { expect, people, test, type App } from './app'

const { worker, supervisor, areaManager, provinceReviewer } = people
/**
 * The workflow variables that name the next person carry this prefix, as in taskUser_1201, while
 * fields such as `areaManagerUser` hold the bare id.
 */
const taskUser = ({ id }: Person) => `taskUser_${id}`
const project = projects[20]

/** Logs in and opens the one task of this kind in a project. */
async function openTask(app: App, person: Person, kind: string, { name } = project) {
  // Logs in anew on every call, which is how a test passes a plan from one person to the next.
  await app.logIn(person)
  await app.openProject({ name })
  await app.taskCard(kind).click()
  // Waits for the loaded plan, so that later checks for missing fields or buttons do not pass on a
  // page that is still empty.
  await expect(app.shown).toContainText(name)
}

/**
 * The label must match exactly, because 审核意见 is also part of longer labels such as 现场监理审核意见.
 */
const fill = (app: App, field: string, text: string) =>
  app.shown.getByLabel(field, { exact: true }).fill(text)

/** Taps a button that ends the step, and tells what was sent. */
async function decide(app: App, platform: Platform, button: string) {
  // Holds on to the page of this step before the tap. Afterwards `app.shown` may already mean the
  // page that follows.
  const decided = await app.shown.elementHandle()
  await app.tap(button)
  await expect(app.toast('操作成功')).toBeVisible()
  // Several people decide within one test, so the last request is the one that belongs to this
  // tap.
  const { taskId, processInstanceId, ...decision } = platform.sent('blade-flow/work/complete-task').at(-1)
    ?.body as Record<string, unknown>
  // The ids are compared with the stored task here and left out of the result, which lets callers
  // compare the whole decision with fixed values.
  expect({ taskId, processInstanceId }).toEqual({
    taskId: await app.stored('taskId'),
    processInstanceId: await app.stored('processInstanceId'),
  })
  // Returns once the decided page is gone, so that the caller's next step does not run into the
  // app's own way back.
  await decided?.waitForElementState('hidden')
  return decision
}

/** Sends a plan of the worker into a review. */
function startReview(platform: Platform, line: PlanLine, flow: string, fields: object = {}) {
  // `fields` comes last and wins over the sample, for example to name other leaders or to mark a
  // cancellation.
  const plan = { ...samplePlan(project.id), id: platform.newId(), ...fields }
  plansOf(platform, line).unshift(plan)
  workflow(platform).start(flow, { by: worker.id, project: project.id, record: plan })
  return plan
}

const planLists = { js: 'pages/apps/jsgl/dailyworklist', wh: 'pages/apps/whgz/dailyworklist' }
const listedPlan = (app: App) => app.shown.locator('.list-card', { hasText: project.name })

/**
 * What sets the two lines apart. Each quantity holds the field that is sent, its label and the
 * message when it is missing. The line wh asks for none, so the loops over quantities do nothing
 * there.
 */
const lines = [
  {
    line: 'js',
    flow: 'DailyWorkPlan',
    kind: '建设作业计划',
    agree: '同意',
    refuse: '不同意',
    quantities: [
      ['designWorkload', '分项设计工作量', '请填写分项设计工作量'],
      ['quantityDone', '当前已完工分项工作量', '请填写当前已完工分项工作量'],
      ['requiredDays', '剩余还需作业天数（不含当日）', '请填写剩余还需作业天数（不含当日）'],
    ],
    opinion: '审核意见',
  },
  {
    line: 'wh',
    flow: 'WhDailyWorkPlan',
    kind: '维护作业计划',
    agree: '通过',
    refuse: '不通过',
    quantities: [],
    opinion: '现场监理审核意见',
  },
] as const

for (const { line, flow, kind, agree, refuse, quantities, opinion } of lines) {
  // For js this gives designWorkload '0', quantityDone '1' and requiredDays '2', for wh an empty
  // object. The '0' also checks that a zero counts as filled in.
  const entered = Object.fromEntries(quantities.map(([field], place) => [field, String(place)]))
  // The same fields with empty texts, as the area manager's step sends them without asking for
  // them.
  const unasked = Object.fromEntries(quantities.map(([field]) => [field, '']))

  test(`${kind}: a plan passes its reviewers, and its work may begin`, async ({ app, platform }) => {
    const { id } = startReview(platform, line, flow)
    await openTask(app, supervisor, kind)
    // The form names one gap at a time, from top to bottom. Each round meets the message for its
    // field, fills it, and the next tap moves on to the following gap.
    for (const [field, label, missing] of quantities) {
      await app.tap(agree)
      await expect(app.toast(missing)).toBeVisible()
      await fill(app, label, entered[field])
    }
    await app.tap(agree)
    await expect(app.toast('请填写审核意见')).toBeVisible()
    // The form may be longer than the screen, so the message alone is not enough: the missing
    // field must be scrolled into view.
    await expect(app.shown.getByLabel(opinion, { exact: true })).toBeInViewport()
    await fill(app, opinion, '人员证件齐全')
    await app.tap(agree)
    await expect(app.toast('请选择下一步澜岫区域经理审核人')).toBeVisible()
    await app.pick('澜岫区域经理审核人', '林悦')
    // Agreeing sends `flag: 'ok'` and names the area manager twice, with the prefix for the
    // workflow and as a bare id. `constructUser` stays empty because the plan does not go back to
    // its author.
    expect(await decide(app, platform, agree)).toEqual({
      flag: 'ok',
      comment: '人员证件齐全',
      variables: {
        auditCauseThree: '人员证件齐全',
        areaManager: taskUser(areaManager),
        areaManagerUser: areaManager.id,
        areaManagerAudit: '',
        constructUser: '',
        ...entered,
      },
    })

    await openTask(app, areaManager, kind)
    await expect(app.shown).toContainText('人员证件齐全')
    await fill(app, '澜岫区域经理审核意见', '注意防风')
    // The same variables with the roles changed: the opinion now goes into `areaManagerAudit`, and
    // the supervisor's field is sent empty.
    expect(await decide(app, platform, agree)).toEqual({
      flag: 'ok',
      comment: '注意防风',
      variables: {
        areaManagerAudit: '注意防风',
        auditCauseThree: '',
        areaManager: '',
        constructUser: '',
        ...unasked,
      },
    })

    await openTask(app, worker, kind)
    await expect(app.shown.getByRole('textbox')).toHaveCount(0)
    // The author only takes note. The comment is the line's own word for agreeing, 同意 or 通过, and
    // no variables go along.
    expect(await decide(app, platform, '收阅')).toEqual({ flag: 'ok', comment: agree, variables: {} })
    await app.open(planLists[line])
    await expect(listedPlan(app)).toContainText('待作业')
    // Filtered by the plan's id, so that sign-ins of other plans do not count. The approved plan
    // must have exactly two, of types 1 and 2.
    const signins = signinsOf(platform).filter(({ dailyWorkId }) => dailyWorkId === id)
    expect(signins.map(({ workType }) => workType)).toEqual(['1', '2'])
  })

  test(`${kind}: a refused plan comes back to its author with the reason`, async ({ app, platform }) => {
    startReview(platform, line, flow)
    await openTask(app, supervisor, kind)
    // The quantities are filled in for a refusal as well, and they are expected among its
    // variables.
    for (const [field, label] of quantities) await fill(app, label, entered[field])
    await app.tap(refuse)
    await expect(app.toast('请填写审核意见')).toBeVisible()
    await fill(app, opinion, '缺少登高证')
    // A refusal has no `flag`, and `constructUser` names the worker, to whom the plan returns. No
    // area manager has to be chosen for it.
    expect(await decide(app, platform, refuse)).toEqual({
      comment: '缺少登高证',
      variables: { auditCauseThree: '缺少登高证', constructUser: taskUser(worker), ...entered },
    })

    // The app goes to this list by itself after the decision. Opening another page before that
    // could be undone by it.
    await expect(app.on('pages/task/projecttasklist')).toBeVisible()

    // The supervisor can read it again, and change nothing.
    await app.open('pages/task/donetasklist')
    await app.taskCard(project.name).click()
    await expect(app.shown).toContainText('现场监理审核意见')
    await expect(app.shown).toContainText('缺少登高证')
    await expect(app.shown.getByRole('textbox')).toHaveCount(0)
    await expect(app.shown.getByRole('button', { name: agree, exact: true })).toHaveCount(0)
    await app.tap('返回')
    await expect(app.on('pages/task/donetasklist')).toBeVisible()

    await openTask(app, worker, kind)
    await expect(app.shown).toContainText('缺少登高证')
    await decide(app, platform, '收阅')
    await app.open(planLists[line])
    await expect(listedPlan(app)).toContainText('审核未通过')
  })
}

// Agreeing to a cancellation is tried on js and refusing on wh. A refused cancellation leaves the
// plan standing, hence 待作业.
for (const { line, flow, kind, button, outcome } of [
  {
    line: 'js',
    flow: 'DailyWork',
    kind: '建设取消作业',
    button: '同意',
    outcome: '已取消',
  },
  {
    line: 'wh',
    flow: 'WhDailyWork',
    kind: '维护取消作业',
    button: '不同意',
    outcome: '待作业',
  },
] as const) {
  test(`${kind}: after "${button}" its author finds the plan as "${outcome}"`, async ({ app, platform }) => {
    startReview(platform, line, flow, { ...storm, isCancel: '1' })
    await openTask(app, supervisor, kind)
    await expect(app.shown).toContainText(storm.causeReason)
    await app.tap(button)
    await expect(app.toast('请填写审核意见')).toBeVisible()
    await fill(app, '审核意见', '已核实天气')
    // The two decisions differ in more than the text: agreeing carries the flag, refusing carries
    // the author as the next person.
    expect(await decide(app, platform, button)).toEqual(
      button === '同意'
        ? { flag: 'ok', comment: '已核实天气', variables: { auditCause: '已核实天气' } }
        : {
            comment: '已核实天气',
            variables: { auditCause: '已核实天气', constructUser: taskUser(worker) },
          },
    )

    await openTask(app, worker, kind)
    await expect(app.shown.getByRole('textbox')).toHaveCount(0)
    // Taking note of a cancellation repeats the reviewer's opinion and sends the flag even after a
    // refusal, unlike the plan reviews above, where the variables are empty.
    expect(await decide(app, platform, '收阅')).toEqual({
      flag: 'ok',
      comment: '已核实天气',
      variables: { auditCause: '已核实天气' },
    })
    await app.open(planLists[line])
    await expect(listedPlan(app)).toContainText(outcome)
  })
}

test('emergency work is decided by the city, then by the province', async ({ app, platform }) => {
  const kind = '维护紧急作业'
  // Both leaders are already named in the plan, so neither step has to pick the next person.
  startReview(platform, 'wh', 'WhEmergencyDailyWork', {
    ...urgent,
    cityLeaderUser: areaManager.id,
    proLeaderUser: provinceReviewer.id,
  })
  await openTask(app, areaManager, kind)
  await expect(app.shown).not.toContainText('省质检中心审核意见')
  await fill(app, '审核意见', '立即抢修')
  // The city's opinion is sent three times, as the comment, as a variable of that name and as
  // `cityLeaderUserAudit`. `proQuailtyCenter` passes the plan on to the province.
  expect(await decide(app, platform, '通过')).toEqual({
    flag: 'ok',
    comment: '立即抢修',
    variables: {
      comment: '立即抢修',
      cityLeaderUserAudit: '立即抢修',
      proQuailtyCenter: taskUser(provinceReviewer),
    },
  })

  await openTask(app, provinceReviewer, kind)
  await app.tap('不通过')
  await expect(app.toast('请填写省审核意见')).toBeVisible()
  await fill(app, '省质检中心审核意见', '夜间不得登高')
  expect(await decide(app, platform, '不通过')).toEqual({
    comment: '夜间不得登高',
    variables: { proLeaderUserAudit: '夜间不得登高', constructUser: taskUser(worker) },
  })

  await openTask(app, worker, kind)
  // The plan was started with the ids of its leaders, and the page must show their names.
  await expect(app.shown).toContainText('地市分管领导审核人林悦')
  await expect(app.shown).toContainText('省质检中心审核人徐岚')
  expect(await decide(app, platform, '收阅')).toEqual({ flag: 'ok', comment: '通过', variables: {} })
  await app.open(planLists.wh)
  await expect(listedPlan(app)).toContainText('紧急作业未通过')
})

test('nobody decides about a plan that has not arrived, or sends it on to nobody', async ({
  app,
  platform,
}) => {
  startReview(platform, 'js', 'EmergencyDailyWork')
  // The supervisor stands in the city leader's place here and no province leader is given, which
  // is what stops the submission at the end.
  startReview(platform, 'wh', 'WhEmergencyDailyWork', { cityLeaderUser: supervisor.id })
  await app.logIn(supervisor)
  await app.openProject(project)
  platform.once('orvex/js/dailywork/detail', () => Response.json({ code: 500, msg: '作业计划查询失败' }))
  await app.taskCard('建设紧急作业').click()
  await expect(app.toast('作业计划查询失败')).toBeVisible()
  await expect(app.shown.getByRole('button', { name: '收阅' })).toHaveCount(0)
  // An empty record with code 200 is no plan either. The page must offer another try instead of
  // buttons for a decision.
  platform.once('orvex/js/dailywork/detail', () => Response.json({ code: 200, data: {} }))
  await app.shown.getByRole('button', { name: '点击重试' }).click()
  // 点击重试 was visible before the tap too, so the second request is awaited before the page is
  // looked at again.
  await expect.poll(() => platform.sent('orvex/js/dailywork/detail')).toHaveLength(2)
  await expect(app.shown.getByRole('button', { name: '点击重试' })).toBeVisible()
  await expect(app.shown.getByRole('button', { name: '收阅' })).toHaveCount(0)
  await app.page.goBack()

  await app.taskCard('维护紧急作业').click()
  await fill(app, '审核意见', '同意抢修')
  await app.tap('通过')
  await expect(app.toast('缺少下一步处理人，无法提交')).toBeVisible()
  // Covers the whole test: neither the plan that failed to load nor the one without a next person
  // sent a decision.
  expect(platform.sent('blade-flow/work/complete-task')).toHaveLength(0)
})

test('an id that came as a number goes back as one, and odd lists hide no card', async ({
  app,
  platform,
}) => {
  const plan = startReview(platform, 'wh', 'WhDailyWorkPlan', { tempWorker: '[{"name":"临时工"}]' })
  const answer = (path: string, data: unknown) =>
    platform.once(path, () => Response.json({ code: 200, data }))
  // Spreads the started plan and replaces a few fields with other shapes: a number as status, a
  // list of times, and people with a null among them and a numeric id.
  answer('orvex/wh/dailywork/detail', {
    ...plan,
    status: 14,
    workTimes: ['08:00', '18:00'],
    qypersonList: [null, { id: 1201, name: '林悦' }],
  })
  answer('blade-user/listById', [null, { id: '1', name: '陈宇', laborFileList: '', certFileList: -1 }])
  answer('blade-flow/work/complete-task', true)
  await openTask(app, supervisor, '维护作业计划')
  await expect(app.shown.getByRole('article', { name: '陈宇' })).toBeVisible()
  await expect(app.shown).toContainText('作业时间段08:00至18:00')
  await expect(app.shown).not.toContainText('临时工')
  await fill(app, '现场监理审核意见', '人员证件齐全')
  await app.pick('澜岫区域经理审核人', '林悦')
  // The bare id must still be the number 1201, not the text '1201'. Only the prefixed form turns
  // it into text.
  expect(await decide(app, platform, '通过')).toMatchObject({
    variables: { areaManagerUser: 1201, areaManager: 'taskUser_1201' },
  })
})

test('a review tells whose people did not load, and asks for them alone', async ({ app, platform }) => {
  startReview(platform, 'js', 'DailyWork', { ...storm, isSpecial: '2' })
  // Without special trades nobody misses the specialists.
  for (const register of ['blade-user', 'system/specialperson']) await app.lose(`${register}/listById`)
  await openTask(app, supervisor, '建设取消作业')
  await expect(app.shown.getByRole('article', { name: '张建国' })).toBeVisible()
  // One tap repeats the request for the people that are missing, after which 陈宇 appears beside
  // 张建国, who was there before.
  await app.shown.getByText('尚未加载，点击重试').click()
  await expect(app.shown.getByRole('article', { name: '陈宇' })).toBeVisible()
  const asked = ['blade-user', 'system/specialperson', 'system/workerrealname']
  // blade-user reaches 1 through the second try. The workers loaded the first time and stay at 1,
  // and the specialists stay at 0 because this plan does not need them.
  expect(asked.map((register) => platform.sent(`${register}/listById`).length)).toEqual([1, 0, 1])
})

// No list opens the pages of the oldest line: they take the task that was opened last.
for (const { route, title, kind, flow, field } of [
  {
    route: 'pages/task/dailywork_handle',
    title: '每日作业填报',
    kind: '建设取消作业',
    flow: 'DailyWork',
    field: 'auditCause',
  },
  {
    route: 'pages/task/emergencyDailywork_handle',
    title: '每日紧急作业',
    kind: '建设紧急作业',
    flow: 'EmergencyDailyWork',
    field: 'auditCauseTwo',
  },
]) {
  test(`${route} decides by its address alone`, async ({ app, platform }) => {
    startReview(platform, 'base', flow)
    // The task is opened from its usual card first, because the address opened next names no task.
    await openTask(app, supervisor, kind)
    await app.open(route)
    await expect(app.shown.getByRole('heading', { name: title })).toBeVisible()
    await fill(app, '审核意见', '情况属实')
    // The route decides which variable takes the opinion: `auditCause` on the daily page,
    // `auditCauseTwo` on the emergency one.
    expect(await decide(app, platform, '不同意')).toEqual({
      comment: '情况属实',
      variables: { [field]: '情况属实', constructUser: taskUser(worker) },
    })
    // This path has neither js nor wh in it. One request shows that the page opened by its route
    // loaded the plan from its own line.
    expect(platform.sent('orvex/dailywork/detail')).toHaveLength(1)
  })
}
