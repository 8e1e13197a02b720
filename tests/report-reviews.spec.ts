/*
 * Takes the inspection and report tasks of a building site through their forms and checks what
 * each completion sends to the platform. Most tests open a task as one person, provoke the
 * refusals for missing entries, end the step with decide and go on as the person who is next.
 * decide returns the sent flag, comment and variables for comparison, and openFinished looks at
 * the same task once it is done. Some tests also change the platform's records or answers, to see
 * how a form copes with lost data, slow uploads and failed savings.
 */
import { onePage } from '../server/blocks/media/documents'
import { constructionUnits } from '../server/blocks/persons/directory'
import { everybody } from '../server/blocks/persons/people'
import { projects } from '../server/blocks/projects/projects'
import type { Platform } from '../server/machinery/platform'
import { workflow, type Completion } from '../server/machinery/workflow'
import { expect, people, test, type App } from './app'
import { photo, video } from './files'

test.describe.configure({ timeout: 120_000 })

const { surveyor, designer, supervisor, chiefSupervisor, safetySpecialist } = people
/**
 * Names a person as the task variables do. Where nobody has been chosen yet, the bare prefix
 * taskUser_ is sent, as for designUser when a survey is assigned.
 */
const taskUser = ({ id }: { id: string }) => `taskUser_${id}`
/**
 * The content is the same for each name, so whether a file is accepted below depends on its name
 * alone.
 */
const pdf = (name: string) => ({ name, mimeType: 'application/pdf', buffer: Buffer.from(onePage) })
const row = (app: App, name: string) => app.shown.getByRole('group', { name })
/**
 * Tests just the start of the text, so an empty string, which is sent where a file is missing,
 * doesn't pass.
 */
const link = expect.stringMatching(/^http/)

/** Taps a button that ends the step, and tells what was sent. */
async function decide(app: App, platform: Platform, button: string, notice?: string) {
  const sent = () => platform.sent('blade-flow/work/complete-task')
  // Counted before the tap, because a test may complete several tasks. With two sent so far,
  // before is 2, a total of three is expected and index 2 is read. A button that sent twice would
  // fail on the count.
  const before = sent().length
  await app.tap(button)
  if (notice) await app.confirm(notice)
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
  expect(sent()).toHaveLength(before + 1)
  // Picks three fields, so the caller can compare exactly without listing the rest of the body. A
  // field that was not sent is undefined, which toEqual ignores: a rejection can be compared with
  // its comment alone.
  const { flag, comment, variables } = sent()[before].body as Completion
  return { flag, comment, variables }
}

/**
 * Takes the first match, as the same site can have several finished tasks of a kind. The absence
 * of text fields shows that the task can be read but no longer edited.
 */
async function openFinished(app: App, project: { name: string }, kind: string) {
  await app.open('pages/task/donetasklist')
  await app.shown
    .getByRole('article')
    .filter({ hasText: project.name })
    .filter({ hasText: kind })
    .first()
    .click()
  await expect(app.shown.getByRole('button', { name: '关闭' })).toBeVisible()
  await expect(app.shown.getByRole('textbox')).toHaveCount(0)
}

