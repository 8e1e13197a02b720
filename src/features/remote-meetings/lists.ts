import type { MeetingRow, Tap } from '@/blocks/meetings/lists'
import { same } from '@/common/util'

const titles: Partial<Record<string, string>> = {
  1: '视频查勘',
  2: '远程视频会审',
  3: '完工验收',
  4: '现场交付验收',
  5: '远程核查',
}

/** What stands at the top of the room and of the pages of a kind. */
export const getTypeName = (checkType: number | string) => titles[checkType] ?? '视频连线'

const formPages: Partial<Record<string, string>> = {
  1: 'pages/task/videofom/videoreport_one_handle',
  2: 'pages/task/videofom/videoreport_two_handle',
  3: 'pages/task/videofom/videoreport_three_handle',
  4: 'pages/task/videofom/videoreport_four_handle',
}

const unknownKind: Tap = { tell: '类型不匹配' }

/** Its creator opens the page of the meeting, and once it has ended everybody does. */
export function tapOnMeeting({ checkType, status }: MeetingRow, isCreator: boolean): Tap {
  if (!isCreator && !same(status, 2)) return 'enter'
  const page = formPages[checkType]
  return page ? { open: page } : unknownKind
}

export function tapOnRemoteCheck({ checkType }: MeetingRow, isCreator: boolean): Tap {
  if (!isCreator) return 'enter'
  return same(checkType, 5) ? { open: 'pages/task/videofom/videoreport_five_handle' } : unknownKind
}
