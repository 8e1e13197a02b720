/*
 * Tests the personnel check and the special workers' check from the outside: the first problem
 * they report, what is sent, what is saved, and how the conclusion follows the answers. Each case
 * lays a small change over a record that is otherwise complete, so the expected result comes from
 * that change. Since `firstProblem` yields a single problem, the cases also fix the order in which
 * problems are found.
 */
import { expect, test } from 'vitest'
import { firstProblem } from '@/common/checks'
import { personnel, type KeyPerson, type OtherWorker, type PersonnelCheck } from './personnel'
import { submissionOf } from './site-check'
import { specialWorkers, type SpecialCheck, type SpecialWorker } from './special-workers'

/**
 * The final X is the check character of the identity number. Putting 1 in its place keeps the
 * length and breaks only the checksum.
 */
const card = '11010519491231002X'
const manager = { specialName: '项目经理', name: '赵刚', card, qualityFlag: 1, pic: 'a' } as KeyPerson
const worker = {
  name: '周兵',
  card,
  phone: '12800138000',
  accidentFlag: 1,
  accidentTime: '2027-01-01',
  pic: 'b',
}

// The first change goes to the manager, the second to the last of two workers. Where both lack a
// name, the manager's is reported. One phone has ten digits, the other eleven with a bad start, so
// each meets its own message.
test.each<[Partial<KeyPerson>, Partial<OtherWorker>, string | undefined]>([
  [{}, {}, undefined],
  [{ name: '' }, { name: '' }, '请填写项目经理的姓名'],
  [{ card: card.replace('X', '1') }, {}, '请填写项目经理的正确的身份证号'],
  [{ qualityFlag: '-1' }, {}, '请选择项目经理认证是否相符'],
  [{ pic: '' }, {}, '请选择项目经理人员持证照片'],
  [{}, { card: '' }, '请输入第2行现场施工工人员身份证号'],
  [{}, { card: '19' }, '请填写2行现场施工工人员正确的身份证号'],
  [{}, { phone: '1380013800' }, '第2行现场施工工人员电话手机号码长度不为11位!'],
  [{}, { phone: '11800138000' }, '第2行现场施工工人员电话手机号码格式不正确!'],
  [{}, { accidentFlag: '' }, '请选择第2行现场施工工人员意外保险是否购买'],
  [{}, { accidentFlag: 2, accidentTime: '' }, '请选择第2行现场施工工人员意外保险到期时间'],
  [{}, { pic: '' }, '请选择第2行现场施工工人照片'],
  [{}, { accidentFlag: '2' }, '请输入不相符原因'],
])('personnel %o and %o', (key, other, text) => {
  // The untouched worker stands first, so the messages must name row 2.
  const record = {
    safeUser: '7',
    constPersonList: [{ ...manager, ...key }],
    constOtherPersonList: [worker, { ...worker, ...other }],
  } as PersonnelCheck
  expect(firstProblem(record, personnel.checks)?.text).toBe(text)
})

const special = specialWorkers(() => [])
/**
 * `more` is spread last and wins over the defaults. There is no `idcard` by default, as on people
 * whom the platform lists.
 */
const trade = (userType: string, more: Partial<SpecialWorker> = {}) =>
  ({
    userType,
    constId: '1',
    name: '王磊',
    card,
    accidentFlag: 2,
    qualityFlag: 1,
    catePath: 'a',
    ...more,
  }) as SpecialWorker
/**
 * One person for each trade: 1 belongs to `isHign`, 2 to `isElectrician`, 3 to `isWelder`.
 */
const all = ['1', '2', '3'].map((type) => trade(type))
/**
 * An `idcard` that is present, even though empty, marks a person added on the phone.
 */
const added = { idcard: '', constId: '' }
/**
 * Laid over `isSpecial` "1", this has to count as nobody involved, just like `isSpecial` "2".
 */
const noTrade = { isHign: '2', isElectrician: '2', isWelder: '2' }
const specialCheck = (change: Partial<SpecialCheck>) =>
  ({
    ...{ status: '1', isSpecial: '1', isHign: '1', isElectrician: '1', isWelder: '1' },
    ...{ specialDetailList: all, checkResult: '合格', ...change },
  }) as SpecialCheck

