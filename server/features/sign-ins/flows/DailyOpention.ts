/*
 * Puts js sign-ins through the shared review, whose end starts DailyWorkAudit on the same record.
 */
import { flow } from '../../../machinery/workflow'
import { review } from '../review'

export default flow({
  key: 'DailyOpention',
  name: '现场作业打卡(建设)',
  category: 'flow_37',
  categoryName: '建设现场打卡',
  detail: 'js/scene/signin/detail',
  ...review('DailyWorkAudit'),
})
