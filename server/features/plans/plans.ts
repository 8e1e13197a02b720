/*
 * Keeps the day plans of the three lines in one platform state and turns a stored plan into the
 * answer that shows text beside its codes. The records hold bare codes; tellPlan looks the texts
 * up at each reading, so a changed status needs no second field kept in step. The seeds come from
 * samplePlan, with their own id, status and dates laid over it. The status tables depend on the
 * line, because one number can mean different things on two lines.
 */
import { textOf } from '../../blocks/dictionary/dictionaries'
import { specialists, workers } from '../../blocks/persons/directory'
import { companies, everybody, people } from '../../blocks/persons/people'
import type { Platform } from '../../machinery/platform'
import { projectOf, projects } from '../../blocks/projects/projects'
import { timeText } from '../../machinery/time'
import type { Fields } from '../../machinery/workflow'

/** The plans of a day's work: one store for the three lines, as reviews and sign-ins work on the same records. */
export type StoredPlan = Fields & { id: string }
/**
 * Serves as the key of the store and of the status texts, so a new line needs an entry in both.
 */
export type PlanLine = 'js' | 'wh' | 'base'

/** The plans of a line, the newest first. */
export const plansOf = (platform: Platform, line: PlanLine): StoredPlan[] => platform.state(seedPlans)[line]

/** Work that can't wait for the review of a plan. */
export const urgent = { isUrgent: '2' }

/**
 * Builds the lists of all three lines in one go, with ids and dates made at the moment it runs.
 */
function seedPlans(platform: Platform): Record<PlanLine, StoredPlan[]> {
  // The order of the spreads decides: the sample comes first, then the id, status and dates of
  // this plan, and rest last. So the cancelled plan's isCancel '1' replaces the sample's '0'. A
  // plan counts as created one day before its work: days 1 gives work tomorrow and creation now,
  // days -6 gives creation seven days ago.
  const plan = (place: number, status: string, days: number, rest: object = {}): StoredPlan => ({
    ...samplePlan(projects[place].id),
    id: platform.newId(),
    status,
    workDateTime: inDays(days).slice(0, 10),
    createTime: inDays(days - 1),
    ...rest,
  })
  // Each list goes from the latest day to the earliest, which keeps the newest first without
  // sorting.
  return {
    js: [
      plan(0, '1', 1),
      plan(3, '3', 0),
      plan(1, '5', -6, { isCancel: '1', failureReasons: '现场阻工，无法进场' }),
    ],
    wh: [plan(4, '1', 1), plan(14, '3', 0)],
    base: [plan(2, '1', 1), plan(9, '11', 0, urgent)],
  }
}

/** A filled-in plan for a project, with everything that any line asks. */
export function samplePlan(projectId: string) {
  // An unknown id falls back to the first project, so the sample is always complete, but its
  // projectId may then differ from the one asked for.
  const project = projectOf(projectId) ?? projects[0]
  const { worker, constructionManager: leader, supervisor } = people
  return {
    isCancel: '0',
    createUser: worker.id,
    projectId: project.id,
    projectName: project.name,
    pmsCode: project.projectCode,
    stationCode: project.stationCode,
    cityId: project.cityName,
    cityName: project.cityNameStr,
    areaId: project.areaName,
    areaName: project.areaNameStr,
    address: project.address,
    workDateTime: inDays(1).slice(0, 10),
    workTimes: '["08:00","18:00"]',
    isForestGrassland: '1',
    firePeriod: '1',
    constructionType: project.constructionType || '1',
    constructionTypeStr: textOf('construction_type', project.constructionType || '1'),
    buildType: project.buildType,
    buildTypeStr: project.buildTypeStr,
    isSimple: '1',
    workType: '3',
    buildMode: '1',
    orvexHeight: '45',
    repairType: '1',
    repairTypeStr: textOf('repair_type', '1'),
    safetyriskType: '2',
    safetyriskTypeStr: textOf('safetyrisk_type', '2'),
    repairContent: '塔桅1座，机房1间',
    isAgain: '2',
    workerCompany: companies[1].id,
    workerCompanyName: companies[1].name,
    workerManager: leader.id,
    workerManagerName: leader.name,
    telephone: leader.phone,
    supervisionMode: '1',
    auditCauseUser: supervisor.id,
    auditCauseUserName: supervisor.name,
    isSpecial: '1',
    isNeedScheme: '1',
    specificContents: '塔身第三节吊装，安装平台与爬梯；作业前检查吊具和警戒区。',
    constId: `${worker.id},${leader.id}`,
    specialId: `${specialists[0].id},${specialists[1].id}`,
    workerId: `${workers[0].id},${workers[1].id}`,
  }
}

