import { readChecklist, writeChecklist, type Checklist } from '@/blocks/forms/checklist'
import { keysOf, type Meeting } from '@/blocks/meetings/context'
import type { MeetingRow } from '@/blocks/meetings/lists'
import type { OwnRecord } from '@/blocks/meetings/use-meeting'
import { request } from '@/common/helper'
import { isRecord } from '@/common/util'
import { headOfMeeting, type Acceptance } from '@/features/acceptances/acceptance'
import { hasProblems, unpackProblems, withPackedProblems } from '@/features/acceptances/problems'

export const pages = 'pages/apps/jsgl/videodimensioncheck/'
export const list = `${pages}js_video_dimens_list`
export const api = 'videodimensioncheck/videodimensioncheck/'

export interface HandoverItem {
  /** The categories 1 and 2 concern every site. */
  acceptCategory: number | string
  acceptCategoryName: string
  resourceClass: string
  hideTableName: string
  /** The verdict. */
  hideRadio?: string
  checkPhoto?: string
  checkPhotoRemark?: string
}

/** Category, resource and subject of an item; the platform may lack some. */
export const wordsOf = (item: HandoverItem) =>
  [item.acceptCategoryName, item.resourceClass, item.hideTableName].map((word) => word ?? '')

/** The acceptance by which a finished site is handed over to those who maintain it. */
export interface Handover extends Acceptance {
  projectCode?: string
  stationCode?: string
  /** When the completion was accepted. */
  acceptOverdate?: string
  /** "2" when the network management has to accept the site too. */
  acceptRequir?: string
  acceptRequirName?: string
  /** The scale of the design. */
  repairContent?: string
  /** "1" failed, "2" passed. */
  mainAcceptResult?: string
  /** The JSON text of the sheets that were filed at a desk. */
  siteRecord?: string
  /** `checkResultJson`, while the record stands on a page. */
  checklist: Checklist<HandoverItem>
}

export function unpack(record: Handover): void {
  record.checklist = readChecklist<HandoverItem>(record.checkResultJson, [
    'acceptCategory',
    'resourceClass',
    'hideTableName',
  ])
  unpackProblems(record)
}

export const packed = ({ checklist, ...record }: Handover) => ({
  ...withPackedProblems(record),
  checkResultJson: writeChecklist(checklist),
})

/** A record that is handed in without problems has no rows; on the page they stay until it has been taken. */
export const completed = (record: Handover) =>
  packed(hasProblems(record) ? record : { ...record, problemsList: [] })

export const requestHandover = (ids: Meeting) =>
  request<Handover>(`${api}detail`, { ...keysOf(ids), checkMethods: '1' })

export type HandoverRow = MeetingRow &
  Pick<Handover, 'stationCode' | 'acceptOverdate' | 'acceptRequir' | 'acceptRequirName'>

/** The record of a check that has none yet, with the platform's checklist. */
export async function newHandover(own: OwnRecord<HandoverRow>): Promise<Handover | undefined> {
  const meeting = await own
  if (!isRecord(meeting)) return undefined
  const items = await request<HandoverItem[]>('system/videodimensiondict/checkDimensList', {
    checkType: '10',
  })
  if (!Array.isArray(items)) return undefined
  return {
    ...headOfMeeting(meeting),
    projectCode: meeting.projectCode ?? '',
    stationCode: meeting.stationCode ?? '',
    acceptOverdate: meeting.acceptOverdate ?? '',
    acceptRequir: meeting.acceptRequir ?? '',
    acceptRequirName: meeting.acceptRequirName ?? '',
    repairContent: '',
    mainAcceptResult: '',
    checkResultJson: JSON.stringify(items),
  } as Handover
}
