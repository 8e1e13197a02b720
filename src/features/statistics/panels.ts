/** The figures of the dashboard, in a panel for each party that they belong to. */

type Count =
  | `count${1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9 | 10 | 17 | 18 | 19 | 20}`
  | `count${11 | 12 | 13 | 14 | 15 | 16}Str`

export interface Report {
  /** 1 survey, 2 design, 3 supervision, 4 construction unit; -1 before the first answer, else the operator's staff. */
  reportType: number
  reportMap: Partial<Record<Count, number | string>>
}

type Figure = [caption: string, field: Count]

export interface Panel {
  title: string
  icon: string
  /** The report types that show it, beside the operator's staff, who see everything. */
  types: number[]
  /** Stands in the heading row. */
  first?: Figure
  figures: Figure[]
}

/** What the operator's staff see before all else. */
export const staffFigures: [...Figure, icon: string][] = [
  ['立项数', 'count1', 'notes-o'],
  ['分管领导上站数', 'count2', 'manager-o'],
  ['部门经理上站数', 'count3', 'friends-o'],
  ['安全代办未处理数', 'count4', 'warning-o'],
]

const panels: Panel[] = [
  {
    title: '施工双打卡',
    icon: 'location-o',
    types: [2, 3, 4],
    figures: [
      ['已填报作业数量:', 'count17'],
      ['已完成作业前打卡数量:', 'count18'],
      ['已完成施工双打卡数量:', 'count19'],
      ['待施工双打卡数量:', 'count20'],
    ],
  },
  {
    title: '地勘单位',
    icon: 'guide-o',
    types: [1],
    figures: [
      ['应地勘项目总数:', 'count5'],
      ['已地勘项目总数:', 'count6'],
    ],
  },
  {
    title: '设计单位',
    icon: 'edit',
    types: [2],
    figures: [
      ['应设计出图数:', 'count7'],
      ['已设计出图总数:', 'count8'],
    ],
  },
  {
    title: '监理单位',
    icon: 'eye-o',
    types: [3],
    figures: [
      ['应旁站分项数:', 'count9'],
      ['已旁站分项数:', 'count10'],
      ['新建项目旁站完成率:', 'count11Str'],
    ],
  },
  {
    title: '施工单位',
    icon: 'setting-o',
    types: [4],
    first: ['项目经理上站率', 'count12Str'],
    figures: [
      ['安全员上站率:', 'count13Str'],
      ['登高作业检查合格率:', 'count14Str'],
      ['电工作业检查合格率:', 'count15Str'],
      ['焊工作业检查合格率:', 'count16Str'],
    ],
  },
]

export const isStaff = (reportType: number) => ![-1, 1, 2, 3, 4].includes(reportType)

export function shownPanels(reportType: number): Panel[] {
  return panels.filter(({ types }) => isStaff(reportType) || types.includes(reportType))
}
