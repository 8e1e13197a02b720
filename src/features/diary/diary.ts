import { entry, given, longText, pick, type Field, type Option } from '@/blocks/forms/fields'
import type { TaskAction } from '@/blocks/workflow/task'
import { check, needed, type Check } from '@/common/checks'
import { circumstances, problemPhotos, type Day } from './day'

/** The supervisor's diary of one working day on a project. */
export interface Diary extends Day {
  id?: string
  projectId: string
  projectName: string
  constId?: string
  constdeptName?: string
  logType?: string
  logTypeName?: string
}

declare module '@/platform/storage' {
  interface Stored {
    /** The diary that the list has opened. */
    SUPERVISION_ID: string
  }
}

/** The construction units to pick from; undefined until they have arrived. */
type Units = () => Option[] | undefined

export const diaryPath = 'scene/supervisionlog/detail'

const texts = (inspectionLabel: string, workloadHint?: string): Field<Diary>[] => [
  longText('监理日记内容包括', 'logContent', { hint: '请输入监理日记内容包括' }),
  longText(inspectionLabel, 'inspectionContent', { hint: '请输入检查注意添加记录以下内容' }),
  longText('施工人员动态及材料设备、工器具情况', 'workInfo', {
    hint: '请输入施工人员动态及材料设备、工器具情况',
  }),
  longText('施工工作量', 'workload', { hint: workloadHint }),
  longText('问题及解决办法', 'qanda', { hint: '请输入问题及解决办法' }),
]

/** What the task and the form for a new diary both ask, beside the project. All of it is sent. */
export const questions = (units: Units, workloadHint: string, photoLimit: number): Field<Diary>[] => [
  pick('施工单位', 'constId', units, {
    text: 'constdeptName',
    hint: '请选择单位',
    first: ({ projectId }) => !projectId && '请先选择项目',
  }),
  entry('日志类型', 'logType', 'log_type', { text: 'logTypeName', hint: '请选择日志类型' }),
  ...circumstances('场景'),
  ...texts('检查注意添加记录以下内容', workloadHint),
  problemPhotos(photoLimit),
]

/** A written diary brings the names of what was picked, so no list is asked for. */
const names = (projectLabel: string, sceneLabel: string): Field<Diary>[] => [
  given(projectLabel, 'projectName'),
  given('施工单位', 'constdeptName'),
  given('日志类型', 'logTypeName'),
  given('天气类型', 'weatherName'),
  given('监理日期', 'supervisionDate'),
  given(sceneLabel, 'spectacleName'),
]

export const finishedFields: Field<Diary>[] = [
  ...names('项目名称', '日志场景'),
  ...texts('注意检查记录以下内容'),
  { ...problemPhotos(4), label: '问题照片:' },
]

export const recordFields: Field<Diary>[] = [
  ...names('检查项目', '场景'),
  ...texts('检查注意添加记录以下内容'),
  problemPhotos(4),
]

/** Where a project has no construction units, there is none to choose. */
const headChecks = (units: Units): Check<Diary>[] => [
  needed('constId', '请选择施工单位！', () => units()?.length !== 0),
  needed('logType', '请选择日志类型！'),
  needed('weather', '请选择天气！'),
  needed('supervisionDate', '请选择监理时间！'),
]

export const newDiaryChecks = (units: Units): Check<Diary>[] => [
  check(({ projectId }) => !projectId, '请选择项目！', { at: 'projectName' }),
  ...headChecks(units),
  needed('workload', '请填写施工工作量！'),
]

/** The answers to these questions; the platform adds the names of what was picked. */
export function writtenDiary(diary: Diary, asked: Field<Diary>[]): Record<string, unknown> {
  const names = ['projectId', ...asked.map(({ name }) => name)] as (keyof Diary)[]
  return Object.fromEntries(names.map((name) => [name, diary[name] ?? '']))
}

export const handIn = (units: Units, asked: Field<Diary>[]): TaskAction<Diary> => ({
  text: '提交',
  deed: 'send',
  checks: [
    ...headChecks(units),
    needed('spectacle', '请选择日志场景！'),
    needed('logContent', '请输入监理日记内容包括！'),
    needed('inspectionContent', '请输入注意检查记录以下内容！'),
    needed('workInfo', '请输入施工人员动态及材料设备、工器具情况'),
    needed('workload', '请填写施工工作量！'),
    needed('qanda', '请输入问题及解决办法'),
    needed('imgPath', '请至少上传一张问题照片'),
  ],
  send: (diary) => ({ comment: '已填写', variables: writtenDiary(diary, asked) }),
})