test('a survey goes from its assignment to the design lead, back, and on again', async ({
  app,
  platform,
}) => {
  const site = projects[21]
  await app.start()
  // The phone is put at the site's own coordinates, and its clock on 2 May, the day before the
  // survey date picked below.
  await app.phone({ latitude: Number(site.latitude), longitude: Number(site.longitude) })
  await app.page.clock.setSystemTime('2026-05-02T09:00:00+08:00')
  // After a step the app is back on the task list, where the same survey waits with its next step.
  const next = () => app.taskCard('地勘报告').getByRole('button').first().click()
  await app.openTask(surveyor, site, '地勘报告')
  await app.pick('勘察时间', '2026', '05', '03')
  expect((await decide(app, platform, '分配')).variables).toMatchObject({
    sceneUser: taskUser(surveyor),
    designUser: 'taskUser_',
    methodDate: '2026-05-03',
  })

  // The platform may lose the day, which the surveyor then enters.
  await app.page.route(
    /surveyreport\/detail/,
    async (route) => {
      // Passes on the real answer with methodDate emptied and everything else untouched. It
      // applies to one loading, so later steps see the true record.
      const answer = (await (await route.fetch()).json()) as { data: object }
      await route.fulfill({ json: { ...answer, data: { ...answer.data, methodDate: null } } })
    },
    { times: 1 },
  )
  await next()
  await app.refused('提交', '请填写勘察时间')
  await app.pick('勘察时间', '2026', '05', '03')
  await app.shown.getByLabel('勘察方法').fill('钻探')
  await app.shown.getByLabel('勘察机具').fill('钻机')
  await app.photograph('手持经纬仪定位照片')
  await app.photograph('周围环境照片')
  await app.refused('提交', '请上传勘察过程其他照片')
  await app.photograph('勘探结果持力层土质照片')
  await app.capture(video(), () => app.tap('添加视频'))
  await expect(app.shown.getByRole('button', { name: '删除视频' })).toBeVisible({ timeout: 30_000 })
  // Compared exactly: file3, for which no photo was taken, is sent as an empty string and not left
  // out.
  expect((await decide(app, platform, '提交')).variables).toEqual({
    ...{ sceneUser: taskUser(surveyor), designUser: 'taskUser_' },
    ...{ methodDate: '2026-05-03', methodName: '钻探', methodTool: '钻机' },
    ...{ file1: link, file2: link, file3: '', file4: link, file5: link },
  })

  await next()
  await app.refused('提交', '请上传地勘报告')
  // What the surveyor has captured stays, and what is added now can be taken back.
  const removals = app.shown.getByRole('button', { name: /^删除/ })
  await expect(removals).toHaveCount(0)
  await app.photograph('周围环境照片')
  // Matches one button in the whole form, so the earlier photo has none. The new one is number 2,
  // and after its removal the group is back at 1/4.
  await expect(removals).toHaveAccessibleName('删除照片2')
  await removals.click()
  await app.confirm('确定要删除吗？')
  await expect(app.shown.getByRole('region', { name: '周围环境照片' })).toContainText('1/4')
  // The ending counts as written: .Pdf is refused, while .PDF below is accepted.
  await app.capture(pdf('报告.Pdf'), () => app.tap('上传地勘报告'))
  await expect(app.toast('请上传pdf文件')).toBeVisible()
  await app.capture(pdf('报告.PDF'), () => app.tap('上传地勘报告'))
  await expect(app.shown.getByRole('button', { name: '重新上传' })).toBeVisible()
  expect((await decide(app, platform, '提交')).variables).toMatchObject({
    designUser: taskUser(designer),
    fileReport: link,
  })

  // A video that got lost can be added up to the end, the photos can't.
  const survey = workflow(platform)
    .open(designer.id)
    .find(({ process }) => process.flow.key === 'SurveyReport' && process.project.id === site.id)!
  // Empties the files in the platform's record itself, after the surveyor's steps are done and
  // before the designer's form loads them.
  Object.assign(survey.process.record, { file4: '', file5: '' })
  await app.openTask(designer, site, '地勘报告')
  await expect(app.shown.getByRole('button', { name: /^添加/ })).toHaveAccessibleName('添加视频')
  await app.refused('同意', '请填写批复意见')
  await app.shown.getByLabel('处理意见').fill('缺承载力')
  // A rejection carries neither flag nor variables, unlike the steps that send the task forward.
  expect(await decide(app, platform, '驳回')).toEqual({ comment: '缺承载力' })

  await app.logIn(surveyor)
  await openFinished(app, site, '地勘报告')
  await expect(app.shown).toContainText('勘察人员马林勘察时间2026-05-03勘察方法钻探')
  // Matches the whole text of the region, so no counter such as 1/4 may be left in the finished
  // view.
  await expect(app.shown.getByRole('region', { name: '周围环境照片' })).toHaveText('周围环境照片')

  await app.openTask(surveyor, site, '地勘报告')
  await app.pick('设计负责人', '丁雪')
  // The lead picked now replaces the designer who rejected the survey, so the task must go to this
  // person's id.
  const other = everybody.find(({ name }) => name === '丁雪')!
  expect((await decide(app, platform, '提交')).variables).toMatchObject({ designUser: taskUser(other) })
})

