import { getToday } from '@/common/dates'
import { isAt, isChosen, listOf, splitList } from '@/common/util'

export const surveyPath = 'blade-desk/process/surveyreport/detail'

/** The geological survey of a site, from the choice of its surveyor to the design lead's word. */
export interface Survey {
  id: string
  projectId: string
  projectName: string
  stationName?: string
  /** 1 assignment, 2 on site, 3 the survey lead's audit, 4 the design lead's, 5 handed in again. */
  status: number | string
  /** Whom this step can name: surveyors at 1, design leads at 3 and 5. */
  person?: { id: string; name: string }[]
  surveyScene?: string
  surveySceneName?: string
  designUser?: string
  designUserName?: string
  methodDate?: string
  /** The app's own: the survey has come without its day, and the surveyor enters it. */
  lacksDay?: boolean
  methodName?: string
  methodTool?: string
  other?: string
  /** Photos. No screen shows the third group, but it travels. */
  file1?: string
  file2?: string
  file3?: string
  file4?: string
  /** The video. */
  file5?: string
  /** The app's own: the links of what earlier steps have captured, which stays. */
  surveyed?: string[]
  fileReport?: string
  auditContent?: string
  comment?: string
}

/**
 * The first candidate is chosen until somebody picks another; a report that comes back keeps its design lead, and one
 * for which there are no candidates whom it names.
 */
export function presetSurvey(survey: Survey): void {
  const first = listOf(survey.person)[0]?.id
  if (isAt(1)(survey)) {
    survey.surveyScene = first ?? survey.surveyScene
    survey.methodDate ||= getToday()
  }
  const { file1, file2, file4, file5 } = survey
  survey.surveyed = isAt(2)(survey) ? [] : [file1, file2, file4, file5].flatMap(splitList)
  survey.lacksDay = !isChosen(survey.methodDate)
  if (isAt(3)(survey) || (isAt(5)(survey) && !isChosen(survey.designUser)))
    survey.designUser = first ?? survey.designUser
}
