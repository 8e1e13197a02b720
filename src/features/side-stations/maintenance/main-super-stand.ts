import { answers, choice, chosenOn, entry, given, longText, text, type Field } from '@/blocks/forms/fields'
import type { Project } from '@/blocks/pickers/records'
import { check, needed, needing, onlyIf, type Check } from '@/common/checks'
import { getToday } from '@/common/dates'
import { isChosen, same } from '@/common/util'
import { circumstances, problemPhotos, type Day } from '@/features/diary/day'

/** The side-station of a piece of maintenance work. The platform makes the record, its site supervisor fills it in. */
export interface MainSuperStand extends Day {
  id: string
  projectId?: string
  projectName?: string
  projectNum?: string
  cityId?: string
  cityName?: string
  areaId?: string
  areaName?: string
  address?: string
  constId?: string
  constdeptName?: string
  /** Whether a side-station was involved at all: "1" no, "2" yes. */
  isSuper?: string
  isSuperName?: string
  specialLogtype?: string
  specialLogtypeName?: string
  /** The same name, as some answers spell it. */
  specialLogTypeName?: string
  workUnitBefore?: string
  workSafety?: string
  /** Ids of the supervision unit, its site supervisor and its chief supervisor. */
  superUnit?: string
  superUser?: string
  allSuperUser?: string
  superUserName?: string
  /** 1 while it waits to be filled in, 2 when it has been sent. */
  status: number | string
  statusName?: string
  /** The app's own: the photos that the record came with. */
  arrivedImgPath?: string
}

declare module '@/platform/storage' {
  interface Stored {
    /** The record that the list has opened. */
    mainSuperStandId: string
  }
}

export const standApi = 'scene/mainsuperstand/'

export const isWaiting = ({ status }: MainSuperStand) => same(status, 1)
const isInvolved = ({ isSuper }: MainSuperStand) => same(isSuper, 2)
const isNotInvolved = (stand: MainSuperStand) => isChosen(stand.isSuper) && !isInvolved(stand)

export function prepareStand(stand: MainSuperStand): void {
  stand.supervisionDate ||= getToday()
  stand.arrivedImgPath = stand.imgPath
}

/** Without a side-station no new photo is sent. */
export const writtenStand = ({ arrivedImgPath, ...stand }: MainSuperStand) => ({
  ...stand,
  imgPath: isInvolved(stand) ? stand.imgPath : arrivedImgPath,
  status: 2,
})

export function takeProject(stand: MainSuperStand, project: Project): void {
  // What was entered before any project was chosen stays.
  if (isChosen(stand.projectId) && !same(stand.projectId, project.id))
    stand.constId = stand.constdeptName = stand.address = ''
  Object.assign(stand, {
    projectId: project.id,
    projectName: project.name,
    projectNum: project.projectCode ?? '',
    cityId: project.cityName ?? '',
    cityName: project.cityNameStr ?? '',
    areaId: project.areaName ?? '',
    areaName: project.areaNameStr ?? '',
    address: stand.address || (project.address ?? ''),
    superUnit: project.supervision ?? '',
    superUser: project.superScene ?? '',
    allSuperUser: project.superChief ?? '',
  })
}

/** Caption and field of the long texts, and what stands before the caption in the empty field of the form. */
const texts = [
  ['监理日记内容包括', 'logContent', '请输入'],
  ['注意检查记录以下内容', 'inspectionContent', '请输入'],
  ['施工前准备及督促施工单位内部安全技术交底情况', 'workUnitBefore', '请输入'],
  ['施工人员动态及材料设备、工器具情况', 'workInfo', '请输入'],
  ['安全风险提示及施工进展情况', 'workSafety', ''],
  ['施工工作量计量', 'workload', ''],
  ['问题及解决办法', 'qanda', ''],
] as const

export const standFields: Field<MainSuperStand>[] = [
  chosenOn('项目名称', 'projectName', 'pages/choose/projectchooselist', {
    hint: '请选择项目',
    required: true,
    key: 'TEMP_PORJECT',
    take: takeProject,
  }),
  given('项目编码', 'projectNum'),
  given('地市', 'cityName'),
  given('区县', 'areaName'),
  choice('是否涉及旁站：', 'isSuper', answers(['1', '否'], ['2', '是'])),
  entry('整治专项', 'specialLogtype', 'special_logtype', {
    text: 'specialLogtypeName',
    hint: '请选择整治专项',
  }),
  chosenOn('施工单位', 'constdeptName', 'pages/choose/constChooselist', {
    hint: '请选择施工单位',
    key: 'TEMP_CONST_UNIT',
    take: (stand, { id, deptName }) => Object.assign(stand, { constId: id, constdeptName: deptName }),
  }),
  text('施工地点', 'address', { hint: '请输入施工地点' }),
  ...circumstances('日志场景'),
  ...texts.map(([label, name, plea]) => longText<MainSuperStand>(label, name, { hint: plea + label })),
  { ...problemPhotos(9), when: (stand) => !isNotInvolved(stand) },
  { ...problemPhotos(9), name: 'arrivedImgPath', when: isNotInvolved, editable: () => false },
]

const involvedChecks: Check<MainSuperStand>[] = [
  needed('specialLogtype', '请选择整治类型！'),
  needing(
    ['constdeptName'],
    check(({ constId }) => !isChosen(constId), '请选择施工单位！', { at: 'constdeptName' }),
  ),
  needed('address', '请填写施工地点！'),
  needed('supervisionDate', '请填写监理日期！'),
  needed('spectacle', '请选择日志场景！'),
  needed('workUnitBefore', '请填写施工前准备及督促施工单位内部安全技术交底情况！'),
  needed('workInfo', '请填写施工人员动态及材料设备、工器具情况！'),
  needed('workSafety', '请填写安全风险提示及施工进展情况！'),
  needed('workload', '请填写施工工作量计量！'),
  needed('imgPath', '请上传相关照片附件！'),
]

/** What is needed, and so has a star, follows the answer to the first question. */
export const standChecks: Check<MainSuperStand>[] = [
  needed('isSuper', '请选择是否涉及旁站'),
  check(({ projectId }) => !isChosen(projectId), '请选择项目！', { at: 'projectName' }),
  onlyIf(isInvolved, involvedChecks),
]

export const detailFields: Field<MainSuperStand>[] = [
  given('项目名称', 'projectName'),
  given('项目编码', 'projectNum'),
  given('地市', 'cityName'),
  given('区县', 'areaName'),
  given('是否涉及旁站', 'isSuperName'),
  given('整治专项', (stand) => stand.specialLogtypeName || stand.specialLogTypeName),
  given('施工单位', 'constdeptName'),
  given('施工地点', 'address'),
  given('天气类型', 'weatherName'),
  given('监理日期', 'supervisionDate'),
  given('日志场景', 'spectacleName'),
  ...texts.map(([label, name]) => given<MainSuperStand>(label, name, { below: true })),
  problemPhotos(9),
  given('监理人员', 'superUserName'),
]
