/*
 * Drives three forms of the app through a browser and compares what they finally send with what
 * was entered: the diary of a task, a diary made from the list, and the side-station of a
 * maintenance work. The server's answers go through platform, which can spoil the next one with
 * once and keeps the sent bodies for sent. A spoiled send is followed by a second one, so the
 * tests read the body at index 1. Form data such as units, projects and templates comes from the
 * server's own modules, so expectations follow when those change.
 */
import { constructionUnits } from '../server/blocks/persons/directory'
import { projects } from '../server/blocks/projects/projects'
import { templateOf } from '../server/features/diary/diaries'
import { expect, people, test, type App } from './app'
import { photo } from './files'

const { supervisor } = people
const [unit] = constructionUnits
/**
 * Goes along with the login and sets the app's day, so dates such as 2026-05-13 in the expected
 * bodies must change with it.
 */
const clock = '?now=2026-05-13T17:00'
/**
 * Two ways to fail: this one by its HTTP status, while nothing answers with status 200 and code
 * 200 but null data, which a check of the status alone would take for success.
 */
const broken = () => new Response('', { status: 500 })
const nothing = () => Response.json({ code: 200, data: null })

/**
 * The match is exact because getByLabel otherwise accepts parts of a label: 施工工作量 would also match
 * 施工工作量计量.
 */
const field = (app: App, label: string) => app.shown.getByLabel(label, { exact: true })

async function write(app: App, texts: Record<string, string>) {
  for (const [label, text] of Object.entries(texts)) await field(app, label).fill(text)
}

async function addPhoto(app: App, source: string) {
  await app.tap('添加照片')
  await app.page.getByRole('button', { name: source, exact: true }).click()
}

test('the diary of a task keeps its day and its texts through an album, a failed send and the app’s end', async ({
  app,
  platform,
}) => {
  // Triples the time limit, as the test goes through several logins and pages.
  test.slow()
  const completion = 'blade-flow/work/complete-task'
  const openDiary = async () => {
    await app.openProject(projects[0])
    await app.taskCard('监理日记').click()
  }
  await app.logIn(supervisor, '', clock)
  await openDiary()
  await expect(field(app, '监理日期')).toHaveValue('2026-05-13')
  await expect(field(app, '日志类型')).toHaveValue('旁站监理')
  await app.pick('施工单位', unit.deptName)
  await app.pick('天气类型', '多云')
  await app.pick('监理日期', '2026', '05', '12')
  // The 10th is chosen in the picker but cancelled. Picking again without naming a day must then
  // give the 12th, so a cancelled choice may not linger as the picker's starting point.
  await field(app, '监理日期').click()
  await app.picker.getByText('10', { exact: true }).last().click()
  await app.tap('取消', app.picker)
  await expect(app.picker).toBeHidden()
  await app.pick('监理日期')
  await expect(field(app, '监理日期')).toHaveValue('2026-05-12')
  await app.pick('场景', '钢筋绑扎')
  await expect(field(app, '监理日记内容包括')).toHaveValue(templateOf('2').logContent)
  // Once the text is emptied, picking the same scene again brings its template back. An empty text
  // therefore counts as free to be filled, unlike one that the user typed.
  await write(app, { 监理日记内容包括: '' })
  await app.pick('场景')
  await expect(field(app, '监理日记内容包括')).toHaveValue(templateOf('2').logContent)
  await write(app, {
    监理日记内容包括: '底板钢筋',
    '施工人员动态及材料设备、工器具情况': '6人到场',
    施工工作量: '完成一半',
    问题及解决办法: '无',
  })
  await addPhoto(app, '单位相册')
  // Ticks the first five pictures of the album. The count returns in the button 选择(5), in the path
  // of sample4 in the body, and in the 5 beside the photos of the finished task.
  for (const place of [0, 1, 2, 3, 4]) await app.shown.getByRole('checkbox').nth(place).click()
  await app.tap('选择(5)')
  // Spoils the next send and no later one, so the same button works after the app has come back.
  platform.once(completion, broken)
  await app.tap('提交')
  await expect(app.toast('服务器异常请稍后再试')).toBeVisible()

  await app.comeBack(supervisor, '', clock)
  await openDiary()
  // A template gives way to that of another scene, and what was typed stays.
  await app.pick('场景', '混凝土浇筑')
  // This text was never typed over, so it moves from template 2 to template 3, whereas logContent
  // keeps the typed 底板钢筋 in the body below.
  await expect(field(app, '检查注意添加记录以下内容')).toHaveValue(templateOf('3').inspectionContent)
  await app.tap('提交')
  await expect(app.on('pages/task/projecttasklist')).toBeVisible()
  // Index 0 is the send that failed. The date is the picked 12th and not the 13th of the clock,
  // which shows that the draft outlived the restart. toEqual also rejects a field that isn't
  // listed here.
  expect(platform.sent(completion)[1].body).toEqual({
    taskId: expect.any(String),
    processInstanceId: expect.any(String),
    comment: '已填写',
    variables: {
      projectId: projects[0].id,
      constId: unit.id,
      logType: '2',
      weather: '2',
      supervisionDate: '2026-05-12',
      spectacle: '3',
      logContent: '底板钢筋',
      inspectionContent: templateOf('3').inspectionContent,
      workInfo: '6人到场',
      workload: '完成一半',
      qanda: '无',
      imgPath: expect.stringContaining('sample4'),
    },
  })

  await app.open('pages/task/donetasklist')
  await app.taskCard('监理日记').first().click()
  for (const text of [unit.deptName, '日志场景混凝土浇筑', '底板钢筋'])
    await expect(app.shown).toContainText(text)
  await expect(app.shown.getByRole('region', { name: '问题照片:' })).toHaveText('问题照片:5')
})

