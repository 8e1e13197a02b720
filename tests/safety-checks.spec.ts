import { projects } from '../server/blocks/projects/projects'
import { itemNames } from '../server/features/safety-checks/items'
import { expect, people, test, type App } from './app'
import { photo } from './files'

const list = 'pages/apps/safeCheckList'
const submitCheck = 'report/safechecktask/submit'
const submitItems = 'report/safecheckdetail/submit'
const checker = people.safetySpecialist

const group = (app: App, name: string) => app.shown.getByRole('group', { name, exact: true })
const counts = (app: App, name: string) => group(app, name).locator('.counts')

async function nameChecker(app: App) {
  await app.shown.getByPlaceholder('请输入检查人姓名').fill(checker.name)
  await app.capture(photo(), () => app.tap('添加照片'))
  await expect(app.shown.getByRole('button', { name: '删除照片1' })).toBeVisible()
}

async function judge(app: App, item: string, result: string) {
  await group(app, item).getByText(item).click()
  await app.answer('结论:', result, group(app, item))
}

test('a self check leads from the menu through its three groups back to the list', async ({
  app,
  page,
  platform,
}) => {
  test.slow()
  const [first, second, third] = itemNames[1]
  await app.logIn(checker, 'pages/my/home')
  await app.pick('同步项目信息', '云汀市')
  await expect(app.toast('同步后项目合计')).toBeVisible()
  await app.tab('应用').click()
  // The list below the form has nothing to say to who fills that in.
  platform.once('scene/safecheck/list', () => Response.json({ code: 200, data: { records: [], total: 0 } }))
  const answered = page.waitForResponse(/safecheck\/list/)
  await app.shown.getByText('安全质量检查记录').click()
  await answered
  await page.waitForTimeout(200)
  expect(await app.toast('未检索到数据').count()).toBe(0)
  await app.tap('项目流程查询')
  await expect(app.toast('未匹配到项目')).toBeVisible()
  await app.shown.getByPlaceholder('请选择检查项目名称').click()
  await app.shown.getByText(projects[3].name).click()
  await app.tap('确定')
  await app.answer('塔桅施工', '涉及')
  await app.tap('提 交')
  await expect(app.toast('请输入检查人姓名')).toBeVisible()
  await nameChecker(app)
  await page.evaluate(() => localStorage.setItem('type', '5'))
  await app.tap('提 交')

  await counts(app, '主控项').click()
  await judge(app, first, '合格')
  expect(platform.sent(submitCheck)[0].body).toEqual({
    latitude: '',
    longitude: '',
    id: '',
    projectName: projects[3].name,
    projectId: projects[3].id,
    sourceId: '',
    taskType: 3,
    checkName: checker.name,
    checkRole: '项目经理',
    checkPic: expect.stringContaining('/upload/'),
    projectType: '澜岫项目',
    projectState: '安全检查项@塔桅施工、涉及',
    check3: '',
    check4: '',
    check5: '',
  })
  // Back to the list and forth again, it stays the same check with the same answers.
  await app.tap('返回')
  await app.tap('返回', app.on('pages/apps/safeCheck'))
  await app.tap('添加')
  await expect(app.shown.getByText(/^已恢复/)).toBeVisible()
  await app.tap('提 交')
  await expect(counts(app, '主控项')).toContainText('1/3')
  await app.tap('提交')
  await expect(app.toast('主控项必须全部检查')).toBeVisible()
  await app.answer('结论:', '不合格', group(app, second))
  await group(app, second).getByPlaceholder('请输入不合格原因').fill('一人未挂安全带')

  // A photo finds its item although the next one has been opened.
  const letPhotoGo = platform.hold('blade-resource/oss/endpoint/put-img-file')
  await app.tap('添加照片')
  await app.capture(photo(2), () => page.getByText('相机', { exact: true }).click())
  await judge(app, third, '不涉及')
  letPhotoGo()
  await group(app, second).getByText(second).click()
  await expect(group(app, second).locator('.photo')).toHaveCount(1)
  await expect(counts(app, '主控项')).toContainText('3/3 合格－1不合格－1不涉及－1')
  await app.tap('提交')
  await expect(app.toast('请勾选跳过或至少检查一项非主控项')).toBeVisible()
  // The rows of the group above unfold, too, and don't push it away from the finger.
  const last = counts(app, '安全检查项')
  await last.click({ trial: true })
  const { y } = (await last.boundingBox())!
  await last.click()
  expect((await last.boundingBox())!.y).toBeCloseTo(y, 0)
  await app.answer('检查非主控项', '跳过')
  await judge(app, itemNames[4][1], '合格')

  platform.once(submitItems, () => new Response(null, { status: 500 }))
  await app.tap('提交')
  await expect(app.toast('服务器异常请稍后再试')).toBeVisible()
  await app.shown.getByRole('button', { name: '提交' }).dblclick()
  await expect(app.on(list)).toContainText('任务数：')

  const { id } = platform.sent(submitCheck)[1].body as { id: string }
  const [failed, sent, ...more] = platform.sent(submitItems).map(({ body }) => body as object[])
  expect([failed, ...more]).toEqual([sent])
  expect(sent).toHaveLength(8)
  expect(sent[1]).toEqual({
    id: '',
    taskId: id,
    enumId: '1460300000000000011',
    name: second,
    qualityLevel: '1',
    checkResult: '不合格',
    pickNum: 1,
    checkData: '一人未挂安全带',
    picPath: expect.stringContaining('/upload/'),
  })
  expect(await app.stored('type')).toBe(5)
})

