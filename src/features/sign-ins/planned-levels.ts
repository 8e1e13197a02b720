import { ref, watch } from 'vue'
import type { Condition } from '@/blocks/forms/field'
import type { Loaded } from '@/blocks/records'
import { check } from '@/common/checks'
import { doWithout, request } from '@/common/helper'
import { same } from '@/common/util'
import type { Plan } from '@/features/plans/plan'
import { onShow, showAgain } from '@/platform/pages'
import { dependsOnPlan } from './rules/types'
import type { SignIn } from './sign-in'
import { levelFields } from './type-fields'

/** The levels of the construction line, where the plan limits them. What is picked before it has come is judged then. */
export function usePlannedLevels(
  source: Loaded<SignIn>,
  retyped: (signIn: SignIn) => unknown,
  when: Condition<SignIn> = () => true,
) {
  const simple = ref<boolean>()

  watch(() => source.record, askPlan)
  onShow(askPlan)

  /** A plan that the platform won't tell counts as no simple renovation. */
  async function askPlan() {
    const signIn = source.record
    if (!signIn || !when(signIn) || simple.value !== undefined) return
    const id = signIn.dailyWorkId
    const plan = id && (await request<Plan | null>('orvex/js/dailywork/detail', { id }).catch(doWithout))
    simple.value = !!plan && same(plan.isSimple, 2)
  }

  const isUnjudged = (signIn: SignIn) => when(signIn) && simple.value === undefined && dependsOnPlan(signIn)

  const { fields, checks } = levelFields({ retyped, simple: () => simple.value, when })
  return {
    fields,
    checks: [...checks, check(isUnjudged, '作业计划尚未加载，无法提交，请稍后重试', { remedy: showAgain })],
  }
}
