import { type DictItem } from '@/blocks/dictionary'
import {
  answers,
  choice,
  date,
  entry,
  given,
  heading,
  longText,
  photos,
  pick,
  rows,
  text,
  type Field,
} from '@/blocks/forms/fields'
import { idNumber } from '@/blocks/id-card/fields'
import { specialistChosen } from '@/blocks/workflow/specialist'
import { check, eachRow, needed, onlyIf, type Check } from '@/common/checks'
import { getToday } from '@/common/dates'
import { fillIn } from '@/common/filled'
import { isChosen, isValidateIdNo, listOf, same } from '@/common/util'
import {
  anyPhotos,
  buildType,
  countOf,
  header,
  isOpen,
  opinion,
  escalation,
  unitsOf,
  yesOrNo,
  type CheckKind,
  type SiteCheck,
} from './site-check'

export interface SpecialWorker {
  /** The trade: "1", "2" or "3". */
  userType: string
  userTypeName: string
  constId: string
  constName: string
  name: string
  card: string
  /** An empty text in whoever was added on a phone. */
  idcard?: string
  /** Whether there is an accident insurance, and when it ends. */
  accidentFlag: number | string
  accidentTime: string
  /** Whether person and certificate match; the certificate's photos, and why they don't. */
  qualityFlag: number | string
  catePath: string
  personPath: string
}

/** "1" is involved and "2" is not: special workers at all, and each of the three trades. */
export interface SpecialCheck extends SiteCheck, Record<'isSpecial' | Trade['answer'], string> {
  specialDetailList: SpecialWorker[]
  checkResult?: string
}

const trades = [
  { type: '1', word: '登高', answer: 'isHign' },
  { type: '2', word: '电工', answer: 'isElectrician' },
  { type: '3', word: '焊工', answer: 'isWelder' },
] as const
type Trade = (typeof trades)[number]

export const title = '现场作业人员-特种人员检查'
export const api = 'blade-desk/process/specialreport/'

const isInvolved = ({ isSpecial }: SpecialCheck) => same(isSpecial, 1)
const involves = (trade: Trade) => (record: SpecialCheck) =>
  isInvolved(record) && same(record[trade.answer], 1)
const leftOut = (record: SpecialCheck) => trades.filter(({ answer }) => same(record[answer], 2)).length
const workersOf = ({ specialDetailList }: SpecialCheck) => specialDetailList

/** Nobody can be added when nobody of any trade is involved. */
const asksForWorkers = (record: SpecialCheck) => isInvolved(record) && leftOut(record) < trades.length

/** The dictionary has more trades than the check has questions. */
const tradeOf = ({ userType }: SpecialWorker) => trades.find(({ type }) => same(type, userType))
const wasAdded = ({ idcard }: SpecialWorker) => idcard === ''

/** Whom the platform has listed goes out of sight with a trade that is left out. The specialist sees all who were judged. */
function isShown(worker: SpecialWorker, record: SpecialCheck): boolean {
  const trade = tradeOf(worker)
  if (trade && involves(trade)(record)) return true
  return (asksForWorkers(record) && wasAdded(worker)) || (!isOpen(record) && isChosen(worker.qualityFlag))
}

/** Where nobody is asked for, whoever was added stays on the phone, and 不涉及 takes the verdicts from the others. */
function handedIn(record: SpecialCheck): SpecialWorker[] {
  if (asksForWorkers(record)) return workersOf(record)
  const listed = workersOf(record).filter((worker) => !wasAdded(worker))
  return isInvolved(record) ? listed : listed.map((worker) => ({ ...worker, qualityFlag: '' }))
}

/** What is said not to be involved counts as one failure, so that a specialist looks at it. */
function counts(record: SpecialCheck) {
  const [passNum, failed] = ([1, 2] as const).map((answer) =>
    countOf(handedIn(record), 'qualityFlag', answer),
  )
  const isLeftOut = same(record.isSpecial, 2) || leftOut(record) > 0
  return { passNum, nopassNum: failed + Number(isLeftOut) }
}
const hasFailed = (record: SpecialCheck) => counts(record).nopassNum > 0

