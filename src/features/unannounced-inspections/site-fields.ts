/*
 * Builds the field lists for filling in a site check, reading its result and appealing against it.
 * The form takes verdicts and proof; the other two share one read-only set of these, to which the
 * appeal adds its own photo and text.
 */
import { given, heading, longText, photos, type Field } from '@/blocks/forms/fields'
import { fromTask, itemsNamed, proof, readOnly, taskFields, verdict } from './fields'
import { flightPhotos } from './photos'
import type { SiteCheck } from './site-check'

type Fields = Field<SiteCheck>[]

const items = itemsNamed((item) => [item.flightTypeName, item.checkName, item.checkLevelName].join('-'))

const project: Fields = [
  given('项目名称', 'projectName'),
  given('项目编码', 'projectCode'),
  given('地市', 'cityName'),
  given('区县', 'areaName'),
  given('建设方式', 'buildTypeName'),
  given('项目类型', 'constructionTypeName'),
  given('建设场景', 'buildSceneName'),
]

export const formFields: Fields = [
  ...taskFields<SiteCheck>(given('任务名称:', 'taskName')),
  ...project,
  heading('检查内容'),
  items([verdict('检查结果：'), ...proof({ hint: '请输入会议内容' })]),
]

/**
 * Unlike the form, these pages take the task's name from the nested task.
 */
const site: Fields = [...taskFields<SiteCheck>(fromTask('任务名称', 'taskName')), ...project]
const finding = [verdict('是否合格：', readOnly), ...proof(readOnly)]

export const resultFields: Fields = [...site, heading('检查内容'), items(finding)]

/**
 * Only passed items are left out, so one without a verdict shows as well. Hidden items stay in the
 * record's checklist, because the filter concerns the display alone.
 */
export const appealFields: Fields = [
  ...site,
  heading('需要申述内容'),
  items(
    [
      ...finding,
      photos('申述照片', 'explainPhoto', { media: flightPhotos }),
      longText('申述说明', 'explainRemark', { hint: '请输入申述说明' }),
    ],
    ({ checkResult }) => checkResult !== '合格',
  ),
]
