/*
 * Puts wh sign-ins through the shared review, whose end starts WhDailyWorkAudit on the same
 * record.
 */
import { flow } from '../../../machinery/workflow'
import { review } from '../review'

export default flow({
  key: 'WhDailyOpention',
  name: '现场作业打卡(维护)',
  category: 'flow_38',
  categoryName: '维护现场打卡',
  detail: 'wh/scene/signin/detail',
  ...review('WhDailyWorkAudit'),
})
