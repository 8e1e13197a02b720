/**
 * Holds form layouts as plain data. checkRows builds the seven rows that delivery, completion and
 * jointReview have in common, with the caption of the pictures row as its one variable; checker is
 * written out by itself.
 */
export interface SampleRow {
  kind: 'text' | 'textarea' | 'list' | 'day' | 'switch' | 'pictures'
  label: string
  hint?: string
  choices?: string[]
}

const checkRows = (pictures: string): SampleRow[] => [
  { kind: 'day', label: '检查时间' },
  { kind: 'text', label: '站点单位', hint: '请输入站点单位' },
  { kind: 'text', label: '检查项目', hint: '请输入检查项目' },
  { kind: 'textarea', label: '检查内容', hint: '请输入检查内容' },
  { kind: 'switch', label: '是否合格' },
  { kind: 'pictures', label: pictures },
  { kind: 'textarea', label: '备注', hint: '请输入备注' },
]

const scenes = [
  '基础人工挖孔桩场景',
  '机械开挖场景（孔桩）',
  '基础大开挖场景 ',
  '现场临时用电场景',
  '混凝土浇筑场景（含验筋）',
  '澜岫安装场景',
  '机械吊装作业场景 ',
  '楼顶施工作业场景',
  '电力引入施工场景',
  ' 澜岫类工程改造施工场景',
  '高（地）铁施工场景',
  '室内覆盖场景',
]

export const delivery = checkRows('上传视频')

/**
 * The spread puts delivery's own row objects here, so changing one of them in place would show in
 * both lists.
 */
export const completion: SampleRow[] = [
  { kind: 'list', label: '场景', hint: '请选择场景', choices: scenes },
  ...delivery,
]

export const jointReview: SampleRow[] = [
  { kind: 'text', label: '项目名称', hint: '请输入项目名称' },
  ...checkRows('上传照片'),
]

export const checker: SampleRow[] = [
  { kind: 'text', label: '检查责任人', hint: '请输入姓名' },
  { kind: 'list', label: '角色名称', choices: ['省公司部门负责人', '省公司部门负责人'] },
  { kind: 'pictures', label: '上传照片' },
]
