import { textOf } from '../../blocks/dictionary/dictionaries'
import { constructionUnits } from '../../blocks/persons/directory'
import type { Platform } from '../../machinery/platform'
import type { Fields } from '../../machinery/workflow'

/** The diaries that have been written, in a task or outside one, the newest first. */
export const diariesOf = (platform: Platform) => platform.state(noDiaries)

const noDiaries = (): Fields[] => []

/** What to look at in each scene, in the order of their dictionary. */
const inspections = [
  '基坑尺寸与深度、放坡与支护、坑边堆土距离、持力层土质',
  '钢筋规格与间距、保护层厚度、地脚螺栓定位',
  '混凝土强度等级、坍落度、分层振捣、试块留置',
  '吊车站位与警戒区、登高人员持证、螺栓紧固、塔身垂直度',
  '电缆规格与埋深、电工持证、接地电阻',
  '设备型号与固定、线缆标识、防雷接地',
]

export const templateOf = (spectacle: string) => ({
  logContent: `${textOf('spectacle', spectacle)}的施工部位、进度、质量与安全情况`,
  inspectionContent: inspections[Number(spectacle) - 1] ?? '',
})

/** The texts that the platform adds to what was picked. */
export const namesOf = ({ constId, weather, spectacle }: Fields) => ({
  constdeptName: constructionUnits.find(({ id }) => id === constId)?.deptName ?? '',
  weatherName: textOf('weather', weather),
  spectacleName: textOf('spectacle', spectacle),
})

export const withNames = (diary: Fields) => ({
  ...diary,
  ...namesOf(diary),
  logTypeName: textOf('log_type', diary.logType),
})

/** What a supervisor wrote about a day; each number gives another one. */
export function writtenDay(number: number): Fields {
  const spectacle = String((number % inspections.length) + 1)
  return {
    ...templateOf(spectacle),
    spectacle,
    constId: constructionUnits[0].id,
    weather: String((number % 4) + 1),
    supervisionDate: `2026-04-${28 - number}`,
    workInfo: '施工人员6人到场，材料合格证齐全，工器具完好。',
    workload: `${textOf('spectacle', spectacle)}完成约${40 + (number % 6) * 10}%`,
    qanda: '一名工人未系安全帽下颏带，已当场纠正。',
    imgPath: `media/sample${number % 6}.svg`,
  }
}
