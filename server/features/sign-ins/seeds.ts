/*
 * Fills a platform with plans and their sign-ins, spread over the last five days and over the
 * steps of review and audit. work files a plan and lets beginWork make the pair of sign-ins;
 * waitAt then fills one of them in and starts a process at the wanted step. Sign-ins that never
 * reach waitAt stay unsigned, so their day decides whether they wait or have timed out.
 */
import { workers } from '../../blocks/persons/directory'
import { people } from '../../blocks/persons/people'
import { projects } from '../../blocks/projects/projects'
import type { Platform } from '../../machinery/platform'
import { timeText } from '../../machinery/time'
import { workflow, type Fields } from '../../machinery/workflow'
import { plansOf, samplePlan, type PlanLine } from '../plans/plans'
import { constructionItems, maintenanceItems } from './punch-lists'
import { beginWork, type Signin } from './signins'

const { worker, constructionManager, safetySpecialist } = people

/** Once for a platform, whoever needs them first. */
export default function seedSignins(platform: Platform): void {
  platform.state(seed)
}

/** The work of the last days at every step of its way, and today's on each line, which waits for its crew. */
function seed(platform: Platform): void {
  // Files a sample plan dated `daysAgo` days back and returns its entry and exit, in that order.
  // `rest` comes last and so overrides the sample's values.
  function work(line: PlanLine, place: number, daysAgo: number, rest: Fields = {}): Signin[] {
    const createTime = timeText(new Date(Date.now() - daysAgo * 86_400_000))
    const workDateTime = createTime.slice(0, 10)
    const plan = {
      ...samplePlan(projects[place].id),
      id: platform.newId(),
      workDateTime,
      createTime,
      ...rest,
    }
    // The plan must be filed before beginWork, which looks for its line among the filed plans.
    // Unfiled and without a process, a base plan would be taken for js.
    plansOf(platform, line).push(plan)
    // beginWork stamps the present time, so the pair is set back to its plan's day here.
    return beginWork(platform, plan).map((signin) => Object.assign(signin, { createTime }))
  }

  // Makes a record look handed in and starts its process at `step`, as if the earlier steps had
  // been passed.
  function waitAt(key: string, step: string, record: Signin, rest: Fields = {}) {
    // `rest` is assigned last, so it wins over what filledIn gives. consManUser has to be there
    // because the manager step finds its person by it.
    Object.assign(record, filledIn(record), { consManUser: constructionManager.id }, rest)
    // collectTime exists only after the assignment above; the process is dated by it, not by now.
    const at = new Date(record.collectTime!)
    workflow(platform).start(key, { by: worker.id, project: record.projectId!, record, step, at })
  }

  // Nobody signed these five days ago, so statusOf tells both as 2, timed out.
  work('js', 1, 5)
  const [firstIn, firstOut] = work('js', 10, 3)
  // Starting at the province step skips the city's, so the city's findings are supplied by hand.
  waitAt('DailyWorkAudit', 'province', firstIn, { ...reviewed(firstIn), ...cityAudited(firstIn) })
  // Overrides the workMode '1' of filledIn, so one sign-in is told as "离线".
  waitAt('DailyWorkAudit', 'city', firstOut, { ...reviewed(firstOut), workMode: '2' })
  const [lastIn, lastOut] = work('js', 5, 1)
  waitAt('DailyOpention', 'manager', lastIn)
  waitAt('DailyOpention', 'signIn', lastOut)

  const [repairIn, repairOut] = work('wh', 9, 2)
  waitAt('WhDailyWorkAudit', 'city', repairIn, reviewed(repairIn))
  waitAt('WhDailyOpention', 'manager', repairOut)

  // Who has no camera gets past the gate with a crew that has shown its faces.
  for (const signin of work('js', 6, 0)) signin.faceResults = '1'
  // Two faces are enough to get to know the gate.
  work('js', 0, 0, { constId: worker.id, isSpecial: '2', specialId: '', workerId: workers[0].id })
  // isAgain '1' on wh makes beginWork call awaitPouring, and the exit is refused until that
  // pouring is handed in.
  work('wh', 4, 0, { isAgain: '1', safetyriskType: '', safetyriskTypeStr: '' })
  work('base', 2, 0)
}

/**
 * Works out what the crew would have sent: types, checklist, time and place. An entry gets its
 * list in `path` at 08:12:40, an exit in `pathTwo` at 17:35:06.
 */
function filledIn(signin: Signin): Fields {
  const { line, workType, workDateTime } = signin
  const { address, latitude, longitude } = projects.find(({ id }) => id === signin.projectId)!
  const collectTime = `${workDateTime} ${workType === '1' ? '08:12:40' : '17:35:06'}`
  const types = line === 'js' ? { workItem: '2', workItemType: '1', workMode: '1' } : {}
  // The checklist builders read other names than a sign-in carries: workType is passed as
  // workjobType, and safetyriskType as typeLevel.
  const query = { ...signin, ...types, workjobType: workType, typeLevel: signin.safetyriskType }
  const filmed = { hideRadio: '合格', url: 'media/sample.mp4', uploadTime: collectTime }
  // Only items with imgIcon '1' must be filmed, so the rest stay blank.
  const items = (line === 'js' ? constructionItems : maintenanceItems)(query).map((item) =>
    item.imgIcon === '1' ? { ...item, ...filmed } : item,
  )
  const own =
    workType === '1'
      ? { path: JSON.stringify(items), workContent: '塔身第三节吊装，安装平台与爬梯。' }
      : { pathTwo: JSON.stringify(items) }
  return { ...types, ...own, collectTime, address, latitude, longitude }
}

/**
 * An audit starts after review's end has set status 5. Records seeded straight into an audit need
 * that status and the manager's findings from here.
 */
const reviewed = ({ workDateTime }: Signin) => ({
  status: '5',
  sgxmjlAuditContent: '视频齐全，措施到位。',
  sgxmjlAuditTime: `${workDateTime} 18:20:11`,
})

/**
 * Uses the same field names as cityAudit.signed, so a seeded audit reads like one signed on the
 * way.
 */
const cityAudited = ({ workDateTime }: Signin) => ({
  isCityexamine: '0',
  cityExamine: '抽查合格。',
  cityexamineAuditName: safetySpecialist.name,
  cityexamineAuditTime: `${workDateTime} 19:02:45`,
})
