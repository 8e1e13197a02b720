import fc from 'fast-check'
import { expect, test } from 'vitest'
import { become, changedFields, withChanges, type FieldChanges } from './changes'
import { noteField } from './notes'
import { copyOf, nameAllRows, nameRows, type Fields } from './row-keys'

interface Row extends Fields {
  id?: string
  /** Who or what the row is about. */
  who?: string
  verdict?: string
  video?: string
}
interface Check extends Fields {
  rows: Row[]
}

function arrived(record: Partial<Check>, name: string[] = []): Check {
  const whole = JSON.parse(JSON.stringify({ rows: [], ...record })) as Check
  nameRows(whole.rows, name)
  nameAllRows(whole)
  return whole
}

/** What stands on the page when the app has ended over this record, and a newer one arrives. */
function reopened(base: Check, entered: Check, newer: Check) {
  const draft = JSON.stringify(changedFields(base, entered))
  return {
    draft,
    shown: withChanges(copyOf(newer), draft ? (JSON.parse(draft) as FieldChanges) : undefined) as Check,
  }
}

function laidOver(first: Partial<Check>, edit: (record: Check) => unknown, newer: Partial<Check>) {
  const base = arrived(first)
  const entered = copyOf(base)
  edit(entered)
  return reopened(base, entered, arrived(newer))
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
  const edit = (record: Check) => {
    noteField(record, 'groups', 'photos')
    record.photos = links('bc')
  }
  expect(laidOver({ photos: links('ab') }, edit, { photos: links('abd') }).shown.photos).toBe(links('bdc'))
})

test('two items that read alike keep a checklist from none of its newer answers', () => {
  const list = (verdict?: string) =>
    arrived({ rows: ['平台', '爬梯', '爬梯'].map((who) => ({ who, verdict })) }, ['who'])
  const base = list()
  const entered = copyOf(base)
  entered.rows[2].video = link('a')
  expect(
    reopened(base, entered, list('合格')).shown.rows.map(({ verdict, video }) => [verdict, video]),
  ).toEqual([
    ['合格', undefined],
    ['合格', undefined],
    ['合格', link('a')],
  ])
})

test('a row stays the same object when its record arrives again', () => {
  const record = arrived({ gone: 1, rows: [{ id: '1' }, { id: '2' }] })
  const [, second] = record.rows
  become(record, arrived({ rows: [{ id: '2', verdict: '合格' }] }))
  expect(record).toEqual({ rows: [{ id: '2', verdict: '合格' }] })
  expect(record.rows[0]).toBe(second)
})

const edits = (...kinds: string[]) =>
  fc.array(fc.record({ kind: fc.constantFrom(...kinds), place: fc.nat(5) }), { maxLength: 6 })

/** Each visit: what the user does, whether a save follows whose answer is lost, and what the platform does until the next. */
const visits = fc.array(
  fc.record({
    user: edits('judge', 'film', 'add', 'remove'),
    isSaveLost: fc.boolean(),
    platform: edits('film', 'add', 'remove', 'move'),
  }),
  { minLength: 1, maxLength: 3 },
)

test.each(['ids', 'a name', 'nothing'])('rows that are known by %s keep their answers', (knownBy) => {
  const property = fc.property(fc.nat(4), visits, (length, allVisits) => {
    let count = 0
    const withId = (row: Row) => (knownBy === 'ids' ? { ...row, id: `id${count++}` } : row)
    const newRow = () => ({ who: `人${count++}` })
    const apply = (rows: Row[], { kind, place }: { kind: string; place: number }, add: () => Row) => {
      const index = place % rows.length
      const row = rows[index]
      if (kind === 'add') rows.push(add())
      else if (row && kind === 'judge') row.verdict = `${row.who}/${count++}`
      else if (row && kind === 'film') row.video = link(`${row.who}/${count++}`)
      else if (row) rows.push(...rows.splice(index, 1).filter(() => kind === 'move'))
    }
    const load = () => arrived({ rows: kept }, knownBy === 'a name' ? ['who'] : [])
    const whoIn = (rows: Row[]) => rows.map(({ who }) => who)

    let kept = Array.from({ length }, () => withId(newRow()))
    let base = load()
    let record = copyOf(base)
    let isMixed = knownBy !== 'nothing'
    for (const { user, isSaveLost, platform } of allVisits) {
      for (const edit of user) apply(record.rows, edit, newRow)
      if (isSaveLost) {
        noteField(record, 'saved', 'rows')
        kept = record.rows.map(withId).map((row) => ({ ...row }))
        isMixed = false
      }
      for (const edit of platform) apply(kept, edit, () => withId(newRow()))
      const newer = load()
      const { draft, shown } = reopened(base, record, newer)
      const [had, entered, has, now] = [base, record, newer, shown].map(({ rows }) => whoIn(rows))

      expect(new Set(now).size).toBe(now.length)
      for (const { who, verdict, video } of shown.rows) {
        if (verdict) expect(verdict.split('/')[0]).toBe(who)
        if (video) expect(video).toMatch(new RegExp(`^[^,]*/${who}/[^,]*$`))
      }
      for (const [place, row] of record.rows.entries()) {
        const before = base.rows.find(({ who }) => who === row.who)
        const after = shown.rows.find(({ who }) => who === row.who)
        // Only the platform's own removal takes a row away, and its answers with it.
        if (!after)
          expect([had.includes(entered[place]), has.includes(entered[place])]).toEqual([true, false])
        else if (row.verdict !== before?.verdict) expect(after.verdict).toBe(row.verdict)
        if (after && row.video !== before?.video) expect(after.video).toBe(row.video)
      }
      for (const who of has) {
        const wasRemoved = had.includes(who) && !entered.includes(who)
        if (wasRemoved) expect(now).not.toContain(who)
        else if (isMixed || !draft) expect(now).toContain(who)
      }
      ;[base, record] = [newer, shown]
    }
  })
  fc.assert(property, { numRuns: 2000 })
})
