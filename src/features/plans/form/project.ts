import { request } from '@/common/helper'
import { same } from '@/common/util'
import { entryOf } from '@/blocks/dictionary'
import type { Project } from '@/blocks/pickers/records'
import { now } from '@/platform/clock'
import {
  inFirePeriod,
  isNoRepair,
  isRenovation,
  isRepair,
  touchesFoundation,
  touchesPower,
  type Condition,
} from '../conditions'
import type { Plan } from '../plan'
import { isFirePeriod } from '../rules'
import type { Dictionaries, Entry } from './fields'

/** What a plan takes over from its project, and what follows from that. */

type Sources = { [name in Entry]?: keyof Project }

/** The fields of a plan that every project fills, with the project's own names for them. */
const common: Sources = {
  projectId: 'id',
  projectName: 'name',
  pmsCode: 'projectCode',
  cityId: 'cityName',
  cityName: 'cityNameStr',
  areaId: 'areaName',
  areaName: 'areaNameStr',
  address: 'address',
  latitude: 'latitude',
  longitude: 'longitude',
  isForestGrassland: 'isForestGrassland',
  buildType: 'buildType',
  buildTypeStr: 'buildTypeStr',
  constructionType: 'constructionType',
  constructionTypeStr: 'constructionTypeStr',
}

const supervised: Sources = {
  ...common,
  stationCode: 'stationCode',
  auditCauseUser: 'superScene',
  auditCauseUserName: 'superSceneName',
}

const repaired: Sources = {
  ...supervised,
  safetyriskType: 'safetyriskType',
  safetyriskTypeStr: 'safetyriskTypeStr',
  repairType: 'repairType',
  repairTypeStr: 'repairTypeStr',
  repairContent: 'repairContent',
}

function copy(plan: Plan, project: Project, sources: Sources): void {
  for (const [name, source] of Object.entries(sources)) plan[name as Entry] = project[source] ?? ''
}

/** Empties the answers to questions that the plan's project doesn't raise: nobody would see that they travel. */
function keepOnlyIf(plan: Plan, isAsked: Condition, ...answers: Entry[]): void {
  if (!isAsked(plan)) for (const name of answers) plan[name] &&= ''
}

export function takeConstructionProject(plan: Plan, project: Project, dictionaries: Dictionaries): void {
  copy(plan, project, supervised)
  // A simple renovation has answered by itself what kind of work it is.
  if (same(plan.isSimple, 2)) keepOnlyIf(plan, isRenovation, 'workType', 'orvexHeight')
  keepOnlyIf(plan, isRenovation, 'isSimple', 'simpleType')
  const burns = isFirePeriod(plan.isForestGrassland, now())
  plan.firePeriodName = burns ? '是' : '否'
  setFirePeriod(plan, burns ? '2' : '1', dictionaries)
}

export function takeMaintenanceProject(plan: Plan, project: Project, dictionaries: Dictionaries): void {
  copy(plan, project, repaired)
  keepOnlyIf(plan, touchesPower, 'isCutoff')
  keepOnlyIf(plan, touchesFoundation, 'isAgain')
  setFirePeriod(plan, isFirePeriod(plan.isForestGrassland, now()) ? '2' : '1', dictionaries)
  void presetOltlibrary(plan)
}

/** Repairs leave the question of the fire period to the user; an earlier answer stays, for the new district. */
export function takeBaseProject(plan: Plan, project: Project, dictionaries: Dictionaries): void {
  copy(plan, project, common)
  keepOnlyIf(plan, isRenovation, 'isSimple', 'simpleType')
  keepOnlyIf(plan, isNoRepair, 'workType')
  keepOnlyIf(plan, isRepair, 'safetyriskType', 'safetyriskTypeStr', 'repairType', 'repairTypeStr')
  keepOnlyIf(plan, isRepair, 'repairContent', 'repairContentStr')
  if (isRepair(plan)) return plan.firePeriod ? setFirePeriod(plan, plan.firePeriod, dictionaries) : undefined
  if (isFirePeriod(plan.isForestGrassland, now())) setFirePeriod(plan, '2', dictionaries)
  else plan.firePeriod = '1'
  keepOnlyIf(plan, inFirePeriod, 'fireRisk', 'fireRiskName', 'checkMethods', 'checkMethodsName')
}

/** Answers whether the plan falls into the fire period; what is asked of such plans only starts anew. */
export function setFirePeriod(plan: Plan, firePeriod: string, dictionaries: Dictionaries): void {
  plan.firePeriod = firePeriod
  plan.fireRisk = plan.fireRiskName = ''
  plan.warningLevel = plan.warningLevelName = ''
  const check = inFirePeriod(plan) ? dictionaries.check_methods?.[0] : undefined
  plan.checkMethods = check?.dictKey ?? ''
  plan.checkMethodsName = check?.dictValue ?? ''
  if (inFirePeriod(plan)) void presetFireRisk(plan, dictionaries)
}

/** The district knows its fire-risk class; where it has none, the user chooses. */
async function presetFireRisk(plan: Plan, dictionaries: Dictionaries): Promise<void> {
  const { areaId } = plan
  if (!areaId) return
  const area = await request<{ fireRisk?: string } | null>('system/city/detail', { id: areaId })
  const risk = entryOf(dictionaries.fire_risk ?? [], area?.fireRisk)
  if (!risk || plan.areaId !== areaId || !inFirePeriod(plan) || plan.fireRisk) return
  plan.fireRisk = risk.dictKey
  plan.fireRiskName = risk.dictValue
}

/** Whether the site is one of the district's transmission nodes; who has answered already knows better. */
async function presetOltlibrary(plan: Plan): Promise<void> {
  const { areaId, stationCode } = plan
  plan.isOltlibrary = ''
  if (!stationCode) return
  const node = await request<{ stationCode?: string } | null>('system/oltlibrary/detailcode', { id: areaId })
  if (plan.stationCode !== stationCode || plan.isOltlibrary) return
  plan.isOltlibrary = same(node?.stationCode, stationCode) ? '2' : '1'
}
