/*
 * Checks that what a user has entered survives a restart of the app and the arrival of a newer
 * record. The helpers play one such restart: a record arrives, a copy of it is edited, the
 * difference becomes JSON text, and that text is parsed and laid over a newer record. The first
 * tests pin single cases with fixed values. The last two run random series of visits, in which the
 * record shown at the end of one visit is the one edited in the next, so that errors which need
 * several saves and restarts can show up too.
 */
import fc from 'fast-check'
import { expect, test } from 'vitest'
import { idOf, isMark, markOf, withoutMarks } from '@/common/capture-marks'
import { fillIn } from '@/common/filled'
import { getUuid, splitList } from '@/common/util'
import { become, changedSinceSave, withChanges, type FieldChanges } from './changes'
import { noteGroup } from './groups'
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

/**
 * The round trip through JSON gives objects that share nothing with the argument, and drops fields
 * that are undefined. `name` lists the fields by which the rows are to be known.
 */
function arrived(record: Partial<Check>, name: string[] = []): Check {
  const whole = JSON.parse(JSON.stringify({ rows: [], ...record })) as Check
  nameRows(whole.rows, name)
  nameAllRows(whole)
  return whole
}

/**
 * What stands on the page when the app has ended over this record, and a newer one arrives. Of the fields in `unsure`
 * nobody knows whether the platform has them; those in `saved` it has taken since the record came.
 */
function reopened(
  base: Check,
  entered: Check,
  newer: Check,
  { unsure = [] as string[], saved = [] as string[] } = {},
) {
  // With nothing changed, changedSinceSave gives undefined, JSON.stringify passes that on, and the
  // newer record is shown as it came. The text is parsed again, so a change that JSON can't carry
  // would fail here.
  const draft = JSON.stringify(changedSinceSave(base, entered, unsure, saved))
  return {
    draft,
    shown: withChanges(copyOf(newer), draft ? (JSON.parse(draft) as FieldChanges) : undefined) as Check,
  }
}

/**
 * The edit works on a copy, as the untouched base is what the changes are measured against.
 */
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
    noteGroup(record, 'photos')
    record.photos = links('bc')
  }
  // From ab to bc the draft holds c as added and a as removed. The newer abd loses a, keeps b and
  // d, and gets c at its end: bdc.
  expect(laidOver({ photos: links('ab') }, edit, { photos: links('abd') }).shown.photos).toBe(links('bdc'))
})

// Null and an empty text both count as nothing, so going from one to the other is no change.
test('a letter that was typed and deleted is no entry, and the second of two equal photos is one', () => {
  const first = { remark: null, photos: links('a') } as Partial<Check>
  expect(laidOver(first, (record) => (record.remark = ''), first).draft).toBeUndefined()
  const edit = (record: Check) => {
    noteGroup(record, 'photos')
    record.photos = links('aa')
  }
  // One a has become two, so the draft lists a twice, as often as it stands now. The newer record
  // has one already, which leaves one to add.
  expect(laidOver(first, edit, first).shown.photos).toBe(links('aa'))
  expect(laidOver({ photos: '' }, edit, first).shown.photos).toBe(links('aa'))
})

test('after a restart the app replaces what it has filled in itself, and nothing that was typed', () => {
  const edit = (record: Check) => {
    // Both fields start as filled in by the app; typing over `corrected` below must end that,
    // while `template` has to keep its note through the draft.
    for (const name of ['template', 'corrected']) fillIn(record, name, '开挖')
    Object.assign(record, { typed: '开挖', corrected: '开挖3米' })
  }
  const { shown } = laidOver({}, edit, { remark: '新' })
  for (const name of ['template', 'typed', 'corrected', 'empty']) fillIn(shown, name, '绑扎')
  expect(shown).toMatchObject({ template: '绑扎', typed: '开挖', corrected: '开挖3米', empty: '绑扎' })
})

// Both rows of the same name must still count as findable. Otherwise the draft would hold the
// page's whole list, which would replace the newer one along with its verdicts.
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

// A row of the user's own is stored with each field listed as whole, so even an empty one, which
// would otherwise be no change, gets a value in the draft.
test('a row that the user has added keeps its empty fields, for the platform', () => {
  const row = { who: '围栏', verdict: '', video: null, later: [] as object[] }
  const edit = (record: Check) => record.rows.push(row as never)
  expect(laidOver({}, edit, {}).shown.rows).toEqual([row])
})

test('a row stays the same object when its record arrives again', () => {
  const record = arrived({ gone: 1, rows: [{ id: '1' }, { id: '2' }] })
  const [, second] = record.rows
  // The first row goes and the second takes over the newer verdict in place, so whoever holds that
  // object sees it.
  become(record, arrived({ rows: [{ id: '2', verdict: '合格' }] }))
  expect(record).toEqual({ rows: [{ id: '2', verdict: '合格' }] })
  expect(record.rows[0]).toBe(second)
})

/**
 * A place may lie beyond the end of a list: it is taken modulo the length when the edit is
 * applied.
 */
const edits = (...kinds: string[]) =>
  fc.array(fc.record({ kind: fc.constantFrom(...kinds), place: fc.nat(5) }), { maxLength: 6 })

/** Each visit: what the user does before and after a save, and what the platform does until the next. */
const visits = fc.array(
  fc.record({
    user: edits('judge', 'film', 'add', 'remove'),
    save: fc.constantFrom('none', 'lost', 'taken'),
    later: edits('judge', 'film', 'add', 'remove'),
    platform: edits('film', 'add', 'remove', 'move'),
  }),
  { minLength: 1, maxLength: 3 },
)

