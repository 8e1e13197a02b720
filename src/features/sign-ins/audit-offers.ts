import { isChosen } from '@/common/util'
import { navigateTo } from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import type { Offer, Viewer } from './line'
import type { Company } from './rows'
import { isFinished, type SignInRecord } from './sign-in'

/** The storage keys under which the audits of a line find their plan and their sign-in. */
export const baseKeys = { plan: 'dailyWorkId', signIn: 'signinId' } as const
export const maintenanceKeys = { plan: 'whDailyWorkId', signIn: 'whSigninId' } as const
export type AuditKeys = typeof baseKeys | typeof maintenanceKeys

/** Offers a finished sign-in to those who may give the verdict that it lacks. */
export function auditOffers(keys: AuditKeys, ...audits: [company: Company, page: string][]) {
  return (row: SignInRecord, { mayAudit }: Viewer): Offer[] =>
    audits
      .filter(([company]) => isFinished(row) && mayAudit(company) && !isChosen(row[company.verdict]))
      .map(([{ name }, page]) => ({
        text: `${name}公司审核`,
        open() {
          setStorage(keys.plan, row.dailyWorkId ?? '')
          setStorage(keys.signIn, row.id)
          navigateTo(page)
        },
      }))
}
