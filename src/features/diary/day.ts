import { date, entry, photos, type Field } from '@/blocks/forms/fields'
import { fillIn } from '@/common/filled'
import { request } from '@/common/helper'
import { isRecord, same } from '@/common/util'

/** What a diary and a maintenance side-station both tell of a day. */
export interface Day {
  weather?: string
  weatherName?: string
  supervisionDate?: string
  /** The scene of the day's work; its template presets the next two texts. */
  spectacle?: string
  spectacleName?: string
  logContent?: string
  inspectionContent?: string
  workInfo?: string
  workload?: string
  qanda?: string
  imgPath?: string
}

/** Weather, date and scene; the forms word the last differently. */
export const circumstances = (sceneLabel: string): Field<Day>[] => [
  entry('天气类型', 'weather', 'weather', { text: 'weatherName', hint: '请选择天气类型' }),
  date('监理日期', 'supervisionDate', { from: '2019-07-01', until: '3000-09-01' }),
  entry(sceneLabel, 'spectacle', 'spectacle', {
    text: 'spectacleName',
    hint: '请选择场景',
    picked: takeTemplate,
  }),
]

export const problemPhotos = (limit: number) =>
  photos<Day>('问题照片', 'imgPath', { media: { limit, removalText: '确定删除吗？', removalTitle: '提示' } })

/** Presets two texts for the scene that was picked, unless another one has been picked meanwhile. */
export async function takeTemplate(day: Day): Promise<void> {
  const { spectacle } = day
  const template = await request<Day | null>('scene/supervisionlog/spectadata', { id: spectacle })
  if (!isRecord(template) || !same(day.spectacle, spectacle)) return
  for (const name of ['logContent', 'inspectionContent'] as const) fillIn(day, name, template[name] ?? '')
}
