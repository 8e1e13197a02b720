import { computed } from 'vue'
import { isChosen } from '@/common/util'
import type { Meeting } from './context'

/** In the order of the platform's statuses 0, 1 and 2. */
const stages = ['new', 'running', 'ended'] as const
export type Stage = (typeof stages)[number]

/** What is told to somebody who wants to do what a meeting at this stage doesn't allow. */
export const standing: Record<Stage, string> = {
  new: '会议尚未开始',
  running: '会议已经开始',
  ended: '会议已经结束',
}

/** Without a status a meeting has not started; with an unknown one there is nothing to hold. */
export const stageOf = (status: unknown): Stage => stages[Number(status ?? 0)] ?? 'ended'

/** Where a meeting stands. Its list has the first word, and the platform's newest answer the last. */
export function useStage(ids: Pick<Meeting, 'status'>) {
  const stage = computed(() => stageOf(ids.status))
  let questions = 0
  /** How far this page has taken the meeting itself: no late answer undoes that. */
  let done = 0

  function reach(next: Stage) {
    done = stages.indexOf(next)
    ids.status = String(done)
  }

  /** Takes the status that a record brings. True when the meeting stands elsewhere than the page thought. */
  async function follow(answer: Promise<{ status?: unknown } | null | undefined>): Promise<boolean> {
    const question = ++questions
    const status = (await answer)?.status
    if (question < questions || !isChosen(status)) return false
    const told = stageOf(status)
    if (told === stage.value || stages.indexOf(told) < done) return false
    ids.status = String(stages.indexOf(told))
    return true
  }

  return { stage, reach, follow }
}
