import { request } from '@/common/helper'
import { same } from '@/common/util'
import { entryOf } from '@/blocks/dictionary'
import type { Field, PickOptions } from '@/blocks/forms/fields'
import type { Project } from '@/blocks/pickers/records'
import { now } from '@/platform/clock'
import { inFirePeriod, isRepair, isSimpleRenovation } from '../conditions'
import type { TakeProject } from '../line'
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

/** These can be typed, too: what stands there before any project was chosen stays. */
const texts = ['address', 'repairContent']

/** These can only be read once they are picked: choosing the project again is the way to correct them. */
// prettier-ignore
const types = [
  'constructionType', 'constructionTypeStr', 'repairType', 'repairTypeStr', 'safetyriskType', 'safetyriskTypeStr',
]

/**
 * Copies what the plan has from its project, and then lets follow what that means for the rest. Questions that only the
 * former project raised lose their answers: nobody would see that they travel. The same project again fills what is still
 * empty and corrects the types. The forest stays, as the fire period and its answers follow from that.
 */
const taking =
  (sources: Sources, follow: (plan: Plan, dictionaries: Dictionaries, former: Plan) => void): TakeProject =>
  (plan, project, dictionaries, fields) => {
    const former = { ...plan }
    const isSame = former.projectId && same(former.projectId, project.id)
    const stays = (name: Entry) =>
      isSame
        ? !types.includes(name) && (plan[name] || name === 'isForestGrassland')
        : !former.projectId && texts.includes(name) && plan[name]
    const steps = [
      () => {
        for (const [name, source] of Object.entries(sources) as [Entry, keyof Project][])
          if (!stays(name)) plan[name] = project[source] ?? ''
      },
      () => isSame || follow(plan, dictionaries, former),
    ]
    for (const step of steps) {
      const asked = fields.filter(({ when }) => when?.(plan)) as (Field<Plan> & PickOptions<Plan>)[]
      step()
      for (const { name, text, when } of asked) {
        if (!when?.(plan)) for (const answer of [name, text]) if (answer) plan[answer as Entry] &&= ''
      }
    }
  }

export const takeConstructionProject = taking(supervised, (plan, dictionaries, former) => {
  // A simple renovation has answered by itself what kind of work it is.
  if (isSimpleRenovation(former) && !isSimpleRenovation(plan)) plan.workType = plan.orvexHeight = ''
  const burns = isFirePeriod(plan.isForestGrassland, now())
  plan.firePeriodName = burns ? '是' : '否'
  setFirePeriod(plan, burns ? '2' : '1', dictionaries)
})

const takeRepair = taking(repaired, (plan, dictionaries) => {
  setFirePeriod(plan, isFirePeriod(plan.isForestGrassland, now()) ? '2' : '1', dictionaries)
  plan.isOltlibrary = ''
})

export const takeMaintenanceProject: TakeProject = (plan, ...others) => {
  takeRepair(plan, ...others)
  // Also when its question has gone with a wrong type: the right one may bring it back.
  if (!plan.isOltlibrary) void presetOltlibrary(plan)
}

/** Repairs leave the question of the fire period to the user; an earlier answer stays, for the new district. */
export const takeBaseProject = taking(common, (plan, dictionaries) => {
  if (isRepair(plan)) return plan.firePeriod ? setFirePeriod(plan, plan.firePeriod, dictionaries) : undefined
  const burns = isFirePeriod(plan.isForestGrassland, now())
  // A plan that was never in the fire period is sent without the fields that belong to it.
  if (burns || plan.fireRisk !== undefined) setFirePeriod(plan, burns ? '2' : '1', dictionaries)
  else plan.firePeriod = '1'
})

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
  if (!stationCode) return
  const node = await request<{ stationCode?: string } | null>('system/oltlibrary/detailcode', { id: areaId })
  if (plan.stationCode !== stationCode || plan.isOltlibrary) return
  plan.isOltlibrary = same(node?.stationCode, stationCode) ? '2' : '1'
}
