import type { MediaProject } from '@/blocks/media/sources'
import { requestTaskRecord } from '@/blocks/workflow/task'
import { needed, type Check } from '@/common/checks'
import { doWithout } from '@/common/helper'
import { isRecord } from '@/common/util'
import { hideToast } from '@/platform/dialogs'

/** The report of a step that was missed, as far as the application to excuse it goes. */
export interface MissedReport {
  /** A side-station names its project in the first way, a survey in the second. */
  project?: MediaProject | null
  projectId?: string
  projectName?: string
  designUserName?: string
  missReason?: string
  missImg?: string
  /** 1 when the application has passed, 2 when it has not. */
  passStatus?: number | string
  nopassReason?: string
}

export interface MissedStep {
  title: string
  hint: string
  ask: (businessId: string) => Promise<MissedReport | null>
  checks: Check<MissedReport>[]
  /** Tells who has to be asked next, before the application goes. */
  notice?: (report: MissedReport) => string
  submitPath: string
  sentText: string
}

const reportOf = (kind: string, businessId: string) =>
  requestTaskRecord<MissedReport>(`blade-desk/process/${kind}/detail`, businessId)

/** A no is nothing to tell the user, while another path is still to be asked. */
function hushRefusal(failure: unknown): void {
  doWithout(failure)
  hideToast()
}

export const missedStation: MissedStep = {
  title: '旁站错过申请',
  hint: '请输入旁站错过原因',
  // All side-stations are excused by the foundation's paths, which may not tell the reports of the others.
  async ask(businessId) {
    const report = await reportOf('standreport', businessId).catch(hushRefusal)
    return isRecord(report) ? report : reportOf('supervisorreport', businessId)
  },
  checks: [needed('missReason', '请填写旁站错过的原因')],
  submitPath: 'blade-desk/process/standreport/submit',
  sentText: '操作成功,等待管理员审核',
}

export const missedSurvey: MissedStep = {
  title: '地勘错过申请',
  hint: '请输入地勘错过原因',
  ask: (businessId) => reportOf('surveyreport', businessId),
  checks: [needed('missReason', '请填写地勘错过的原因'), needed('missImg', '请上传佐证图片')],
  notice: ({ designUserName }) =>
    `请联系设计单位负责人(${designUserName ?? ''})登录PC端➜异常管理➜地勘错过审核对该项目的地勘错过进行审核`,
  submitPath: 'blade-desk/process/surveyreport/submit',
  sentText: '操作成功,等设计单位负责人审核',
}
