/*
 * Serves the list, detail and saving of second pourings, and links each record to its approval
 * flow. Both kinds of submission and the later update go through save, which checks the filler and
 * the status before it changes anything. handIn then starts a flow or answers the task of a
 * returned one. The store and the flow share the same record object, so a status set by the flow
 * shows here at once.
 */
import { people } from '../../blocks/persons/people'
import { projects } from '../../blocks/projects/projects'
import { pageOf, refuse, type Ask, type Platform } from '../../machinery/platform'
import { timeText } from '../../machinery/time'
import { workflow, type Fields } from '../../machinery/workflow'
import { awaitPouring, photoGroups, pouringsOf, videos, type Pouring } from './pourings'

const path = 'again/whagainplacing'
const statusNames: Record<string, string> = {
  0: '待填报',
  1: '已暂存',
  2: '施工项目经理审核中',
  3: '澜岫项目经理审核中',
  4: '审核不通过',
  10: '审核通过',
}

const tell = (pouring: Pouring) => ({
  ...pouring,
  status: Number(pouring.status),
  statusStr: statusNames[pouring.status!],
})

/** A pouring is saved as often as its filler wants, handed in, and completed after its approval. */
export default function pourings(platform: Platform): void {
  const running = workflow(platform)
  const all = pouringsOf(platform)
  const pouringOf = (id?: string) => all.find((one) => one.id === id) ?? refuse('二次浇筑记录不存在')

  // Copies only the videos, photo groups and remark, so a body can't change the status or the
  // owner. A name that the body lacks becomes undefined, so the whole form has to be sent each
  // time.
  function save({ userId, body }: Ask, statuses: string[]): Pouring {
    const sent = body as Fields
    const pouring = pouringOf(sent.id)
    if (pouring.createUser !== userId) refuse('只有填报人可以修改')
    if (!statuses.includes(pouring.status!)) refuse('当前状态不能修改')
    for (const name of [...videos, ...photoGroups, 'remark']) pouring[name] = sent[name]
    return pouring
  }

  function handIn(record: Pouring, step?: string) {
    const by = record.createUser!
    // Finds the filler's open task by object identity, not by id; a copy of the record would never
    // match and would start a second flow.
    const returned = running.open(by).find(({ process }) => process.record === record)
    record.sgForemanSubmitTime = timeText()
    if (!returned) running.start('againPlacingKey', { by, project: record.projectId!, record, step })
    else running.complete(by, { taskId: returned.id, processInstanceId: returned.process.id, flag: 'ok' })
  }

  platform.on('GET', `${path}/list`, ({ fields }) =>
    pageOf(all.filter(({ projectName }) => projectName?.includes(fields.projectName)).map(tell), fields),
  )
  platform.on('GET', `${path}/detail`, ({ fields }) => tell(pouringOf(fields.id)))
  platform.on('POST', `${path}/temp_submit`, (ask) => {
    const pouring = save(ask, ['0', '1', '4'])
    // Only an untouched record becomes a draft; a rejected one keeps '4' when it is saved.
    if (pouring.status === '0') pouring.status = '1'
  })
  platform.on('POST', `${path}/submit`, (ask) => handIn(save(ask, ['0', '1', '4'])))
  // An approved record can still be amended, without a new approval.
  platform.on('POST', `${path}/update`, (ask) => void save(ask, ['10']))

  // Fills the object that awaitPouring has already put in the store, so that handIn gets that very
  // record. Eight of the nine photo groups get a picture, and rest comes last to override.
  const documented = (place: number, rest: Fields = {}) =>
    Object.assign(
      awaitPouring(platform, { projectId: projects[place].id, createUser: people.worker.id }),
      Object.fromEntries(videos.map((name) => [name, 'media/sample.mp4'])),
      Object.fromEntries(
        photoGroups.slice(0, 8).map((name, number) => [name, `sample-picture?number=${number}`]),
      ),
      { remark: 'C60灌浆料一次浇筑完成，已覆膜养护。', ...rest },
    )
  const sgIdea = '工序齐全，同意。'
  documented(19, {
    status: '10',
    sgForemanSubmitTime: timeText(),
    sgIdea,
    orvexIdea: '同意，拆膜后补传照片。',
  })
  // Starts at the second review, so the first reviewer's comment is already in the record.
  handIn(documented(8, { sgIdea }), 'operator')
  handIn(documented(3))
}
