import { ref, watch } from 'vue'
import { answers, choice } from '@/blocks/forms/fields'
import { askDistance } from '@/blocks/position/distance-check'
import { isElsewhere } from '@/blocks/position/distance'
import type { Position } from '@/blocks/position'
import { useStamp } from '@/blocks/position/stamp'
import type { Loaded } from '@/blocks/records'
import type { Check } from '@/common/checks'
import { doWithout, latest } from '@/common/helper'
import { tellUser } from '@/platform/dialogs'
import { isHeld } from '@/platform/pages'
import { isOnline, type SignIn } from './sign-in'

/** An online sign-in is made within the range of its project. The platform decides how near that is. */

export const modeField = (changed: (signIn: SignIn) => unknown) =>
  choice<SignIn>('打卡方式：', 'workMode', answers(['1', '在线'], ['2', '离线']), { changed })

/** Nobody knows whether a signer is inside until that has been measured; who is not lets it be measured again. */
export const withinRange = (
  insideOf: (signIn: SignIn) => boolean | undefined,
  measureAgain: (signIn: SignIn) => unknown,
): Check<SignIn> => ({
  problem(signIn) {
    const inside = !isOnline(signIn) || insideOf(signIn)
    if (inside) return undefined
    const manner = { at: 'workMode', remedy: () => measureAgain(signIn) }
    return inside === undefined
      ? { ...manner, text: '尚未校验当前位置，正在重新校验，请稍候再提交' }
      : { ...manner, text: '打卡请在项目定位范围内进行打卡！', dialog: '提示:' }
  },
})

type Spot = Pick<SignIn, 'latitude' | 'longitude'>

/**
 * Of a sign-in that is made where the phone is, nobody can tell how far off that is while the phone still searches.
 * `unmeasured` says what counts as long as nothing has been measured, and where the platform refuses to.
 */
export function createRange(position: Pick<Position, 'isPresent'>, unmeasured?: boolean) {
  const newest = latest()
  const inside = ref(unmeasured)
  /** Where the signer stood when the platform was asked last, and when it last answered that this is outside. */
  let askedAt: Spot | undefined
  let outsideAt: Spot | undefined
  /** Whether the signer has heard of that since choosing the online mode. */
  let isTold = false
  /** Whether the signer waits for the next answer. Else nobody hears that it fails. */
  let userWaits = false

  const hasMoved = (signIn: SignIn) => !!askedAt && isElsewhere(askedAt, signIn)

  /** Undefined until the platform has answered for the place at which the sign-in is made now. */
  const isInside = (signIn: SignIn) => (position.isPresent && !hasMoved(signIn) ? inside.value : undefined)

  /** Whether the place is known, and the platform has not been asked for it. */
  const isDue = (signIn: SignIn) => position.isPresent && (!askedAt || hasMoved(signIn))

  /** The signer has chosen the online mode: what was known before counts no longer. */
  function measure(signIn: SignIn) {
    inside.value = askedAt = undefined
    isTold = false
    userWaits = true
    return ask(signIn, true)
  }

  /** Who was refused wants it measured again. */
  function repeat(signIn: SignIn) {
    userWaits = true
    return follow(signIn)
  }

  /** For a new place: it needs no mask, and doesn't tell the same twice. */
  const follow = (signIn: SignIn) => ask(signIn, false)

  async function ask(signIn: SignIn, masked: boolean) {
    if (!position.isPresent || !Number(signIn.latitude)) return
    if (hasMoved(signIn)) inside.value = undefined
    const spot = (askedAt = { latitude: signIn.latitude, longitude: signIn.longitude })
    const answer = askDistance('js/scene/signin/getDistance', signIn, { masked, quietly: !userWaits })
    userWaits = false
    const distance = await newest(answer).catch((failure) => {
      doWithout(failure)
      inside.value ??= outsideAt && !isElsewhere(outsideAt, spot) ? false : unmeasured
    })
    if (!distance) return
    inside.value = distance.outdis === 1
    outsideAt = inside.value ? undefined : spot
    if (inside.value) isTold = false
    // What is on its way was measured where it was handed in, and its signer may have driven on since.
    else if (!isTold && !isHeld.value && isOnline(signIn) && isInside(signIn) === false) {
      isTold = true
      await tellUser('当前偏离项目定位范围内，打卡将不能提交数据！')
    }
  }

  return { isInside, isDue, measure, repeat, follow }
}

interface RangeOptions {
  /** The sign-ins that are made where the phone is. Others keep the time and the place that they came with. */
  here: (signIn: SignIn) => unknown
  /** Those whose place is measured by itself, as soon as the phone knows it, and again elsewhere. */
  measured: (signIn: SignIn) => unknown
  unmeasured?: boolean
}

/** Marks a sign-in with the present time and place, and finds out whether that is within the range. */
export function useRange(source: Loaded<SignIn>, { here, measured, unmeasured }: RangeOptions) {
  const position = useStamp(source, { addressed: true, of: here })
  const range = createRange(
    {
      get isPresent() {
        return position.isPresent || !source.record || !here(source.record)
      },
    },
    unmeasured,
  )

  watch(
    () => {
      const { record } = source
      const isHere = record?.latitude === position.place?.latitude
      return record && isHere && measured(record) && range.isDue(record) && position.place
    },
    (place) => place && range.follow(source.record!),
  )

  /** Who is refused may have come nearer since the last fix. */
  function measureAgain(signIn: SignIn) {
    if (here(signIn)) position.stamp()
    return range.repeat(signIn)
  }

  const { isInside, measure } = range
  return { isInside, measure, measureAgain, stamp: position.stamp }
}
