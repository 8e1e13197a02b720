import { computed, reactive, ref, toRefs } from 'vue'
import { useRecord, type Loaded, type RecordOptions } from '@/blocks/records'
import { askReload } from '@/common/reload'
import { sendOnce } from '@/common/sending'
import { onShow, useLeave } from '@/platform/pages'
import { takeStorage } from '@/platform/storage'
import { handedOnMeeting, type Meeting } from './context'
import { useMeetingEntry, type WayIn } from './entry'

/** In the order of the platform's statuses 0, 1 and 2. */
const stages = ['new', 'running', 'ended'] as const
export type Stage = (typeof stages)[number]

/** A meeting on the page from which it is held. */
export interface HeldMeeting<R> extends Loaded<R> {
  /** The page's own meeting, whatever else has been opened since. A kind writes into it what it learns later. */
  readonly ids: Meeting
  readonly stage: Stage
  /** Takes the meeting's status, 0, 1 or 2. It never goes back, whatever a late answer says. */
  reach: (status: unknown) => void
  /** Starts the meeting by these steps, once, and enters it. They answer false when it has not started. */
  start: (steps: () => Promise<unknown>) => Promise<void>
  enter: () => Promise<void>
  /** Closes or skips the meeting by these steps, once. They answer false when it goes on. */
  end: (steps: () => Promise<boolean | void>) => Promise<boolean>
  leave: ReturnType<typeof useLeave>
}

export interface MeetingOptions<R> extends Omit<RecordOptions<R>, 'step'> {
  wayIn?: WayIn
  /** What a second tap is told after the meeting has been ended. */
  busy?: string
  /** What the draft belongs to, when that is not the id of the meeting. */
  draftOf?: (ids: Meeting) => unknown
}

/**
 * Holds the ids, the stage, the guards and the way into the room. `ask` gives the record for the stage at which the
 * meeting stands: before the start that is often an empty form. A kind says its road in functions of its own:
 *
 *     const start = (form: Check) =>
 *       passes(form, checks) && meeting.start(() => startMeeting(path, form, '发起会议失败!'))
 *
 *     async function close() {
 *       if (!(await askUser('确定关闭会议吗？')) || !(await meeting.end(() => closeMeeting(meeting.ids)))) return
 *       showToast('操作成功')
 *       meeting.leave(500)
 *     }
 */
export function useMeeting<R extends object>(
  ask: (meeting: HeldMeeting<R>) => Promise<R | null | undefined> | R | undefined,
  { wayIn, busy, draftOf = ({ videoOnlineId }) => videoOnlineId, ...options }: MeetingOptions<R> = {},
): HeldMeeting<R> {
  const ids = reactive(handedOnMeeting())
  const stage = computed(() => stages[Number(ids.status)] ?? 'new')
  const leave = useLeave()
  const enterRoom = useMeetingEntry(wayIn)
  const startOnce = sendOnce()
  const endOnce = sendOnce(busy)
  /** A start or the form in the room has changed the record: nothing is decided on the old one. */
  const outdated = ref(false)
  const source = useRecord<R>(
    () => draftOf(ids),
    () => ask(meeting),
    { ...options, step: () => stage.value },
  )
  const record = computed(() => (outdated.value ? undefined : source.record))

  onShow(() => {
    if (takeStorage('IS_NEED_SHOW') && source.record) outdated.value = true
    return outdated.value && load()
  })

  async function load() {
    const hasCome = await source.load()
    if (hasCome) outdated.value = false
    return hasCome
  }

  function reach(status: unknown) {
    if (Number(status) in stages && Number(status) > stages.indexOf(stage.value)) ids.status = String(status)
  }

  async function start(steps: () => Promise<unknown>) {
    if (!(await startOnce(async () => (await steps()) !== false))) return
    source.sent()
    askReload()
    reach(1)
    outdated.value = true
    const isIn = await enterRoom(ids).catch(() => false)
    if (!isIn) await load()
  }

  async function end(steps: () => Promise<boolean | void>) {
    if (!(await endOnce(steps))) return false
    source.sent()
    askReload()
    return true
  }

  const enter = async () => void (await enterRoom(ids))
  const own = { record, load, ids, stage, reach, start, enter, end, leave }
  const meeting = reactive({ ...toRefs(source), ...own }) as HeldMeeting<R>
  return meeting
}

/** The pictures of a kind's road, by the folder that holds them. */
export const picturesIn = (folder: string): Record<Stage, string> => ({
  new: `./static/${folder}/flow.svg`,
  running: `./static/${folder}/flow1.svg`,
  ended: `./static/${folder}/flow2.svg`,
})
