/*
 * Walks through the pages on which projects, companies, people and media are chosen and meetings
 * are created. A test makes its choice as a user would, then compares the request that reached the
 * platform, the value left in the app's storage, or what the form shows after the return. Order
 * matters throughout: choices are expected in the order of the taps, not in that of the list.
 * Leaving a picker by going back must change nothing.
 */
import { specialists, workers } from '../server/blocks/persons/directory'
import { everybody } from '../server/blocks/persons/people'
import { projects } from '../server/blocks/projects/projects'
import { expect, people, test, type App } from './app'

/**
 * Taps one after the other in the given order. A tap toggles, so somebody named twice ends up not
 * chosen.
 */
async function tick(app: App, ...chosen: { name: string }[]) {
  for (const { name } of chosen) await app.shown.getByRole('checkbox', { name }).click()
}
const confirm = (app: App) => app.shown.getByRole('button', { name: '确定' }).click()

test('a project is found by part of its name or its code, also with a quote in the search', async ({
  app,
  platform,
}) => {
  await app.logIn(people.worker, 'pages/choose/projectchooselist')
  const search = app.shown.getByPlaceholder('搜索项目名称或者编码')
  const rows = app.shown.getByRole('button', { name: '选择' })
  await expect(rows).toHaveCount(20)
  // The quote has to reach the platform as ordinary text and match no project, instead of widening
  // the search to all of them.
  await search.fill(`白沙' OR '1'='1`)
  await expect(app.shown.getByText('没有找到项目')).toBeVisible()
  await search.fill('26CYLX000007')
  await expect(rows).toHaveCount(1)
  // Three requests are expected: the first list with an empty name, then one for each search. Each
  // search starts again at page 1, and the numbers are texts because they travel as fields of the
  // request.
  const asked = platform.sent('project/project/list').map(({ fields }) => fields)
  expect(asked).toEqual(
    ['', `白沙' OR '1'='1`, '26CYLX000007'].map((name) => ({ name, current: '1', size: '20' })),
  )
  await rows.click()
  // The whole record is stored, not just its id. Code 26CYLX000007 belongs to the seventh project,
  // which has index 6.
  expect(await app.stored('TEMP_PORJECT')).toEqual(projects[6])
})

test('the people of a project show only when they are known', async ({ app, platform }) => {
  await app.logIn(people.worker, 'pages/apps/jsgl/projectchooselist')
  const path = 'project/project/projectUser'
  // The answer leaves out the surveyor, so the line 地勘负责人 must stay in the dialog with nothing
  // after its colon.
  platform.once(path, () =>
    Response.json({ code: 200, data: { manageUser: { name: '吴昊' }, dianxin: { name: '钱信' } } }),
  )
  await app.shown.getByText(projects[0].name).click()
  await expect(app.dialog.getByRole('listitem')).toHaveText([
    '项目经理:吴昊',
    '地勘负责人:',
    '电信负责人:钱信',
  ])
  await app.dialog.getByRole('button', { name: '关闭' }).click()
  // The refusal is in the body alone, since `Response.json` sends HTTP status 200 by default. The
  // app has to look at `code`.
  platform.once(path, () => Response.json({ code: 500, msg: '项目人员未分配' }))
  await app.shown.getByText(projects[1].name).click()
  // Waiting for the message first gives the next line its meaning: before the answer arrives the
  // dialog is hidden anyway.
  await expect(app.toast('项目人员未分配')).toBeVisible()
  await expect(app.dialog).toBeHidden()
})

