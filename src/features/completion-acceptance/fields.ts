import { intact } from '@/blocks/forms/checklist'
import {
  answers,
  checkItems,
  choice,
  given,
  heading,
  own,
  photos,
  video,
  type Field,
} from '@/blocks/forms/fields'
import { check, eachRow, needed, type Check } from '@/common/checks'
import { isChosen, same } from '@/common/util'
import type { Acceptance, CheckItem, Completion, SubItem } from './acceptance'
import SubItemField from './SubItemField.vue'

type Lists = Pick<Completion, 'subItems' | 'checklist'>

export const meetingLines = [
  given<Acceptance>('会议类型', 'checkTypeName'),
  given<Acceptance>('房间号', 'roomNum'),
  given<Acceptance>('检查方式', 'checkMethodsName'),
]

export const project = given<Acceptance>('项目名称', 'projectName')

/** Who takes part and what about; the room writes its captions with the narrow colon. */
export const peopleLines = (colon: '：' | ':'): Field<Acceptance>[] => [
  given(`参会人员${colon}`, 'joinUsersName'),
  given(`会议内容${colon}`, 'remarks', { below: true }),
  given('会议意见', 'vidoeOption', { below: true, when: ({ vidoeOption }) => vidoeOption }),
]

/** Photos and videos of the site, on the page of a result. */
export const siteMedia = (ofPhotos: string, ofVideos: string): Field<Acceptance>[] => [
  photos(ofPhotos, 'sitePhotos', { media: { counted: false }, when: ({ sitePhotos }) => sitePhotos }),
  given(ofPhotos, () => '暂未上传验收照片', { when: ({ sitePhotos }) => !sitePhotos }),
  video(ofVideos, 'siteVideos', { when: ({ siteVideos }) => siteVideos }),
  given(ofVideos, () => '暂未上传验收视频', { when: ({ siteVideos }) => !siteVideos }),
]

const isTicked = ({ hideRadio }: SubItem) => same(hideRadio, 1)
const isRequired = ({ imgIcon }: CheckItem) => same(imgIcon, 1)
const itemsOf = ({ checklist }: Lists, { innerType }: SubItem) =>
  checklist.items.filter((item) => same(item.innerType, innerType))

const verdict = choice<CheckItem>('检查结果：', 'hideRadio', answers('合格', '不合格', '不涉及'), {
  clearable: true,
})

const itemsField = (subItem: SubItem, asked: boolean) =>
  checkItems<Lists, CheckItem>((record) => itemsOf(record, subItem), {
    caption: ({ hideTableName }) => hideTableName,
    requirement: ({ remarks }) => remarks,
    sign: (item) => (isRequired(item) ? '*' : ''),
    fields: [asked ? verdict : { ...verdict, when: ({ hideRadio }) => isChosen(hideRadio) }],
  })

/** All that can be examined, before the start. */
export const plannedItems = ({ subItems }: Lists): Field<Lists>[] =>
  subItems.items.flatMap((subItem) => [heading(subItem.innerTypeName), itemsField(subItem, false)])

/** The sub-items, and the check items of those that are ticked. */
export const examinedItems = ({ subItems }: Lists, asked = false): Field<Lists>[] =>
  subItems.items.flatMap((subItem) => [
    own(SubItemField, subItem.innerTypeName, 'subItems', { subItem: () => subItem }),
    { ...itemsField(subItem, asked), when: () => isTicked(subItem) },
  ])

export const listsIntact: Check<Lists>[] = [
  intact(({ subItems }) => subItems),
  intact(({ checklist }) => checklist),
]

export function verdictChecks(record: Lists): Check<Lists>[] {
  const ticked = record.subItems.items.filter(isTicked)
  return [
    ...listsIntact,
    check(() => !ticked.length, '请至少选择一个分项数据！', { at: 'subItems' }),
    ...ticked.map((subItem) =>
      eachRow<Lists, CheckItem>(
        () => itemsOf(record, subItem).filter(isRequired),
        ({ hideTableName }) => [
          needed('hideRadio', `请选择${subItem.innerTypeName}分项的${hideTableName}检查项结果`),
        ],
      ),
    ),
  ]
}
