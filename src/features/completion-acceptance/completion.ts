import { readChecklist, writeChecklist, type Checklist } from '@/blocks/forms/checklist'
import { keysOf, type Meeting } from '@/blocks/meetings/context'
import type { MeetingRow } from '@/blocks/meetings/lists'
import type { CheckRecord } from '@/blocks/meetings/room-form'
import type { OwnRecord } from '@/blocks/meetings/use-meeting'
import type { Participants } from '@/blocks/pickers/participants'
import { request } from '@/common/helper'
import { isRecord, listOf } from '@/common/util'
import { unpackProblems, withPackedProblems, type Problems } from './problems'

export const pages = 'pages/apps/jsgl/video/'

/** What the acceptances of a completion and of a handover have in common. */
export interface Acceptance extends CheckRecord, Problems, Partial<Participants> {
  projectId: string
  projectName: string
  videoOnlineId?: string
  checkType?: number | string
  checkTypeName?: string
  roomNum?: string
  checkMethods?: number | string
  checkMethodsName?: string
  remarks?: string
  /** The participants' opinions, as the platform sums them up. */
  vidoeOption?: string
  sitePhotos?: string
  siteVideos?: string
  checkResultJson?: string
}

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

/** What every new record takes from its meeting, and what it has empty. */
export const headOfMeeting = (meeting: MeetingRow) => ({
  videoOnlineId: meeting.id,
  projectId: meeting.projectId ?? '',
  projectName: meeting.projectName ?? '',
  checkType: meeting.checkType ?? '',
  checkTypeName: meeting.checkTypeName ?? '',
  roomNum: meeting.roomNum ?? '',
  checkMethods: meeting.checkMethods ?? '',
  checkMethodsName: meeting.checkMethodsName ?? '',
  joinUsers: '',
  joinUsersName: '',
  vidoeOption: '',
  problems: '',
  sitePhotos: '',
  siteVideos: '',
})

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

/** Whether the platform counts a project as complete, and why not. */
export const requestCompleteness = (projectId: string) =>
  request<{ isComplete?: boolean; msg?: string } | null>(
    'project/project/isComplete',
    { projectId },
    'GET',
    true,
  )
