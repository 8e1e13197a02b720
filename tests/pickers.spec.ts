import { workers } from '../server/directory'
import { meetingsOf } from '../server/meetings'
import { projects } from '../server/projects'
import { expect, people, test, type App } from './app'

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
  await search.fill(`白沙' OR '1'='1`)
  await expect(app.shown.getByText('没有找到项目')).toBeVisible()
  await search.fill('26CYLX000007')
  await expect(rows).toHaveCount(1)
  const asked = platform.sent('project/project/list').map(({ fields }) => fields)
  expect(asked).toEqual(
    ['', `白沙' OR '1'='1`, '26CYLX000007'].map((name) => ({ name, current: '1', size: '20' })),
  )
  await rows.click()
  expect(await app.stored('TEMP_PORJECT')).toEqual(projects[6])
})

test('the people of a project show only when they are known', async ({ app, platform }) => {
  await app.logIn(people.worker, 'pages/apps/jsgl/projectchooselist')
  const path = 'project/project/projectUser'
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
  platform.once(path, () => Response.json({ code: 500, msg: '项目人员未分配' }))
  await app.shown.getByText(projects[1].name).click()
  await expect(app.toast('项目人员未分配')).toBeVisible()
  await expect(app.dialog).toBeHidden()
})

test('people stay ticked through searches and pages, and go back in the order of ticking', async ({
  app,
  platform,
}) => {
  const [first, second, third] = workers
  const onSecondPage = workers[11]
  await app.logIn(people.worker, 'pages/apps/worker_select')
  await tick(app, third, first, second, first, onSecondPage)
  await app.shown.getByPlaceholder('请根据姓名进行搜索').fill(second.name)
  await expect(app.shown.getByRole('checkbox')).toHaveCount(1)
  await expect(app.shown.getByRole('checkbox')).toBeChecked()
  await confirm(app)
  expect(await app.stored('workerId')).toBe([third, second, onSecondPage].map(({ id }) => id).join(','))
  expect(platform.sent('system/workerrealname/selectUserlist')[0].fields).toEqual({ name: '', current: '1' })
})

test('a remote check is created for a project, once', async ({ app, platform, page }) => {
  await app.logIn(people.projectManager, 'pages/apps/projectchooselist')
  await page.evaluate(() => localStorage.setItem('type', '5'))
  const path = 'orvex/videoonline/start-chatroom'
  platform.once(path, () => Response.json({ code: 400, msg: '项目已关闭' }))
  const create = app.shown.getByRole('button', { name: '发起' }).nth(2)
  await create.click()
  await expect(app.toast('项目已关闭')).toBeVisible()
  await create.dblclick()
  await expect(app.toast('会议室创建成功，请填写相关信息')).toBeVisible()
  await expect(app.on('pages/task/home')).toBeVisible()
  const expected = { projectId: projects[2].id, checkType: 5 }
  expect(platform.sent(path).map(({ body }) => body)).toEqual([expected, expected])
  expect(meetingsOf(platform)[0]).toMatchObject({
    projectId: projects[2].id,
    checkType: '5',
    createUser: people.projectManager.id,
  })
})