test('a diary of one’s own accord follows the default project, and is sent again', async ({
  app,
  page,
  platform,
}) => {
  test.slow()
  const submit = 'scene/supervisionlog/submit'
  // Makes a project the default by writing to localStorage, with no tap on the choosing page.
  // Values are stored as JSON, so even the id is kept in its JSON form.
  const makeDefault = ({ id, name }: (typeof projects)[number]) =>
    page.evaluate(
      (stored) =>
        Object.entries(stored).forEach(([key, value]) => localStorage.setItem(key, JSON.stringify(value))),
      { defaultProjectId: id, defaultProjectName: name, chosenProject: { id, name }, IS_NEED_UPDATE: true },
    )
  await app.logIn(supervisor, 'pages/apps/supervisionloglist', clock)
  await app.tap('新增')
  // Without a project the unit can't be chosen: the tap brings a message, and submitting is
  // refused as well.
  await field(app, '施工单位').click()
  await expect(app.toast('请先选择项目')).toBeVisible()
  await app.tap('提交')
  await expect(app.toast('请选择项目！')).toBeVisible()
  await page.goBack()

  await makeDefault(projects[0])
  await app.tap('新增')
  await app.pick('施工单位', unit.deptName)
  await app.pick('日志类型', '日常巡视')
  await app.pick('天气类型', '晴')
  await write(app, { 施工工作量: '回填完成' })
  await field(app, '检查项目').click()
  await expect(app.on('pages/my/chooseproject')).toBeVisible()
  // Changes the default while the choosing page is open, so the form beneath finds another project
  // when the user goes back to it.
  await makeDefault(projects[1])
  await page.goBack()
  await expect(field(app, '检查项目')).toHaveValue(projects[1].name)
  // The unit was picked for the former project, so it is emptied and has to be picked again. The
  // typed 回填完成 doesn't depend on the project and is sent as it was.
  await expect(field(app, '施工单位')).toHaveValue('')
  await app.pick('施工单位', constructionUnits[2].deptName)

  // The null answer must be reported as a failure and leave the form filled, since the second tap
  // on 提交 follows without any new entry.
  platform.once(submit, nothing)
  await app.tap('提交')
  await expect(app.toast('添加失败！')).toBeVisible()
  await app.tap('提交')
  await app.taskCard('检查内容：回填完成').click()
  await expect(app.on('pages/apps/supervisionlog_detail')).toContainText(constructionUnits[2].deptName)
  await expect(app.shown.getByRole('region', { name: '问题照片' })).toHaveText('问题照片0/4')
  // Fields left blank are sent as empty strings and not left out, and toEqual would notice a
  // missing one.
  expect(platform.sent(submit)[1].body).toEqual({
    projectId: projects[1].id,
    constId: constructionUnits[2].id,
    logType: '1',
    weather: '1',
    supervisionDate: '2026-05-13',
    workload: '回填完成',
    ...{ spectacle: '', logContent: '', inspectionContent: '', workInfo: '', qanda: '', imgPath: '' },
  })
})

