/*
 * Sets up the line whose checklists the app can bring along: prepare puts the stored list, or the
 * built-in one where none is stored, into an open sign-in. The form then shows and hides items by
 * their position when the signer's types change, and the checks demand the needed positions among
 * those still shown. Both rest on the order of the list, so it must not be sorted or filtered
 * before.
 */
import { watch } from 'vue'
import { useStamp } from '@/blocks/position/stamp'
import type { Loaded } from '@/blocks/records'
import { eachRow, type Check } from '@/common/checks'
import { same } from '@/common/util'
import { auditOffers, baseKeys } from '../audit-offers'
import {
  contentChecks,
  eachItem,
  isShown,
  itemsOf,
  itemsToAnswer,
  itemsToRead,
  mustBeAnswered,
  storedList,
  takeList,
  verdictNeedsVideo,
} from '../checklist'
import type { Filling, SignInLine } from '../line'
import * as rows from '../rows'
import { builtInItems, neededPositions, shownPositions } from '../rules/built-in'
import { baseTap } from '../rules/taps'
import { isFinished, isOpen, isRetyped, type SignIn } from '../sign-in'
import { levelFields } from '../type-fields'

const title = '核查记录提交'

export const base: SignInLine = {
  api: 'scene/signin/',
  pages: 'pages/apps/',
  builtIn: builtInItems,
  list: {
    title: '现场作业打卡',
    path: 'list',
    placeholder: '请输入项目名称搜索',
    lines: ({ createTime }) => [['填报日期：', createTime]],
    tap: baseTap,
    offers: auditOffers(
      baseKeys,
      [rows.city, 'pages/apps/signin_check_city'],
      [rows.province, 'pages/apps/signin_check_pro'],
    ),
  },
  detail: {
    title,
    fields: [
      ...rows.siteRows,
      ...rows.typeRows,
      ...rows.levelRows,
      rows.contentRow,
      rows.legends.base,
      itemsToRead,
      ...rows.reviewRows('审核意见', [rows.reviewTime]),
      ...rows.only(isFinished, [...rows.auditRows(rows.city), ...rows.auditRows(rows.province)]),
    ],
  },
  form: { title, prepare, use: useForm },
}

function prepare(signIn: SignIn): void {
  takeList(signIn, storedList(signIn, builtInItems))
}

/** Shows the items of the signer's types. For types that say nothing of that, the list stands as it is stored. */
function showItemsOfType(source: Loaded<SignIn>, signIn: SignIn): void {
  const shown = shownPositions(signIn)
  source.preset((arrived) => {
    // Taking the list afresh puts its stored marks back, while takeList keeps the answers by name.
    // With positions 0 and 2 shown out of three items, hideNotes becomes 1, 2 and 1.
    prepare(arrived)
    if (shown)
      itemsOf(arrived).forEach((item, position) => (item.hideNotes = shown.includes(position) ? 1 : 2))
  })
}

/**
 * Positions count through the whole list, so hidden items are dropped only afterwards; a position
 * past the end yields nothing.
 */
const neededItems = (signIn: SignIn) =>
  neededPositions(signIn)
    .flatMap((position) => itemsOf(signIn)[position] ?? [])
    .filter(isShown)

/**
 * A shown item outside the needed positions may stay unanswered, but once it has a verdict it
 * needs its video too.
 */
export const builtInChecks: Check<SignIn>[] = [
  ...contentChecks,
  eachRow(neededItems, () => [mustBeAnswered]),
  eachItem(verdictNeedsVideo),
]

function useForm(source: Loaded<SignIn>): Filling {
  const levels = levelFields({ retyped: (signIn) => showItemsOfType(source, signIn) })
  watch(
    () => source.record,
    (signIn) => signIn && (same(signIn.status, 1) || isRetyped(signIn)) && showItemsOfType(source, signIn),
  )
  useStamp(source, { addressed: true, of: isOpen })
  return {
    fields: [...rows.siteFields(), ...levels.fields, rows.contentField(), rows.legends.base, itemsToAnswer()],
    checks: [...levels.checks, ...builtInChecks],
  }
}
