/*
 * Describes an approval with a single decision: whoever stands in `auditCauseUser` agrees or
 * returns the work, and either way a reading step ends the process. There is no `end`, so nothing
 * follows.
 */
import { people } from '../people'
import { flow } from '../workflow'

export default flow({
  key: 'EmergencyDailyWork',
  name: '紧急作业审核(建设)',
  category: 'flow_35',
  categoryName: '建设紧急作业',
  steps: {
    review: {
      name: '紧急作业审核',
      status: 8,
      who: 'auditCauseUser',
      next: { ok: 'approved', '': 'returned' },
    },
    approved: { name: '收阅审核结果', status: 12, who: 'createUser' },
    returned: { name: '收阅退回意见', status: 13, who: 'constructUser' },
  },
  detail: 'orvex/js/dailywork/detail',
  seeds: [{ by: people.worker, project: 6, record: { auditCauseUser: people.areaManager.id } }],
})
