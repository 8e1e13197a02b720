/*
 * Checks what choosing a project does to a plan in the construction, maintenance and base lines:
 * which answers are filled, which stay and which are emptied. The clock and the requests are
 * replaced, so the fire period and the answers about districts and sites are set by each test. The
 * clock is shared by the whole file and keeps its last value, so a test whose result depends on
 * the date sets it first. Most of the tests go through `take`, which also waits for the presets
 * that arrive later.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { text } from '@/blocks/forms/fields'
import type { Project } from '@/blocks/pickers/records'
import { inFirePeriod } from '../conditions'
import type { PlanLine } from '../line'
import { base } from '../lines/base'
import { construction } from '../lines/construction'
import { maintenance } from '../lines/maintenance'
import type { Plan } from '../plan'
import type { Dictionaries } from './fields'

let clock = ''
/**
 * Calls of `vi.mock` are moved above the imports, so a function that a factory hands out directly
 * has to be hoisted with them. `clock` needs no such care, as it is read only when `now` is
 * called.
 */
const request = vi.hoisted(() => vi.fn())
vi.mock('@/platform/clock', () => ({ now: () => new Date(clock) }))
vi.mock('@/common/helper', () => ({ request }))

/**
 * Keys count from "1" in the order given: "高" is "1" and "低" is "3".
 */
const entries = (...texts: string[]) =>
  texts.map((dictValue, place) => ({ id: '', dictKey: String(place + 1), dictValue }))
const dictionaries: Dictionaries = {
  fire_risk: entries('高', '中', '低'),
  check_methods: entries('远程', '现场'),
  work_type: entries('高处作业', '一般作业', '简单作业'),
}
/**
 * The project's `areaName` holds the district's id and lands in the plan's `areaId`, without which
 * no fire risk is looked up.
 */
const forest: Project = { id: '1', name: '林场', areaName: '11', isForestGrassland: '2', stationCode: 'A' }
const village: Project = { ...forest, id: '2', name: '村北', isForestGrassland: '1' }

/**
 * A dash marks a property that was never set, which an emptied one is not: "1,,," has three
 * emptied answers, "-,-,-,-" has none set at all.
 */
const fire = ({ firePeriod, fireRisk, warningLevel, checkMethods }: Plan) =>
  [firePeriod, fireRisk, warningLevel, checkMethods].map((value) => value ?? '-').join()

/**
 * `takeProject` returns nothing to wait for, although it may start requests. The timer fires only
 * after the answers that are already resolved have been worked through, so the presets are in
 * place afterwards.
 */
async function take(line: PlanLine, plan: Plan, project: Project) {
  line.form.takeProject(plan, project, dictionaries, line.form.fields(dictionaries))
  await new Promise((done) => setTimeout(done))
}

beforeEach(() => {
  // Set again before each test, because some tests replace the answer. The class comes as the
  // number 3 and has to find the dictionary key "3".
  request.mockImplementation((path: string) =>
    Promise.resolve(path === 'system/city/detail' ? { fireRisk: 3 } : { stationCode: 'A' }),
  )
})

test.each([
  ['construction', construction, '2,3,,1', '1,,,'],
  ['maintenance', maintenance, '2,3,,1', '1,,,'],
  ['base', base, '2,3,,1', '1,,,'],
])('%s: a forest project is in the fire period on 31 May, and the next project is not', async (...all) => {
  const [, line, inMay, next] = all
  const plan = { ...line.form.blank }
  clock = '2026-05-31T23:00'
  // Gives "2,3,,1": in the fire period, class "3" from the district, no warning level yet, and the
  // first check method.
  await take(line, plan, forest)
  expect(fire(plan)).toBe(inMay)
  await take(line, plan, village)
  expect(fire(plan)).toBe(next)
  clock = '2026-06-01T00:00'
  // The village in between matters: taking the forest twice running would count as the same
  // project, and the fire period would not be worked out again.
  await take(line, plan, forest)
  expect(plan.firePeriod).toBe('1')
})