test('supervisors are assigned, and drawings are circulated, opened and acknowledged', async ({
  app,
  platform,
}) => {
  await app.openTask(chiefSupervisor, projects[0], '人员分配')
  await expect(app.shown.getByLabel('专监')).toHaveValue('')
  await app.refused('分配', '请分配专监')
  for (const [label, name] of [
    ['专监', '周涛'],
    ['现场监理', '孙梅'],
    ['安全监理', '孙梅'],
  ])
    await app.pick(label, name)
  // People travel here as plain ids, without the taskUser_ prefix. 孙梅 is picked for two roles, so
  // supervisor.id is expected both as personUser1 and as personUser2, while the circulation below
  // sends just the two ids kept here.
  const chosen = { personUser1: supervisor.id, personUser3: chiefSupervisor.id }
  expect(await decide(app, platform, '分配')).toEqual({
    flag: 'ok',
    variables: { ...chosen, personType: '4', personUser2: supervisor.id },
  })

  await app.taskCard('收阅设计图纸').click()
  await expect(row(app, '机房专业图纸')).toContainText('暂无附件')
  await app.tap('附件2', row(app, '塔基专业图纸'))
  // The sheet asked for shows that the second attachment was opened and not simply the first.
  await expect.poll(() => platform.sent('sample.pdf').map(({ fields }) => fields.sheet)).toEqual(['2'])
  // Opening the drawing may have put another tab in front.
  await app.page.bringToFront()
  await app.pick('专监', '周涛')
  await app.pick('现场监理', '孙梅')
  await app.shown.getByLabel('备注').fill('注意验槽')
  // The opinion is not entered anywhere in this test: the form supplies it, and what was typed
  // goes into remark.
  expect((await decide(app, platform, '收阅')).variables).toEqual({
    ...chosen,
    opinion: '已参会，无异议',
    remark: '注意验槽',
  })
  await openFinished(app, projects[0], '人员分配')
  await expect(app.shown).toContainText('现场监理孙梅安全监理孙梅专监周涛')

  await app.openTask(designer, projects[23], '设计图纸传阅')
  await expect(app.toast('请登录pc端上传pdf附件')).toBeVisible()
  // The form is opened by its path. The notice that points to the pc doesn't keep the phone from
  // handing in.
  await app.open('pages/task/designreport_handle')
  await app.shown.getByLabel('交底内容').fill('按图施工')
  await app.capture(pdf('a.pdf'), () => app.tap('上传其他资料'))
  // Other material alone is not enough: at least one of the drawings proper has to be there.
  await app.refused('提交', '请至少上传一种设计图纸传阅')
  await app.capture(pdf('b.pdf'), () => app.tap('上传塔材专业图纸'))
  await expect(app.shown.getByRole('button', { name: '重新上传' })).toHaveCount(2)
  // This step asks before it sends, so decide is given the question to confirm.
  const { variables } = await decide(app, platform, '提交', '图纸是否已完整上传？')
  expect(variables).toMatchObject({
    content: '按图施工',
    fileReport: '',
    fileReport4: link,
    fileReport6: link,
  })
})

test('special workers are read, saved, taken up again, and escalated', async ({ app, platform }) => {
  const open = () => app.openTask(supervisor, projects[5], '特种人员检查')
  const worker = row(app, '第1条人员')
  const second = row(app, '第2条人员')
  await open()
  await app.answer('是否涉及电工', '不涉及')
  await app.answer('是否涉及焊工', '不涉及')
  await app.tap('添加人员')
  await app.pick('人员类型', '登高作业人员')
  await app.capture(photo(), () => app.tap('识别身份证'))
  // Seventeen digits and a check character, which may be X.
  await expect(worker.getByLabel('身份证号')).toHaveValue(/^\d{17}[\dX]$/)
  // A second reading must not overwrite what the first has filled in, and says so.
  await app.capture(photo(), () => app.tap('识别身份证'))
  await expect(app.toast('已填写，内容未更改')).toBeVisible()
  await app.tap('添加人员')
  await second.getByLabel('姓名').fill('王磊')
  await app.pick(second.getByLabel('人员类型'), '起重作业人员')
  await app.pick(second.getByLabel('人员类型'), '电工')
  await app.tap('暂存')
  await expect(app.toast('暂存成功')).toBeVisible()
  // Picked after the saving, so the platform doesn't know this unit when the form is opened again.
  await app.pick(worker.getByLabel('施工单位'), constructionUnits[0].deptName)

  // What was saved comes once, and what was not has waited on the phone.
  await app.waitASecond()
  await open()
  await expect(app.shown.getByRole('group', { name: /条人员/ })).toHaveCount(2)
  await expect(second.getByLabel('姓名')).toHaveValue('王磊')
  await app.tap('删除', second)
  await app.confirm('确定要删除第2条人员吗？')
  await expect(worker.getByLabel('施工单位')).toHaveValue(constructionUnits[0].deptName)
  await app.refused('提交', '请选择第1条登高人员的保险是否购买')
  // The refusal also marks the question it is about, so the row can be found in a long form.
  await expect(worker.locator('.faulty')).toContainText('购买意外保险')
  await app.answer('购买意外保险', '否')
  await app.answer('人证是否相符', '否')
  await worker.getByLabel('不相符原因').fill('证件过期')
  // One person is left in the list and nopassNum is still 2, so it is no count of rows. The flag
  // fail goes together with safeUser, the specialist who gets the task next.
  expect(await decide(app, platform, '提交')).toMatchObject({
    flag: 'fail',
    variables: {
      ...{ passNum: 0, nopassNum: 2, isElectrician: '2', safeUser: taskUser(safetySpecialist) },
      checkResult: '不涉及个别现场作业人员-特种人员检查！',
      specialDetailList: [{ userType: '1', userTypeListIndex: 0, constructListIndex: 0, accidentTime: '' }],
    },
  })

  await app.openTask(safetySpecialist, projects[5], '特种人员检查')
  await expect(worker).toContainText('不相符原因证件过期')
  await app.shown.getByRole('textbox').fill('清退')
  // The specialist sends an id and a comment, and none of the worker details again.
  expect((await decide(app, platform, '提交')).variables).toEqual({ id: expect.any(String), comment: '清退' })
  await openFinished(app, projects[5], '特种人员检查')
  await expect(app.shown).toContainText('处理意见清退')
})

