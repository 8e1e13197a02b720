/*
 * Pins down the rule tables of the sign-ins: which types may be picked, which built-in items show
 * or are needed, and what a tap does on each of the three lines. The rules are called directly
 * with plain records, and each case spreads its change over a small base record.
 */
import { expect, test } from 'vitest'
import { builtInItems, neededPositions, shownPositions } from './built-in'
import { baseTap, constructionTap, maintenanceTap } from './taps'
import { riskLevelRefusal, secondLevelRefusal, thirdLevelRefusal, type Typed } from './types'

/**
 * Types 1/2 are the pair on which the plan has a say, so `simple` is added to it below.
 */
const mast = { constructionType: '1', buildType: '2' }

// Limits can overlap, and an entry has to pass all that apply. For a simple plan the first leaves
// 4 to 8 and the next only 4 and 7.
test.each<[typeof secondLevelRefusal, Typed, number[]]>([
  [secondLevelRefusal, { constructionType: 1, buildType: 1 }, [0, 1, 2, 3]],
  [secondLevelRefusal, mast, [4, 5, 6, 7, 8]],
  [secondLevelRefusal, { ...mast, simple: true }, [4, 7]],
  [secondLevelRefusal, { constructionType: '2' }, [9, 10]],
  [secondLevelRefusal, { constructionType: '4' }, [11, 12, 13]],
  [secondLevelRefusal, { constructionType: '5', buildType: '2' }, [5, 7, 14]],
  [thirdLevelRefusal, { workItem: '4' }, [2, 3, 4, 5]],
  [thirdLevelRefusal, { ...mast, workItem: '8' }, [6, 7]],
  [thirdLevelRefusal, { ...mast, workItem: '8', simple: true }, [6]],
  [thirdLevelRefusal, { ...mast, workItem: '5', simple: false }, [7]],
  [riskLevelRefusal, { repairType: '7' }, [2]],
  [riskLevelRefusal, { repairType: 6 }, [0]],
  [riskLevelRefusal, { repairType: '4' }, [0, 1]],
])('case %#: a type admits only its own entries', (refusal, typed, admitted) => {
  // Fifteen positions reach up to 14, the highest that a limit names.
  expect([...Array(15).keys()].filter((position) => !refusal(typed, position))).toEqual(admitted)
})

// Types 1/2/8/8 fit both "1 * 8 8" and "1 * 8", so the order of the table decides. Without a third
// level, 5/2/8 is found in the other table.
test.each([
  ['1', '1', '1', '1', '2', [0, 1, 2, 6, 7, 8, 9, 10, 11], [0, 2, 9, 11]],
  ['1', '1', '1', '4', '3', [0, 2, 6, 9, 10], [0, 2, 9, 10]],
  ['1', '1', '2', '8', '8', [0, 2, 5, 9, 10], [0, 2, 5]],
  ['1', '1', '2', '5', '7', [12], [12]],
  ['1', '5', '2', '8', '', [0, 2, 5, 6, 10], [0, 2, 5]],
  ['1', '3', '1', '', '', [0, 1, 2, 6, 9, 10], [0, 2, 9]],
  ['1', '', '1', '', '', undefined, [0, 2]],
  ['2', '1', '2', '5', '7', [0], [0]],
  ['2', '1', '2', '5', '', [1], [1]],
])(
  'built-in items of work %s, types %s/%s/%s/%s',
  (workType, constructionType, buildType, workItem, workItemType, shown, needed) => {
    const signIn = { id: '', workType, constructionType, buildType, workItem, workItemType }
    expect([shownPositions(signIn), neededPositions(signIn)]).toEqual([shown, needed])
    // The list has its full length whatever the types are, since positions index into it.
    expect(builtInItems(signIn)).toHaveLength(workType === '1' ? 13 : 2)
  },
)

const today = '2026-05-01'
/**
 * Passes `hindrance` on all three lines: two read the status code, the base line reads its name. A
 * cancelled plan therefore has to change both.
 */
const open = {
  id: '',
  status: 1,
  workType: '1',
  workDateTime: today,
  dailyWorkStatus: 3,
  dailyWorkStatusName: '作业流程中',
}

// The outcomes are title plus page for each line, joined by spaces; two bare spaces mean that
// nothing happens on any line.
test.each<[object, boolean, string]>([
  [{}, true, 'faces form form'],
  [{}, false, '温馨提示: detail detail'],
  [{ faceResults: '2' }, true, 'form form form'],
  [{ faceResults: 3, isSimple: '2' }, true, 'faces form form'],
  [{ workType: '2', isSimple: '2', isAgain: '未完成' }, true, 'form 提示: form'],
  [{ workDateTime: '2026-05-02' }, true, '提示: 提示: 提示:'],
  [
    { workDateTime: '2026-05-02', dailyWorkStatus: '4', dailyWorkStatusName: '取消审核中' },
    true,
    '取消提示: 取消提示: 取消提示:',
  ],
  [{ status: '2' }, true, '超时提示: 超时提示: 超时提示:detail'],
  [{ status: 2 }, false, '  detail'],
  [{ status: 3 }, true, 'tasks tasks tasks'],
  [{ status: 3 }, false, 'detail detail detail'],
  [{ status: 5 }, true, 'detail detail detail'],
  [{ status: 6 }, true, '  '],
])('a tap on %o by its signer (%s) on the three lines', (row, isSigner, outcomes) => {
  const taps = [constructionTap, maintenanceTap, baseTap].map((tap) =>
    tap({ ...open, ...row }, isSigner, today),
  )
  expect(taps.map(({ tells, opens = '' }) => (tells?.title ?? '') + opens).join(' ')).toBe(outcomes)
})
