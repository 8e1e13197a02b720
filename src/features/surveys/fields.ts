/*
 * Chooses the fields of a survey's page by its status, and gives a fixed list for finished
 * surveys. The field constants are shared between steps, so each carries its own rule for when it
 * can be edited, and a step that lists one may still show it read-only. The rules lean on
 * `lacksDay` and `surveyed`, which `presetSurvey` has to set beforehand.
 */
import {
  byName,
  date,
  documents,
  given,
  heading,
  longText,
  photos,
  pick,
  text,
  video,
  type Field,
} from '@/blocks/forms/fields'
import { phoneVideos } from '@/blocks/media/sources'
import { isAt } from '@/common/util'
import { type Survey } from './survey'

type Fields = Field<Survey>[]

const onSite: (survey: Survey) => boolean = isAt(2)
const withLead = isAt(3, 5)
const takesEvidence = isAt(2, 3, 5)
const candidates = ({ person }: Survey) => byName(person)

const project = given<Survey>('项目名称', 'projectName')
const surveyor = given<Survey>('勘察人员', 'surveySceneName')
const day = date<Survey>('勘察时间', 'methodDate', {
  from: '2015-09-01',
  until: '2099-09-01',
  // On site the flag decides and not `methodDate` itself: a test of the date would lock the field
  // as soon as a day is picked.
  editable: (survey) => isAt(1)(survey) || (onSite(survey) && survey.lacksDay),
})
/**
 * Later steps list these three as well, but only status 2 can change them.
 */
const method: Fields = [
  text('勘察方法', 'methodName', { hint: '勘察方法', editable: onSite }),
  text('勘察机具', 'methodTool', { hint: '勘察机具', editable: onSite }),
  text('其他说明', 'other', { hint: '其他说明', editable: onSite }),
]
const report = documents<Survey>('地勘报告', 'fileReport', {
  hint: '上传地勘报告',
  caption: '地勘报告',
  editable: withLead,
})
// Only the way back carries it.
const audit = longText<Survey>('地勘负责人审核意见', 'auditContent', {
  hint: '地勘负责人审核意见',
  editable: isAt(3),
})

/** The survey lead can add to what the surveyor has captured, and take away only what was added so. */
function evidence(editable: (survey: Survey) => boolean, takesVideo = editable): Fields {
  // `kept` holds the links that `presetSurvey` gathered: none at status 2, so the surveyor's own
  // photos aren't held fast, and all earlier ones at the other steps.
  const media = (survey: Survey) => ({
    counted: editable(survey),
    kept: survey.surveyed,
  })
  return [
    heading('现场资料'),
    photos('手持经纬仪定位照片', 'file1', { editable, media }),
    photos('周围环境照片', 'file2', { editable, media }),
    photos('勘探结果持力层土质照片', 'file4', { editable, media }),
    video('地质勘探过程视频（体现勘探过程和手段）', 'file5', {
      editable: takesVideo,
      media: (survey) => ({ sources: [phoneVideos], kept: survey.surveyed }),
    }),
  ]
}

/**
 * The conditions exclude one another except by the last test, which turns a status outside 1 to 5
 * into the project name alone.
 */
export function fieldsOf(survey: Survey): Fields {
  if (isAt(1)(survey)) {
    return [project, pick('勘察人员', 'surveyScene', candidates, { text: 'surveySceneName' }), day]
  }
  if (onSite(survey)) return [project, day, ...method, ...evidence(takesEvidence)]
  if (withLead(survey)) {
    const lead = pick<Survey>('设计负责人', 'designUser', candidates, { text: 'designUserName' })
    return [project, surveyor, ...method, audit, report, lead, ...evidence(takesEvidence)]
  }
  if (!isAt(4)(survey)) return [project]
  const opinion = longText<Survey>('处理意见', 'comment', { hint: '处理意见' })
  // At status 4 `takesEvidence` is false, so the photos are read-only, while the second argument
  // opens the video alone.
  return [project, surveyor, day, ...method, audit, report, opinion, ...evidence(takesEvidence, isAt(4))]
}

/**
 * The video's rule defaults to that of the photos, so one function that returns false locks both.
 */
export const finishedFields: Fields = [
  project,
  given('站点名称', 'stationName'),
  surveyor,
  day,
  ...method,
  report,
  ...evidence(() => false),
]
