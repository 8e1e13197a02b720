/*
 * Describes the construction line: its cards, its detail page and the form that a signer fills in.
 * In the form the types and the mode decide which punch list is asked for, the plan limits the
 * levels, and the place is measured for online sign-ins. askConstructionList and signerFields also
 * serve the signer's task for this line, so a change to them reaches both pages.
 */
import type { Field } from '@/blocks/forms/fields'
import type { Loaded } from '@/blocks/records'
import { needed } from '@/common/checks'
import { same } from '@/common/util'
import { openIdentityMeeting } from '@/features/identity-meetings/opening'
import { returnTo } from '@/platform/pages'
import { itemsToAnswer, itemsToRead, punchListChecks } from '../checklist'
import type { Filling, SignInLine } from '../line'
import { usePlannedLevels } from '../planned-levels'
import { requestPunchList, usePunchList, type AskList } from '../punch-list'
import { modeField, useRange, withinRange } from '../range'
import * as rows from '../rows'
import { constructionTap } from '../rules/taps'
import { isFinished, isOnline, isOpen, type SignIn } from '../sign-in'

const { city, province, only, row } = rows

const failureRows = only(rows.hasFailed(province), [
  row('不合格类型', 'proAuditTypeName'),
  row('不合格原因', 'proAuditTypeCauseName', ({ proAuditType }) => proAuditType),
])

export const construction: SignInLine = {
  api: 'js/scene/signin/',
  pages: 'pages/apps/jsgl/',
  list: {
    title: '(建设)现场作业打卡',
    path: 'appQuickList',
    placeholder: '请输入项目名称或作业日期搜索',
    backTo: 'pages/apps/home',
    lines: ({ createUserName, createTime }) => [
      ['打卡人：', createUserName],
      ['填报日期：', createTime],
    ],
    tap: constructionTap,
    offers: (signIn, { userId }) =>
      same(signIn.status, 1) && same(signIn.createUser, userId) && same(signIn.faceResults, 3)
        ? [{ text: '施工人员身份人工认证', open: () => openIdentityMeeting(signIn) }]
        : [],
  },
  detail: {
    title: '核查记录提交(建设)',
    fields: [
      ...rows.siteRows,
      ...rows.typeRows,
      ...rows.levelRows,
      rows.modeRow,
      rows.contentRow,
      rows.legends.construction,
      itemsToRead,
      ...rows.reviewRows(),
      ...only(isFinished, [
        ...rows.auditRows(city, { signature: rows.signatureOf(city) }),
        ...rows.auditRows(province, { reasons: failureRows, signature: rows.signatureOf(province) }),
      ]),
    ],
  },
  form: { title: '(建设)核查记录提交', use: useForm },
}

/**
 * Values that are null or undefined go out as empty strings, and an answer that is no array
 * becomes undefined, which usePunchList treats as a failed list.
 */
export const askConstructionList: AskList = ({
  workType,
  constructionType,
  buildType,
  workItem,
  workItemType,
  workMode,
}) =>
  requestPunchList('system/punchlist/jsqdlist', {
    punchType: '1',
    workjobType: workType,
    constructionType,
    buildType,
    workItem,
    workItemType,
    workMode,
  })

/** What the signer is asked, on site and again in the task. */
export const signerFields = (
  levels: Field<SignIn>[],
  changeMode: (signIn: SignIn) => unknown,
  listNotice: Field<SignIn>,
): Field<SignIn>[] => [
  ...rows.siteFields(),
  ...levels,
  modeField(changeMode),
  rows.contentField(),
  rows.legends.construction,
  listNotice,
  itemsToAnswer(),
]

/** A large project, such as a railway, has no one place. */
const hasRange = ({ constructionType }: SignIn) => !same(constructionType, 4)
const isMeasured = (signIn: SignIn) => isOpen(signIn) && isOnline(signIn) && hasRange(signIn)

function useForm(source: Loaded<SignIn>): Filling {
  const list = usePunchList(source, isOpen, askConstructionList)
  // The list has to exist first, because its renew is what the levels call when the types change:
  // it marks the old list as outdated, and nothing can be handed in until the new one is there.
  const levels = usePlannedLevels(source, list.renew)
  const range = useRange(source, { here: isOpen, measured: isMeasured })

  function changeMode(signIn: SignIn) {
    // A record that has both coordinates is not stamped again here; a coordinate of 0 counts as
    // missing.
    if (!signIn.latitude || !signIn.longitude) range.stamp()
    // Not awaited, so the new list is asked for without waiting for the measurement; the range
    // check judges the result when the form is sent.
    if (isMeasured(signIn)) void range.measure(signIn)
    return list.renew(signIn)
  }

  // For construction type 4 the range condition is true before isInside is even called, so such a
  // sign-in never depends on a measurement.
  return {
    fields: signerFields(levels.fields, changeMode, list.notice),
    checks: [
      ...levels.checks,
      needed('workMode', '请选择打卡方式'),
      ...punchListChecks(),
      withinRange((signIn) => !hasRange(signIn) || range.isInside(signIn), range.measureAgain),
    ],
    texts: (signIn) =>
      isOnline(signIn)
        ? { sent: '操作成功', unsent: '操作失败！', busy: '数据正在提交，请勿重复提交！' }
        : { sent: '上传成功', unsent: '添加失败！', busy: '数据正在提交，请勿重复提交！请稍后...' },
    goOn: () => returnTo('pages/apps/jsgl/signin_in_list'),
  }
}
