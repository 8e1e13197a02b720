/*
 * Decides what a tap on a listed sign-in does, from the row, whether the user is its signer, and
 * today's date. Each rule settles the sign-ins that aren't open first, then other users, then what
 * hinders the signer, and only then picks a page. The rules only return a `Tap`; the caller has to
 * carry it out.
 */
import { same } from '@/common/util'
import { facesPassed } from '@/features/faces/gate'
import { isExit, isOneOf, type SignInRecord } from '../sign-in'

/** What a tap on a sign-in of a list does: it tells something, opens a page, both or neither. */
export interface Tap {
  tells?: { title: string; text: string }
  opens?: 'faces' | 'form' | 'detail' | 'tasks'
}

export type TapRule = (row: SignInRecord, isSigner: boolean, today: string) => Tap

const tell = (title: string, text: string): Tap => ({ tells: { title, text } })

const timedOut = ({ dailySgxmjlName }: SignInRecord) =>
  tell('超时提示:', `该任务已超时，请联系项目经理(${dailySgxmjlName ?? ''})重新填报最新作业计划!`)

/** Why the signer can't sign in now. */
function hindrance({ dailySgxmjlName, workDateTime }: SignInRecord, planStands: boolean, today: string) {
  // Comes before the date, so a plan that doesn't stand is reported as such on any day.
  if (!planStands)
    return tell(
      '取消提示:',
      `该任务施工项目经理(${dailySgxmjlName ?? ''})正在申请取消计划在，暂不能进行打卡!`,
    )
  // `today` must be written like "2026-05-01", as the time of day is cut off here. A missing date
  // counts as another day.
  if (workDateTime?.slice(0, 10) === today) return undefined
  return tell('提示:', `该任务计划作业时间为(${workDateTime ?? ''})，今天不能进行打卡!`)
}

const planStands = ({ dailyWorkStatus }: SignInRecord) => isOneOf(dailyWorkStatus, 1, 3, 11)

/** A sign-in that is no longer open. */
function closed(row: SignInRecord, isSigner: boolean): Tap {
  if (same(row.status, 2)) return isSigner ? timedOut(row) : {}
  if (same(row.status, 3) && isSigner) return { opens: 'tasks' }
  // Status 3 gets here only for those who aren't the signer.
  return isOneOf(row.status, 3, 4, 5) ? { opens: 'detail' } : {}
}

export const constructionTap: TapRule = (row, isSigner, today) => {
  if (!same(row.status, 1)) return closed(row, isSigner)
  if (!isSigner) return tell('温馨提示:', '该任务暂未开始打卡,非打卡本人不可查看!')
  // The exit of a simple renovation needs no face check; its entry does.
  const isKnown = facesPassed(row) || (same(row.isSimple, 2) && isExit(row))
  return hindrance(row, planStands(row), today) ?? { opens: isKnown ? 'form' : 'faces' }
}

export const maintenanceTap: TapRule = (row, isSigner, today) => {
  if (!same(row.status, 1)) return closed(row, isSigner)
  if (!isSigner) return { opens: 'detail' }
  const awaitsPouring = isExit(row) && row.isAgain === '未完成'
  return (
    hindrance(row, planStands(row), today) ??
    (awaitsPouring ? tell('提示:', '该任务二次浇筑未完成，请及时完成二次浇筑任务') : { opens: 'form' })
  )
}

export const baseTap: TapRule = (row, isSigner, today) => {
  // `closed` opens nothing for status 2, so the detail is added here, beside the signer's message.
  if (same(row.status, 2)) return { ...closed(row, isSigner), opens: 'detail' }
  if (!same(row.status, 1)) return closed(row, isSigner)
  if (!isSigner) return { opens: 'detail' }
  return hindrance(row, isOneOf(row.dailyWorkStatusName, '待作业', '作业流程中'), today) ?? { opens: 'form' }
}
