import type { Condition } from '@/blocks/forms/field'
import { given, longText, photos, video, type Field, type PhotoOptions } from '@/blocks/forms/fields'
import type { RecordOptions } from '@/blocks/records'
import { needed, type Check } from '@/common/checks'
import { isAt } from '@/common/util'

/** The second pouring of a mast's foundation, documented in three videos and nine groups of photos. */

export const title = '（维护）二次浇筑'
export const api = 'again/whagainplacing/'

const videos = {
  placingVideo: '二次浇筑灌浆全程',
  makeVideo: '制作内模全程',
  checkVideo: '检查井内壁支模',
}

const groups = {
  imageOne: '垂直度检测',
  imageTwo: '灌浆材料入场检查',
  imageThree: '基础凿毛及清洁',
  imageFour: '螺栓除锈防腐',
  imageFive: '设置排水管',
  imageSix: '外模支护',
  imageSeven: '灌浆料搅拌',
  imageEight: '保护套膜',
  imageNine: '3天后拆膜测压',
}

type Media = keyof typeof videos | keyof typeof groups

export const videoNames = Object.keys(videos) as (keyof typeof videos)[]
export const groupNames = Object.keys(groups) as (keyof typeof groups)[]
/** Its photos are taken days later, when the rest may have been approved. */
const lateGroup = 'imageNine'

export interface Pouring extends Partial<Record<Media, string>> {
  id: string
  /** 0 and 1 not handed in, 2 and 3 with the two reviewers, 4 refused, 10 approved. */
  status?: number | string
  statusStr?: string
  projectId?: string
  projectName?: string
  projectCode?: string
  cityStr?: string
  areaStr?: string
  workerCompanyName?: string
  /** Who fills it in. */
  createUser?: string
  createUserName?: string
  createTime?: string
  remark?: string
  sgForemanSubmitTime?: string
  /** The construction project manager reviews first, the operator's second. */
  sgProjectManager?: string
  sgIdea?: string
  orvexProjectManager?: string
  orvexIdea?: string
  collectTime?: string
  latitude?: number | string
  longitude?: number | string
}

export const isUnsent = isAt(0, 1, 4)
export const isApproved = isAt(10)

/** A refused pouring is corrected on its own page or in its task, and 0 and 1 are one step. */
export const pouringDraft: RecordOptions<Pouring> = {
  form: 'pouring',
  step: (pouring) => (isAt(0, 1)(pouring) ? 1 : pouring.status),
}

/** The links that stand under these names; a place without any is the empty text. */
export const linksOf = (pouring: Pouring, names: Media[]) =>
  Object.fromEntries(names.map((name) => [name, pouring[name] ?? '']))

export const projectRows: Field<Pouring>[] = [
  given('项目名称', 'projectName'),
  given('施工单位', 'workerCompanyName'),
  given('项目编码', 'projectCode'),
  given('地市', 'cityStr'),
  given('区县', 'areaStr'),
]

interface MediaRules {
  editable?: Condition<Pouring>
  /** The same for the photos that are taken days later. */
  lateEditable?: Condition<Pouring>
  waitingText?: string
  group?: PhotoOptions
}

export const mediaFields = ({
  editable,
  lateEditable = editable,
  waitingText,
  group,
}: MediaRules = {}): Field<Pouring>[] => [
  ...videoNames.map((name) => video<Pouring>(videos[name], name, { editable, media: { waitingText } })),
  ...groupNames.map((name) =>
    photos<Pouring>(groups[name], name, {
      editable: name === lateGroup ? lateEditable : editable,
      media: { counted: false, ...group },
    }),
  ),
]

export const remarkField = (editable: Condition<Pouring>) =>
  longText<Pouring>('二次浇筑情况说明:', 'remark', { hint: '请输入二次浇筑情况说明', limit: 10000, editable })

export const submitTime = given<Pouring>('提交资料时间:', 'sgForemanSubmitTime')

export const opinionLabels = { sgIdea: '施工项目经理审批意见:', orvexIdea: '澜岫项目经理审批意见:' }

export const submitChecks: Check<Pouring>[] = [
  ...videoNames.map((name) => needed<Pouring>(name, `请上传${videos[name]}视频`)),
  ...groupNames
    .filter((name) => name !== lateGroup)
    .map((name) => needed<Pouring>(name, `请上传${groups[name]}图片`)),
  needed('remark', '请填写二次浇筑情况'),
]
