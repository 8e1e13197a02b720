import type { MeetingRow } from '@/blocks/meetings/lists'
import type { CheckRecord } from '@/blocks/meetings/room-form'
import type { Participants } from '@/blocks/pickers/participants'
import type { Problems } from './problems'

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
