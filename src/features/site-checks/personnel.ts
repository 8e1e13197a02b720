/*
 * Describes the check of the people on site, who stand in two lists: key persons registered with
 * the project, and other workers added on the form. A key person fails when person and certificate
 * don't match, another worker when there is no insurance, and either one sends the check to the
 * specialist. `prepare` readies both lists, the row builders serve the form as well as the
 * finished view, and `rowsOf` shapes the lists for saving and submitting alike.
 */
import { idNumber } from '@/blocks/id-card/fields'
import {
  answers,
  choice,
  date,
  given,
  heading,
  longText,
  photos,
  rows,
  text,
  type Field,
} from '@/blocks/forms/fields'
import { nameRows } from '@/blocks/records'
import { specialistChosen } from '@/blocks/workflow/specialist'
import { check, eachRow, needed, type Check } from '@/common/checks'
import { getToday } from '@/common/dates'
import { isValidateIdNo, listOf, same } from '@/common/util'
import {
  anyPhotos,
  countOf,
  header,
  isOpen,
  opinion,
  escalation,
  yesOrNo,
  type CheckKind,
  type SiteCheck,
} from './site-check'

interface Worker {
  /** The role on the project. */
  specialName: string
  name: string
  card: string
  phone: string
  /**
   * For a key person this is shown as the end of the social insurance papers, for another worker
   * it is the end of the insurance.
   */
  accidentTime: string
  pic: string
}

/** Somebody whom the project has registered. */
export interface KeyPerson extends Worker {
  expirDate?: string
  /** 1 when the registration is valid. */
  accidentFlag?: number | string
  /** Whether person and certificate match. */
  qualityFlag?: number | string
}

export interface OtherWorker extends Worker {
  userType: number
  /** Whether there is an insurance. */
  accidentFlag: number | string
  /**
   * No check asks for it, so it may stay empty.
   */
  insuredAmount?: string
}

export interface PersonnelCheck extends SiteCheck {
  constPersonList: KeyPerson[]
  constOtherPersonList: OtherWorker[]
  reason?: string
}

const keyPersons = ({ constPersonList }: PersonnelCheck) => listOf(constPersonList)
const others = ({ constOtherPersonList }: PersonnelCheck) => listOf(constOtherPersonList)
/**
 * Counts key persons only; the other workers have no such verdict.
 */
const matches = (record: PersonnelCheck, answer: 1 | 2) => countOf(keyPersons(record), 'qualityFlag', answer)
/**
 * Adds up both kinds of failure: no mismatch and one uninsured worker give 0 + 1, which is enough
 * to fail.
 */
const hasFailed = (record: PersonnelCheck) =>
  matches(record, 2) + countOf(others(record), 'accidentFlag', 2) > 0

const role = { userType: 2, specialName: '其他作业人员' }
/**
 * Builds a fresh object on each call, so rows don't share state, and takes the date at that
 * moment. The insurance answer starts empty and has to be given.
 */
const newWorker = (): OtherWorker => ({
  ...role,
  ...{ name: '', card: '', phone: '', accidentFlag: '', pic: '', accidentTime: getToday() },
})

/**
 * `role` is spread last, so it overrides whatever type and role name a worker arrived with.
 */
const rowsOf = (record: PersonnelCheck) => ({
  constPersonList: keyPersons(record),
  constOtherPersonList: others(record).map((worker) => ({ ...worker, ...role })),
})

const name = text<Worker>('姓名', 'name', { hint: '请输入姓名' })
const card = idNumber<KeyPerson>('身份证号', 'card', {
  hint: '请输入身份证号',
  // A number already entered wins over the one read from the card; the name that was read is not
  // taken over.
  takes: (read, person) => ({ card: person.card || read.card }),
})

/**
 * Passes neither `add` nor `removable`, unlike the rows of the other workers. `contact` lets the
 * finished view leave out the phone.
 */
const keyPersonRows = (contact: Field<KeyPerson>[], question: string) =>
  rows<PersonnelCheck, KeyPerson>('constPersonList', {
    editable: isOpen,
    // Without the fallback a missing role would appear as "undefined" in the caption.
    caption: ({ specialName }) => `施工人员 ${specialName ?? ''}`,
    fields: [
      name,
      card,
      ...contact,
      given('劳动合同到期时间', 'expirDate'),
      given('社保文件到期时间', 'accidentTime'),
      given('是否有效备案', ({ accidentFlag }) => (same(accidentFlag, 1) ? '是' : '否')),
      choice(question, 'qualityFlag', answers([1, '相符'], [2, '不相符'])),
      photos('人员持证照片', 'pic', { media: anyPhotos }),
    ],
  })

