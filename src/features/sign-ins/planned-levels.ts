import { ref, watch, watchEffect } from 'vue'
import { useDictionary, type DictItem } from '@/blocks/dictionary'
import type { Condition } from '@/blocks/forms/field'
import type { Loaded } from '@/blocks/records'
import { check } from '@/common/checks'
import { request, showToast } from '@/common/helper'
import { same } from '@/common/util'
import type { Plan } from '@/features/plans/plan'
import { onShow, showAgain } from '@/platform/pages'
import { dependsOnPlan, secondLevelRefusal, thirdLevelRefusal } from './rules/types'
import type { SignIn } from './sign-in'
import { levelFields, noSecondLevel, noThirdLevel } from './type-fields'

const positionOf = (entries: DictItem[], key: unknown) =>
  entries.findIndex(({ dictKey }) => same(dictKey, key))

/** The levels of the construction line, where the plan limits them. What is picked before it has come is judged then. */
export function usePlannedLevels(
  source: Loaded<SignIn>,
  renew: (signIn: SignIn) => unknown,
  when: Condition<SignIn> = () => true,
) {
  const seconds = useDictionary('work_item')
  const thirds = useDictionary('work_item_type')
  const simple = ref<boolean>()

  watch(() => source.record, askPlan)
  onShow(askPlan)
  watchEffect(judge)

  async function askPlan() {
    const signIn = source.record
    if (!signIn || !when(signIn) || simple.value !== undefined) return
    const id = signIn.dailyWorkId
    const plan = id ? await request<Plan | null>('orvex/js/dailywork/detail', { id }) : null
    simple.value = same(plan?.isSimple, 2)
  }

  function judge() {
    const signIn = source.record
    if (
      !signIn?.sheet.unjudged ||
      simple.value === undefined ||
      !seconds.value.length ||
      !thirds.value.length
    )
      return
    signIn.sheet.unjudged = false
    const typed = { ...signIn, simple: simple.value }
    const second = signIn.workItem && secondLevelRefusal(typed, positionOf(seconds.value, signIn.workItem))
    const third =
      signIn.workItemType && thirdLevelRefusal(typed, positionOf(thirds.value, signIn.workItemType))
    const refusal = second || third
    if (!refusal) return
    Object.assign(signIn, second ? noSecondLevel : {}, noThirdLevel)
    showToast(refusal)
  }

  function retyped(signIn: SignIn) {
    signIn.sheet.unjudged = simple.value === undefined && dependsOnPlan(signIn)
    return renew(signIn)
  }

  /** A try to send is also another try for what has not come. */
  function isUnjudged({ sheet }: SignIn) {
    if (sheet.unjudged) showAgain()
    return sheet.unjudged
  }

  const { fields, checks } = levelFields({ retyped, simple: () => simple.value, when })
  return { fields, checks: [...checks, check(isUnjudged, '作业计划尚未加载，无法提交，请稍后重试')] }
}