test('a site without special workers can say so, also after a slip', async ({ app, platform }) => {
  await app.openTask(supervisor, projects[5], '特种人员检查')
  await app.tap('添加人员')
  // The answer has to undo the slip: the row just added disappears, and so does the button for
  // adding more.
  await app.answer('是否涉及检查', '不涉及')
  await expect(row(app, '第1条人员')).toHaveCount(0)
  await expect(app.shown.getByRole('button', { name: '添加人员' })).toHaveCount(0)
  // The flag is fail here too, although nobody was found wanting. The empty list and the text of
  // checkResult tell the two cases apart.
  expect(await decide(app, platform, '提交')).toMatchObject({
    flag: 'fail',
    variables: { isSpecial: '2', specialDetailList: [], checkResult: '不涉及特殊人员检查！' },
  })
})

test('an uninsured worker escalates the personnel check, and its finished view names only mismatches', async ({
  app,
  platform,
}) => {
  await app.openTask(supervisor, projects[5], /施工人员检查/)
  for (const role of ['项目经理', '专职安全员']) {
    await app.answer('人证是否相符', '相符', row(app, role))
    await app.photograph('人员持证照片', row(app, role))
  }
  const other = row(app, '其他作业人员')
  // The number ends in a small x, which the form has to accept as well as a capital one.
  const typed = { 姓名: '周兵', 身份证号: '11010519491231002x', 电话: '13800138000' }
  for (const [label, text] of Object.entries(typed)) {
    await other.getByLabel(label).fill(text)
    // Enter must not hand the form in, as the photo and the reason are still to come.
    await other.getByLabel(label).press('Enter')
  }
  await app.answer('或者意外险', '否', other)
  await app.photograph('照片', other)
  await app.shown.getByLabel('不相符原因').fill('未购保险')
  // Both required persons match their papers, hence passNum 2 and nopassNum 0. The missing
  // insurance, accidentFlag 2, is enough by itself to make the flag fail.
  expect(await decide(app, platform, '提交')).toMatchObject({
    flag: 'fail',
    variables: {
      passNum: 2,
      nopassNum: 0,
      constOtherPersonList: [{ name: '周兵', userType: 2, accidentFlag: 2, pic: link }],
    },
  })
  await openFinished(app, projects[5], '施工人员检查')
  // A reason was typed above, but it belonged to the insurance. With no identity mismatch the
  // finished view leaves it out.
  await expect(app.shown).not.toContainText('不相符原因')

  await app.logIn(safetySpecialist)
  await openFinished(app, projects[16], '施工人员检查')
  await expect(app.shown).toContainText('不相符原因专职安全员未到场，由他人顶替处理意见已督促整改并复查')
})

