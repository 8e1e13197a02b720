/*
 * Drives one pouring from the crew's form through a refusal, a correction and two approvals to its
 * completion, with two windows, app and other, working against one platform. Each step is checked
 * by the request the platform received, and the next builds on it: the link saved as imageOne is
 * expected again in later decisions, so the steps can't be reordered or run alone.
 */
import { projects } from '../server/blocks/projects/projects'
import { photoGroups, pouringsOf } from '../server/features/pouring/pourings'
import { expect, people, test, type App } from './app'
import { photo } from './files'
import { bodies, decide, fill, isRefused, openTask, record, taskUser } from './sign-ins'

const { worker, constructionManager, projectManager } = people
const project = projects[4]
const list = 'pages/task/wh/wh_isagainPlacing_list'
const api = 'again/whagainplacing'
/**
 * Spread first into an expected decision, after which the step overrides what it fills itself, so
 * a field left over from the step before fails the comparison.
 */
const unfilled = { createUser: '', sgProjectManager: '', sgIdea: '', orvexProjectManager: '', orvexIdea: '' }

const card = (app: App) => app.shown.locator('.list-card', { hasText: project.projectCode })
const place = (app: App, name: string) => app.shown.getByRole('region', { name, exact: true })

/**
 * Adds one photo per call. count is the total the group shows afterwards: the correction passes 2
 * for a group that already holds one, and two links are sent.
 */
async function shoot(app: App, group: string, count: number) {
  await app.capture(photo(count), async () => {
    await app.tap('添加照片', place(app, group))
    await app.page.getByRole('button', { name: '相机' }).click()
  })
  await expect(place(app, group).getByRole('button', { name: /删除/ })).toHaveCount(count)
}

test('a pouring is saved, handed in, refused, corrected, approved twice and completed', async ({
  app,
  other,
  platform,
}) => {
  test.setTimeout(180_000)
  // Has to be the platform's own record and not a copy, since the test later writes into it and
  // expects the form to show the change.
  const pouring = pouringsOf(platform).find(({ projectId }) => projectId === project.id)!
  await app.logIn(worker, list)
  await card(app).click()
  await isRefused(app, '提交审核', '请上传二次浇筑灌浆全程视频')
  await record(app, place(app, '二次浇筑灌浆全程'))
  await expect(app.shown.locator('video')).toBeVisible({ timeout: 20_000 })
  await shoot(app, '垂直度检测', 1)
  // Nothing has been saved yet, so the video and the photo must outlast this return: the saving
  // below expects links for both.
  await app.comeBack(worker, list)
  await card(app).click()
  await app.tap('暂存')
  await expect(app.on(list)).toBeVisible()
  const link = expect.stringContaining('/upload/')
  // One digit means a tolerance of 0.05: a latitude of 26.14 passes, 26.16 doesn't.
  const position = { latitude: expect.closeTo(26.1, 1), longitude: expect.closeTo(104.2, 1) }
  const [saved] = bodies(platform, `${api}/temp_submit`)
  expect(saved).toMatchObject({
    id: pouring.id,
    status: 0,
    placingVideo: link,
    imageOne: link,
    imageTwo: '',
    imageNine: '',
  })
  expect(Number(platform.sent('blade-resource/oss/endpoint/put-img-file')[0].fields.latitude)).toEqual(
    position.latitude,
  )

  // The next day's work, but for its last photo.
  Object.assign(pouring, { makeVideo: 'media/sample.mp4', checkVideo: 'media/sample.mp4' })
  // Fills indexes 1 to 6, which leaves 保护套膜 for the next refusal to name.
  for (const name of photoGroups.slice(1, 7)) pouring[name] = 'sample-picture?number=1'
  await card(app).click()
  await isRefused(app, '提交审核', '请上传保护套膜图片')
  await shoot(app, '保护套膜', 1)
  await isRefused(app, '提交审核', '请填写二次浇筑情况')
  await fill(app, '二次浇筑情况说明:', '一次浇筑完成')
  await app.tap('提交审核')
  await app.confirm('请联系施工单位项目经理审核', '取消')
  // The cancelled try must send nothing: the list of submissions expected below has exactly one
  // entry.
  await app.tap('提交审核')
  await app.confirm('请联系施工单位项目经理审核')
  await expect(app.on(list)).toBeVisible()
  const { imageOne } = saved
  expect(bodies(platform, `${api}/submit`)).toMatchObject([
    { ...position, imageOne, imageEight: link, remark: '一次浇筑完成' },
  ])

  // The crew may now leave.
  await app.open('pages/apps/whgz/signin_in_list')
  await card(app).filter({ hasText: '离场' }).click()
  await expect(app.on('pages/apps/whgz/signin_in_edit')).toBeVisible()

  await other.logIn(constructionManager)
  await openTask(other, project, '二次浇筑')
  await isRefused(other, '不通过', '请填写施工项目经理审核意见')
  await fill(other, '施工项目经理审批意见:', '垂直度缺一面')
  // In a refusal the comment is a fixed text and the typed opinion goes into sgIdea, while
  // createUser returns the task to the worker. In an approval the comment is the opinion itself.
  expect(await decide(other, platform, '不通过')).toEqual({
    flag: 'unOk',
    comment: '审核不通过',
    variables: { ...unfilled, imageOne, sgIdea: '垂直度缺一面', createUser: taskUser(worker) },
  })

  await app.logIn(worker)
  await openTask(app, project, '二次浇筑')
  await shoot(app, '垂直度检测', 2)
  const { variables, ...corrected } = await decide(app, platform, '重新提交')
  expect(corrected).toEqual({ flag: 'ok', comment: '重新提交' })
  expect(variables).toMatchObject({
    ...unfilled,
    sgProjectManager: taskUser(constructionManager),
    placingVideo: link,
    imageNine: '',
    remark: '一次浇筑完成',
  })
  // The photos of a group travel as one comma-separated string, the earlier link before the new
  // one.
  expect(variables.imageOne.split(',')).toEqual([imageOne, link])

  await other.pullDown()
  await other.taskCard('二次浇筑').click()
  await fill(other, '施工项目经理审批意见:', '已补齐')
  const approval = { ...unfilled, imageOne: variables.imageOne }
  expect(await decide(other, platform, '通过')).toEqual({
    flag: 'ok',
    comment: '已补齐',
    variables: { ...approval, sgIdea: '已补齐', orvexProjectManager: taskUser(projectManager) },
  })
  await other.logIn(projectManager)
  await openTask(other, project, '二次浇筑')
  await fill(other, '澜岫项目经理审批意见:', '同意')
  expect(await decide(other, platform, '通过')).toEqual({
    flag: 'ok',
    comment: '同意',
    variables: { ...approval, orvexIdea: '同意' },
  })

  await app.open(list)
  await app.tap('编辑', card(app))
  await shoot(app, '3天后拆膜测压', 1)
  await expect(app.shown.getByRole('button', { name: /^添加/ })).toHaveCount(1)
  await app.tap('编辑')
  await card(app).click()
  expect(bodies(platform, `${api}/update`)).toMatchObject([{ status: 10, imageNine: link }])
  await expect(app.shown).toContainText('施工项目经理审批意见:已补齐澜岫项目经理审批意见:同意')
})