test.each(['ids', 'a name', 'nothing'])('rows that are known by %s keep their answers', (knownBy) => {
  const property = fc.property(fc.nat(4), visits, (length, allVisits) => {
    // One counter serves names, ids and answers, so no two of them are ever equal.
    let count = 0
    const withId = (row: Row) => (knownBy === 'ids' ? { ...row, id: `id${count++}` } : row)
    const newRow = () => ({ who: `人${count++}` })
    const apply = (rows: Row[], { kind, place }: { kind: string; place: number }, add: () => Row) => {
      // In an empty list the index is NaN and the row undefined, so that only `add` has an effect.
      const index = place % rows.length
      const row = rows[index]
      // Each answer begins with the name of its row, by which an answer on the wrong row is
      // recognised. `remove` and `move` both cut the row out; `move` puts it back at the end.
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
    // Whether rows of the newer record must show up beside the user's changes. Rows known by
    // nothing can't be matched, and after a save this is no longer demanded for the rest of the
    // run.
    let isMixed = knownBy !== 'nothing'
    let unsure: string[] = []
    for (const { user, save, later, platform } of allVisits) {
      for (const edit of user) apply(record.rows, edit, newRow)
      // Where rows have ids, withId gives each a new one. The extra copy matters in the other
      // cases, where withId returns the row itself and the platform's edits would reach the page.
      if (save !== 'none') {
        // The platform writes all rows anew.
        kept = record.rows.map(withId).map((row) => ({ ...row }))
        isMixed = false
      }
      // After a lost save the platform has the rows but the page doesn't know it: the base stays
      // old and the list is kept whole.
      if (save === 'lost') unsure = ['rows']
      if (save === 'taken') [base, unsure] = [copyOf(record), []]
      for (const edit of later) apply(record.rows, edit, newRow)
      for (const edit of platform) apply(kept, edit, () => withId(newRow()))
      const newer = load()
      const { draft, shown } = reopened(base, record, newer, {
        unsure,
        saved: save === 'taken' ? ['rows'] : [],
      })
      // The names in the base, on the page, in the newer record and in the result.
      const [had, entered, has, now] = [base, record, newer, shown].map(({ rows }) => whoIn(rows))

      expect(new Set(now).size).toBe(now.length)
      // An answer must stand on the row of the person it was given for, and a video must be one
      // link, not several joined.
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
      // What the user removed must not come back. Other rows of the newer record must show if
      // lists are mixed, or if there is no draft.
      for (const who of has) {
        const wasRemoved = had.includes(who) && !entered.includes(who)
        if (wasRemoved) expect(now).not.toContain(who)
        else if (isMixed || !draft) expect(now).toContain(who)
      }
      ;[base, record] = [newer, shown]
      // The doubt outlives the visit: a list kept whole in this draft is still unsure in the next
      // one, until a save is taken.
      unsure = draft ? ((JSON.parse(draft) as FieldChanges).whole ?? []) : []
    }
  })
  fc.assert(property, { numRuns: 2000 })
})

test('photos come back as their user left them, whatever has become of their links and of a save', () => {
  const work = fc.record({
    user: edits('shoot', 'remove', 'upload'),
    save: fc.constantFrom('none', 'lost', 'taken'),
    later: edits('shoot', 'remove', 'upload'),
    isJoined: fc.boolean(),
  })
  const property = fc.property(fc.nat(2), fc.array(work, { minLength: 1, maxLength: 4 }), (length, all) => {
    let count = 0
    // The counter replaces the last four characters, which keeps the length and makes the ids
    // distinct within a run.
    const next = () => getUuid().slice(0, -4) + String(count++).padStart(4, '0')
    const apply = (photos: string[], { kind, place }: { kind: string; place: number }) => {
      const index = place % photos.length
      // A new photo is a mark until `upload` puts the link with the same id in its place.
      if (kind === 'shoot') photos.push(markOf({ id: next() }))
      else if (kind === 'remove') photos.splice(index, 1)
      else if (photos[index] && isMark(photos[index])) photos[index] = link(idOf(photos[index]))
    }
    const change = (record: Check, changes: { kind: string; place: number }[]) => {
      const photos = splitList(record.photos as string)
      for (const one of changes) apply(photos, one)
      // The note makes the field compare link by link instead of as one text.
      if (changes.length) noteGroup(record, 'photos')
      record.photos = photos.join()
    }

    let kept = Array.from({ length }, () => link(next())).join()
    let base = arrived({ photos: kept })
    let record = copyOf(base)
    let unsure: string[] = []
    for (const { user, save, later, isJoined } of all) {
      change(record, user)
      if (save !== 'none') {
        // The platform gets links only. After a taken save the base lacks the marks too, so photos
        // still waiting count as added and stay in the draft.
        kept = withoutMarks(record.photos as string)
        unsure = save === 'lost' ? ['photos'] : []
        if (save === 'taken') base = arrived({ photos: kept })
      }
      change(record, later)
      // Somebody else's photo joins only when the field is sure. A field kept whole replaces the
      // newer value, and the photo would be gone.
      const joined = isJoined && !unsure.length ? link(next()) : ''
      kept = [...splitList(kept), joined].filter(Boolean).join()
      const newer = arrived({ photos: kept })
      const { shown } = reopened(base, record, newer, { unsure })
      const expected = [...splitList(record.photos as string), joined].filter(Boolean)
      // Sorted, as photos of the newer record come before the added ones and the order may differ.
      expect(splitList(shown.photos as string).sort()).toEqual(expected.sort())
      ;[base, record] = [newer, shown]
    }
  })
  fc.assert(property, { numRuns: 2000 })
})
