import { reactive, watch } from 'vue'
import { useDistanceCheck, type DistanceCheck } from '@/blocks/position/distance-check'
import type { Task } from '@/blocks/workflow/task'
import { dateUtils } from '@/common/dates'
import { now } from '@/platform/clock'
import { askUser, tellUser } from '@/platform/dialogs'
import { useLeave } from '@/platform/pages'
import { runningOf, type StandReport, type StationKind, type Timing } from './stand-report'

/** The supervisor's presence on site during one visit of the page. */
export interface Station {
  readonly distance: DistanceCheck
  /** When the platform took the report. */
  stoppedAt?: number
  /** Checks the position, and starts the stopwatch unless it runs. */
  takePlace: (report: StandReport) => Promise<void>
}

/** Begins a side-station when its report has arrived. One that an earlier visit has begun goes on if its user says so. */
export function useStation(task: Task<StandReport>, kind: StationKind): Station {
  const isTimed = () => !!task.record && kind.isTimed(task.record)
  /** One that has begun has its place. */
  const hasBegun = () => !!task.record && !!runningOf(task.record)
  const distance = useDistanceCheck({
    when: isTimed,
    neededBy: () => !hasBegun() && task,
    told: () => !hasBegun(),
  })
  const leave = useLeave()
  const station: Station = reactive({ distance, takePlace })

  watch(
    () => task.record,
    async (report) => {
      if (!report || !kind.isTimed(report)) return
      const running = runningOf(report)
      if (running && !(await goesOn(running))) running.isOver = true
      await takePlace(report)
    },
  )

  watch(
    () => distance.refusedAt,
    (refusedAt) => task.preset((arrived) => (arrived.refusedAt = refusedAt)),
  )

  async function takePlace(report: StandReport) {
    const result = await distance.run(report.projectId)
    if (result) task.preset((arrived) => (arrived.outdis = result.outdis))
    // Its user may have dropped it meanwhile, and the report that has taken its place asks by itself.
    if (!result || runningOf(report) || report !== task.record) return
    if (result.outdis === 1)
      await tellUser('您已到达实际旁站点位限定距离内,旁站已开始计时,请不要退出本界面！')
    else if (!(await askUser(kind.offSiteQuestion))) {
      // Who declines the new place still has the one before.
      delete report.timing?.isOver
      return leave()
    }
    report.timing = { since: now().getTime(), ...result }
  }

  return station
}

const goesOn = ({ since }: Timing) =>
  askUser(
    `本次旁站已于 ${dateUtils.parseString(since).slice(5)} 开始计时。\n继续计时：沿用开始时的时间和位置。\n重新开始：从现在的时间和位置算起。\n已填写的内容和照片都会保留。`,
    { confirmText: '继续计时', cancelText: '重新开始', align: 'left' },
  )
