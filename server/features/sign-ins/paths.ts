/*
 * Registers, for each of the three lines, the routes by which a crew finds and hands in its
 * sign-ins, and for wh and base one more by which an auditor signs them. The handlers work on the
 * shared records of signinsOf and change them in place. A start-process call copies the crew's
 * entries onto the record, sets its plan to status 3, then starts a review or, on base, puts the
 * sign-in straight to 5. putCityMsg can only follow after that, since it accepts no other status
 * than 5.
 */
import { people } from '../../blocks/persons/people'
import { measureDistance } from '../../blocks/position/distance-paths'
import { pageOf, refuse, type Platform } from '../../machinery/platform'
import { timeText } from '../../machinery/time'
import { workflow, type Fields } from '../../machinery/workflow'
import type { PlanLine } from '../plans/plans'
import { cityAudit, provinceAudit } from './review'
import { awaitsPouring, planOf, signinsOf, statusOf, tellSignin, type Signin } from './signins'

/** On the oldest line no task reviews a sign-in. */
const lines: Record<PlanLine, { path: string; list: string; review?: string }> = {
  js: { path: 'js/scene/signin', list: 'appQuickList', review: 'DailyOpention' },
  wh: { path: 'wh/scene/signin', list: 'appQuickList', review: 'WhDailyOpention' },
  base: { path: 'scene/signin', list: 'list' },
}

/**
 * Settled at the entry for the whole day: start-process copies these four from the entry to the
 * exit.
 */
const types = ['constructionType', 'workItem', 'workItemType', 'safetyriskType']
const entries = [
  ...types,
  'workMode',
  'workContent',
  'path',
  'pathTwo',
  'collectTime',
  'address',
  'longitude',
  'latitude',
]

/** By `checkType`. */
const audits = [
  { auditor: people.safetySpecialist, fields: ['isCityexamine', 'cityExamine'], signed: cityAudit.signed },
  { auditor: people.provinceReviewer, fields: ['isProexamine', 'proExamine'], signed: provinceAudit.signed },
]

/**
 * Writes into `record` itself. A name that `from` lacks is still written, as undefined, and so
 * replaces an earlier value.
 */
function take(record: Fields, names: string[], from: Fields): void {
  for (const name of names) record[name] = from[name]
}

/** The sign-ins of the three lines, from the list to the audits that are no tasks. */
export default function signins(platform: Platform): void {
  platform.on('POST', 'js/scene/signin/getDistance', measureDistance)

  for (const [line, { path, list, review }] of Object.entries(lines)) {
    const all = () => signinsOf(platform).filter((signin) => signin.line === line)
    const signinOf = (id?: string) => all().find((signin) => signin.id === id) ?? refuse('打卡记录不存在')

    platform.on('POST', `${path}/getCheckPermission`, ({ userId }) => {
      // Follows the order of `audits`: the city auditor gets 1 and 0, the province reviewer 0 and
      // 1, others 0 twice.
      const [hasCityPermission, hasProPermission] = audits.map(({ auditor }) => Number(auditor.id === userId))
      return { hasCityPermission, hasProPermission }
    })

    platform.on('GET', `${path}/${list}`, ({ fields }) => {
      // Name and date are searched as one text, so "2026-04" finds sign-ins by their day.
      const found = all().filter((one) =>
        `${one.projectName} ${one.workDateTime}`.includes(fields.projectName),
      )
      const rows = found.map((signin) => ({ ...tellSignin(platform, signin), isAgain: pouringText(signin) }))
      return pageOf(rows, fields)
    })

    platform.on('GET', `${path}/detail`, ({ fields }) => tellSignin(platform, signinOf(fields.id)))

    platform.on('POST', `${path}/start-process`, ({ userId, body }) => {
      const sent = body as Fields
      const signin = signinOf(sent.id)
      // beginWork stores each pair as entry, then exit, and filter keeps that order. Comparing
      // with `exit` then tells which of the two was sent.
      const [entry, exit] = all().filter(({ dailyWorkId }) => dailyWorkId === signin.dailyWorkId)
      if (signin.videoStartUser !== userId) refuse('只有打卡人本人可以打卡')
      // Asks statusOf, not the stored status: a '1' left from an earlier day counts as 2 and is
      // refused.
      if (statusOf(signin) !== 1) refuse('该记录已打卡或已超时')
      if (signin === exit && entry.status === '1') refuse('请先完成进场打卡')
      if (signin === exit && awaitsPouring(platform, signin)) refuse('二次浇筑未完成')
      take(signin, entries, sent)
      // The exit must have the types before it is handed in, because lists and details already
      // show them.
      if (signin === entry) take(exit, types, entry)
      planOf(platform, signin).status = '3'
      if (review) workflow(platform).start(review, { by: userId, project: signin.projectId!, record: signin })
      else signin.status = '5'
      return true
    })

    // On js both audits are steps of DailyWorkAudit, so it gets no putCityMsg.
    if (line === 'js') continue
    platform.on('POST', `${path}/putCityMsg`, ({ userId, body }) => {
      const sent = body as Fields
      const signin = signinOf(sent.id)
      const audit = audits[Number(sent.checkType)]
      // A checkType outside 0 and 1 finds no audit; the optional chain then yields undefined,
      // which matches no user id.
      if (audit?.auditor.id !== userId) refuse('没有审核权限')
      if (signin.status !== '5') refuse('打卡尚未完成，不能审核')
      take(signin, audit.fields, sent)
      // The keys come from the audit's `signed`: checkType 0 writes cityexamineAuditTime and
      // cityexamineAuditName.
      Object.assign(signin, { [audit.signed.time]: timeText(), [audit.signed.name]: audit.auditor.name })
    })
  }

  function pouringText(signin: Signin): string {
    const awaits = awaitsPouring(platform, signin)
    if (awaits === undefined) return '不涉及'
    return awaits ? '未完成' : '已完成'
  }
}