test('what was entered stays with its project', async () => {
  const plan: Plan = { ...maintenance.form.blank, address: '村口', repairContent: '更换天线' }
  await take(maintenance, plan, { ...forest, address: '林场路', repairContent: '加固' })
  expect(plan).toMatchObject({ address: '村口', repairContent: '更换天线' })
  const next = { ...village, address: '村北', repairContent: '除锈' }
  await take(maintenance, plan, next)
  expect(plan).toMatchObject({ address: '村北', repairContent: '除锈' })
  // "1" contradicts the lookup, which would answer "2" for station A; that it stays shows that the
  // same project does not preset it again.
  const entered = { address: '村北三组', repairContent: '除锈两遍', isOltlibrary: '1' }
  await take(maintenance, Object.assign(plan, entered), next)
  expect(plan).toMatchObject(entered)
})

test('who confirms the project of a plan gets what has come since, and keeps the answers', async () => {
  clock = '2026-05-01T08:00'
  const plan = { ...construction.form.blank }
  await take(construction, plan, forest)
  const entered = { fireRisk: '1', warningLevel: '3', address: '林场东门' }
  // The supervisor was still empty and is filled with "7". The fire period is not set anew, which
  // would have wiped both the risk "1" and the warning level "3".
  await take(construction, Object.assign(plan, entered), { ...forest, superScene: '7', address: '林场路' })
  expect(plan).toMatchObject({ ...entered, firePeriod: '2', auditCauseUser: '7' })
})

test.each([
  [{}, { repairType: '', repairTypeStr: '', safetyriskType: '', constructionType: '', isAgain: '' }],
  [
    { repairType: '1', repairTypeStr: '塔基' },
    { repairType: '1', repairTypeStr: '塔基', isAgain: '1' },
  ],
])('who has picked a wrong type chooses the project again, and has its own: %o', async (own, corrected) => {
  const plan = { ...maintenance.form.blank }
  await take(maintenance, plan, forest)
  const entered = { repairContent: '更换天线', telephone: '13800138000' }
  const picked = { repairType: '1', repairTypeStr: '加固', safetyriskType: '2', constructionType: '3' }
  Object.assign(plan, picked, entered, { isAgain: '1' })
  // Types follow the project even when it has none. Without a repair type the question `isAgain`
  // goes and is emptied; with "1" it stays, and only the words are corrected. `isOltlibrary` ends
  // as "2" whether it was kept or looked up again.
  await take(maintenance, plan, { ...forest, ...own })
  expect(plan).toMatchObject({ ...corrected, ...entered, isOltlibrary: '2' })
})

test('a district without a class, or one that answers too late, leaves the fire risk to the user', async () => {
  clock = '2026-05-01T08:00'
  const plan = { ...construction.form.blank }
  request.mockResolvedValue(null)
  await take(construction, plan, forest)
  expect(plan.fireRisk).toBe('')
  let answer: (area: object) => void = () => undefined
  request.mockReturnValue(new Promise((resolve) => (answer = resolve)))
  await take(construction, plan, forest)
  plan.areaId = '12'
  answer({ fireRisk: '1' })
  await new Promise((done) => setTimeout(done))
  expect(plan.fireRisk).toBe('')
})

test('a repair of the base line leaves the fire period to the user', async () => {
  clock = '2026-05-01T08:00'
  const plan: Plan = {}
  await take(base, plan, { ...forest, buildType: '3' })
  expect(fire(plan)).toBe('-,-,-,-')
  // The answer stays, and not the class of the former project's district.
  Object.assign(plan, { firePeriod: '2', fireRisk: '1' })
  // A new id makes this another project: the kept "2" goes through `setFirePeriod`, which empties
  // the class "1" and fetches "3".
  await take(base, plan, { ...forest, id: '3', buildType: '3', areaName: '12' })
  expect(fire(plan)).toBe('2,3,,1')
})

