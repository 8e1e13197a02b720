import { given, text, type Field } from '@/blocks/forms/fields'
import { isChosen, listOf } from '@/common/util'
import type { Person, PersonDocument, PersonKind } from './persons'

/** What sets the person cards of one kind of screen apart from those of the others. */
export interface CardSet {
  /** Caption of a manager's role. */
  role: string
  /** Caption of the day on which a specialist's insurance ends. */
  expiry: string
  /** Managers show the company that they belong to. */
  unit?: boolean
  /** Managers show their insurance policy. */
  policy?: boolean
  /** Cards can be removed. */
  editable?: boolean
  /** The names of ordinary workers can be corrected. */
  correctable?: boolean
  /** Each document is one picture: records of the base line. */
  singlePictures?: boolean
}

const read: CardSet = { role: '所属角色:', expiry: '到期时间:' }
const completion: CardSet = { ...read, expiry: '保险到期时间:' }
const editable: CardSet = { ...completion, unit: true, editable: true }

export const cardSets = {
  /** Plan details and most reviews. */
  read,
  /** Reviews of the maintenance line. */
  shortRole: { ...read, role: '角色:' },
  /** The maintenance line's review of a cancellation. */
  policy: { ...read, policy: true },
  /** Reviews of finished work. */
  completion,
  /** Plan forms. */
  editable,
  /** The construction line's plan form, whose plans carry the names. */
  correctable: { ...editable, correctable: true },
  baseRead: { ...read, singlePictures: true },
  baseCompletion: { ...completion, singlePictures: true },
  baseEditable: { ...editable, policy: true, singlePictures: true },
} satisfies Record<string, CardSet>

/** The lines of a person's card, from the top. */
export function cardRows(kind: PersonKind, set: CardSet): Field<Person>[] {
  if (kind === 'manager') {
    return [
      given('姓名:', 'name'),
      given('身份证号:', 'card'),
      given('电话:', 'phone'),
      given(set.role, 'roleName'),
      given('单位:', 'deptName', { when: () => set.unit }),
      given('劳动合同到期时间:', 'expirDate'),
      given('社保文件到期时间:', 'fiverDate'),
    ]
  }
  if (kind === 'specialist') {
    return [
      given('人员类型:', 'personnelTypeName'),
      given('施工单位:', 'companyName'),
      given('姓名:', 'name'),
      given('身份证号:', 'card'),
      given('电话:', 'phone'),
      given(set.expiry, 'expirationTime'),
      given('保单号:', 'warrantyNum'),
    ]
  }
  const phone = given<Person>('电话', 'phone')
  const card = given<Person>('身份证', 'card')
  return [
    given('单位', 'companyName'),
    set.correctable ? text('姓名', 'name', { hint: '请输入姓名' }) : given('姓名', 'name'),
    ...(set.editable ? [card, phone] : [phone, card]),
    given('保单号', 'warrantyNum'),
    given('保额(万元)', 'warrantyMoney'),
    given('投保单位', 'insuranceName'),
  ]
}

export const roleOf = ({ roleName, personnelTypeName }: Person) => roleName || personnelTypeName

const policy: [string, PersonDocument] = ['保险单', 'accidentFile']

const documents: Record<PersonKind, [label: string, document: PersonDocument][]> = {
  manager: [
    ['劳动合同', 'laborFile'],
    ['社保证明文件', 'fiveriskFile'],
    ['相关证书', 'certFile'],
  ],
  specialist: [['特种作业证', 'specialFile'], policy],
  worker: [['保单附件', 'insuranceFile']],
}

/** The pictures of a person's documents, group by group. */
export function cardPictures(
  kind: PersonKind,
  set: CardSet,
  person: Person,
): { label: string; links: string[] }[] {
  const groups = kind === 'manager' && set.policy ? [policy, ...documents.manager] : documents[kind]
  return groups.map(([label, document]) => ({
    label,
    links: (set.singlePictures ? [person[document] ?? ''] : listOf(person[`${document}List`])).filter(
      isChosen,
    ),
  }))
}
