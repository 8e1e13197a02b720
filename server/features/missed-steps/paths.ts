import { refuse, type Platform } from '../../machinery/platform'
import { workflow } from '../../machinery/workflow'

/** An application stays on the record of its task, which stays open; it is decided on a desk computer. */
export default function missedSteps(platform: Platform): void {
  for (const report of ['standreport', 'surveyreport']) {
    platform.on('POST', `blade-desk/process/${report}/submit`, ({ userId, body }) => {
      const { id, taskId, missReason, missImg } = body as Record<string, string>
      const tasks = workflow(platform).open(userId)
      const task = tasks.find((open) => open.id === taskId && open.process.record.id === id)
      if (!task) return refuse('任务不存在或已处理')
      if (!missReason) return refuse('错过原因不能为空')
      Object.assign(task.process.record, { missReason, missImg, passStatus: '', nopassReason: '' })
      return true
    })
  }
}
