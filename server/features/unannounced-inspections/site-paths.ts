import { projects } from '../../blocks/projects/projects'
import { otherInboxCards } from '../../blocks/workflow/paths'
import { pageOf, refuse, type Ask, type Platform } from '../../machinery/platform'
import { checkOf, inspected, inspector, itemsSent, matches } from './inspection'

/**
 * `turnOf` compares records with these values, and submitting copies `checked` into the record.
 * Status is a number here, while remote checks keep it as text.
 */
const unchecked = { status: 1, statusName: '未检查', approvedName: '' }
const checked = { status: 2, statusName: '已检查', approvedName: '待认可' }

/** Five sites that wait for the inspector, and three whose results wait for the inspected party. */
export const siteChecks = (platform: Platform) =>
  projects.slice(0, 8).map((project, index) => ({
    id: platform.newId(),
    projectId: project.id,
    projectName: project.name,
    projectCode: project.projectCode,
    buildTypeName: project.buildTypeStr,
    constructionTypeName: project.constructionTypeStr,
    buildSceneName: index % 2 ? '城区' : '农村',
    createTime: `2026-04-2${8 - index} 09:00:00`,
    ...checkOf(project, index >= 5),
    ...(index >= 5 ? checked : unchecked),
  }))

type SiteCheck = ReturnType<typeof siteChecks>[number]

/** Whose turn it is; nobody's once the result has been answered. */
const turnOf = ({ status, approvedName }: SiteCheck) =>
  status === unchecked.status ? inspector.id : approvedName === checked.approvedName && inspected.id

/** Checks on site, from the inspector's verdicts to their acceptance or an appeal. */
export default function flightSites(platform: Platform): void {
  const api = 'flight/flightsitesingle/'
  // `siteChecks` runs once for each platform and the same array comes back afterwards, so changes
  // to a record last.
  const sites = platform.state(siteChecks)
  const find = (id: string) => sites.find((site) => site.id === id) ?? refuse('检查记录不存在')
  const waitingFor = (userId: string) => sites.filter((site) => turnOf(site) === userId)

  // The order decides which refusal is told: no such record, then the wrong person, then a step
  // that is already done. When the inspector submits twice, the second call finds the turn with
  // the inspected party and ends in the last one.
  function atStep({ body, userId }: Ask, person: { id: string }): SiteCheck {
    const site = find((body as SiteCheck).id)
    if (userId !== person.id) refuse('您不是该环节的处理人')
    return turnOf(site) === userId ? site : refuse('该记录已处理，请勿重复提交')
  }

  // The query's status is text and must become a number to match. Without one it turns into NaN,
  // which equals nothing, and the list is empty.
  platform.on('GET', `${api}list`, ({ fields }) =>
    pageOf(
      sites.filter((site) => site.status === Number(fields.status) && matches(site, fields.keywords)),
      fields,
    ),
  )

  platform.on('GET', `${api}detail`, ({ fields }) => find(fields.id))

  platform.on('POST', `${api}submitCheck`, (ask) => {
    // `atStep` is evaluated before anything is assigned, so a refused request leaves the record
    // unchanged. Afterwards the turn is with the inspected party.
    Object.assign(atStep(ask, inspector), checked, { checkResultJson: itemsSent(ask.body) })
    return true
  })

  // Accepting and appealing both replace 待认可, so `turnOf` names nobody and a second answer of
  // either kind is refused.
  platform.on('POST', `${api}confirmrs`, (ask) => {
    atStep(ask, inspected).approvedName = '已认可'
  })

  platform.on('POST', `${api}explainSubmit`, (ask) => {
    Object.assign(atStep(ask, inspected), { approvedName: '申述中', checkResultJson: itemsSent(ask.body) })
  })

  // Fields after the spread win, so `taskName` tells the step instead of the inspection's name.
  // The serial number takes the last eight digits of the id: 1700000000000007919 gives FJ00007919.
  platform.on('GET', 'blade-workflow/process/todoList', ({ userId, fields }) => {
    const todos = waitingFor(userId).map((site) => ({
      ...site,
      processDefinitionName: '飞行检查单站流程',
      processDefinitionKey: 'flightSiteSingle',
      serialNumber: `FJ${site.id.slice(-8)}`,
      taskName: site.status === unchecked.status ? '单站检查' : '认可结果',
      startUsername: site.flightTaskVO.remoteAuditLeaderName,
    }))
    return pageOf(todos, fields)
  })

  // The function looks at the records anew on each call, so the card goes once nothing waits for
  // the user.
  platform
    .state(otherInboxCards)
    .push((userId) => (waitingFor(userId).length ? [{ name: '飞行检查', fType: 'Y' }] : []))
}