for (const left of ['unfinished', 'unsent'])
  test(`a check that was left ${left} gives neither its id nor its photo to the next site`, async ({
    app,
    page,
    platform,
  }) => {
    const [former, next] = projects.filter(({ cityNameStr }) => cityNameStr === '云汀市')
    await app.logIn(checker, 'pages/my/home')
    await app.pick('同步项目信息', '云汀市')
    await expect(app.toast('同步后项目合计')).toBeVisible()
    await app.open(list)
    await app.tap('添加')
    const field = app.shown.getByPlaceholder('请选择检查项目名称')
    const choose = async ({ name }: { name: string }, opener = field) => {
      await opener.click()
      await app.shown.getByText(name).click()
      await app.tap('确定')
    }
    await choose(former)
    await nameChecker(app)
    await page.context().setOffline(left === 'unsent')
    await app.tap('提 交')
    if (left === 'unfinished') await expect(app.on('pages/apps/safeCheckDetail')).toBeVisible()
    else await expect(app.toast('当前没有网络信号，这次没有提交')).toBeVisible()
    await page.goBack()
    await page.context().setOffline(false)

    await app.comeBack(checker, 'pages/my/home')
    await choose(next, app.shown.getByText('选择项目'))
    await app.open(list)
    await page.evaluate(() => {
      const decrypt = crypto.subtle.decrypt.bind(crypto.subtle)
      const slowly = () => new Promise((resolve) => setTimeout(resolve, 1500))
      crypto.subtle.decrypt = (...sealed) => slowly().then(() => decrypt(...sealed))
    })
    await app.tap('添加')
    // Who only has a look at the projects, be it before the check is back, stays with the former one and all that was entered.
    await field.click()
    await app.tap('返回')
    await expect(app.shown.getByText(/^已恢复/)).toBeVisible()
    await field.click()
    await app.tap('返回')
    await expect(field).toHaveValue(former.name)
    await expect(app.shown.getByRole('button', { name: '删除照片1' })).toBeVisible()
    if (left === 'unsent') {
      // What is taken now belongs to the site at which its user stands.
      await app.tap('删除照片1')
      await app.confirm('是否要删除该图片')
      await nameChecker(app)
      await choose(next)
    } else {
      await choose(next)
      await app.refused('提 交', '请至少拍摄一张检查人照片')
      await nameChecker(app)
    }
    await app.tap('提 交')
    await expect(app.on('pages/apps/safeCheckDetail')).toBeVisible()
    expect(platform.sent(submitCheck).at(-1)!.body).toMatchObject({ id: '', projectId: next.id })
  })