test('a form shows what was chosen for it, and nothing after going back without a choice', async ({
  app,
  platform,
}) => {
  const back = () => app.shown.getByRole('button', { name: '返回' }).click()
  const cards = app.shown.getByRole('region', { name: '现场作业人员-非特种人员' }).getByRole('article')
  const [first, second, third] = workers
  // Index 11 is the twelfth worker, who is not on the first page, so the choice has to hold across
  // pages.
  const onSecondPage = workers[11]
  await app.logIn(people.worker, 'pages/apps/dailywork_add')
  const project = app.shown.getByLabel('项目名称')
  await project.click()
  // Going back without a choice must leave the field empty, with no project from an earlier visit
  // filled in.
  await back()
  await expect(project).toHaveValue('')
  await project.click()
  await app.shown.getByRole('button', { name: '选择' }).nth(1).click()
  await expect(project).toHaveValue(projects[1].name)

  await app.shown.getByLabel('施工单位').click()
  await app.shown.getByPlaceholder('搜索施工单位名称').fill('鼎筑')
  await expect(app.shown.getByRole('button', { name: '选择' })).toHaveCount(1)
  await app.shown.getByRole('button', { name: '选择' }).click()
  await expect(app.shown.getByLabel('施工单位')).toHaveValue('青岚鼎筑通信工程有限公司')

  const openWorkers = () => app.shown.getByRole('button', { name: '请选择' }).last().click()
  await openWorkers()
  // Traced through: third on, first on, second on, first off again, twelfth on. That leaves third,
  // second and twelfth, hence the three cards below.
  await tick(app, third, first, second, first, onSecondPage)
  // The search hides two of the three chosen people. Confirming must still return all three, and
  // the one in sight must still be ticked.
  await app.shown.getByPlaceholder('请根据姓名进行搜索').fill(second.name)
  await expect(app.shown.getByRole('checkbox')).toHaveCount(1)
  await expect(app.shown.getByRole('checkbox')).toBeChecked()
  await confirm(app)
  await expect(cards).toHaveCount(3)
  // `evaluateAll` reads once without waiting, so the count above has to be reached first.
  const names = await cards.evaluateAll((all) => all.map((card) => card.getAttribute('aria-label')))
  expect(names).toEqual([third, second, onSecondPage].map(({ name }) => name))
  expect(platform.sent('system/workerrealname/selectUserlist')[0].fields).toEqual({ name: '', current: '1' })
  await openWorkers()
  // This tick is dropped by going back. Had it been kept, there would be a fourth card.
  await tick(app, first)
  await back()
  await expect(cards).toHaveCount(3)
})

test('the other pickers ask their own list and leave their choice under their own keys', async ({
  app,
  platform,
}) => {
  const button = () => app.shown.getByRole('button', { name: '选择' }).first().click()
  const row = () => app.shown.getByText(projects[1].name).click()
  // Ticks the second row before the first, so the ids are expected as those of index 1, then index
  // 0. The button shows how many are chosen.
  const twoRows = async () => {
    for (const place of [1, 0]) await app.shown.getByRole('checkbox').nth(place).click()
    await app.shown.getByRole('button', { name: '(2)' }).click()
  }
  const search = { current: '1', size: '20', name: '' }
  // The list under whgz is expected to begin with the first project of this build type, not with
  // `projects[0]`.
  const maintained = projects.find(({ buildType }) => buildType === '3')
  // One row per picker: its page, the list it asks, the fields it sends, the way to choose, and
  // what it leaves in storage. `as const` keeps the rows as tuples, so that each position has its
  // own type when the loop takes them apart.
  const cases = [
    [
      'all_project_select_list',
      'project/project/projectAlllist',
      search,
      button,
      { TEMP_PORJECT: projects[0] },
    ],
    [
      'whgz/projectchooselist',
      'wh/project/project/whphonelist',
      search,
      button,
      { TEMP_PORJECT: maintained },
    ],
    [
      'projectselect',
      'project/project/list',
      search,
      row,
      { TEMP_PROJECT_ID: projects[1].id, TEMP_PROJECT_NAME: projects[1].name },
    ],
    [
      'worker_select_const',
      'blade-user/selectUserList',
      search,
      twoRows,
      { constId: `${everybody[1].id},${everybody[0].id}` },
    ],
    [
      'worker_select_special',
      'system/specialperson/userComList',
      search,
      twoRows,
      { specialId: `${specialists[1].id},${specialists[0].id}` },
    ],
    [
      'videoneselect',
      'scene/media/page',
      { current: '1', size: '20', type: '2' },
      twoRows,
      { temp_pic_paths: expect.stringMatching(/^[^,]+-1,[^,]+-0$/) },
    ],
  ] as const
  await app.logIn(people.worker)
  for (const [route, path, query, choose, left] of cases) {
    await app.open(`pages/apps/${route}`)
    await choose()
    // The picker goes back by itself after a choice. Storage is read after this wait, when the
    // choice has been written.
    await expect(app.on('pages/task/home')).toBeVisible()
    expect(platform.sent(path)[0].fields).toEqual(query)
    // For `videoneselect` the expected value is a pattern: two parts joined by a comma, ending in
    // -1 and -0 like the places of the ticked rows.
    for (const [key, value] of Object.entries(left)) expect(await app.stored(key)).toEqual(value)
  }
})

