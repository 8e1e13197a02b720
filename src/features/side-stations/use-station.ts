import { reactive, ref, watch, watchEffect } from 'vue'
import { isElsewhere } from '@/blocks/position/distance'
import { useDistanceCheck, type DistanceCheck, type Measured } from '@/blocks/position/distance-check'
import type { Task } from '@/blocks/workflow/task'
import { dateUtils } from '@/common/dates'
import { now } from '@/platform/clock'
import { askUser, tellUser } from '@/platform/dialogs'
import { estimateAt } from '@/platform/location'
import { useLeave, useSeen } from '@/platform/pages'
import { runningOf, type StandReport, type StationKind, type Timing } from './stand-report'

/** The supervisor's presence on site during one visit of the page. */
export interface Station {
  readonly distance: DistanceCheck
  /** Whether its supervisor is within the range, as far as that was measured last. */
  readonly outdis: unknown
  /** When the platform took the report. */
  stoppedAt?: number
}

/**
 * Begins a side-station as soon as the platform has measured where its supervisor stands. One that an earlier visit has
 * begun goes on if its user says so.
 */
export function useStation(task: Task<StandReport>, kind: StationKind): Station {
  const timed = () => (task.record && kind.isTimed(task.record) ? task.record : undefined)
  /** One that has begun has its place. */
  const waiting = () => {
    const report = timed()
    return report && !runningOf(report) ? report : undefined
  }
  const distance = useDistanceCheck(() => timed()?.projectId, {
    when: timed,
    neededBy: () => waiting() && task,
    told: waiting,
  })
  const leave = useLeave()
  const seen = useSeen()
  const isAsking = ref(false)
  /** It holds until there is another, however long the phone searches. */
  let lastResult: Measured | undefined
  const station: Station = reactive({
    distance,
    get outdis() {
      const report = task.record
      return lastResult?.outdis ?? (report && (runningOf(report) ?? report).outdis)
    },
  })
  /** Outside the range, where its user has chosen to go on. */
  let accepted: Measured | undefined

  // Who drops the entries gets the record anew, and its clock goes on.
  watch(timed, async (report, before) => {
    const running = report && runningOf(report)
    if (!running || before || (await goesOn(running))) return
    running.isOver = true
    if (!distance.result) distance.repeat()
  })
  watch(
    () => seen.value && !isAsking.value && waiting() && distance.result,
    (result) => result && begin(result),
  )
  watch(
    () => distance.result,
    (result) => (lastResult = result ?? lastResult),
    { immediate: true },
  )
  watchEffect(correctStart)
  watch(
    () => distance.refusedAt,
    (refusedAt) => task.preset((arrived) => (arrived.refusedAt = refusedAt)),
  )

  async function begin(result: Measured) {
    const isOnSite = result.outdis === 1
    if (!isOnSite && result !== accepted) return askFirst(result)
    const since = now().getTime()
    task.record!.timing = { since, start: estimateAt(since), ...result }
    if (isOnSite) await tellUser('您已到达实际旁站点位限定距离内,旁站已开始计时,请不要退出本界面！')
  }

  /**
   * The first place can be kilometres off. Up to two minutes later the phone may tell a better one of that moment, which
   * counts as soon as the platform has measured it, however long that takes.
   */
  function correctStart() {
    const report = timed()
    const running = report && runningOf(report)
    if (!running?.start || station.stoppedAt) return
    const estimate = estimateAt(running.since)
    if (estimate && estimate.error < running.start.error) running.start = estimate
    const { place } = running.start
    const { result } = distance
    if (result && isElsewhere(running, place) && !isElsewhere(result, place)) Object.assign(running, result)
  }

  /** The answer may come hours later. So it only counts for this place, and the present one is looked at again. */
  async function askFirst(result: Measured) {
    isAsking.value = true
    try {
      if (await askUser(kind.offSiteQuestion)) return void (accepted = result)
      // Who declines the new place still has the one before.
      delete task.record?.timing?.isOver
      leave()
    } finally {
      isAsking.value = false
    }
  }

  return station
}

const goesOn = ({ since }: Timing) =>
  askUser(
    `本次旁站已于 ${dateUtils.parseString(since).slice(5)} 开始计时。\n继续计时：沿用开始时的时间和位置。\n重新开始：从现在的时间和位置算起。\n已填写的内容和照片都会保留。`,
    { confirmText: '继续计时', cancelText: '重新开始', align: 'left' },
  )
