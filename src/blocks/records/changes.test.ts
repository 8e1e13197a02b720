import { expect, test } from 'vitest'
import { become, changeBetween, withChange } from './changes'
import { copyOf, nameRows, type Fields } from './row-keys'

interface Row extends Fields {
  id?: string
  verdict?: string
}
interface Check extends Fields {
  rows: Row[]
}

function arrived(record: Partial<Check>): Check {
  const whole = { rows: [], ...record }
  nameRows(whole, ({ id }) => id)
  return whole
}

/** What stands on the page when a newer record arrives after the app's end. */
function laidOver(first: Partial<Check>, edit: (record: Check) => unknown, newer: Partial<Check>) {
  const base = arrived(first)
  const entered = copyOf(base)
  edit(entered)
  const draft = JSON.stringify(changeBetween(base, entered))
  return { draft, shown: withChange(arrived(newer), draft && JSON.parse(draft)) as Check }
}

const link = (name: string) => `https://files.example.com/${name}.jpg`
const links = (names: string) => [...names].map(link).join(',')

test('a draft holds what was changed, and nothing else of the record', () => {
  const first = { card: '530102', remark: '旧', unknown: null, rows: [{ id: '1', name: '接地' }] }
  const { draft, shown } = laidOver(first, (record) => (record.remark = ''), { ...first, card: '新' })
  expect(shown).toEqual({ ...first, card: '新', remark: '' })
  expect(draft).not.toMatch(/530102|接地/)
  expect(laidOver(first, () => {}, first).draft).toBeUndefined()
})

test("new photos join the record's own, and what was removed stays removed", () => {
  const { shown } = laidOver({ photos: links('ab') }, (record) => (record.photos = links('bc')), {
    photos: links('abd'),
  })
  expect(shown.photos).toBe(links('bdc'))
})

test('answers follow their rows, wherever these stand in the newer record', () => {
  const { shown } = laidOver(
    { rows: [{ id: '1' }, { id: '2' }, { id: '3' }] },
    ({ rows }) => {
      rows[2].verdict = '合格'
      rows.splice(0, 1)
      rows.push({ verdict: '新增' })
    },
    { rows: [{ id: '4' }, { id: '3', note: '会上补充' }, { id: '1' }] },
  )
  expect(shown.rows).toEqual([
    { id: '3', note: '会上补充', verdict: '合格' },
    { verdict: '新增' },
    { id: '4' },
  ])
})

test('a row stays the same object when its record arrives again', () => {
  const record = arrived({ gone: 1, rows: [{ id: '1' }, { id: '2' }] })
  const [, second] = record.rows
  become(record, arrived({ rows: [{ id: '2', verdict: '合格' }] }))
  expect(record).toEqual({ rows: [{ id: '2', verdict: '合格' }] })
  expect(record.rows[0]).toBe(second)
})
