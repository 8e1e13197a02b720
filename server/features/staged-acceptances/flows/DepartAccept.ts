/*
 * Splits the acceptance of a sub-part between two people: `chief` invites, then superScene fills
 * in the form. Entering the form creates a meeting through callMeeting('7'), which also notes the
 * acceptance's id on that meeting.
 */
import { namesOf } from '../../../blocks/meetings/meetings'
import { people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'
import { callMeeting } from '../meetings'

/**
 * The second seed starts at the form, so it needs superScene and joinUsers but no chief.
 */
export default flow({
  key: 'DepartAccept',
  name: '分部验收',
  category: 'flow_19',
  categoryName: '分部验收',
  steps: {
    invite: { name: '选择参会人员', status: 1, who: 'chief', next: { ok: 'form' } },
    form: { name: '现场监理填写表单', status: 2, who: 'superScene', entered: callMeeting('7') },
  },
  detail: 'blade-desk/process/departaccept/detail',
  // Only ids are stored here; the names are worked out from them at each telling.
  present: ({ joinUsers = '' }) => ({ joinUsersName: namesOf(joinUsers) }),
  seeds: [
    {
      by: people.projectManager,
      project: 10,
      record: {
        checkType: '1',
        checkTypeStr: '基础分部',
        chief: people.chiefSupervisor.id,
        superScene: people.supervisor.id,
      },
    },
    {
      by: people.projectManager,
      project: 5,
      step: 'form',
      record: {
        checkType: '2',
        checkTypeStr: '机房分部',
        superScene: people.supervisor.id,
        joinUsers: people.areaManager.id,
      },
    },
  ],
})
