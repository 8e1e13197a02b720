/*
 * Describes the maintenance line: its cards, its detail page and the form for an open sign-in.
 * Work type, repair type and risk level decide which punch list is asked for, and changing the
 * level renews it. Items marked as hidden stay out of sight only on entry; otherwise they are
 * drawn and checked like the others.
 */
import { maintenanceTexts, useStamp } from '@/blocks/position/stamp'
import type { Loaded } from '@/blocks/records'
import { needed } from '@/common/checks'
import { same } from '@/common/util'
import { askUser } from '@/platform/dialogs'
import { auditOffers, maintenanceKeys } from '../audit-offers'
import { isShown, itemsToAnswer, itemsToRead, punchListChecks, type Shows } from '../checklist'
import type { Filling, SignInLine } from '../line'
import { requestPunchList, usePunchList, type AskList } from '../punch-list'
import * as rows from '../rows'
import { maintenanceTap } from '../rules/taps'
import { isEntry, isOpen, type SignIn } from '../sign-in'
import { riskLevelField } from '../type-fields'

const title = '核查记录提交(维护)'

export const maintenance: SignInLine = {
  api: 'wh/scene/signin/',
  pages: 'pages/apps/whgz/',
  list: {
    title: '现场作业打卡(维护)',
    path: 'appQuickList',
    placeholder: '请输入项目名称搜索',
    backTo: 'pages/apps/home',
    lines: ({ isAgain, createTime, createUserName }) => [
      ['是否完成二次浇筑：', isAgain],
      ['填报日期：', createTime],
      ['打卡人：', createUserName],
    ],
    tap: maintenanceTap,
    offers: auditOffers(maintenanceKeys, [rows.province, 'pages/apps/whgz/signin_check_pro']),
    tellsCityAudit: true,
  },
  detail: {
    title,
    fields: [
      ...rows.siteRows,
      ...rows.typeRows,
      ...rows.repairRows,
      rows.contentRow,
      rows.legends.maintenanceRead,
      itemsToRead,
      ...rows.reviewRows(),
      ...[rows.city, rows.province].flatMap((company) =>
        rows.auditRows(company, { signature: rows.signatureOf(company) }),
      ),
    ],
  },
  form: { title, use: useForm },
}

/** Until the signer has picked a risk level, what the record lacks is assumed. */
export const askMaintenanceList: AskList = ({ workType, repairType, safetyriskType, sheet }) => {
  // The level counts as picked once it differs from the one the record came with, so going back to
  // the stored level brings the assumptions back.
  const isPicked = !same(safetyriskType, sheet.stored.safetyriskType)
  // For a record that came without a level, a missing repair type is sent as 1 with level 2, and
  // repair type 7 is sent with level 1. Once a level is picked, a repair type that is still
  // missing goes out empty instead of as 1.
  return requestPunchList('system/punchlist/whqdlist', {
    punchType: '2',
    workjobType: workType,
    repairType: isPicked ? repairType : repairType || '1',
    typeLevel: safetyriskType || (same(repairType, 7) ? '1' : '2'),
  })
}

/** After the work this form hides nothing. */
const shows: Shows = (item, signIn) => !isEntry(signIn) || isShown(item)

function useForm(source: Loaded<SignIn>): Filling {
  const list = usePunchList(source, isOpen, askMaintenanceList)
  useStamp(source, { texts: maintenanceTexts, addressed: true, of: isOpen })
  return {
    fields: [
      ...rows.siteFields('作业类型'),
      ...rows.repairFields(riskLevelField(list.renew)),
      rows.contentField('请输入施工具体内容'),
      rows.legends.maintenance,
      list.notice,
      itemsToAnswer(shows),
    ],
    checks: [needed('safetyriskType', '请选择风险等级'), ...punchListChecks(shows)],
    // The user is asked only on entry with isAgain 1; in the other cases this is true at once and
    // the sign-in goes out without a question.
    confirm: (signIn) =>
      !isEntry(signIn) ||
      !same(signIn.isAgain, 1) ||
      askUser('当前计划涉及二次浇筑任务，请及时完成二次浇筑任务！'),
  }
}
