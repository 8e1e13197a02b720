/*
 * Pins down two rules of the checklist: an answer stays with its item by name while lists are
 * swapped, and the checks either pass a list or name the first item that lacks something. Both
 * tests build their sign-in with the same helper, as one that has just arrived.
 */
import { expect, test } from 'vitest'
import { firstProblem } from '@/common/checks'
import { giveSheet, itemsOf, punchListChecks, storedList, takeList } from './checklist'
import type { SignIn } from './sign-in'

function arrived(workType: string, list: object[] | string): SignIn {
  // The same text fills both paths, so storedList finds it for either work type; a string goes in
  // raw, which lets a case bring JSON that can't be parsed.
  const path = typeof list === 'string' ? list : JSON.stringify(list)
  const signIn = { id: '', workType, workContent: '吊装', path, pathTwo: path } as SignIn
  giveSheet(signIn, storedList(signIn))
  return signIn
}

const fence = { hideTableName: '围栏', imgIcon: '1' }

test('an answer outlives a list that lacks its item, and takes the marks of the list that brings it back', () => {
  const answer = { hideRadio: '合格', url: 'a.mp4', uploadTime: '2026-05-01 08:00:00' }
  const signIn = arrived('1', [{ ...fence, ...answer, hideNotes: 2 }])
  takeList(signIn, { items: [{ hideTableName: '交底' }] })
  takeList(signIn, { items: [{ ...fence, imgIcon: '2' }] })
  expect(itemsOf(signIn)).toEqual([{ ...fence, ...answer, imgIcon: '2' }])
})

test.each<[string, object[] | string, string | undefined]>([
  ['1', [{ hideTableName: '用电', hideRadio: '合格' }, fence], '请上传围栏'],
  ['1', [{ hideTableName: '用电', hideRadio: '合格' }], '请选择用电'],
  [
    '1',
    [
      { hideTableName: '用电', url: 'a.mp4' },
      { ...fence, hideNotes: '2' },
    ],
    undefined,
  ],
  ['2', [{ hideTableName: '用电', url: 'a.mp4' }], '请选择用电'],
  ['2', [{ hideTableName: '用电', hideRadio: -1, url: 'a.mp4' }], '请选择用电'],
  ['2', [], undefined],
  ['2', '[{', '已损坏'],
])('work type %s with the items %j', (workType, list, problem) => {
  const found = firstProblem(arrived(workType, list), punchListChecks())
  // A case without a problem expects undefined, so not one check may fail.
  expect(found?.text).toEqual(problem && expect.stringContaining(problem))
})
