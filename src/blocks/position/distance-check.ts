import { shallowRef, watch } from 'vue'
import { doWithout, requestParam, showToast } from '@/common/helper'
import { same } from '@/common/util'
import { seekAgain, type Place } from '@/platform/location'
import { useSeen } from '@/platform/pages'
import { isElsewhere } from './distance'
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
  /** Missing while nobody knows whether the user stands at the site now. */
  readonly result: Measured | undefined
  /** Where the phone is when the platform won't say how far off that is. */
  readonly refusedAt: Place | undefined
  /** The phone searches, or the platform is being asked. */
  readonly running: boolean
  /** Asks for the present place anew, unless that is being done. */
  repeat: () => void
  /**
   * Why the camera can't be used, which works at the site only. Who is told that may have come nearer, so it is measured
   * again. As long as nobody knows, what the record has `stored` counts.
   */
  cameraRefusal: (offSite: string, stored?: unknown) => string
}

/**
 * For pages whose camera works on site only:
 *
 *     const distance = useDistanceCheck(() => task.record?.projectId)
 *     provideSite(() => ({ cameraRefusal: () => distance.cameraRefusal('偏离站点…') }))
 *
 * What the platform has measured holds for the place from which it was measured; elsewhere it is measured anew.
 */
export function useDistanceCheck(
  projectOf: () => string | undefined,
  options?: PositionOptions,
): DistanceCheck {
  const position = usePosition(options)
  const seen = useSeen()
  /** What the platform has answered last, and for which place. */
  const answer = shallowRef<Place & Partial<Distance>>()
  const question = shallowRef<Promise<Distance | undefined>>()
  /** Where the platform was asked last. */
  let askedAt: Place | undefined
  /** Whether the user waits for the next answer, having opened the page or asked. Else nobody hears that it fails. */
  let userWaits = true

  function answerHere() {
    const { place, isPresent } = position
    return answer.value && place && isPresent && !isElsewhere(answer.value, place) ? answer.value : undefined
  }

  // Without a network nothing is measured: then it is tried again when the page comes back into sight.
  watch(
    () => seen.value && projectOf() && position.isPresent && !answerHere() && position.place,
    (place, before) => place && (!before || isElsewhere(askedAt!, place)) && measure(place),
    { immediate: true },
  )

  async function measure(place: Place): Promise<void> {
    // The first check holds the page. Later ones lift no mask that belongs to something else.
    const isFirst = !askedAt
    askedAt = place
    const manner = { masked: isFirst, quietly: !userWaits }
    userWaits = false
    const asked = (question.value = getDistance(projectOf()!, place, manner).catch(doWithout))
    try {
      const distance = await asked
      if (question.value === asked) answer.value = { ...place, ...distance }
    } finally {
      if (question.value === asked) {
        question.value = undefined
        // Who has tapped meanwhile has heard nothing of a quiet failure.
        userWaits &&= manner.quietly && !check.result
        if (userWaits && seen.value) repeat()
      }
    }
  }

  function repeat(): void {
    seekAgain()
    userWaits = true
    if (!question.value && position.place && position.isPresent) void measure(position.place)
  }

  const check: DistanceCheck = {
    get result() {
      const found = answerHere()
      return found?.outdis && (found as Measured)
    },
    get refusedAt() {
      const found = answerHere()
      return found?.outdis ? undefined : found
    },
    get running() {
      return position.isAwaited || !!question.value
    },
    repeat,
    cameraRefusal(offSite, stored) {
      const { result } = check
      if (same(result?.outdis ?? stored, 1)) return ''
      repeat()
      return result ? offSite : '正在校验位置，暂时无法现场拍照，请稍候再试'
    },
  }
  return check
}

async function getDistance(projectId: string, place: Place, manner: Manner) {
  const distance = await askDistance('project/project/getDistance', { ...place, projectId }, manner)
  if (!distance && !manner.quietly) showToast('位置校验失败，请重试')
  return distance
}

interface Manner {
  masked?: boolean
  /** Nobody hears that it fails. */
  quietly?: boolean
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
  { masked, quietly }: Manner,
): Promise<Distance | undefined> {
  type Answer = { outdis?: unknown; deviate?: unknown } | null
  if (!Number(longitude) || !Number(latitude)) return undefined
  const answer = await requestParam<Answer>(path, { projectId, longitude, latitude }, 'POST', masked, quietly)
  // In the answer `outdis` means the opposite of its name: anything but false, 0 and '' is within.
  return answer ? { outdis: answer.outdis ? 1 : 2, deviate: answer.deviate } : undefined
}
