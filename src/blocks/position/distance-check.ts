import { onScopeDispose, reactive } from 'vue'
import { requestParam, showToast } from '@/common/helper'
import { usePosition, type Position } from '.'

/** Whether somebody stands at a project's site, as records keep it. The platform decides how near that is. */
export interface Distance {
  /** 1 is within the range, 2 outside. */
  outdis: 1 | 2
  /** How far off the platform finds the position; it is only handed back. */
  deviate?: unknown
}

export interface DistanceCheck {
  /** The fix that was checked, which also marks the photos. */
  readonly position: Position
  /** Missing until the platform has answered. */
  readonly result: Distance | undefined
  readonly running: boolean
  /** Takes a fix and asks. Without a fix or an answer the user has been told, and it can be run again. */
  run: (projectId: string) => Promise<Distance | undefined>
}

/**
 * For pages whose camera works on site only:
 *
 *     const distance = useDistanceCheck()
 *     watch(() => task.record, (record) => record && distance.run(record.projectId))
 *     provideSite(() => ({ position: distance.position }))
 *     photos('现场照片', 'file1', { media: () => ({ cameraRefusal: distance.result?.outdis === 1 ? '' : '偏离站点…' }) })
 */
export function useDistanceCheck(): DistanceCheck {
  const position = usePosition()
  const check = reactive({ position, result: undefined as Distance | undefined, running: false, run })
  // A fix can take half a minute: no mask and no dialog may then come up over another page.
  let isLeft = false
  let answer: Promise<Distance | undefined>
  onScopeDispose(() => (isLeft = true))

  /** Who asks while it runs gets the same answer. */
  function run(projectId: string): Promise<Distance | undefined> {
    if (!check.running) answer = measure(projectId)
    return answer
  }

  async function measure(projectId: string): Promise<Distance | undefined> {
    check.running = true
    try {
      check.result = (await position.locate()) && !isLeft ? await getDistance(projectId, position) : undefined
      return isLeft ? undefined : check.result
    } finally {
      check.running = false
    }
  }

  return check
}

async function getDistance(projectId: string, position: Position) {
  const distance = await askDistance('project/project/getDistance', { ...position, projectId }, true)
  if (!distance) showToast('位置校验失败，请重试')
  return distance
}

/** Asks one of the platform's services how far a position lies from a project; undefined when it doesn't tell. */
export async function askDistance(
  path: string,
  { projectId, longitude = '', latitude = '' }: Partial<Position> & { projectId?: string },
  masked: boolean,
): Promise<Distance | undefined> {
  type Answer = { outdis?: unknown; deviate?: unknown } | null
  const answer = await requestParam<Answer>(path, { projectId, longitude, latitude }, 'POST', masked)
  // In the answer `outdis` means the opposite of its name: anything but false, 0 and '' is within.
  return answer ? { outdis: answer.outdis ? 1 : 2, deviate: answer.deviate } : undefined
}
