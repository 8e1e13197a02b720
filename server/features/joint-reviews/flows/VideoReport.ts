/*
 * Defines the step in which a reviewer confirms the result of a remote review. An `ok` ends the
 * matter; any other flag starts `VideoReport2` for the builder, whose reply opens this process
 * anew.
 */
import { nameOf, people } from '../../../blocks/persons/people'
import { flow, workflow } from '../../../machinery/workflow'

export default flow({
  key: 'VideoReport',
  name: '远程视频检查',
  category: 'flow_15',
  categoryName: '远程会审',
  steps: {
    decide: { name: '会审结果确认', status: 1, who: 'reviewer' },
  },
  detail: 'blade-desk/process/videoreport/detail',
  present: ({ projectName }) => ({ name: projectName }),
  // What is refused goes to the builders, and their reply comes back here.
  end({ projectId = '', reviewer = '', checkType, checkTypeStr, reformRemark, path }, platform, _, flag) {
    if (flag === 'ok') return
    const verdict = {
      id: platform.newId(),
      checkTypeStr,
      userName: nameOf(reviewer),
      result: 0,
      resultStr: '不通过',
    }
    // The list holds this one refusal alone, so a later round doesn't carry the earlier ones
    // along.
    const list = [{ ...verdict, reformRemark, path }]
    const record = { checkType, checkTypeStr, reviewer, builder: people.constructionManager.id, list }
    // The reviewer goes into the record as well, so that the reply can find its way back.
    workflow(platform).start('VideoReport2', { by: reviewer, project: projectId, record })
  },
  seeds: [
    {
      by: people.projectManager,
      project: 1,
      record: { checkType: '2', checkTypeStr: '远程会审', reviewer: people.areaManager.id },
    },
  ],
})