test('a self check waits for whoever was told that its photo is still going up', async ({
  app,
  platform,
}) => {
  await app.logIn(checker, list)
  await app.tap('添加')
  await app.shown.getByPlaceholder('请输入检查人姓名').fill(checker.name)
  const arrive = platform.hold('blade-resource/oss/endpoint/put-img-file')
  await app.capture(photo(), () => app.tap('添加照片'))
  await expect(app.shown.getByRole('status', { name: '上传中' })).toBeVisible()
  await app.refused('提 交', '正在上传')
  await app.tap('返回')
  await app.tap('添加')
  await expect(app.shown.getByPlaceholder('请输入检查人姓名')).toHaveValue(checker.name)
  arrive()
  await expect(app.shown.getByRole('button', { name: '照片1', exact: true })).toBeVisible()
})

test('an assigned check keeps its project, outlasts the app, and shows in the statistics', async ({
  app,
  platform,
}) => {
  test.slow()
  const project = projects[1]
  const assigned = async () => {
    await app.tab('项目任务').click()
    await app.shown.getByRole('button', { name: project.name }).click()
  }
  await app.logIn(checker, list)
  await app.shown.getByRole('searchbox').fill('登高')
  await expect(app.shown.locator('.list-card')).toHaveCount(1)
  await app.tap('添加')
  await app.shown.getByPlaceholder('请选择检查项目名称').click()
  await app.confirm('请等待项目同步成功！')
  await app.tap('返回')
  await assigned()
  await app.tap('项目流程查询')
  await expect(app.shown.locator('.van-tag').last()).toHaveText('未提交')
  await app.tap('返回')
  await nameChecker(app)
  await app.tap('提 交')
  await counts(app, '主控项').click()
  for (const item of itemNames[1]) await judge(app, item, '合格')
  await app.answer('检查非主控项', '跳过')
  await app.answer('日常管理项', '跳过')

  await app.comeBack(checker, list)
  await assigned()
  await expect(app.shown.getByPlaceholder('请输入检查人姓名')).toHaveValue(checker.name)
  platform.once('system/safecheckenum/enumList', () => new Response(null, { status: 500 }))
  await app.tap('提 交')
  await expect(app.shown.getByText('加载失败')).toBeVisible()
  await app.tap('提交')
  await expect(app.toast('检查项尚未加载')).toBeVisible()
  await app.tap('点击重试')
  await expect(app.shown.getByRole('radio', { name: '跳过', checked: true })).toHaveCount(2)
  await expect(counts(app, '主控项')).toContainText('3/3')
  await app.tap('提交')
  await expect(app.on(list).locator('.list-card', { hasText: project.name })).toContainText('已完成')
  expect(platform.sent(submitCheck)[1].body).toMatchObject({ taskType: 1, projectId: project.id })
  await assigned()
  await expect(app.toast('已完成该任务')).toBeVisible()

  const letGo = platform.hold('report/projectstatus/detailByProjectId')
  await app.open('pages/apps/safeCheckReport')
  await expect(app.mask).toBeVisible()
  await expect(app.shown.locator('.van-tag')).toHaveCount(0)
  letGo()
  await expect(app.shown.locator('.van-tag--success')).toHaveText(['已提交', '已传阅', '3条', '2条', '1条'])
  await expect(app.shown.locator('.van-tag--danger')).toHaveText(['未涉及', '未提交'])
})

test('answers that arrive are counted, and the next check of a quantity task starts empty', async ({
  app,
  platform,
}) => {
  await app.page.route(/enumList/, (route) =>
    route.fulfill({ json: { code: 200, data: [{ id: '1', name: '接地', checkResult: '不合格' }] } }),
  )
  await app.logIn(checker, list)
  await app.tap('检查内容：登高作业防护抽查')
  await nameChecker(app)
  await app.tap('提 交')
  await expect(app.shown.getByText('不合格－1')).toHaveCount(3)
  await app.tap('提交')
  // The page is covered before it can go back, and then the app ends.
  await expect(app.toast('操作成功')).toBeVisible()
  await app.open('pages/my/help')
  await app.comeBack(checker, list)
  await expect(app.on(list)).toContainText('剩余数：1')
  await app.tap('检查内容：登高作业防护抽查')
  await nameChecker(app)
  await app.tap('提 交')
  await expect.poll(() => platform.sent(submitCheck)[1]?.body).toMatchObject({ id: '', taskType: 2 })
})
