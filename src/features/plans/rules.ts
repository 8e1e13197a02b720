import { dateUtils } from '@/common/dates'
import { same } from '@/common/util'
import type { Plan } from './plan'

/** What binds a plan that falls into the months in which forests burn. */

/** From January to May the forest and grassland sites are in the fire period. */
export function isFirePeriod(isForestGrassland: string | undefined, day: Date): boolean {
  return same(isForestGrassland, '2') && day.getMonth() < 5
}

/** Work in the fire period is filed the day before, until 13:00; after that it is too late for tomorrow. */
export function deadlineProblem(workDate: string, moment: Date): string | undefined {
  const days = dateUtils.getDiffDays(dateUtils.parseStringByDay(moment), workDate)
  if (moment.getHours() < 13) {
    return days < 1 ? '当前属于防火期作业计划，只能提交今天之后的作业日期计划！' : undefined
  }
  return days < 2 ? '当前属于防火期作业计划，请选择计划时间为明天之后的时间！' : undefined
}

const highRiskText =
  '当前属于防火期中高风险区：按照相关要求,预警级别为红色等级与橙色等级不能填报作业计划,待预警级别降低后方可填报作业计划'
const lowRiskText =
  '当前属于防火期低风险区：按照相关要求,预警级别为红色等级不能填报作业计划,待预警级别降低后方可填报作业计划'

/** By fire-risk class, the warning levels under which nobody works: "1" is red, "2" is orange. */
const forbidden: Record<string, { levels: string[]; text: string }> = {
  1: { levels: ['1', '2'], text: highRiskText },
  2: { levels: ['1', '2'], text: highRiskText },
  3: { levels: ['1'], text: lowRiskText },
}

export function warningProblem({ fireRisk, warningLevel }: Plan): string | undefined {
  const rule = forbidden[fireRisk ?? '']
  return rule?.levels.includes(warningLevel ?? '') ? rule.text : undefined
}

/** What the author of a plan in the fire period confirms before it is sent. */
export function fireNotice({ fireRisk }: Plan): string {
  const risk = { 1: '高火险区域', 2: '中火险区域' }[fireRisk ?? ''] ?? '低火险区域'
  return `根据【屿森防指】（2021）31号文，建设项目所在区县为“${risk}”。如当地政府对建设项目所在地的“火险区域类型”进行了重新划分，请依照相关要求重新选择火险区域类型。`
}
