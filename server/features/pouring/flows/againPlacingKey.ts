/*
 * Describes the approval of a second pouring: two reviews in a row, either of which can send it
 * back to its creator, whose resubmission starts again at the first review.
 */
import { flow } from '../../../machinery/workflow'

export default flow({
  key: 'againPlacingKey',
  name: '二次浇筑审核',
  category: 'flow_41',
  categoryName: '二次浇筑',
  steps: {
    builder: {
      name: '施工项目经理审核',
      status: 2,
      who: 'sgProjectManager',
      next: { ok: 'operator', unOk: 'correct' },
    },
    operator: { name: '澜岫项目经理审核', status: 3, who: 'orvexProjectManager', next: { unOk: 'correct' } },
    correct: { name: '重新提交资料', status: 4, who: 'createUser', next: { ok: 'builder' } },
  },
  detail: 'again/whagainplacing/detail',
  // This status opens the record to later updates by its filler in paths.ts.
  end: (pouring) => {
    pouring.status = '10'
  },
  seeds: [],
})
