import { readChecklist, writeChecklist, type Checklist } from '@/blocks/forms/checklist'
import { keysOf, type Meeting } from '@/blocks/meetings/context'
import type { MeetingRow } from '@/blocks/meetings/lists'
import type { CheckRecord } from '@/blocks/meetings/room-form'
import { requestMeeting } from '@/blocks/meetings/steps'
import type { Participants } from '@/blocks/pickers/participants'
import { request } from '@/common/helper'
import { isRecord, listOf } from '@/common/util'
import { unpackProblems, withPackedProblems, type Problems } from './problems'

export const pages = 'pages/apps/jsgl/video/'

/** What the acceptances of a completion and of a handover have in common. */
export interface Acceptance extends CheckRecord, Problems, Partial<Participants> {
  projectId: string
  projectName: string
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
  innerTypeName?: string
  innerResultJson?: string
  /** The two JSON texts, while the record stands on a page. */
  subItems: Checklist<SubItem>
  checklist: Checklist<CheckItem>
}

export function unpack(record: Completion): void {
  record.subItems = readChecklist(record.innerResultJson)
  record.checklist = readChecklist(record.checkResultJson)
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

/** What a new record takes from its meeting: these fields, and those that all have. */
export async function headOfMeeting(ids: Meeting, names: string[]): Promise<Acceptance | undefined> {
  const meeting = await requestMeeting<MeetingRow & Record<string, unknown>>({
    id: ids.videoOnlineId,
    checkType: ids.checkType,
  })
  if (!isRecord(meeting)) return undefined
  const all = [
    'projectId',
    'projectName',
    'checkType',
    'checkTypeName',
    'roomNum',
    'checkMethods',
    'checkMethodsName',
  ]
  const empty = [
    'joinUsers',
    'joinUsersName',
    'remarks',
    'vidoeOption',
    'problems',
    'sitePhotos',
    'siteVideos',
  ]
  return Object.fromEntries([
    ['videoOnlineId', meeting.id],
    ...[...all, ...names].map((name) => [name, meeting[name] ?? '']),
    ...empty.map((name) => [name, '']),
  ])
}

/** The record of a meeting that has not started, with the check items of its project's sub-items. */
export async function newCompletion(ids: Meeting): Promise<Completion | undefined> {
  const head = await headOfMeeting(ids, ['innerType', 'innerTypeName'])
  if (!head) return undefined
  const units = await request<{ unitType: string }[]>('orvex/videoonline/js_project_unit', {
    projectId: head.projectId,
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
  const unused = { itemsInspection: '', itemsInspectionName: '', siteRecord: '' }
  const texts = { innerResultJson: JSON.stringify(subItems), checkResultJson: JSON.stringify(items) }
  return { ...head, ...unused, ...texts } as Acceptance as Completion
}

/** Whether the platform counts a project as complete, and why not. */
export const requestCompleteness = (projectId: string) =>
  request<{ isComplete?: boolean; msg?: string } | null>(
    'project/project/isComplete',
    { projectId },
    'GET',
    true,
  )
