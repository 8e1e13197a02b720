/*
 * Describes the notice of a side-station plan: the builder enters the route, then the supervisor
 * confirms the time. The seeds show it at the first step, at the second and finished.
 */
import { people } from '../../../blocks/persons/people'
import { timeText } from '../../../machinery/time'
import { flow } from '../../../machinery/workflow'
import { withProject } from '../reports'

const by = people.chiefSupervisor
/**
 * The builder and supervision ids here decide who gets each step.
 */
const notice = { builder: people.worker.id, supervision: people.supervisor.id, workContent: '塔基混凝土浇筑' }
const way = {
  route: '沿省道向北至K12+300处右转进入村道，过石桥后约800米，站址在路东侧。',
  supervisionTel: '13800138014',
}
/**
 * Worked out once when the module loads and cut to the day.
 */
const inThreeDays = timeText(new Date(Date.now() + 3 * 86_400_000)).slice(0, 10)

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
  present: withProject,
  seeds: [
    { by, project: 0, record: notice },
    {
      by,
      project: 5,
      step: 'supervisor',
      record: { ...notice, ...way, workContent: '塔身吊装', palnTime: inThreeDays },
    },
    { by, project: 6, finished: true, record: { ...notice, ...way, palnTime: '2026-04-21' } },
  ],
})
