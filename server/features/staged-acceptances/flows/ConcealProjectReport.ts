/*
 * Lets the site supervisor choose who takes part, then fill in the form for concealed works.
 * Entering the form step runs callMeeting('6'), which creates the meeting and puts its id on the
 * record.
 */
import { people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'
import { callMeeting } from '../meetings'

/**
 * The second seed names its participants as well as their ids, since callMeeting keeps names that
 * are already on the record.
 */
export default flow({
  key: 'ConcealProjectReport',
  name: '隐蔽工程验收',
  category: 'flow_18',
  categoryName: '隐蔽工程验收',
  steps: {
    invite: { name: '现场监理选择参会人员', status: 1, who: 'superScene', next: { '': 'form' } },
    form: { name: '现场监理填写表单', status: 2, who: 'superScene', entered: callMeeting('6') },
  },
  detail: 'orvex/concealprojectreport/detail',
  seeds: [
    { by: people.chiefSupervisor, project: 5, record: { superScene: people.supervisor.id } },
    {
      by: people.chiefSupervisor,
      project: 10,
      step: 'form',
      record: {
        superScene: people.supervisor.id,
        joinUsers: people.areaManager.id,
        joinUsersName: people.areaManager.name,
      },
    },
  ],
})
