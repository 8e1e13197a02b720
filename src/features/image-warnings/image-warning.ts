import { same } from '@/common/util'
import type { RecordRow } from '@/components/record-rows'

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

export const warningRows: RecordRow<ImageWarning>[] = [
  { label: '项目名称', value: 'projectName' },
  { label: '预警类型', value: ({ errorType }) => errors.find((_, index) => same(index + 1, errorType)) },
]
