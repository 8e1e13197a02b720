import type { Platform } from '../../machinery/platform'
import { projectOf } from '../../blocks/projects/projects'
import type { Fields } from '../../machinery/workflow'

/** The records with which a crew signs in on the day of its work: one before, and one after. */
export type Signin = Fields & { id: string }

export const signinsOf = (platform: Platform): Signin[] => platform.state(noSignins)

const noSignins = (): Signin[] => []

/** A plan has passed its reviews: work may begin, and its crew can sign in. */
export function beginWork(platform: Platform, plan: Fields): void {
  plan.status = '1'
  const both = [
    ['1', '进场'],
    ['2', '离场'],
  ].map(([workType, workTypeName]) => ({
    id: platform.newId(),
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
    constructionTypeStr: plan.constructionTypeStr,
    buildType: plan.buildType,
    buildTypeStr: plan.buildTypeStr,
    repairType: plan.repairType,
    repairTypeStr: plan.repairTypeStr,
    safetyriskType: plan.safetyriskType,
    safetyriskTypeStr: plan.safetyriskTypeStr,
    isSimple: plan.isSimple,
    isAgain: plan.isAgain,
    videoStartUser: plan.workerManager,
    dailySgxmjl: plan.workerManager,
    dailySgxmjlName: plan.workerManagerName,
  }))
  signinsOf(platform).unshift(...both)
}
