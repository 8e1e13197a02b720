import { computed, reactive, ref, toRefs } from 'vue'
import { useRecord, type Loaded, type RecordOptions } from '@/blocks/records'
import { doWithout, showToast } from '@/common/helper'
import { giveUp, hadNoAnswer, isLost, lookedUp } from '@/common/lost-answer'
import { askReload } from '@/common/reload'
import { sendOnce, type Step } from '@/common/sending'
import { isChosen } from '@/common/util'
import { onShow, useLeave } from '@/platform/pages'
import { takeStorage } from '@/platform/storage'
import { handedOnMeeting, handOnMeeting, type Meeting } from './context'
import { useMeetingEntry, type WayIn } from './entry'
import type { MeetingRow } from './lists'
import { stageOf, standing, useStage, type Stage } from './stage'
import { requestMeeting } from './steps'

/** A meeting on the page from which it is held. */
export interface HeldMeeting<R> extends Loaded<R> {
  /** The page's own meeting, whatever else has been opened since. A kind writes into it what it learns later. */
  readonly ids: Meeting
  readonly stage: Stage
  /** The record has changed since it came, as by the form in the room: nothing is decided on it. */
  readonly outdated: boolean
  /**
   * Takes these steps, once, then sends the start, and enters the meeting. Where a step or the start answers false, it
   * has not started.
   */
  start: (steps: Step[], send: () => Promise<unknown>) => Promise<void>
  enter: () => Promise<void>
  /**
   * Takes these steps, once, then closes or skips the meeting, which goes on where a step answers false. What sends the
   * end does no more: where its answer gets lost, what follows goes on by what the platform tells later.
   */
  end: (steps: Step[], send: () => Promise<void>) => Promise<boolean>
  leave: ReturnType<typeof useLeave>
}

/** The meeting's own record, which tells its status. It is on its way while the record of the page is asked for. */
export type OwnRecord<Own = MeetingRow> = Promise<Own | null | undefined>

export interface MeetingOptions<R, Own> extends Omit<RecordOptions<R>, 'step'> {
  /** Asks for the meeting's own record, where the usual request doesn't give it. */
  askOwn?: (ids: Meeting) => OwnRecord<Own>
  wayIn?: WayIn
  /** What a second tap is told after the meeting has been ended. */
  busy?: string
  /** What the draft belongs to, when that is not the id of the meeting. */
  draftOf?: (ids: Meeting) => unknown
}

/**
 * Holds the ids, the stage, the guards and the way into the room. `ask` gives the record for the stage at which the
 * meeting stands: before the start that is often an empty form. It is asked again when the platform tells of another
 * stage than the list did. A kind says its road in functions of its own:
 *
 *     const start = (form: Check) =>
 *       passes(form, checks) && meeting.start([], () => startMeeting(path, form, '发起会议失败!'))
 *
 *     async function close(record: Check) {
 *       const hasEnded = await meeting.end(
 *         [...everybodyAgrees(record, meeting.ids), () => askUser('确定关闭会议吗？')],
 *         () => closeMeeting(meeting.ids),
 *       )
 *       if (!hasEnded) return
 *       showToast('操作成功')
 *       meeting.leave(500)
 *     }
 *
 * Whatever has to be asked first belongs into the steps: from the tap to the answer the page is held.
 */
export function useMeeting<R extends object, Own extends { status?: unknown } = MeetingRow>(
  ask: (meeting: HeldMeeting<R>, own: OwnRecord<Own>) => Promise<R | null | undefined> | R | undefined,
  {
    askOwn = requestMeeting,
    wayIn,
    busy,
    draftOf = ({ videoOnlineId }) => videoOnlineId,
    ...options
  }: MeetingOptions<R, Own> = {},
): HeldMeeting<R> {
  const ids = reactive(handedOnMeeting())
  const { stage, reach, follow } = useStage(ids)
  const leave = useLeave()
  const enterRoom = useMeetingEntry({ ...wayIn, askOwn: () => lookAtMeeting() })
  const startOnce = sendOnce()
  const endOnce = sendOnce(busy)
  const startSurely = lookedUp(hasReached('running'))
  const endSurely = lookedUp(hasReached('ended'))
  /** The meeting may have ended by this page, whose user is then still to be told how it goes on. */
  let isEndSent = false
  const outdated = ref(false)
  /** The record belongs to a stage that is over, and so does what would be entered into it. */
  const isPast = ref(false)
  const source = useRecord<R>(
    () => draftOf(ids),
    () => ask(meeting, lookAtMeeting()),
    { ...options, step: () => stage.value },
  )
  const record = computed(() => (isPast.value ? undefined : source.record))

  onShow(() => {
    if (takeStorage('IS_NEED_SHOW') && source.record) outdated.value = true
    return outdated.value && load()
  })

  async function load() {
    const hasCome = await source.load()
    if (hasCome) outdated.value = isPast.value = false
    return hasCome
  }

  /**
   * Whoever waits for this gets nothing when it tells of another stage: the record of that stage is asked for. While the
   * answer to an end is missing, its button stays: it leads on.
   */
  async function lookAtMeeting(follows = !isEndSent): OwnRecord<Own> {
    const own = askOwn(ids)
    if (!follows || !(await follow(own))) return own
    askReload()
    outdated.value = isPast.value = true
    void load()
    return undefined
  }

  function hasReached(next: Stage) {
    return async () => {
      const status = (await askOwn(ids))?.status
      return isChosen(status) && stageOf(status) === next
    }
  }

  /** What was refused may have been done before, from another phone. */
  function doubt(failure: unknown): never {
    if (!hadNoAnswer(failure)) void lookAtMeeting()
    throw failure
  }

  /** Nobody starts or ends a meeting that has moved on, unless the platform refuses to tell where it stands. */
  function stillStandsAt(present: Stage): Step {
    return async () => {
      await lookAtMeeting(true).catch(doWithout)
      if (stage.value === present) return true
      showToast(standing[stage.value])
      return false
    }
  }

  async function start(steps: Step[], send: () => Promise<unknown>) {
    const way = startOnce(stillStandsAt('new'), ...steps, () => startSurely(send))
    if (!(await way.catch(giveUp).catch(doubt))) return
    source.sent()
    askReload()
    reach('running')
    handOnMeeting(ids)
    outdated.value = isPast.value = true
    const isIn = await enterRoom(ids).catch(() => false)
    if (!isIn) await load()
  }

  async function end(steps: Step[], send: () => Promise<void>) {
    const first = isEndSent ? [] : [stillStandsAt(stage.value)]
    const sendEnd = async () => {
      const wasSent = isEndSent
      isEndSent = true
      try {
        await send()
      } catch (failure) {
        // Without a signal nothing goes out, and only an earlier one may have arrived.
        isEndSent = isLost(failure) || (wasSent && hadNoAnswer(failure))
        throw failure
      }
    }
    const way = endOnce(...first, ...steps, () => endSurely(sendEnd))
    if (!(await way.catch(giveUp).catch(doubt))) return false
    source.sent()
    askReload()
    reach('ended')
    return true
  }

  const enter = async () => void (await enterRoom(ids).catch(doubt))
  const held = { record, outdated, load, ids, stage, start, enter, end, leave }
  const meeting = reactive({ ...toRefs(source), ...held }) as HeldMeeting<R>
  return meeting
}

/** The pictures of a kind's road, by the folder that holds them. */
export const picturesIn = (folder: string): Record<Stage, string> => ({
  new: `./static/${folder}/flow.svg`,
  running: `./static/${folder}/flow1.svg`,
  ended: `./static/${folder}/flow2.svg`,
})
