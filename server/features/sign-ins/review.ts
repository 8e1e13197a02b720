import { workflow, type Flow } from '../../machinery/workflow'

/** The review of a sign-in, on both lines; when it has passed, the audit of this kind begins. */
export const review = (audit: string): Pick<Flow, 'steps' | 'end' | 'seeds'> => ({
  steps: {
    signIn: { name: '现场人员打卡', status: 3, who: 'videoStartUser', next: { ok: 'manager' } },
    manager: {
      name: '施工项目经理审核',
      status: 4,
      who: 'consManUser',
      signed: { time: 'sgxmjlAuditTime' },
      next: { '': 'signIn' },
    },
  },
  end(record, platform) {
    record.status = '5'
    workflow(platform).start(audit, { by: record.dailySgxmjl!, project: record.projectId!, record })
  },
  seeds: [],
})

export const cityAudit = {
  name: '地市安全主管审核',
  who: 'cityAuditUser',
  signed: { time: 'cityexamineAuditTime', name: 'cityexamineAuditName' },
}

export const provinceAudit = {
  name: '省质检中心人员审核',
  who: 'proAuditUser',
  signed: { time: 'proexamineAuditTime', name: 'proexamineAuditName' },
}