/**
 * These numbers read the same on each line. A number without an entry, such as 6, gives no status
 * name.
 */
const commonStatusNames = {
  1: '待作业',
  2: '取消已审核',
  3: '作业流程中',
  4: '取消审核中',
  5: '已取消',
  8: '紧急作业审核中',
  11: '紧急作业待作业',
}
/**
 * The position in this list decides the code, so a text inserted in the middle shifts the codes
 * after it.
 */
const reviewStatusNames = ['现场监理审核中', '区域经理审核中', '审核已通过', '审核未通过']
/**
 * The same reviews start at 13 on js and at 14 on wh: status 14 reads 区域经理审核中 on js but 现场监理审核中 on
 * wh.
 */
const statusNames: Record<PlanLine, Record<string, string>> = {
  js: { ...commonStatusNames, ...numberedFrom(13, reviewStatusNames) },
  wh: { ...commonStatusNames, 9: '紧急作业省审核中', ...numberedFrom(14, reviewStatusNames) },
  base: commonStatusNames,
}

/**
 * Codes 12 and 13, looked up first for an urgent plan. An urgent plan with 13 reads 紧急作业未通过 even
 * on js; one with 11 finds nothing here and falls back to its line's table.
 */
const urgentStatusNames = numberedFrom(12, ['紧急作业已通过', '紧急作业未通过'])

/**
 * The codes start at 1, so the empty text in front stands for no answer.
 */
const noYes = ['', '否', '是']
/**
 * Here '1' is the affirmative, the reverse of noYes: the sample's isSpecial '1' reads 涉及 while its
 * isNeedScheme '1' reads 否.
 */
const involved = ['', '涉及', '不涉及']

/** A plan as the platform tells it: with the text of every code. */
export function tellPlan(line: PlanLine, plan: StoredPlan) {
  const status = Number(plan.status)
  // A missing or empty field counts as 0 and gives the empty text; a code past the end of the list
  // gives undefined.
  const answer = (texts: string[], field: string) => texts[Number(plan[field] ?? 0)]
  return {
    ...plan,
    status,
    statusName: (plan.isUrgent && urgentStatusNames[status]) || statusNames[line][status],
    workerManagerNameStr: plan.workerManagerName,
    workTypeStr: textOf('work_type', plan.workType),
    buildModeName: textOf('build_mode', plan.buildMode),
    simpleTypeName: textOf('simple_type', plan.simpleType),
    causeTypeName: plan.causeTypeName ?? textOf('cause_type', plan.causeType),
    supervisionModeName: answer(['', '旁站', '巡视'], 'supervisionMode'),
    auditCauseUserNameTel: everybody.find(({ id }) => id === plan.auditCauseUser)?.phone,
    isUrgentName: plan.isUrgent ? '是' : '否',
    isSimpleName: answer(noYes, 'isSimple'),
    isForestGrasslandName: answer(noYes, 'isForestGrassland'),
    firePeriodName: answer(noYes, 'firePeriod'),
    isNeedSchemeName: answer(noYes, 'isNeedScheme'),
    isCutoffName: answer(noYes, 'isCutoff'),
    isOltlibraryName: answer(noYes, 'isOltlibrary'),
    isSpecialName: answer(involved, 'isSpecial'),
    isAgainName: answer(involved, 'isAgain'),
  }
}

/**
 * Must stay a function declaration: the status tables above call it while the module loads, before
 * this line is reached.
 */
function numberedFrom(first: number, texts: string[]): Record<string, string> {
  return Object.fromEntries(texts.map((text, place) => [first + place, text]))
}

/**
 * Shifts the present moment by whole days of 86,400,000 ms, backwards for a negative count;
 * callers cut the result to ten characters where they want only the day.
 */
const inDays = (days: number): string => timeText(new Date(Date.now() + days * 86_400_000))
