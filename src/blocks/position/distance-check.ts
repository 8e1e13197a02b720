import { computed, reactive, ref, watch } from 'vue'
import { passOverRefusal, requestParam, showToast } from '@/common/helper'
import { same } from '@/common/util'
import type { Place } from '@/platform/location'
import { useSeen } from '@/platform/pages'
import { usePosition, type PositionOptions } from '.'

/** Whether somebody stands at a project's site, as records keep it. The platform decides how near that is. */
export interface Distance {
  /** 1 is within the range, 2 outside. */
  outdis: 1 | 2
  /** How far off the platform finds the position; it is only handed back. */
  deviate?: unknown
}

/** Where the platform has measured from, and what it found. */
export interface Measured extends Distance, Place {}

export interface DistanceCheck {
  /** Missing until the platform has answered: nobody knows yet whether the user stands at the site. */
  readonly result: Measured | undefined
  /** Where the phone is when the platform has answered, but won't say how far off that is. */
  readonly refusedAt: Place | undefined
  readonly running: boolean
  /** Takes a position and asks. Without one or an answer the user has been told, and it can be run again. */
  run: (projectId: string) => Promise<Measured | undefined>
}

/**
 * For pages whose camera works on site only:
 *
 *     const distance = useDistanceCheck()
 *     watch(() => task.record, (record) => record && distance.run(record.projectId))
 *     photos('现场照片', 'file1', { media: () => ({ cameraRefusal: cameraRefusal(distance.result?.outdis, '偏离站点…') }) })
 */
export function useDistanceCheck(options?: PositionOptions): DistanceCheck {
  const position = usePosition(options)
  const seen = useSeen()
  const isRefused = ref(false)
  const check = reactive({
    result: undefined as Measured | undefined,
    refusedAt: computed(() => (isRefused.value ? position.place : undefined)),
    running: false,
    run,
  })
  let answer: Promise<Measured | undefined>
  /** The first check holds the page. Later ones lift no mask that belongs to something else. */
  let isFirst = true

  /** Who asks while it runs gets the same answer. */
  function run(projectId: string): Promise<Measured | undefined> {
    if (!check.running) {
      check.running = true
      answer = measure(projectId).finally(() => (check.running = false))
    }
    return answer
  }

  async function measure(projectId: string): Promise<Measured | undefined> {
    const place = await position.locate()
    if (await isOutdated(place)) return measure(projectId)
    const distance = place && (await getDistance(projectId, place, isFirst).catch(passOverRefusal))
    isFirst = false
    if (await isOutdated(place)) return measure(projectId)
    check.result = distance && { ...place, ...distance }
    isRefused.value = !!place && !distance
    return check.result
  }

  /**
   * Whether the phone is being asked for a better place, as the user has been away from the page. What is asked and told
   * belongs to this page, so it never settles once that has been left.
   */
  async function isOutdated(place?: Place): Promise<boolean> {
    if (!seen.value) await new Promise((settle) => watch(seen, settle, { once: true }))
    return place ? position.mayHaveMoved() : position.isAsking()
  }

  return check
}

async function getDistance(projectId: string, place: Place, masked: boolean) {
  const distance = await askDistance('project/project/getDistance', { ...place, projectId }, masked)
  if (!distance) showToast('位置校验失败，请重试')
  return distance
}

interface Measurable {
  projectId?: string
  latitude?: number | string
  longitude?: number | string
}

/**
 * Asks one of the platform's services how far a position lies from a project; undefined when there is no position or no
 * answer, which says nothing about the distance.
 */
export async function askDistance(
  path: string,
  { projectId, longitude, latitude }: Measurable,
  masked: boolean,
): Promise<Distance | undefined> {
  type Answer = { outdis?: unknown; deviate?: unknown } | null
  if (!Number(longitude) || !Number(latitude)) return undefined
  const answer = await requestParam<Answer>(path, { projectId, longitude, latitude }, 'POST', masked)
  // In the answer `outdis` means the opposite of its name: anything but false, 0 and '' is within.
  return answer ? { outdis: answer.outdis ? 1 : 2, deviate: answer.deviate } : undefined
}

/** Why the camera can't be used, which works at the site only. */
export function cameraRefusal(outdis: unknown, offSite: string): string {
  if (same(outdis, 1)) return ''
  return same(outdis, 2) ? offSite : '位置校验未完成，暂时无法现场拍照'
}
