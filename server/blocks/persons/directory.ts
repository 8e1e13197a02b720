import { textOf } from '../dictionary/dictionaries'
import { cities, companies, type Person } from './people'

/** The platform's registers: users, and the workers on site who are no users. */

const companyOf = (id: string) => companies.find((company) => company.id === id)?.name ?? ''
const province = '沧屿省'

/** A user as the lists and the register of users give them. */
export function userRecord(person: Person) {
  const { id, account, name, phone, card, roleName, deptId, companyId } = person
  const provAndCityName = province + (cities.find((city) => city.id === person.cityId)?.name ?? '')
  const deptName = companyOf(deptId)
  return {
    id,
    account,
    name,
    phone,
    card,
    roleName,
    deptId,
    deptName,
    expirDate: '2027-12-31',
    fiverDate: '2027-06-30',
    companyName: companyOf(companyId),
    provAndCityName,
  }
}

const family = [...'张刘杨黄周吴徐孙朱马胡郭何高林罗郑梁']
const given = [
  '建国',
  '永强',
  '志明',
  '海涛',
  '春生',
  '国栋',
  '立军',
  '文斌',
  '长根',
  '小勇',
  '大伟',
  '德胜',
  '金龙',
]

function worker(index: number, register: number) {
  return {
    id: String(1458300000000000000n + BigInt(register) * 1_000_000n + BigInt(index) * 101n),
    name: family[index % family.length] + given[index % given.length],
    phone: `139${String(20000000 + register * 1000 + index)}`,
    card: '110105199003078270',
    companyName: companies[1].name,
    provAndCityName: province + cities[index % 3].name,
    warrantyNum: `PICC2026${register}${String(index).padStart(4, '0')}`,
  }
}

/** Everybody on site who is registered with their real name. */
export const workers = Array.from({ length: 64 }, (_, index) => ({
  ...worker(index, 1),
  warrantyMoney: '80',
  insuranceName: companies[1].name,
}))

/** Those with a special trade. */
export const specialists = Array.from({ length: 24 }, (_, index) => ({
  ...worker(index + 5, 2),
  personnelTypeName: textOf('person_type', 1 + (index % 3)),
  expirationTime: '2027-03-31',
}))

/** The construction units of the province. */
export const constructionUnits = [
  companies[1],
  ...[
    '青岚鼎筑',
    '望川恒基',
    '云汀安拓',
    '沧屿中塔',
    '青岚同建',
    '望川建联',
    '云汀宏达',
    '沧屿川海',
    '青岚力行',
    '望川诚工',
    '云汀协筑',
  ].map((name, index) => ({
    id: String(1458000000000000401n + BigInt(index)),
    name: `${name}通信工程有限公司`,
  })),
].map(({ id, name }) => ({ id, deptName: name }))

/** The people of a register whose ids stand in a comma-joined text, in the same order, with their papers. */
export function personsOf(register: { id: string }[], ids = '', origin: string): object[] {
  const wanted = ids.split(',').flatMap((id) => register.find((one) => one.id === id) ?? [])
  return wanted.map((one) => ({ ...one, ...documents(origin) }))
}

/** The papers of a person in a register, all with the same picture. */
function documents(origin: string) {
  const picture = `${origin}/static/avatar.png`
  return Object.fromEntries(
    ['laborFile', 'fiveriskFile', 'certFile', 'specialFile', 'accidentFile', 'insuranceFile'].flatMap(
      (name) => [
        [name, picture],
        [`${name}List`, [picture, picture]],
      ],
    ),
  )
}
