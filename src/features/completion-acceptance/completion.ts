import { readChecklist, writeChecklist, type Checklist } from '@/blocks/forms/checklist'
import { keysOf, type Meeting } from '@/blocks/meetings/context'
import type { MeetingRow } from '@/blocks/meetings/lists'
import type { OwnRecord } from '@/blocks/meetings/use-meeting'
import { request } from '@/common/helper'
import { isRecord, listOf } from '@/common/util'
import { headOfMeeting, type Acceptance } from '@/features/acceptances/acceptance'
import { unpackProblems, withPackedProblems } from '@/features/acceptances/problems'

export const pages = 'pages/apps/jsgl/video/'

/** A part of the site, such as the mast or its base. "1" when it was examined. */
export interface SubItem {
  innerType: number | string
  innerTypeName: string
  hideRadio?: string
}

/** Its `hideRadio` is the verdict. */
export interface CheckItem extends SubItem {
  hideTableName: string
  remarks?: string
  /** "1" when it needs a verdict. */
  imgIcon?: number | string
}

export interface Completion extends Acceptance {
  innerType?: number | string
  innerTypeName?: string
  itemsInspection?: string
  itemsInspectionName?: string
  siteRecord?: string
  innerResultJson?: string
  /** The two JSON texts, while the record stands on a page. */
  subItems: Checklist<SubItem>
  checklist: Checklist<CheckItem>
}

export function unpack(record: Completion): void {
  record.subItems = readChecklist<SubItem>(record.innerResultJson, ['innerType'])
  record.checklist = readChecklist<CheckItem>(record.checkResultJson, ['innerType', 'hideTableName'])
  unpackProblems(record)
}

export const packed = ({ subItems, checklist, ...record }: Completion) => ({
  ...withPackedProblems(record),
  innerResultJson: writeChecklist(subItems),
  checkResultJson: writeChecklist(checklist),
})

export const requestCompletion = (ids: Meeting) =>
  request<Completion>('videoacceptcheck/videoacceptcheck/detail', {
    ...keysOf(ids),
    innerType: ids.innerType,
  })

/** A tick counts, too: the items of a sub-item may need no answer. */
export const verdictsOf = ({ subItems, checklist }: Completion) =>
  [...subItems.items, ...checklist.items].map(({ hideRadio }) => hideRadio)

export type CompletionRow = MeetingRow & Pick<Completion, 'innerType' | 'innerTypeName'>

/** The record of a meeting that has not started, with the check items of its project's sub-items. */
export async function newCompletion(own: OwnRecord<CompletionRow>): Promise<Completion | undefined> {
  const meeting = await own
  if (!isRecord(meeting)) return undefined
  const units = await request<{ unitType: string }[]>('orvex/videoonline/js_project_unit', {
    projectId: meeting.projectId,
  })
  const inInnerType =
    listOf(units)
      .map(({ unitType }) => unitType)
      .join() || '2'
  const items = await request<CheckItem[]>('system/videoaccepdict/jsqdlist', { checkType: '3', inInnerType })
  if (!Array.isArray(items)) return undefined
  const subItems = items
    .filter((item) => item === items.find(({ innerType }) => innerType === item.innerType))
    .map(({ innerType, innerTypeName }) => ({ hideRadio: '', innerType, innerTypeName }))
  return {
    ...headOfMeeting(meeting),
    innerType: meeting.innerType ?? '',
    innerTypeName: meeting.innerTypeName ?? '',
    itemsInspection: '',
    itemsInspectionName: '',
    remarks: '',
    siteRecord: '',
    innerResultJson: JSON.stringify(subItems),
    checkResultJson: JSON.stringify(items),
  } as Completion
}
