/*
 * Gives the app answers in which null, -1, empty texts or bare objects stand where records, lists
 * and texts belong, and checks that its pages still open and respond. A test plans the odd answer
 * on the platform first and then opens the page that asks for it, because an answer planned later
 * would miss the request. Where silence is the point, `errorsOf` listens from before the login and
 * the test ends by expecting its list to be empty. The other tests look at what the page shows or
 * which message stops a form.
 */
import { projects } from '../server/blocks/projects/projects'
import { expect, people, test, type App } from './app'

/**
 * The envelope says 200, so the app sees a success and the oddness lies in `data` alone. It
 * returns a function because a Response body can be read only once, so each call builds a new one.
 */
const answerWith = (data: unknown) => () => Response.json({ code: 200, data })

/** Collects what goes wrong in the app. */
function errorsOf({ page }: App): string[] {
  // The caller gets this array at once and the listeners go on filling it. Errors from before the
  // call are missed, so call it before the login.
  const errors: string[] = []
  page.on('pageerror', (error) => errors.push(error.message))
  // Errors that the app catches and logs arrive here, uncaught ones through `pageerror`. Warnings
  // and plain logs are left out.
  page.on('console', (message) => message.type() === 'error' && errors.push(message.text()))
  return errors
}

test('nothing in the place of a report, its months or a menu entry breaks nothing', async ({
  app,
  platform,
  page,
}) => {
  const errors = errorsOf(app)
  // The usable entry stands last, so a menu that broke off at null, -1 or the numeric path would
  // not reach it.
  platform.once('blade-system/appmenu/buttons', answerWith([null, -1, { path: -1 }, { code: 'notice' }]))
  await app.logIn(people.worker, 'pages/my/home')
  await expect(app.shown.getByText('通知公告')).toBeVisible()

  platform.once('project/project/mobileReport', answerWith({ reportType: null, reportMap: {} }))
  await app.tab('首页').click()
  await expect(app.shown.getByRole('button', { name: '点击重试' })).toBeVisible()
  await expect(app.shown.getByText('澜岫人员')).toBeHidden()

  // Both planned answers serve one request, so after the tap on 点击重试 the page gets a usable report
  // and can draw its chart.
  for (const nothing of [{}, '', -1]) {
    platform.once('system/city/chooseTime', answerWith(nothing))
    platform.once('project/project/projectReport', answerWith({ series: nothing }))
    await app.open('pages/home/report')
    await app.shown.getByRole('button', { name: '点击重试' }).click()
    await expect(app.shown.locator('[role=img]')).toBeVisible()
    await page.goBack()
  }
  expect(errors).toEqual([])
})

test('long texts stay within the screen', async ({ app, platform, page }) => {
  // Without a space there is no natural place to break the line, which makes this the hardest text
  // to fit.
  const long = 'W'.repeat(200)
  // Zero means that everything fits. Content 500 wide in a page of 390 would give 110.
  const overflow = () => app.shown.evaluate((shown) => shown.scrollWidth - shown.clientWidth)
  await app.logIn(people.worker)
  await page.evaluate((name) => localStorage.setItem('defaultProjectName', JSON.stringify(name)), long)
  await app.tab('应用').click()
  // `overflow` measures once and does not wait, so the text has to be there first. Measured too
  // early, an empty page would pass.
  await expect(app.shown).toContainText(long)
  expect(await overflow()).toBe(0)
  platform.once('tool/notify/detail', answerWith({ id: '1', noticeTitle: long, noticeTypeName: long }))
  await app.open('pages/my/notice_detail')
  await expect(app.shown).toContainText(long)
  expect(await overflow()).toBe(0)
})

test('before any sync the project chooser is empty, not failed', async ({ app }) => {
  await app.logIn(people.worker, 'pages/my/chooseproject')
  await expect(app.shown.locator('.van-empty')).toHaveText('未检索到数据')
})

test('a short page ends its list, whatever its total says', async ({ app, platform }) => {
  const records = projects.slice(0, 6).map(({ id, name }) => ({ id, name, path: `/${id}.jpg` }))
  // Six records against a total of 100: a list that believed the total would go on asking for the
  // other 94.
  platform.once('scene/media/page', answerWith({ records, total: 100 }))
  await app.logIn(people.worker, 'pages/apps/photonetselect')
  await app.shown.getByText('没有更多了').scrollIntoViewIfNeeded()
  await app.shown.getByRole('checkbox').last().click()
  // Counted after scrolling to the end and using the last row, when a further request would
  // already have gone out.
  expect(platform.sent('scene/media/page')).toHaveLength(1)
})

