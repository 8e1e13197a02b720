import { given, longText, photos, type Field } from '@/blocks/forms/fields'
import type { Measured } from '@/blocks/position/distance-check'
import type { TaskAction } from '@/blocks/workflow/task'
import { check, needed, type Check } from '@/common/checks'
import { dateUtils, getNowDate } from '@/common/dates'
import { same } from '@/common/util'
import { now } from '@/platform/clock'
import type { Estimate, Place } from '@/platform/location'

/** What a supervisor records while standing beside a critical step of the work. */
export interface StandReport {
  projectId: string
  project?: {
    id: string
    name: string
    projectCode?: string
    /** The names of the construction and of the supervision units. */
    constStr?: string
    supervisionStr?: string
    /** User ids of the site supervisor and of the chief supervisor. */
    superScene?: string
    superChief?: string
  } | null
  /** 1 while it is recorded, 2 while the chief supervisor reviews it. */
  status: number | string
  standType?: number | string
  standTypeStr?: string
  standDesc?: string
  /** Links of photos or of a video; which field holds what depends on the kind of side-station. */
  northImg?: string
  eastImg?: string
  southImg?: string
  westImg?: string
  disclosure?: string
  /** The app's own: which of these can be added though the report has left its first step. */
  lacking?: MediaName[]
  starttime?: string
  /** In whole minutes. */
  standTime?: number
  outdis?: number | string
  deviate?: unknown
  /** The review also compares the foundation with the survey report. */
  surveyFlag?: boolean
  agreeFlag?: string
  remark?: string
  deal?: string
  comment?: string
  /** The app's own, kept in the draft. */
  timing?: Timing
  /** The app's own: where the phone is while the platform won't say how far off that is. */
  refusedAt?: Place
}

/** When and where a side-station has begun. */
export interface Timing extends Measured {
  since: number
  /** Where the phone was then, as well as it has told since. The platform may have measured another place yet. */
  start?: Estimate
  /** Its user has chosen to begin anew, and waits for the new place. */
  isOver?: boolean
}

/** What tells the foundation's side-station from the others. */
export interface StationKind {
  path: string
  prepare?: (report: StandReport) => unknown
  title: (report?: StandReport) => string
  /** Whether the supervisor stands on site at this step, so that the position is checked and the time is taken. */
  isTimed: (report: StandReport) => boolean
  offSiteQuestion: string
  fields: (report: StandReport, stopwatch: Field<StandReport>) => Field<StandReport>[]
  finishedFields: (report: StandReport) => Field<StandReport>[]
  /** What ends the step at which the report stands. */
  step: (report: StandReport) => TaskAction<StandReport> | undefined
}

/** The side-station that counts at present. */
export const runningOf = ({ timing }: StandReport) => (timing?.isOver ? undefined : timing)

export const isToBeRecorded = ({ status }: StandReport) => same(status, 1)

export const projectFields: Field<StandReport>[] = [
  given('项目名称', ({ project }) => project?.name),
  given('项目编码', ({ project }) => project?.projectCode),
  given('施工单位', ({ project }) => project?.constStr),
  given('监理单位', ({ project }) => project?.supervisionStr),
]

export const duration = given<StandReport>('旁站时长', ({ standTime }) => `${standTime ?? ''}分钟`)

export const description = longText<StandReport>('旁站的关键部分、关键工序施工情况:', 'standDesc', {
  hint: '请输入旁站关键部分、关键工序施工情况',
  lines: 3,
})

export type MediaName = 'northImg' | 'eastImg' | 'southImg' | 'disclosure'

export const takes = (name: MediaName) => (report: StandReport) =>
  isToBeRecorded(report) || !!report.lacking?.includes(name)

export const sitePhotos = (label: string, name: MediaName) =>
  photos<StandReport>(label, name, { editable: takes(name) })

/** Whether a side-station has begun, which waits for a measured place. It needn't where the platform won't measure. */
export const begun = (measureAgain: () => unknown): Check<StandReport> =>
  check((report) => !runningOf(report) && !report.refusedAt, '位置校验未完成，旁站尚未开始计时，无法提交', {
    at: 'timing',
    remedy: measureAgain,
  })

/** The checks of a report from the site, around those of its photos and videos. */
export const reportChecks = (media: Check<StandReport>[]): Check<StandReport>[] => [
  needed('standDesc', '请填写旁站的关键部分、关键工序施工情况'),
  ...media,
  check((report) => startOf(report) > getNowDate(), '旁站记录时间异常,无法提交'),
]

/** The start of a side-station that runs; one that the platform holds already stays. */
export function startOf(report: StandReport): string {
  const running = runningOf(report)
  return report.starttime || (running ? dateUtils.parseStringBySecond(running.since) : '')
}

/** When and where the supervisor has stood, up to this moment. What was not measured goes back as it came. */
export function presenceOf(report: StandReport) {
  const running = runningOf(report)
  const { longitude, latitude } = running ?? report.refusedAt!
  const { deviate, outdis } = running ?? report
  const standTime = running ? Math.floor(secondsBetween(running.since, now().getTime()) / 60) : 0
  return {
    starttime: startOf(report),
    endtime: getNowDate(),
    longitude,
    latitude,
    standTime,
    deviate,
    outdis,
  }
}

/** A phone that is locked counts no ticks, so a duration is always the difference of two times. */
export const secondsBetween = (since: number, until: number) =>
  Math.max(0, Math.floor((until - since) / 1000))