test('a meeting is created by name, again after an answer without data', async ({ app, platform }) => {
  const path = 'orvex/videoonline/start-chatroom'
  const submit = () => app.shown.getByRole('button', { name: '提交' }).click()
  await app.logIn(people.projectManager, 'pages/apps/customproject')
  await submit()
  await expect(app.toast('请填写会议名称')).toBeVisible()
  await app.shown.getByPlaceholder('请输入').fill('汛期巡查')
  // Success without data still counts as a failure. The form must stay open, so that the same name
  // can be submitted again.
  platform.once(path, () => Response.json({ code: 200, data: null }))
  await submit()
  await expect(app.toast('失败!')).toBeVisible()
  await submit()
  await expect(app.on('pages/task/home')).toBeVisible()
  // Index 1 is the submission after the failed one. The first attempt, without a name, therefore
  // sent nothing.
  expect(platform.sent(path)[1].body).toEqual({
    checkType: '',
    VIDEO_TITLE: '',
    remarks: '',
    projectName: '汛期巡查',
  })
  expect(await app.stored('IS_NEED_UPDATE')).toBe(true)
})

test('a remote check is created for a project, once, and its creator invites people of three parties', async ({
  app,
  platform,
  page,
}) => {
  const path = 'orvex/videoonline/start-chatroom'
  await app.logIn(people.projectManager, 'pages/apps/video_remote')
  await app.shown.getByRole('button', { name: '发起会议' }).click()
  platform.once(path, () => Response.json({ code: 400, msg: '项目已关闭' }))
  const create = app.shown.getByRole('button', { name: '发起' }).nth(2)
  await create.click()
  await expect(app.toast('项目已关闭')).toBeVisible()
  // Two quick taps may create one meeting only. With the refused attempt before it that makes two
  // requests, and a third would mean that the second tap got through.
  await create.dblclick()
  await expect(app.toast('会议室创建成功，请填写相关信息')).toBeVisible()
  const expected = { projectId: projects[2].id, checkType: 5 }
  expect(platform.sent(path).map(({ body }) => body)).toEqual([expected, expected])

  await app.on('pages/apps/video_remote').getByText(projects[2].name).click()
  const participants = app.shown.getByPlaceholder('请选择参会人员')
  const choose = app.shown.getByRole('button', { name: '选择参会人员' })
  await choose.click()
  for (const [party, person] of [
    ['施工', people.worker],
    ['地勘', people.surveyor],
    ['监理', people.supervisor],
  ] as const) {
    await app.shown.getByRole('tab', { name: party }).click()
    await tick(app, person)
  }
  // Tapping the tab 监理 again loads its people anew. Confirming waits for that request, to show
  // that a reloaded list does not lose the ticks.
  const asked = platform.received.length
  await app.shown.getByRole('tab', { name: '监理' }).click()
  await expect.poll(() => platform.received.length).toBe(asked + 1)
  await confirm(app)
  await expect(participants).toHaveValue('陈宇,马林,孙梅')
  // The form has taken the people over and the key is empty again. A value left there could turn
  // up in a later choice.
  expect(await app.stored('userId')).toBeNull()

  await choose.click()
  await expect(app.shown.getByRole('checkbox', { name: '马林' })).toBeChecked()
  // 马林 is already ticked, so this tap takes him off. Leaving without confirming must bring all
  // three names back to the form.
  await tick(app, people.surveyor)
  await page.goBack()
  await expect(participants).toHaveValue('陈宇,马林,孙梅')
  expect(await app.stored('userId')).toBeNull()
})
