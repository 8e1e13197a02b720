/*
 * Sends JSON texts through reading, writing and the checks of a small form, and pins what comes
 * out: the text, and the first problem or none.
 */
import { expect, test } from 'vitest'
import { eachRow, firstProblem, needed, type Check } from '@/common/checks'
import { intact, readChecklist, writeChecklist, type Checklist } from './checklist'

interface Item {
  verdict?: number | string
  note?: number | string
}
/**
 * `intact` stands first, since the rule for the rows reads `list!`, which a record without a
 * checklist doesn't have.
 */
const checks: Check<{ list?: Checklist<Item> }>[] = [
  intact(({ list }) => list),
  eachRow(
    ({ list }) => list!.items,
    (_, number) => [needed('verdict', `第${number}项结果`), needed('note', `第${number}项备注`)],
  ),
]

test.each([
  ['', '尚未加载'],
  ['[]', undefined],
  ['[{"verdict":0,"note":0,"unknown":null}]', undefined],
  ['[{"verdict":1,"note":"好"},{"verdict":"-1"}]', '第2项结果'],
  ['[{"verdict":1},{}]', '第1项备注'],
  ['[{"verdict":1', '已损坏'],
  ['{"verdict":1}', '已损坏'],
  ['[null]', '已损坏'],
])('the checklist %s goes back as it came, and is judged', (text, problem) => {
  // The empty text is the one that changes, coming back as `[]`; damaged ones return letter for
  // letter.
  const list = readChecklist<Item>(text, ['note'])
  expect(writeChecklist(list)).toBe(text || '[]')
  expect(firstProblem({ list }, checks)?.text).toEqual(problem && expect.stringContaining(problem))
})

test('a checklist that never came lets nothing pass', () => {
  expect(firstProblem({}, checks)?.text).toContain('尚未加载')
})
