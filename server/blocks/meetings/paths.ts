/*
 * Connects the requests about live meetings to the functions that list, find, change and end them.
 * Starting gives a user the credentials for the room, opinions are taken and read by meeting, and
 * closing goes through endMeeting.
 */
import { countMeetings } from './meetings'
import { everybody } from '../persons/people'
import type { Platform } from '../../machinery/platform'
import {
  credentialsFor,
  endMeeting,
  findMeeting,
  meetingOf,
  meetingPage,
  opinionsOf,
  recordOf,
  takeOpinion,
} from './steps'

/** Live meetings: their lists, and the way of each from its creator's start to its end. */
export default function meetings(platform: Platform): void {
  // Replaces the fixed numbers of meetingCounts at once; otherwise they would stand until a
  // meeting is made or changes its status.
  countMeetings(platform)

  platform.on('GET', 'orvex/videoonline/chatroom-list', ({ fields }) => meetingPage(platform, fields))

  platform.on('GET', 'orvex/videoonline/detail', (ask) => {
    const meeting = findMeeting(platform, ask)
    return meeting ? recordOf(meeting) : {}
  })

  // The operator and its supervisors call acceptances.
  platform.on('GET', 'orvex/videoonline/getVideoOnlineAddQx', ({ userId }) => {
    const party = everybody.find(({ id }) => id === userId)?.party
    return { hasAddPermiss: party === 'operator' || party === 'supervision' ? 1 : 0 }
  })

  platform.on('POST', 'orvex/videoonline/start', (ask) => {
    const meeting = meetingOf(platform, ask)
    const credentials = credentialsFor(meeting)
    // The kind's own step runs only for somebody who got credentials, and before recordOf, so the
    // answer shows what it changed.
    if (credentials) meeting.entering?.(ask.userId)
    return credentials && { ...credentials, videoData: recordOf(meeting) }
  })

  platform.on('POST', 'orvex/videodetailed/submitContent', (ask) =>
    takeOpinion(meetingOf(platform, ask), ask),
  )

  platform.on('GET', 'orvex/videoonline/videoJoinUserList', (ask) => opinionsOf(meetingOf(platform, ask)))

  // Both paths end a meeting in the same way.
  for (const path of ['closeVideo', 'skipVideo']) {
    platform.on('POST', `orvex/videoonline/${path}`, (ask) => endMeeting(platform, ask))
  }
}
