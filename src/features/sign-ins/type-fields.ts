import { shallowRef } from 'vue'
import type { DictCode } from '@/blocks/dictionary'
import { isOffered } from '@/blocks/forms/judging'
import type { Condition, FieldOptions } from '@/blocks/forms/field'
import { entry, type Field, type PickOptions } from '@/blocks/forms/fields'
import { needed, type Check } from '@/common/checks'
import { isChosen, same } from '@/common/util'
import { buildType } from './rows'
import {
  hasSecondLevel,
  hasThirdLevel,
  riskLevelRefusal,
  secondLevelRefusal,
  thirdLevelRefusal,
} from './rules/types'
import type { SignIn } from './sign-in'

/** The pickers with which a signer says what kind of work it is. `retyped` follows each pick that was accepted. */

type Retyped = (signIn: SignIn) => unknown

const pickedOnceNames = ['constructionType', 'safetyriskType'] as const

/** What a record has come with stays, also when it lacked that on an earlier visit. */
export const pickedForGood = (signIn: SignIn) =>
  pickedOnceNames.filter((name) => isOffered(signIn[name])).flatMap((name) => [name, `${name}Str`])

/**
 * What the record came without is picked once. The next visit offers the picker again: the draft would otherwise keep
 * a slip of the thumb for good.
 */
function pickedOnce(
  label: string,
  name: (typeof pickedOnceNames)[number],
  code: DictCode,
  options: FieldOptions<SignIn> & PickOptions<SignIn>,
): Field<SignIn> {
  const pickedIn = shallowRef<SignIn>()
  return entry(label, name, code, {
    ...options,
    text: `${name}Str`,
    locked: (signIn) => signIn === pickedIn.value || same(signIn[name], signIn.sheet.stored[name]),
    changed(signIn) {
      if (!isChosen(signIn[name])) return undefined
      pickedIn.value = signIn
      return options.changed?.(signIn)
    },
  })
}

export const riskLevelField = (retyped: Retyped) =>
  pickedOnce('风险等级', 'safetyriskType', 'safetyrisk_type', {
    hint: '请输入风险等级',
    refuse: riskLevelRefusal,
    changed: retyped,
  })

const noThirdLevel = { workItemType: '', workItemTypeName: '' }

interface Levels {
  retyped: Retyped
  /** Whether the plan is a simple renovation, where it has a say. */
  simple?: () => boolean | undefined
  /** Other records are asked for no level. */
  when?: Condition<SignIn>
}

/** The type of the project and the two levels below it. A picker that isn't shown is not asked for. */
export function levelFields({ retyped, simple, when = () => true }: Levels) {
  const second = (signIn: SignIn) => when(signIn) && hasSecondLevel(signIn)
  const third = (signIn: SignIn) => when(signIn) && hasThirdLevel(signIn)
  const typed = (signIn: SignIn) => ({ ...signIn, simple: simple?.() })
  const fields: Field<SignIn>[] = [
    pickedOnce('项目类型', 'constructionType', 'construction_type', { hint: '请选择项目类型' }),
    buildType,
    entry('二级类型', 'workItem', 'work_item', {
      hint: '请选择二级类型',
      text: 'workItemName',
      when: second,
      refuse: (signIn, position) => secondLevelRefusal(typed(signIn), position),
      changed: (signIn) => signIn.workItem && retyped(Object.assign(signIn, noThirdLevel)),
    }),
    entry('三级类型', 'workItemType', 'work_item_type', {
      hint: '请选择三级类型',
      text: 'workItemTypeName',
      when: third,
      refuse: (signIn, position) => thirdLevelRefusal(typed(signIn), position),
      changed: (signIn) => signIn.workItemType && retyped(signIn),
    }),
  ]
  const checks: Check<SignIn>[] = [
    needed('workItem', '请选择作业二级类型', second),
    needed(
      'workItemType',
      '新建塔基、新建塔桅、新建外市电、土建改造、塔类改造的配套改造、 高铁(红线内)请选择作业三级类型',
      third,
    ),
  ]
  return { fields, checks }
}
