import { people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'

export default flow({
  key: 'StandApply',
  name: '旁站计划通知',
  category: 'flow_13',
  categoryName: '旁站计划通知',
  steps: {
    builder: { name: '施工单位填写到站路线', status: 1, who: 'builder', next: { ok: 'supervisor' } },
    supervisor: { name: '现场监理确认旁站时间', status: 2, who: 'supervision' },
  },
  detail: 'blade-desk/process/standapply/detail',
  seeds: [
    {
      by: people.chiefSupervisor,
      project: 0,
      record: { builder: people.worker.id, supervision: people.supervisor.id },
    },
    {
      by: people.chiefSupervisor,
      project: 5,
      step: 'supervisor',
      record: { supervision: people.supervisor.id },
    },
  ],
})