test('a maintenance site is looked up among the transmission nodes', async () => {
  clock = '2026-06-01T08:00'
  const plan = { ...maintenance.form.blank }
  await take(maintenance, plan, forest)
  expect(plan.isOltlibrary).toBe('2')
  await take(maintenance, plan, { ...forest, id: '3', stationCode: 'B' })
  expect(plan.isOltlibrary).toBe('1')
  // The user was quicker than the answer.
  const taken = take(maintenance, plan, forest)
  // `take` has already emptied the answer and sent the request when it first waits, so this "1"
  // gets in before the reply, which would have set "2".
  plan.isOltlibrary = '1'
  await taken
  expect(plan.isOltlibrary).toBe('1')
})

test('a simple renovation is simple work, and another answer asks for the type of work again', () => {
  const fields = construction.form.fields(dictionaries)
  const question = fields.find(({ name }) => name === 'isSimple')
  const plan: Plan = { isSimple: '2', simpleType: '1', workType: '1' }
  // If the question were missing, this would do nothing and the first expectation would fail on
  // the old `simpleType`.
  const choose = () => question?.changed?.(plan)
  choose()
  expect([plan.simpleType, plan.workType]).toEqual(['', '3'])
  plan.isSimple = '1'
  choose()
  expect(plan.workType).toBe('')
})

// `asked` has to survive the change of project, `hidden` has to end empty. The two construction
// rows with the same projects differ in `isSimple`: after "2" the type of work was answered by the
// renovation itself and goes with it, after "1" it was the user's own and stays.
test.each<[PlanLine, former: Partial<Project>, next: Partial<Project>, asked: Plan, hidden: Plan]>([
  [maintenance, { repairType: '1' }, { repairType: '3' }, { isCutoff: '1' }, { isAgain: '1' }],
  [maintenance, { repairType: '3' }, { repairType: '1' }, { isAgain: '1' }, { isCutoff: '1' }],
  [
    construction,
    { buildType: '2' },
    { buildType: '1' },
    { workType: '3', orvexHeight: '45' },
    { isSimple: '1' },
  ],
  [
    construction,
    { buildType: '2' },
    { buildType: '1' },
    {},
    { isSimple: '2', simpleType: '1', workType: '3', orvexHeight: '45' },
  ],
  [
    base,
    { buildType: '3' },
    { buildType: '2' },
    { isSimple: '2' },
    { repairType: '4', repairContentStr: '换电池', fireRisk: '1' },
  ],
  [base, { buildType: '2' }, { buildType: '3' }, { repairType: '4' }, { workType: '3', isSimple: '2' }],
])(
  'another project empties the answers that it hides, and no others (%#)',
  async (line, former, next, asked, hidden) => {
    // The former project is represented by its properties alone, which have the same names on a
    // plan. No id is set, so the next project counts as another one.
    const plan: Plan = { ...(former as Plan), ...asked, ...hidden }
    await take(line, plan, next as Project)
    expect(plan).toMatchObject({
      ...asked,
      ...Object.fromEntries(Object.keys(hidden).map((name) => [name, ''])),
    })
  },
)

test('a new question that only stands in the fire period is empty on the next project', () => {
  clock = '2026-05-01T08:00'
  const plan: Plan = { ...construction.form.blank }
  const asked = text<Plan>('灭火器', 'linkman', { when: inFirePeriod })
  // Copying the project leaves this question standing; it goes only when the following step sets
  // the fire period to "1". Visibility is therefore compared around each step. The emptying is
  // done when the call returns, so nothing is awaited.
  construction.form.takeProject(plan, forest, dictionaries, [asked])
  plan.linkman = '两具'
  construction.form.takeProject(plan, village, dictionaries, [asked])
  expect(plan.linkman).toBe('')
})
