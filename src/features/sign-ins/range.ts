import { answers, choice } from '@/blocks/forms/fields'
import { askDistance } from '@/blocks/position/distance-check'
import { isElsewhere } from '@/blocks/position/distance'
import type { Check } from '@/common/checks'
import { latest, passOverRefusal } from '@/common/helper'
import { tellUser } from '@/platform/dialogs'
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

/** `unmeasured` says what counts as long as nothing has been measured, and where the platform refuses to. */
export function createRange(unmeasured?: boolean) {
  const newest = latest()
  let inside = unmeasured
  let wasOutside = false
  /** Where the signer stood when the platform answered last. */
  let measuredAt: Pick<SignIn, 'latitude' | 'longitude'> = {}

  /** Undefined until the platform has answered for the place at which the sign-in is made now. */
  const isInside = (signIn: SignIn) => (inside && isElsewhere(measuredAt, signIn) ? undefined : inside)

  /** The signer has chosen the online mode: what was known before counts no longer. */
  function measure(signIn: SignIn) {
    inside = undefined
    return ask(signIn, true)
  }

  /** For a new fix, as after each video: it needs no mask, and doesn't tell the same twice. */
  const follow = (signIn: SignIn) => ask(signIn, false)

  async function ask(signIn: SignIn, masked: boolean) {
    const { latitude, longitude } = signIn
    const answer = askDistance('js/scene/signin/getDistance', signIn, masked)
    const distance = await newest(answer).catch((failure) => {
      passOverRefusal(failure)
      inside ??= wasOutside ? false : unmeasured
    })
    measuredAt = { latitude, longitude }
    if (!distance) return
    wasOutside = distance.outdis === 2
    const isNews = wasOutside && inside !== false
    inside = !wasOutside
    if (isNews && isOnline(signIn)) await tellUser('当前偏离项目定位范围内，打卡将不能提交数据！')
  }

  return { isInside, measure, follow }
}