test('a maintenance side-station is filled in by its own supervisor, through a failed send', async ({
  app,
  page,
  platform,
}) => {
  test.slow()
  const submit = 'scene/mainsuperstand/submit'
  // Two records of the same list: the one of another supervisor opens as a detail page to read,
  // the supervisor's own as a form to fill in.
  const [own, others] = [projects[4], projects[14]]
  await app.logIn(supervisor, 'pages/apps/mainsuperstand_list', clock)
  await app.taskCard(others.projectCode).click()
  await expect(app.on('pages/apps/mainsuperstand_detail')).toContainText('监理人员范伟')
  await page.goBack()

  await app.taskCard(own.projectCode).click()
  await app.answer('是否涉及旁站', '是')
  await app.pick('整治专项', '外市电整治专项')
  // Submitting without a unit marks one field as faulty. The answer 否 takes the mark away, since
  // the side-station's fields are then not asked for.
  await app.tap('提交旁站')
  await expect(app.toast('请选择施工单位！')).toBeVisible()
  await expect(app.shown.locator('.faulty')).toHaveCount(1)
  await app.answer('是否涉及旁站', '否')
  await expect(app.shown.locator('.faulty')).toHaveCount(0)
  await app.answer('是否涉及旁站', '是')
  await field(app, '施工单位').click()
  // Takes the first unit offered, which must be the first of constructionUnits, because the body
  // is compared with unit.id.
  await app.shown.getByRole('button', { name: '选择' }).first().click()
  await app.pick('日志场景', '钢筋绑扎')
  await write(app, {
    施工前准备及督促施工单位内部安全技术交底情况: '已交底',
    '施工人员动态及材料设备、工器具情况': '3人到场',
    安全风险提示及施工进展情况: '防触电',
    施工工作量计量: '电缆80米',
  })
  await app.capture(photo(), () => addPhoto(app, '相机'))
  await expect(app.shown).toContainText('1/9')
  // The photo is uploaded before the form is sent, and already carries the id of its project.
  expect(platform.sent('blade-resource/oss/endpoint/put-img-file')[0].fields.projectId).toBe(own.id)

  platform.once(submit, broken)
  await app.tap('提交旁站')
  await expect(app.toast('服务器异常请稍后再试')).toBeVisible()
  await app.tap('提交旁站')
  await expect(app.taskCard(own.projectCode)).toContainText('已提交')
  // The answer 是 travels as isSuper '2'. The texts of template 2 were left alone and must go out
  // unchanged; toMatchObject lets the body hold further fields.
  expect(platform.sent(submit)[1].body).toMatchObject({
    status: 2,
    isSuper: '2',
    specialLogtype: '2',
    specialLogtypeName: '外市电整治专项',
    constId: unit.id,
    supervisionDate: '2026-05-13',
    ...templateOf('2'),
    imgPath: expect.stringContaining('/upload/'),
    dailyWorkId: expect.any(String),
  })
  await app.taskCard(own.projectCode).click()
  await expect(app.on('pages/apps/mainsuperstand_detail')).toContainText('电缆80米')
  await page.goBack()
  await app.shown.getByPlaceholder('请输入项目名称搜索').fill('不存在')
  await expect(app.toast('未检索到数据')).toBeVisible()
  const cancelled = { id: '1', projectName: own.name, status: 3, statusName: '已作废' }
  // Unlike once, this answer stays for later requests, so the search finds the cancelled record,
  // which must give a message instead of opening.
  platform.on('GET', 'scene/mainsuperstand/list', () => ({ records: [cancelled], total: 1 }))
  await app.tap('搜索')
  await app.taskCard('已作废').click()
  await expect(app.toast('该记录处于“已作废”状态，无法打开')).toBeVisible()
})
