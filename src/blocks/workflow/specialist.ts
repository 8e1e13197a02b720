import type { Condition } from '@/blocks/forms/field'
import { byName, pick, type Field } from '@/blocks/forms/fields'
import { needed, onlyIf, type Check } from '@/common/checks'
import { listOf } from '@/common/util'

/** A record that goes to a safety and quality specialist when it fails. */
export interface Escalating {
  safeUser?: string
  safeUsers?: { id: string; name: string }[]
}

/** The first one is chosen until somebody picks another. */
export function presetSpecialist(record: Escalating): void {
  record.safeUser = listOf(record.safeUsers)[0]?.id ?? record.safeUser
}

export const specialist = <R extends Escalating>(when: Condition<R>): Field<R> =>
  pick<R>('安全质量管理专员', 'safeUser', ({ safeUsers }) => byName(safeUsers), { when })

export const noSpecialist = '请联系管理员创建该地市的安全质量管理专员'
export const hasSpecialists = ({ safeUsers }: Escalating) => listOf(safeUsers).length > 0

/** Where there is nobody to choose, being asked to choose helps nobody. */
export const specialistChosen = <R extends Escalating>(when: Condition<R>): Check<R> =>
  onlyIf(when, [
    needed<R>('safeUser', noSpecialist, (record) => !hasSpecialists(record)),
    needed<R>('safeUser', '请选择安全质量管理专员'),
  ])