test('each of seven materials keeps its unit and its photo when a row above is removed', async ({
  app,
  platform,
}) => {
  // Finds a row by its present position, not by its material: once row 2 is removed, material(7)
  // is the one named 材料8.
  const material = (number: number) => row(app, `第${number}行材料`)
  await app.openTask(supervisor, projects[0], '材料到场检验')
  for (let number = 1; number <= 8; number++) {
    // The form starts with one row, so seven are added. Removing one later leaves the seven of the
    // title.
    if (number > 1) await app.tap('添加材料')
    await material(number).getByLabel('材料名称').fill(`材料${number}`)
  }
  // The one unit that differs from the others, so a unit that stayed with its old position would
  // show.
  await app.pick(material(8).getByLabel('施工单位'), constructionUnits[2].deptName)
  // Keeps the upload unanswered until letGo is called, so the row moves from 8 to 7 while its
  // photo is still on the way.
  const letGo = platform.hold('blade-resource/oss/endpoint/put-img-file')
  await app.tap('添加照片', material(8))
  await app.capture(photo(), () => app.page.getByRole('button', { name: '相机' }).click())
  await app.tap('删除', material(2))
  await app.confirm('确定要删除第2行材料吗？')
  await app.refused('暂存', '照片或视频正在上传')
  letGo()
  await expect(material(7).getByRole('button', { name: '照片1', exact: true })).toBeVisible()
  // refused is used here for its tap and its wait for a message, which this time reports success.
  await app.refused('暂存', '暂存成功')
  // The first saving that was sent at all. Had the try during the upload gone out, it would stand
  // here, without the link.
  const { materialDetailList } = platform.sent('blade-desk/process/materialreport/temp-save')[0]
    .body as Record<string, object[]>
  expect(materialDetailList).toMatchObject([
    ...[1, 3, 4, 5, 6, 7].map((number) => ({
      name: `材料${number}`,
      constId: constructionUnits[0].id,
      imgPath: '',
    })),
    { name: '材料8', constId: constructionUnits[2].id, imgPath: link },
  ])
  await app.refused('提交', '请输入第1行计量单位')
  // The form has just been worked on at its lower end, so it must scroll up to the first row by
  // itself.
  await expect(material(1).locator('.faulty')).toBeInViewport()
})

test('what the specialist corrects is saved before the task goes, and holds it back when it is not', async ({
  app,
  platform,
}) => {
  const save = 'blade-desk/process/materialreport/temp-save'
  const cement = row(app, '第2行材料')
  await app.openTask(safetySpecialist, projects[15], '材料到场检验')
  await app.answer('是否合格', '合格', cement)
  await app.shown.getByLabel('处理意见').fill('已换新批次')
  // Fails one saving. The completion must then not be sent, or the task would leave with the
  // corrections lost.
  platform.once(save, () => new Response('', { status: 500 }))
  await app.refused('提交', '服务器异常')
  expect(platform.sent('blade-flow/work/complete-task')).toEqual([])
  // The same tap is enough the second time: the verdict and the opinion are still in the form.
  expect((await decide(app, platform, '提交')).variables).toMatchObject({ comment: '已换新批次' })
  // Index 1, because the failed saving counts as sent too.
  expect(platform.sent(save)[1].body).toMatchObject({
    materialDetailList: [{ qualityFlag: 1 }, { name: '水泥 P.O 42.5', qualityFlag: 1 }],
  })
})

test('a failed snapshot goes to the specialist, and those without a verdict pass', async ({
  app,
  platform,
}) => {
  await app.openTask(supervisor, projects[10], '视频监控抓拍')
  await app.answer('是否合格', '不合格', row(app, '抓拍图片 2'))
  await app.refused('提交', '请输入整改意见')
  await app.shown.getByLabel('整改意见').fill('未戴安全帽')
  const safeUser = taskUser(safetySpecialist)
  // Three pictures with one verdict: 2 stands for 不合格, and the other two must go without a result,
  // as a verdict filled in for them would fail the exact comparison.
  const imgList = [{ imagePath: link }, { imagePath: link, result: 2 }, { imagePath: link }]
  expect(await decide(app, platform, '提交')).toEqual({
    flag: 'fail',
    variables: { safeUser, reformOpinion: '未戴安全帽', imgList },
  })
  await app.openTask(safetySpecialist, projects[10], '视频监控抓拍')
  await app.shown.getByRole('textbox').fill('已整改')
  // The specialist's completion names safeUser again and adds dealOpinion, but repeats neither the
  // pictures nor the supervisor's opinion.
  expect((await decide(app, platform, '提交')).variables).toEqual({ safeUser, dealOpinion: '已整改' })
})
