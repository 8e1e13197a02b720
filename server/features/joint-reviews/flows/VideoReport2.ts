/*
 * Defines the builder's reply to a refused remote check. When it ends, a new `VideoReport` goes to
 * the reviewer on the record, so the two processes alternate until the reviewer agrees.
 */
import { seededPicture } from '../../../blocks/media/pictures'
import { people } from '../../../blocks/persons/people'
import { flow, workflow } from '../../../machinery/workflow'

const checkTypeStr = '远程查勘'
const passed = { id: '1', checkTypeStr, userName: people.supervisor.name, result: 1, resultStr: '通过' }
const failed = {
  id: '2',
  checkTypeStr,
  userName: people.designer.name,
  result: 0,
  resultStr: '不通过',
  reformRemark: '塔位距离高压线过近，请重新放线',
  path: seededPicture(2),
}

export default flow({
  key: 'VideoReport2',
  name: '远程检查整改',
  category: 'flow_16',
  categoryName: '远程检查整改',
  steps: {
    reply: { name: '施工单位整改回复', status: 1, who: 'builder' },
  },
  detail: 'blade-desk/process/videoreport2/detail',
  present: ({ projectId, projectName }) => ({ project: { projectId, name: projectName } }),
  end({ projectId = '', builder = '', reviewer, checkType, checkTypeStr }, platform) {
    const record = { checkType, checkTypeStr, reviewer }
    // The seed has no `reviewer`, so its reply ends there and starts nothing. Otherwise the
    // builder is the one who starts the next round.
    if (reviewer) workflow(platform).start('VideoReport', { by: builder, project: projectId, record })
  },
  seeds: [
    {
      by: people.areaManager,
      project: 10,
      record: { checkTypeStr, builder: people.constructionManager.id, list: [passed, failed] },
    },
  ],
})
