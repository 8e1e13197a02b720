/*
 * Supplies the field lists from which the pages of a handover are put together: header, reference
 * material, checklist, evidence and conclusion. `items` repeats the fields it is given under each
 * checklist entry, so `verdict`, `itemPhotos` and `itemNote` are written for a single item, the
 * rest for the whole record. Its callbacks read `checklist.items` directly, so the record has to
 * be unpacked before these fields are used.
 */
import {
  answers,
  checkItems,
  choice,
  given,
  heading,
  longText,
  own,
  photos,
  video,
  type Field,
} from '@/blocks/forms/fields'
import { putVideoOnPhone } from '@/common/helper'
import { same } from '@/common/util'
import { meetingLines } from '@/features/acceptances/fields'
import { wordsOf, type Handover, type HandoverItem } from './handover'
import type { Network } from './network'
import ReferenceField, { type ReferenceOptions } from './ReferenceField.vue'

type Fields = Field<Handover>[]

export const header = (project = '项目名称', scale = '设计规模'): Fields => [
  given(project, 'projectName'),
  given('项目编码', 'projectCode'),
  given('站址编码', 'stationCode'),
  ...meetingLines,
  given(scale, 'repairContent', { below: true }),
  given('完工验收通过时间', 'acceptOverdate'),
  given('是否需要网管验收', 'acceptRequirName'),
]

/**
 * `options` is spread last, so a key in it replaces `apart` or `network`.
 */
export const reference = (network: Network, options?: ReferenceOptions): Field<Handover> =>
  own(ReferenceField, '参考资料', undefined, { apart: true, network, ...options })

/**
 * Items of category 1 or 2 cannot be answered with 不涉及; those of other categories can.
 */
const verdicts = ({ acceptCategory }: HandoverItem) =>
  same(acceptCategory, 1) || same(acceptCategory, 2)
    ? answers('合格', '不合格')
    : answers('合格', '不合格', '不涉及')

export const verdict = choice<HandoverItem>('是否合格：', 'hideRadio', verdicts, { clearable: true })
export const itemPhotos = photos<HandoverItem>('检查照片', 'checkPhoto', { media: { removalTitle: '提示' } })
export const itemNote = longText<HandoverItem>('检查描述', 'checkPhotoRemark', {
  hint: '请输入会议内容',
  lines: 1,
})

/** The checklist, with what is asked or shown of each item. */
export const items = (...fields: Field<HandoverItem>[]): Fields => [
  heading('检查内容', { when: ({ checklist }) => checklist.items.length }),
  checkItems<Handover, HandoverItem>(({ checklist }) => checklist.items, {
    // With the words A, B and C, the third item is captioned "3.A-B" and its requirement reads
    // "(C)". A missing word is an empty string, so without B the caption is "3.A-".
    caption: (item, number) => `${number}.${wordsOf(item).slice(0, 2).join('-')}`,
    requirement: (item) => `(${wordsOf(item)[2]})`,
    fields,
  }),
]

export const siteEvidence: Fields = [
  photos('验收过程照片', 'sitePhotos', { media: { limit: Infinity, removalTitle: '提示' } }),
  video('验收过程视频', 'siteVideos', {
    media: {
      waitingText: '视频压缩中...',
      upload: (file, { collectTime, projectName, projectId, sending }) =>
        putVideoOnPhone(file, collectTime, 2, projectName, projectId, sending),
    },
  }),
]

/**
 * Each pair has the stored value first and its label second, so 通过 is kept as "2".
 */
export const conclusion = (label = '验收结论：') =>
  choice<Handover>(label, 'mainAcceptResult', answers(['1', '不通过'], ['2', '通过']), { clearable: true })
