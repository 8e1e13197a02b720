import { expect, people, test } from './app'

test('a sketched form takes several pictures at once and sends nothing', async ({ app, page, platform }) => {
  await app.logIn(people.worker, 'pages/apps/scene')
  await app.pick('场景', '机械开挖场景（孔桩）')
  const chooser = page.waitForEvent('filechooser')
  await app.shown.getByRole('button', { name: '添加照片' }).click()
  await (await chooser).setFiles(Array<string>(5).fill('public/static/logo.png'))
  await expect(app.shown).toContainText('5/4')
  await expect(app.shown.getByRole('button', { name: '添加照片' })).toBeHidden()
  await app.shown.getByRole('button', { name: '删除照片1' }).click()
  await app.dialog.getByRole('button', { name: '确定' }).click()
  await expect(app.shown).toContainText('4/4')
  await app.refused('提交', '示例页面，内容不会提交')
  expect(platform.received.filter(({ file }) => file)).toEqual([])

  await page.goBack()
  await app.open('pages/apps/scene')
  await expect(app.shown.getByLabel('场景')).toHaveValue('')
  await expect(app.shown).toContainText('0/4')
})
