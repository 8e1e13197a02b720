import { given, longText, pictures, type Field } from '@/blocks/forms/fields'
import type { TaskAction } from '@/blocks/workflow/task'
import { needed } from '@/common/checks'
import { listOf, same, splitList } from '@/common/util'

/** A warning that the platform raised when it looked at pictures of a site. */
export interface ImageWarning {
  projectName: string
  errorType: number | string
  /** Links of the pictures, joined with ",". */
  imagePath?: string
  imgList?: { imagePath: string }[]
  /** What a tap on a picture of `imgList` leafs through. */
  imgs?: string[]
  dealOpinion: string
  comment: string
}

const errors = ['未带安全帽', '工地抽烟', '未拴安全带', '基坑堆土不合规']

export const warningPath = 'blade-desk/process/projectaiimgreport/detail'

const header: Field<ImageWarning>[] = [
  given('项目名称', 'projectName'),
  given('预警类型', ({ errorType }) => errors.find((_, index) => same(index + 1, errorType))),
]
const opinion = longText<ImageWarning>('处理意见', 'dealOpinion', { hint: '处理意见' })

export const warningFields: Field<ImageWarning>[] = [
  ...header,
  pictures('预警图片', ({ imagePath }) => splitList(imagePath)),
  opinion,
]

export const finishedFields: Field<ImageWarning>[] = [
  ...header,
  pictures('预警图片', ({ imgList }) => listOf(imgList).map(({ imagePath }) => imagePath), {
    preview: ({ imgs }) => (listOf(imgs).length ? imgs : undefined),
  }),
  opinion,
]

export const submit: TaskAction<ImageWarning> = {
  text: '提交',
  deed: 'send',
  checks: [needed('dealOpinion', '请输入处理意见')],
  send: ({ comment, dealOpinion }) => ({ flag: 'ok', comment, variables: { dealOpinion } }),
}
