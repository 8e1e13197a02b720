import { people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'
import { diariesOf, writtenDay } from '../diaries'

const by = people.chiefSupervisor
const asked = { superScene: people.supervisor.id, logType: '2', supervisionDate: '2026-04-28' }

export default flow({
  key: 'flowsupervisionlog',
  name: '监理日记',
  category: 'flow_14',
  categoryName: '监理日记',
  steps: {
    write: { name: '现场监理填写日记', who: 'superScene' },
  },
  detail: 'scene/supervisionlog/detail',
  end: (diary, platform) => diariesOf(platform).unshift(diary),
  seeds: [
    { by, project: 0, record: asked },
    { by, project: 6, finished: true, record: { ...asked, ...writtenDay(0) } },
  ],
})
