import { readChecklist, writeChecklist, type Checklist } from '@/blocks/forms/checklist'
import type { RowName } from '@/blocks/records'
import { parseList } from '@/common/util'

/** An unannounced inspection of several sites, with its dates and its team. */
export interface FlightTask {
  taskName?: string
  taskCode?: string
  cityName?: string
  areaName?: string
  beginDate?: string
  endDate?: string
  planGroupLeaderName?: string
  groupMemberName?: string
  remoteAuditLeaderName?: string
  areaDirectorName?: string
}

export interface FlightItem {
  flightTypeName?: string
  weizhanTypeName?: string
  checkName?: string
  checkLevelName?: string
  checkContent?: string
  /** "合格" or "不合格"; empty until it is judged. */
  checkResult?: string
  /** The inspector's photos and description. */
  rectifyImgBeore?: string
  rectifyImgBeoreRemark?: string
  /** What the inspected party holds against the verdict. */
  explainPhoto?: string
  explainRemark?: string
}

/** What the check of a site has, whether it is made there or over the video. */
export interface FlightRecord {
  id: string
  status: number | string
  statusName: string
  taskName?: string
  projectName?: string
  projectCode?: string
  cityName?: string
  areaName?: string
  createTime?: string
  flightTaskVO?: FlightTask | null
  checkResultJson?: string
  /** What the screens show of `checkResultJson`; it doesn't travel. */
  checklist?: Checklist<FlightItem> & {
    /** The verdicts with which the items have come. */
    verdicts: string[]
  }
}

const itemName: RowName<FlightItem> = [
  'flightTypeName',
  'weizhanTypeName',
  'checkName',
  'checkLevelName',
  'checkContent',
]

export const itemsOf = ({ checklist }: FlightRecord) => checklist?.items ?? []
export const hasFailed = ({ checkResult }: FlightItem) => checkResult === '不合格'

export function readItems(record: FlightRecord): void {
  const checklist = readChecklist<FlightItem>(record.checkResultJson, itemName)
  record.checklist = { ...checklist, verdicts: checklist.items.map(({ checkResult }) => checkResult ?? '') }
}

/** The whole record, with the text of its items as it came. */
export const withItemsUntouched = (record: FlightRecord) => ({ ...record, checklist: undefined })

/** The whole record with all its items as they stand, also those that the page doesn't show. */
export const withItemsEntered = ({ checklist, ...record }: FlightRecord) => ({
  ...record,
  checkResultJson: writeChecklist(checklist!),
})

const entered = [
  'checkResult',
  'rectifyImgBeore',
  'rectifyImgBeoreRemark',
  'explainPhoto',
  'explainRemark',
] as const

/** What people have entered into the items: a colleague may have handed in something else. */
export const entriesIn = ({ checkResultJson }: FlightRecord) =>
  parseList<FlightItem>(checkResultJson)
    .flatMap((item) => entered.map((name) => item[name]))
    .join('\n')
