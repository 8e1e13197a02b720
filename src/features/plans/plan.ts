import { listOf, parseList } from '@/common/util'

declare module '@/platform/storage' {
  interface Stored {
    /** The plan that a list opens. */
    DAILYWORK_ID: string
    /** The plan that somebody wants to cancel, as its detail shows it. */
    dailyWorkData: Plan
  }
}

/**
 * One day's planned work on one project, as the forms send it and the platform gives it back. Flags are the texts "1"
 * and "2"; where a field ends in Name or Str, it is the text of the code beside it. Each line fills its own part.
 */
export interface Plan {
  id?: string
  /** A number or its text; what it stands for differs from line to line. */
  status?: number | string
  statusName?: string
  /** "0" while nobody has asked to cancel the plan. */
  isCancel?: number | string
  createTime?: string
  createUser?: string

  projectId?: string
  projectName?: string
  pmsCode?: string
  stationCode?: string
  cityId?: string
  cityName?: string
  areaId?: string
  areaName?: string
  address?: string
  latitude?: string
  longitude?: string

  /** YYYY-MM-DD */
  workDateTime?: string
  /** The JSON text of the first and the last hour, each HH:MM. Some answers bring the list itself. */
  workTimes?: string

  constructionType?: string
  constructionTypeStr?: string
  buildType?: string
  buildTypeStr?: string
  isSimple?: string
  isSimpleName?: string
  simpleType?: string
  simpleTypeName?: string
  buildMode?: string
  buildModeName?: string
  workType?: string
  workTypeStr?: string
  /** The designed height of a mast in metres. */
  orvexHeight?: string
  safetyriskType?: string
  safetyriskTypeStr?: string
  isSafetyriskType?: string
  isSafetyriskTypeName?: string
  updateSafetyriskType?: string
  repairType?: string
  repairTypeStr?: string
  typeLevelName?: string
  repairContent?: string
  repairContentStr?: string
  isCutoff?: string
  isCutoffName?: string
  isOltlibrary?: string
  isOltlibraryName?: string
  isAgain?: string
  isAgainName?: string
  isUrgentName?: string
  specificContents?: string

  isForestGrassland?: string
  isForestGrasslandName?: string
  firePeriod?: string
  firePeriodName?: string
  fireRisk?: string
  fireRiskName?: string
  warningLevel?: string
  warningLevelName?: string
  checkMethods?: string
  checkMethodsName?: string

  workerCompany?: string
  workerCompanyName?: string
  workerManager?: string
  workerManagerName?: string
  workerManagerNameStr?: string
  linkman?: string
  telephone?: string
  supervisionMode?: string
  supervisionModeName?: string
  auditCauseUser?: string
  auditCauseUserName?: string
  auditCauseUserNameTel?: string
  /** "1" when special trades take part. */
  isSpecial?: string
  isSpecialName?: string
  isNeedScheme?: string
  isNeedSchemeName?: string

  /** Comma-joined ids of people, with their names beside them on the construction line. */
  constId?: string
  constName?: string
  specialId?: string
  specialName?: string
  workerId?: string
  workerName?: string
  /** The JSON text of people who are in no register, on old plans of the base line. */
  tempWorker?: string

  /** Why somebody asked to cancel the plan, and why it was cancelled. */
  causeType?: string
  causeTypeName?: string
  causeReason?: string
  failureReasons?: string
}

const hoursIn = (workTimes: unknown) =>
  Array.isArray(workTimes) ? listOf(workTimes as string[]) : parseList<string>(workTimes as string)

/** The first and the last hour of a plan; undefined where there are not just these. */
export function hoursOf(workTimes: unknown): [string, string] | undefined {
  const [start, end, ...more] = hoursIn(workTimes)
  return start && end && !more.length ? [start, end] : undefined
}

/** The hours as people write them: words stand as they came, and a damaged list holds none. */
export function spokenHours(workTimes: unknown): string {
  const isWords = typeof workTimes === 'string' && !workTimes.startsWith('[')
  return isWords ? workTimes : hoursIn(workTimes).join('至')
}

/** A plan with these fields, all empty: the platform wants them whether they are filled or not. */
export function blankPlan(...names: (keyof Plan)[]): Plan {
  return Object.fromEntries(names.map((name) => [name, '']))
}