const noWorkers = '不涉及特殊人员检查！'
const notAllTrades = '不涉及个别现场作业人员-特种人员检查！'

/** The conclusion follows from the answers until somebody writes another. */
function conclude(record: SpecialCheck, conclusion: string): void {
  if (['', noWorkers, notAllTrades].includes(record.checkResult ?? '')) record.checkResult = conclusion
}

const newWorker = (): SpecialWorker => ({
  ...{ userType: '', userTypeName: '', constId: '', constName: '', name: '', card: '', idcard: '' },
  ...{ accidentFlag: '', accidentTime: '', qualityFlag: '', catePath: '', personPath: '' },
})

const isUninsured = ({ accidentFlag }: SpecialWorker) => same(accidentFlag, 2)

const personFields: Field<SpecialWorker>[] = [
  text('姓名', 'name', { hint: '请输入姓名' }),
  idNumber('身份证号', 'card', {
    hint: '请输入身份证号',
    takes: (read, { name, card }) => ({ name: name || read.name, card: card || read.card }),
  }),
  choice('购买意外保险', 'accidentFlag', yesOrNo, {
    changed: (worker) => isUninsured(worker) || (worker.accidentTime ||= getToday()),
  }),
  date('保险到期时间', 'accidentTime', { when: (worker) => !isUninsured(worker) }),
  given('保险到期时间', () => '无', { when: isUninsured }),
  choice('人证是否相符', 'qualityFlag', yesOrNo),
  photos('人员持证照', 'catePath', { media: anyPhotos }),
  text('不相符原因', 'personPath', { hint: '请输入不相符原因' }),
]
const caption = (_: SpecialWorker, number: number) => `第${number}条人员`

function workerChecks(worker: SpecialWorker, number: number): Check<SpecialWorker>[] {
  const of = `请选择第${number}条${tradeOf(worker)?.word ?? ''}人员的`
  return [
    needed('userType', `${of}人员类型`),
    needed('constId', `${of}施工单位`),
    needed('name', `${of}姓名`),
    needed('card', `${of}身份证号`),
    check(({ card }) => !isValidateIdNo(card), `${of}正确的身份证号`, { at: 'card' }),
    needed('accidentFlag', `${of}保险是否购买`),
    needed('accidentTime', `${of}保险到期时间`, ({ accidentFlag }) => same(accidentFlag, 1)),
    needed('catePath', `${of}人员持证照`, ({ qualityFlag }) => same(qualityFlag, 1)),
    needed('personPath', `${of}不相符原因`, ({ qualityFlag }) => same(qualityFlag, 2)),
  ]
}

const incomplete = '请完善现场作业人员-特种人员检查表'
const atRows = { at: 'specialDetailList' }

const checks: Check<SpecialCheck>[] = [
  needed('isSpecial', '请选择是否涉及特殊人员检查'),
  ...trades.map(({ answer, word }) =>
    needed<SpecialCheck>(answer, `请选择是否涉及${word}人员检查`, isInvolved),
  ),
  check((record) => asksForWorkers(record) && !workersOf(record).length, incomplete, atRows),
  ...trades.map((trade) =>
    onlyIf(involves(trade), [
      eachRow(workersOf, (worker, number) =>
        tradeOf(worker) === trade || !isChosen(worker.userType) ? workerChecks(worker, number) : [],
      ),
    ]),
  ),
  // Whoever else is in sight is judged, too.
  eachRow(workersOf, (worker, number, record) =>
    isShown(worker, record) ? workerChecks(worker, number) : [],
  ),
  ...trades.map((trade) =>
    check<SpecialCheck>(
      (record) =>
        involves(trade)(record) && !workersOf(record).some(({ userType }) => same(userType, trade.type)),
      `请至少添加一条涉及的${trade.word}现场作业人员-特种人员检查信息表`,
      { at: trade.answer },
    ),
  ),
  onlyIf(
    (record) => isInvolved(record) && !counts(record).passNum && !hasFailed(record),
    [
      eachRow(workersOf, (worker, _, record) =>
        isShown(worker, record) ? [check(() => true, incomplete, { at: 'qualityFlag' })] : [],
      ),
    ],
  ),
  needed('checkResult', '请输入检查结论'),
  specialistChosen(hasFailed),
]

