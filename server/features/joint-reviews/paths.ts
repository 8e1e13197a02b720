/*
 * Sets up one joint review meeting for the second project and answers the requests for sending a
 * message and for the list of users to invite.
 */
import { createMeeting, namesOf, type NewMeeting } from '../../blocks/meetings/meetings'
import { people } from '../../blocks/persons/people'
import { projects } from '../../blocks/projects/projects'
import type { Platform } from '../../machinery/platform'

/** Joint reviews stand among the remote surveys. Whoever enters the room counts as a participant from then on. */
export default function jointReviews(platform: Platform): void {
  const called: NewMeeting = {
    projectId: projects[1].id,
    checkType: '2',
    listedAs: '1',
    createUser: people.areaManager.id,
  }
  const meeting = createMeeting(platform, called)
  meeting.entering = (userId) => {
    // The set keeps the order and drops repeats: when b enters 'a,b' again, it stays 'a,b'. The
    // names are derived from the ids afterwards, so both lists agree.
    meeting.joinUsers = [...new Set([...meeting.joinUsers.split(','), userId])].join(',')
    meeting.joinUsersName = namesOf(meeting.joinUsers)
  }

  platform.on('POST', 'blade-desk/process/videoreport/sendMsg', () => true)

  platform.on('GET', 'videoreport/videoreport/getuserlist', () => [
    { userId: people.supervisor.id, userType: '监理单位', userName: people.supervisor.name },
    { userId: people.designer.id, userType: '设计单位', userName: people.designer.name },
  ])
}
