/*
 * Follows a dangerous-work file from an empty form to its downloaded document, in one long test.
 * The form is submitted too early several times to see each refusal, and a failure is planted both
 * in the tree and in the submit. Afterwards the list is searched and the document opened, with
 * requests counted to catch any sent twice.
 */
import { projects } from '../server/blocks/projects/projects'
import { expect, people, test } from './app'
import { photo } from './files'

test('a file is added through three levels of the tree, found, and its document fetched', async ({
  app,
  page,
  platform,
}) => {
  test.slow()
  const submit = 'scene/dangerfile/submit'
  const names = app.shown.locator('li .name')
  // The text must end the toast, so '请选择项目' would not be satisfied by a longer message that merely
  // begins with it.
  const refused = async (text: string) => {
    await app.tap('提交')
    await expect(app.toast(new RegExp(`${text}\\s*$`))).toBeVisible()
  }
  // The app's clock is set through the address, which is why the picked date can be expected as
  // 2026-05-10.
  await app.logIn(people.supervisor, 'pages/apps/dangerfile', '?now=2026-05-10T09:00')
  await app.tap('新增')
  await refused('请选择项目')
  await app.shown.getByPlaceholder('请选择项目名称').click()
  await app.shown.getByText(projects[5].name).click()
  await refused('请选择危险性文件')

  await app.shown.getByPlaceholder('请选择危险性文件').click()
  await names.getByText('基坑工程').click()
  await expect(names.getByText('基坑支护与降水')).toBeVisible()
  // Only the next level to be loaded fails. The names must stay on screen, so that a neighbour can
  // be tapped instead.
  platform.once('scene/dangerfile/getdanlisttreelazy', () => new Response(null, { status: 500 }))
  await names.getByText('基坑支护与降水').click()
  await expect(app.toast('服务器异常请稍后再试')).toBeVisible()
  await names.getByText('土方开挖').click()
  await names.getByText('人工挖孔桩').click()
  // The chosen name is the end of its branch, so the level below it is empty; going back shows its
  // two siblings again.
  await expect(names).toHaveCount(0)
  await app.shown.getByText('返回层级').click()
  await expect(names).toHaveCount(2)
  await app.shown.getByRole('searchbox').fill('挖孔')
  await app.shown.getByRole('searchbox').blur()
  await expect(names).toHaveText(['人工挖孔桩'])
  await app.tap('选择')

  await refused('请选择检查时间')
  await app.pick('检查时间')
  await app.capture(photo(), () => app.tap('添加照片'))
  await expect(app.shown).toContainText('1/8')
  // Code 200 with null as data must count as a failed submit, and the form must keep its values
  // for the next attempt.
  platform.once(submit, () => Response.json({ code: 200, data: null }))
  await refused('添加失败！')
  await app.shown.getByRole('button', { name: '提交' }).dblclick()
  await expect(app.on('pages/apps/dangerfile').locator('.list-card').first()).toContainText('2026-05-10')
  const body = {
    projectId: projects[5].id,
    projectName: projects[5].name,
    checkTime: '2026-05-10',
    dangerMenuName: '人工挖孔桩',
    dangermenuId: '112',
    imgPath: expect.stringContaining('/upload/'),
  }
  // Two requests in total: the failed one and a single one for the double click.
  expect(platform.sent(submit).map((request) => request.body)).toEqual([body, body])

  const lists = () => platform.sent('scene/dangerfile/list').length
  const before = lists()
  await app.shown.getByRole('searchbox').fill('挖孔桩')
  await app.shown.getByRole('searchbox').press('Enter')
  await expect(app.shown.locator('.list-card')).toHaveCount(2)
  // Pressing Enter must load the list exactly once.
  expect(lists()).toBe(before + 1)
  await app.tap('搜索')
  await expect(app.shown.locator('.list-card')).toHaveCount(2)
  await app.tap('查看详情', app.shown.locator('.list-card').first())
  await expect(app.shown).toContainText('1/8')
  // Both waits start before the click, because it sets off a download and a popup together.
  const saved = page.waitForEvent('download')
  const opened = page.waitForEvent('popup')
  await app.shown.getByText('点击下载').click()
  expect((await saved).suggestedFilename()).toBe('人工挖孔桩专项施工方案.pdf')
  await (await opened).close()
  await app.tap('关闭')
  await expect(app.on('pages/apps/dangerfile')).toBeVisible()
})