function prepare(record: SpecialCheck): void {
  record.specialDetailList = listOf(record.specialDetailList)
  // The platform may drop the mark of those who were added on a phone. Whom it lists itself has a trade and a name.
  for (const worker of workersOf(record))
    if (!isChosen(worker.userType) || !isChosen(worker.name)) worker.idcard = ''
  if (!isOpen(record)) return
  if (!record.isSpecial) {
    record.isSpecial = '1'
    for (const { answer } of trades) record[answer] ||= '1'
  }
  for (const worker of workersOf(record)) {
    worker.constName =
      unitsOf(record).find(({ value }) => same(value, worker.constId))?.text ?? worker.constName
    if (tradeOf(worker) || wasAdded(worker)) fillIn(worker, 'accidentTime', getToday())
  }
}

/** The check, for the trades that the dictionary names. */
export function specialWorkers(personTypes: () => DictItem[]): CheckKind<SpecialCheck> {
  const involvement = answers(['1', '涉及'], ['2', '不涉及'])

  /** The platform has always been sent each row with the lists that it was chosen from. */
  const written = (workers: SpecialWorker[], record: SpecialCheck) =>
    workers.map((worker) => ({
      ...worker,
      accidentTime: isUninsured(worker) ? '' : worker.accidentTime,
      userTypeList: personTypes(),
      userTypeListIndex: personTypes().findIndex(({ dictKey }) => same(dictKey, worker.userType)),
      constructList: listOf(record.constructList),
      constructListIndex: unitsOf(record).findIndex(({ value }) => same(value, worker.constId)),
    }))

  return {
    title,
    api,
    prepare,
    fields: [
      ...header(buildType),
      choice<SpecialCheck>('是否涉及检查', 'isSpecial', involvement, {
        editable: isOpen,
        changed: (record) => conclude(record, isInvolved(record) ? '' : noWorkers),
      }),
      ...trades.map(({ word, answer }) =>
        choice<SpecialCheck>(`是否涉及${word}`, answer, involvement, {
          when: isInvolved,
          editable: isOpen,
          changed: (record) => conclude(record, leftOut(record) ? notAllTrades : ''),
        }),
      ),
      rows<SpecialCheck, SpecialWorker>('specialDetailList', {
        editable: isOpen,
        caption,
        shows: isShown,
        fields: (record) => [
          entry('人员类型', 'userType', personTypes, {
            hint: '请选择人员类型',
            text: 'userTypeName',
          }),
          pick('施工单位', 'constId', unitsOf(record), { hint: '请选择施工单位', text: 'constName' }),
          ...personFields,
        ],
        add: { text: '添加人员', row: newWorker, when: asksForWorkers },
        removable: wasAdded,
      }),
      heading('结论'),
      escalation(hasFailed),
      longText<SpecialCheck>('检测结论', 'checkResult', { hint: '检测结论', editable: isOpen }),
      opinion((record) => !isOpen(record)),
    ],
    checks,
    hasFailed,
    toSave: (record) => ({ specialDetailList: written(workersOf(record), record) }),
    toSubmit(record) {
      const { isSpecial, isHign, isElectrician, isWelder, checkResult } = record
      const specialDetailList = written(handedIn(record), record)
      return { specialDetailList, ...counts(record), isSpecial, isHign, isElectrician, isWelder, checkResult }
    },
    saves: isOpen,
  }
}

const wasEscalated = ({ nopassNum }: SpecialCheck) => Number(nopassNum) > 0

export const finishedFields: Field<SpecialCheck>[] = [
  ...header(buildType),
  rows<SpecialCheck, SpecialWorker>('specialDetailList', {
    caption,
    fields: [given('人员类型', 'userTypeName'), given('施工单位', 'constName'), ...personFields],
  }),
  given('检测结论', 'checkResult', { when: wasEscalated, below: true }),
  opinion(wasEscalated),
]
