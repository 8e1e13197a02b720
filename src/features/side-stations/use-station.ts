import { reactive, watch } from 'vue'
import { useDistanceCheck, type DistanceCheck } from '@/blocks/position/distance-check'
import type { Task } from '@/blocks/workflow/task'
import { getNowDate } from '@/common/dates'
import { now } from '@/platform/clock'
import { askUser, tellUser } from '@/platform/dialogs'
import { useLeave } from '@/platform/pages'
import type { StandReport, StationKind } from './stand-report'

/** The supervisor's presence on site during one visit of the page. */
export interface Station {
  readonly distance: DistanceCheck
  /** When the platform took the report. */
  stoppedAt?: number
  /** Checks the position, and starts the stopwatch unless it runs. */
  takePlace: (report: StandReport) => Promise<void>
}

/** Begins a side-station when its report has arrived, or goes on with the one that an earlier visit has begun. */
export function useStation(task: Task<StandReport>, kind: StationKind): Station {
  const distance = useDistanceCheck()
  const leave = useLeave()
  const station: Station = reactive({ distance, takePlace })

  watch(
    () => task.record,
    (report) => report && kind.isTimed(report) && takePlace(report),
  )

  async function takePlace(report: StandReport) {
    const result = await distance.run(report.projectId)
    // A report that an earlier visit began can be sent while the fix is still awaited.
    if (station.stoppedAt) return
    const { latitude, longitude } = distance.position
    if (!result) {
      if (!latitude && !(await task.hasEntries())) leave()
      return
    }
    if (result.outdis === 1)
      await tellUser('您已到达实际旁站点位限定距离内,旁站已开始计时,请不要退出本界面！')
    else if (!(await askUser(kind.offSiteQuestion))) return leave()
    // Only now, so that who declines leaves the report as it was.
    Object.assign(report, result)
    report.starttime ||= getNowDate()
    report.timing = { since: report.timing?.since ?? now().getTime(), latitude, longitude }
  }

  return station
}
