import { createMeeting, namesOf } from '../../blocks/meetings/meetings'
import type { Platform } from '../../machinery/platform'
import type { Fields } from '../../machinery/workflow'

/** Gives an acceptance its meeting, which the site supervisor holds; when it has ended, the checklist is due. */
export const callMeeting = (checkType: '6' | '7') => (record: Fields, platform: Platform) => {
  const { id, projectId = '', superScene = '', joinUsers = '' } = record
  const meeting = createMeeting(platform, {
    projectId,
    checkType,
    createUser: superScene,
    joinUsers,
    // Only the task of concealed works sends names, and they are kept as they came.
    joinUsersName: record.joinUsersName ?? namesOf(joinUsers),
    closing: () => (record.status = '4'),
  })
  if (checkType === '7') Object.assign(meeting, { departacceptId: id })
  Object.assign(record, { videoOnlineId: meeting.id, roomNum: meeting.roomNum })
}