test('nothing in the place of a record, a list or a text breaks neither a plan form nor a warning', async ({
  app,
  platform,
  page,
}) => {
  test.slow()
  const errors = errorsOf(app)
  // `on` takes the bare data and keeps answering, whereas `once` takes a whole response for one
  // request. Each round of the loop replaces the answers of the round before.
  const answer = (path: string, data: unknown) => platform.on('GET', path, () => data)
  await app.logIn()
  for (const nothing of [null, {}, '', -1, [null]]) {
    answer('blade-system/dict/dictionary', nothing)
    answer('blade-user/getWorkManagerList', nothing)
    answer('orvex/js/dailywork/getSuperSenceList', nothing)
    answer('system/city/detail', nothing)
    platform.once('blade-user/myInfo', answerWith(nothing))
    await app.open('pages/apps/jsgl/dailywork_add')
    await app.shown.getByLabel('项目名称').click()
    await app.shown.getByRole('button', { name: '选择' }).first().click()
    await app.tap('提交')
    // Either message will do, since both show that 提交 got as far as its own checks instead of
    // throwing.
    await expect(app.toast(/请选择作业日期|人员信息正在加载/)).toBeVisible()
    await page.goBack()
  }
  await app.open('pages/task/home')
  await app.openProject(projects[24])
  for (const imagePath of [null, -1]) {
    answer('blade-desk/process/projectaiimgreport/detail', {
      projectName: '白沙村北',
      imagePath,
      errorType: imagePath,
    })
    await app.taskCard('AI智能预警').click()
    await expect(app.shown.getByPlaceholder('处理意见')).toBeVisible()
    await page.goBack()
  }
  expect(errors).toEqual([])
})

test('entries without a text break no new safety check', async ({ app, platform }) => {
  const errors = errorsOf(app)
  platform.on('GET', 'blade-system/dict/dictionary', () => [{ id: null, dictKey: null, dictValue: null }])
  await app.logIn(people.areaManager, 'pages/apps/safeCheck')
  // One entry in the dictionary, one checkbox: the entry keeps its place although it has no text.
  await expect(app.shown.getByRole('checkbox')).toHaveCount(1)
  await app.refused('提 交', '请输入检查人姓名')
  expect(errors).toEqual([])
})

test('a person or a verdict that is not on offer shows as what it is', async ({ app, platform }) => {
  const answer = (path: string, record: object) => platform.once(path, answerWith({ id: '1', ...record }))
  await app.logIn(people.surveyor)
  // A city verdict of '0' gets its line on the page, while -1 for the province counts as no
  // verdict and its line is left out.
  answer('js/scene/signin/detail', {
    projectName: '白沙村北',
    status: 5,
    isCityexamine: '0',
    isProexamine: -1,
  })
  await app.open('pages/apps/jsgl/signin_in_detail')
  await expect(app.shown).toContainText('市公司审核是否合格')
  await expect(app.shown).not.toContainText('省公司审核')

  answer('blade-desk/process/surveyreport/detail', { status: 3, designUser: '77', designUserName: '周远' })
  platform.once('blade-flow/process/history-flow-list', answerWith([{ id: '1', comment: '', endTime: null }]))
  await app.openTask(people.surveyor, projects[26], '地勘报告')
  // The empty comment and the missing end time must leave empty brackets, not the word null. The
  // `$` makes sure that nothing follows them.
  await expect(app.shown.getByRole('listitem')).toHaveText(/环节\s*任务历时 \[\]\s*结束时间: \[\]$/)
  await expect(app.shown.getByLabel('设计负责人')).toHaveValue('周远')

  const imgList = [{ imagePath: '', result: 2 }]
  answer('blade-desk/process/projectvideoimgreport/detail', {
    status: 1,
    imgList,
    reformOpinion: '未戴安全帽',
  })
  await app.openTask(people.supervisor, projects[10], '视频监控抓拍')
  await app.refused('提交', '请联系管理员创建该地市的安全质量管理专员')
})

test('a code is the same as text and as a number', async ({ app, platform }) => {
  // Here the code comes as the number 2, and further down a result comes as the text '0'. Both
  // must be understood.
  platform.once('blade-user/detail', answerWith({ isFlight: 2 }))
  await app.logIn(people.areaManager, 'pages/apps/home')
  await expect(app.shown.getByRole('button', { name: '待办任务(飞)' })).toBeVisible()

  platform.once('blade-desk/process/videoreport2/detail', answerWith({ list: [{ id: '1', result: '0' }] }))
  await app.openTask(people.constructionManager, projects[10], '远程检查整改')
  await app.refused('处理', '请填写远程查勘1的整改回复')
})

test('null among the tasks of a project, and a task without a step, keep no other from opening', async ({
  app,
  platform,
}) => {
  const { id: businessId, name: projectName } = projects[0]
  const task = {
    taskId: '1',
    businessId,
    projectName,
    category: 'flow_3',
    processDefinitionKey: 'SurveyReport',
  }
  await app.logIn()
  // The null comes first, so a search through the tasks meets it before the one that fits.
  platform.once('blade-flow/work/todo-list', answerWith({ records: [null, task] }))
  await app.openProject(projects[0])
  await app.card(projectName).getByRole('button').first().click()
  await expect(app.on('pages/task/surverreport_handle')).toBeVisible()

  // Without a list there is none.
  platform.once('blade-flow/work/todo-list', answerWith(null))
  await app.open(`pages/task/jsgl/js_signin_in_handle?projectId=${projects[0].id}`)
  await app.confirm('没有找到这条记录的待办任务')
})
