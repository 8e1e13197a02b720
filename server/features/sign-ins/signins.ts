import { textOf } from '../../blocks/dictionary/dictionaries'
import { everybody, people } from '../../blocks/persons/people'
import { projectOf } from '../../blocks/projects/projects'
import type { Platform } from '../../machinery/platform'
import { timeText } from '../../machinery/time'
import { workflow, type Fields } from '../../machinery/workflow'
import { plansOf, tellPlan, type PlanLine } from '../plans/plans'
import { awaitPouring, pouringsOf } from '../pouring/pourings'

/** The records with which a crew signs in on the day of its work: one before, and one after. */
export type Signin = Fields & { id: string; line: PlanLine }

/** Those of all lines, the newest first. */
export const signinsOf = (platform: Platform): Signin[] => platform.state(noSignins)

const noSignins = (): Signin[] => []

/** Plans that nobody has filed stand in no list: their review tells their line. */
function lineOf(platform: Platform, plan: Fields): PlanLine {
  const filed = (['js', 'wh', 'base'] as const).find((line) =>
    plansOf(platform, line).some(({ id }) => id === plan.id),
  )
  return (
    filed ??
    (workflow(platform)
      .processOf(plan.id ?? '')
      ?.flow.key.startsWith('Wh')
      ? 'wh'
      : 'js')
  )
}

/** A plan has passed its reviews: work may begin. Its author signs in, and somebody else reviews that. */
export function beginWork(platform: Platform, plan: Fields): Signin[] {
  plan.status = '1'
  const { worker, constructionManager, safetySpecialist, provinceReviewer } = people
  const manager = plan.createUser === constructionManager.id ? worker : constructionManager
  const line = lineOf(platform, plan)
  const both = [
    ['1', '进场'],
    ['2', '离场'],
  ].map(([workType, workTypeName]) => ({
    id: platform.newId(),
    line,
    dailyWorkId: plan.id,
    workType,
    workTypeName,
    workDateTime: plan.workDateTime,
    status: '1',
    projectId: plan.projectId,
    projectName: plan.projectName,
    projectNum: projectOf(plan.projectId ?? '')?.projectCode,
    cityName: plan.cityName,
    areaName: plan.areaName,
    constructionType: plan.constructionType,
    buildType: plan.buildType,
    buildTypeStr: plan.buildTypeStr,
    repairType: plan.repairType,
    safetyriskType: plan.safetyriskType,
    isSimple: plan.isSimple,
    isAgain: plan.isAgain,
    createTime: timeText(),
    createUser: plan.createUser,
    videoStartUser: plan.createUser,
    dailySgxmjl: manager.id,
    dailySgxmjlName: manager.name,
    cityAuditUser: safetySpecialist.id,
    proAuditUser: provinceReviewer.id,
  }))
  signinsOf(platform).unshift(...both)
  if (line === 'wh' && plan.isAgain === '1') awaitPouring(platform, plan)
  return both
}

export function planOf(platform: Platform, { line, dailyWorkId = '' }: Signin): Fields {
  const filed = plansOf(platform, line).find(({ id }) => id === dailyWorkId)
  return filed ?? workflow(platform).processOf(dailyWorkId)?.record ?? {}
}

/** What nobody has signed on its day has timed out. */
export function statusOf({ status, workDateTime = '' }: Signin): number {
  return status === '1' && workDateTime < timeText().slice(0, 10) ? 2 : Number(status)
}

/** Whether the pouring of a sign-in's plan has yet to be handed in; undefined where there is none. */
export function awaitsPouring(platform: Platform, { dailyWorkId }: Signin): boolean | undefined {
  const pouring = pouringsOf(platform).find((one) => one.dailyWorkId === dailyWorkId)
  return pouring && Number(pouring.status) < 2
}

const statusNames = ['', '待打卡', '已超时', '已打卡，待提交审核', '施工项目经理审核中', '已完成']

/** A sign-in as the platform tells it: with the text of every code, and the state of its plan. */
export function tellSignin(platform: Platform, signin: Signin) {
  const plan = tellPlan(signin.line, { id: '', ...planOf(platform, signin) })
  const status = statusOf(signin)
  return {
    ...signin,
    status,
    statusName: statusNames[status],
    createUserName: everybody.find(({ id }) => id === signin.createUser)?.name,
    dailyWorkStatus: String(plan.status),
    dailyWorkStatusName: plan.statusName,
    firePeriodName: plan.firePeriodName,
    constructionTypeStr: textOf('construction_type', signin.constructionType),
    workItemName: textOf('work_item', signin.workItem),
    workItemTypeName: textOf('work_item_type', signin.workItemType),
    workModeName: ['', '在线', '离线'][Number(signin.workMode ?? 0)],
    repairTypeStr: textOf('repair_type', signin.repairType),
    safetyriskTypeStr: textOf('safetyrisk_type', signin.safetyriskType),
    proAuditTypeName: textOf('pro_audit_type', signin.proAuditType),
    proAuditTypeCauseName: textOf('pro_audit_type', signin.proAuditTypeCause),
  }
}
