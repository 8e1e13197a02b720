import { meetingsOf } from '../../blocks/meetings/meetings'
import { specialists, workers } from '../../blocks/persons/directory'
import { everybody } from '../../blocks/persons/people'
import { refuse, type Ask, type Platform } from '../../machinery/platform'
import { workflow, type Fields } from '../../machinery/workflow'
import { plansOf, samplePlan } from '../plans/plans'
import { signinsOf } from '../sign-ins/signins'

/** A picture without any detail, as of a covered lens, shrinks to fewer letters than this. */
const blank = 5000

/** The people on a plan, none of them verified. */
function crewOf({ constId, specialId, workerId }: Fields) {
  const named = (
    ids = '',
    register: { id: string; name: string; card: string; roleName?: string }[],
    role = '',
  ) =>
    register
      .filter(({ id }) => ids.split(',').includes(id))
      .map(({ id, name, card, roleName = role }) => ({ uname: name, card, ucard: id, roleName, Aistatus: 0 }))
  return [
    ...named(constId, everybody),
    ...named(specialId, specialists, '特种作业人员'),
    ...named(workerId, workers, '普通作业人员'),
  ]
}

export const signInOf = (platform: Platform, id?: string): Fields =>
  signinsOf(platform).find((signIn) => signIn.id === id) ??
  workflow(platform).processOf(id ?? '')?.record ??
  refuse('打卡记录不存在')

/** No faces are compared: each picture shows the next of the crew that stands in line, or else the user. */
export default function faceChecks(platform: Platform): void {
  /** Who stands before each user's camera, by the user's id. */
  const lines = new Map<string, string[]>()

  platform.on('GET', 'js/scene/signin/checkAiUserList', ({ userId, fields }) => {
    const planId = fields.dailyWorkId ?? signInOf(platform, fields.singinId).dailyWorkId
    const plan = plansOf(platform, 'js').find(({ id }) => id === planId)
    const crew = crewOf(plan ?? (planId ? samplePlan('') : refuse('作业计划不存在')))
    lines.set(
      userId,
      crew.map(({ ucard }) => ucard),
    )
    return crew
  })

  for (const path of ['system/addvzface/recognitionTwo', 'js/scene/signin/signface']) {
    platform.on('POST', path, ({ userId, body }) => {
      const { base64Str = '' } = body as Fields
      if (!base64Str.startsWith('/9j/')) refuse('图片格式不正确')
      if (base64Str.length < blank) return ''
      const line = lines.get(userId) ?? []
      // Whose answer was lost on the way comes round again.
      const next = line.shift()
      if (next) line.push(next)
      return `${next ?? everybody.find(({ id }) => id === userId)?.card},93.6`
    })
  }

  function write(record: object, { userId, body }: Ask) {
    const result = Object.entries(body as object).map(([name, value]) => [name, String(value)])
    Object.assign(record, Object.fromEntries(result))
    if (Number((body as Fields).faceResults) === 1) lines.delete(userId)
    return true
  }

  platform.on('POST', 'js/scene/signin/upadteFace', (ask) =>
    write(signInOf(platform, (ask.body as Fields).id), ask),
  )

  platform.on('POST', 'orvex/videoonline/update', (ask) => {
    const meeting = meetingsOf(platform).find(({ id }) => id === (ask.body as Fields).id)
    return write(meeting ?? refuse('会议不存在'), ask)
  })
}