// Trades are judged in their own order, not that of the list: the climber in row 2 is reported
// before the electrician in row 1. The number is still the place in the whole list, so skipped
// people count. A record with something not involved also needs `safeUser`, hence the "7" in such
// cases that should pass.
test.each<[Partial<SpecialCheck>, string | undefined]>([
  [{}, undefined],
  [{ specialDetailList: [] }, '请完善现场作业人员-特种人员检查表'],
  // Nobody can be named where nobody is involved.
  [{ isSpecial: '2', specialDetailList: [], safeUser: '7' }, undefined],
  [{ isSpecial: '2', isHign: '', specialDetailList: [], safeUser: '7' }, undefined],
  [{ ...noTrade, specialDetailList: [], safeUser: '7' }, undefined],
  [
    { specialDetailList: [trade('2', { name: '' }), trade('1', { card: '' })] },
    '请选择第2条登高人员的身份证号',
  ],
  [{ isHign: '2', specialDetailList: [trade('1', { name: '' }), trade('')] }, '请选择第2条人员的人员类型'],
  [
    { isHign: '2', specialDetailList: [trade('2', { name: '' }), trade('1', added), trade('')] },
    '请选择第1条电工人员的姓名',
  ],
  // Who was added is judged whatever the trade, and whatever is said of it.
  [{ specialDetailList: [trade('4', { idcard: '', name: '' })] }, '请选择第1条人员的姓名'],
  [{ isHign: '2', specialDetailList: [all[0], trade('1', added)] }, '请选择第2条登高人员的施工单位'],
  [{ specialDetailList: [trade('1', added)] }, '请选择第1条登高人员的施工单位'],
  // Nobody is judged where nobody is involved.
  [{ isSpecial: '2', specialDetailList: [trade('', added)], safeUser: '7' }, undefined],
  [{ ...noTrade, specialDetailList: [trade('', added)], safeUser: '7' }, undefined],
  // The platform lists people of more trades than the check asks for.
  [{ specialDetailList: [trade('4', { name: '' }), ...all] }, undefined],
  [{ specialDetailList: [trade('3', { qualityFlag: 2 })] }, '请选择第1条焊工人员的不相符原因'],
  [{ specialDetailList: [all[0], all[2]] }, '请至少添加一条涉及的电工现场作业人员-特种人员检查信息表'],
  [
    { specialDetailList: all.map((row) => ({ ...row, qualityFlag: '' })) },
    '请完善现场作业人员-特种人员检查表',
  ],
  [{ isWelder: '2', safeUsers: [{ id: '7', name: '高飞' }] }, '请选择安全质量管理专员'],
  [{ isWelder: '2' }, '请联系管理员创建该地市的安全质量管理专员'],
])('special workers, case %#', (change, text) => {
  expect(firstProblem(specialCheck(change), special.checks)?.text).toBe(text)
})

test('who has filled in all that is marked is led to what is still missing', () => {
  const placeOf = (...specialDetailList: SpecialWorker[]) => {
    const { at, row } = firstProblem(specialCheck({ specialDetailList }), special.checks)!
    return [at, row]
  }
  // A missing person has no row, so the problem points to the answer that asks for the trade.
  expect(placeOf(all[0], all[2])).toEqual(['isElectrician', undefined])
  const unjudged = all.map((worker) => ({ ...worker, qualityFlag: '' }))
  expect(placeOf(...unjudged)).toEqual(['qualityFlag', unjudged[0]])
})

test('who was saved half-filled can be removed and is judged, and whom the platform lists is neither', () => {
  // Neither has a `constId`, which is what sets them apart from the third person below.
  const listed = [trade('1', { constId: '', card: '' }), trade('4', { constId: '' })]
  const record = specialCheck({ isHign: '2', specialDetailList: [...listed, trade('1', { name: '' })] })
  // Gives the third person an empty `idcard`, and fills in `accidentTime` except for trade 4,
  // which the check doesn't ask for.
  special.prepare(record)
  expect(firstProblem(record, special.checks)?.text).toBe('请选择第3条登高人员的姓名')
  expect(record.specialDetailList.map(({ idcard }) => idcard)).toEqual([undefined, undefined, ''])
  // Whom nobody sees goes back as listed.
  expect(record.specialDetailList.map(({ accidentTime }) => !!accidentTime)).toEqual([true, false, true])
})

test('where nobody is involved, who was added stays on the phone, and the others go without a verdict', () => {
  const record = specialCheck({ isSpecial: '2', specialDetailList: [all[0], trade('', added)] })
  const sent = submissionOf(special, record).send?.(record)
  // `toMatchObject` compares the length of arrays, so the single entry proves that the added
  // person was left out.
  expect(sent).toMatchObject({
    flag: 'fail',
    variables: { passNum: 0, nopassNum: 1, specialDetailList: [{ userType: '1', qualityFlag: '' }] },
  })
  // Run after sending, this also shows that the verdict was blanked in what was sent and not in
  // the record.
  expect(special.toSave(record)).toMatchObject({ specialDetailList: [{ qualityFlag: 1 }, { idcard: '' }] })
})

test('the conclusion follows the answers until somebody writes another', () => {
  // Plays the page: it writes the answer and then calls `changed` of the field with that name.
  // Only the first key of the change is looked up.
  const answer = (record: SpecialCheck, change: Partial<SpecialCheck>) => {
    Object.assign(record, change)
    special.fields.find(({ name }) => name === Object.keys(change)[0])?.changed?.(record)
    return record.checkResult
  }
  // It may have come with the record.
  const record = specialCheck({ isSpecial: '2', checkResult: '不涉及特殊人员检查！' })
  // The text that came with the record is the one for nobody involved, so it is cleared like one
  // set here.
  expect(answer(record, { isSpecial: '1' })).toBe('')
  expect(answer(record, { isHign: '2' })).toBe('不涉及个别现场作业人员-特种人员检查！')
  // With words added it is no longer the preset text, and must survive the switch to "2" and back.
  record.checkResult += '已核实'
  for (const isSpecial of ['2', '1'])
    expect(answer(record, { isSpecial })).toBe('不涉及个别现场作业人员-特种人员检查！已核实')
})

// Several trades that aren't involved add one failure together, not one each. In the last case
// that one and the electrician's bad verdict make 2.
test.each<[Partial<SpecialCheck>, string, number]>([
  [{}, 'ok', 0],
  [{ isSpecial: '2' }, 'fail', 1],
  [{ isHign: '2', isWelder: '2' }, 'fail', 1],
  [{ isHign: '2', specialDetailList: [trade('2', { qualityFlag: '2' })] }, 'fail', 2],
])('what is not involved counts as one failure, case %#', (change, flag, nopassNum) => {
  const record = specialCheck(change)
  // These records name no `safeUser`, so nothing follows "taskUser_".
  expect(submissionOf(special, record).send?.(record)).toMatchObject({
    flag,
    variables: { nopassNum, safeUser: 'taskUser_' },
  })
})
