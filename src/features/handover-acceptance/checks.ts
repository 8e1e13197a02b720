import { intact } from '@/blocks/forms/checklist'
import { check, eachRow, needed, type Check } from '@/common/checks'
import { same } from '@/common/util'
import { problemChecks } from '@/features/acceptances/problems'
import { wordsOf, type Handover, type HandoverItem } from './handover'

type Checks = Check<Handover>[]

/** Every item has a verdict; where `unproven` ends a message, one that failed has a photo and a description too. */
const itemChecks = (unproven?: string): Checks => [
  intact(({ checklist }) => checklist),
  eachRow<Handover, HandoverItem>(
    ({ checklist }) => checklist.items,
    (asked, number) => {
      const [category, resource, subject] = wordsOf(asked)
      const item = `${number}.${category}的${resource}(${subject})`
      const needsProof = () => unproven && asked.hideRadio === '不合格'
      return [
        needed('hideRadio', `请选择${item}检查项结果`),
        needed('checkPhoto', `请上传${item}${unproven}`, needsProof),
        needed('checkPhotoRemark', `请上传${item}${unproven}`, needsProof),
      ]
    },
  ),
]

const concluded = needed<Handover>('mainAcceptResult', '请选择验收结论')
const passed = (text: string): Checks => [
  concluded,
  check(({ mainAcceptResult }) => !same(mainAcceptResult, 2), text, { at: 'mainAcceptResult' }),
]
const evidence: Checks = [
  needed('sitePhotos', '请上传验收过程照片！'),
  needed('siteVideos', '请上传验收过程视频！'),
]
const problems = problemChecks('请选择是否还有问题', '验收中存在问题，请至少填写一条对应问题列表详情')

export const roomChecks: Checks = [...itemChecks(), concluded]

export const closeChecks: Checks = [
  ...passed('当前验收结论不通过，或者未填写，请进入会议通过验收结论'),
  ...itemChecks('检查不合格，请补传相关照片及描述资料'),
  ...evidence,
  ...problems,
]

export const onSiteChecks: Checks = [
  ...itemChecks('检查项的不合格检查照片及描述'),
  ...evidence,
  ...passed('验收结论不通过，不能提交验收资料！'),
  ...problems,
]
