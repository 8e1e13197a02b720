import { answers, choice } from '@/blocks/forms/fields'
import { askDistance } from '@/blocks/position/distance-check'
import type { Check } from '@/common/checks'
import { latest } from '@/common/helper'
import { tellUser } from '@/platform/dialogs'
import { isOnline, type SignIn } from './sign-in'

/** An online sign-in is made within the range of its project. The platform decides how near that is. */

export const modeField = (changed: (signIn: SignIn) => unknown) =>
  choice<SignIn>('打卡方式：', 'workMode', answers(['1', '在线'], ['2', '离线']), { changed })

/** Nobody knows whether a signer is inside until that has been measured. */
export const withinRange = (insideOf: (signIn: SignIn) => boolean | undefined): Check<SignIn> => ({
  problem(signIn) {
    const inside = !isOnline(signIn) || insideOf(signIn)
    if (inside) return undefined
    return inside === undefined
      ? { text: '尚未校验当前位置，正在重新校验，请稍候再提交', at: 'workMode' }
      : { text: '打卡请在项目定位范围内进行打卡！', at: 'workMode', dialog: '提示:' }
  },
})

/** `inside` says what counts as long as nothing has been measured. */
export function createRange(inside?: boolean) {
  const newest = latest()
  const range = {
    /** Undefined until the platform has answered. */
    inside,
    /** The signer has chosen the online mode: what was known before counts no longer. */
    measure(signIn: SignIn) {
      range.inside = undefined
      return ask(signIn, true)
    },
    /** For a new fix, as after each video: it needs no mask, and doesn't tell the same twice. */
    follow: (signIn: SignIn) => ask(signIn, false),
  }

  async function ask(signIn: SignIn, masked: boolean) {
    const distance = await newest(askDistance('js/scene/signin/getDistance', signIn, masked))
    if (!distance) return
    const isNews = distance.outdis === 2 && range.inside !== false
    range.inside = distance.outdis === 1
    if (isNews && isOnline(signIn)) await tellUser('当前偏离项目定位范围内，打卡将不能提交数据！')
  }

  return range
}