const otherRows = (called: string, amount: string) =>
  rows<PersonnelCheck, OtherWorker>('constOtherPersonList', {
    editable: isOpen,
    caption: (_, number) => `施工人员 ${called} 第${number}行`,
    fields: [
      name,
      text('身份证号', 'card', { hint: '请输入身份证号', lines: 1 }),
      text('电话', 'phone', { hint: '请输入电话', keyboard: 'tel' }),
      choice('是否购买雇主责任险或者意外险', 'accidentFlag', yesOrNo),
      text(amount, 'insuredAmount', { hint: '请输入保额' }),
      date('保险到期时间', 'accidentTime'),
      photos('照片', 'pic', { media: anyPhotos }),
    ],
    add: { text: '添加其他作业人员', row: newWorker },
    removable: () => true,
  })

/**
 * Written for `Worker`, so that the checks of both lists can use it.
 */
const wrongCard = (text: string) => check<Worker>(({ card }) => !isValidateIdNo(card), text, { at: 'card' })

/**
 * These messages name the role, where those for other workers give the row number.
 */
const keyPersonChecks = ({ specialName }: KeyPerson): Check<KeyPerson>[] => [
  needed('name', `请填写${specialName}的姓名`),
  needed('card', `请填写${specialName}的身份证号`),
  wrongCard(`请填写${specialName}的正确的身份证号`),
  needed('qualityFlag', `请选择${specialName}认证是否相符`),
  needed('pic', `请选择${specialName}人员持证照片`),
]

/**
 * The phone is checked for length and then for form: 1, a digit from 2 to 9, and nine more digits.
 * 11012345678 has the right length but fails on its second digit.
 */
const otherChecks = (_: OtherWorker, number: number): Check<OtherWorker>[] => [
  needed('name', `请输入第${number}行现场施工工人员姓名`),
  needed('card', `请输入第${number}行现场施工工人员身份证号`),
  wrongCard(`请填写${number}行现场施工工人员正确的身份证号`),
  needed('phone', `请输入第${number}行现场施工工人员电话`),
  check(({ phone }) => String(phone).length !== 11, `第${number}行现场施工工人员电话手机号码长度不为11位!`, {
    at: 'phone',
  }),
  check(({ phone }) => !/^1[2-9]\d{9}$/.test(phone), `第${number}行现场施工工人员电话手机号码格式不正确!`, {
    at: 'phone',
  }),
  needed('accidentFlag', `请选择第${number}行现场施工工人员意外保险是否购买`),
  needed('accidentTime', `请选择第${number}行现场施工工人员意外保险到期时间`),
  needed('pic', `请选择第${number}行现场施工工人照片`),
]

const units = header(given('施工单位', 'constStr'))

/**
 * Key persons must already be on the record, since the form can't add them; of the other workers
 * at least one is required.
 */
export const personnel: CheckKind<PersonnelCheck> = {
  title: '施工人员检查',
  api: 'blade-desk/process/constpersonreport/',
  backTo: 'pages/task/projecttasklist',
  prepare(record) {
    nameRows(keyPersons(record), ['specialName', 'name', 'card'])
    // Only an open check gets the blank row; later on it would show the specialist a worker whom
    // nobody entered.
    if (isOpen(record) && !others(record).length) record.constOtherPersonList = [newWorker()]
  },
  fields: [
    ...units,
    keyPersonRows([text('电话', 'phone', { hint: '请输入联系电话', keyboard: 'tel' })], '人证是否相符'),
    otherRows('其他作业人员', '保额(万)'),
    heading('结论'),
    escalation(hasFailed),
    longText<PersonnelCheck>('不相符原因', 'reason', {
      hint: '不相符原因',
      // While the check is open the reason appears only with a failure; afterwards it is shown
      // regardless.
      when: (record) => !isOpen(record) || hasFailed(record),
      editable: isOpen,
    }),
    opinion((record) => !isOpen(record)),
  ],
  checks: [
    check((record) => !keyPersons(record).length, '请完善施工人员表'),
    eachRow(keyPersons, keyPersonChecks),
    check((record) => !others(record).length, '请至少填写一名现场施工工人信息', {
      at: 'constOtherPersonList',
    }),
    eachRow(others, otherChecks),
    check((record) => !matches(record, 1) && !matches(record, 2), '请选择人员认证是否相符'),
    specialistChosen(hasFailed),
    needed('reason', '请输入不相符原因', hasFailed),
  ],
  hasFailed,
  toSave: rowsOf,
  // A reason typed before the failure was corrected is still on the record, so it is blanked here.
  // Verdicts 1, 1 and 2 send `passNum` 2 and `nopassNum` 1; an uninsured worker changes neither
  // number.
  toSubmit: (record) => ({
    ...rowsOf(record),
    reason: hasFailed(record) ? record.reason : '',
    passNum: matches(record, 1),
    nopassNum: matches(record, 2),
  }),
  saves: isOpen,
}

/**
 * Narrower than `hasFailed`: it looks at the key persons' verdicts and not at insurance.
 */
const hasMismatch = (record: PersonnelCheck) => matches(record, 2) > 0

export const finishedFields: Field<PersonnelCheck>[] = [
  ...units,
  keyPersonRows([], '是否相符'),
  otherRows('其他现场人员', '保额'),
  given('不相符原因', 'reason', { when: hasMismatch, below: true }),
  opinion(hasMismatch),
]
