import { countMeetings, namesOf } from './meetings'
import { everybody } from '../persons/people'
import { refuse, type Platform } from '../../machinery/platform'
import { credentialsFor, endMeeting, meetingOf, meetingPage, recordOf } from './steps'

/** Live meetings: their lists, and the way of each from its creator's start to its end. */
export default function meetings(platform: Platform): void {
  countMeetings(platform)

  platform.on('GET', 'orvex/videoonline/chatroom-list', ({ fields }) => meetingPage(platform, fields))

  platform.on('GET', 'orvex/videoonline/detail', (ask) => recordOf(meetingOf(platform, ask)))

  // The operator and its supervisors call acceptances.
  platform.on('GET', 'orvex/videoonline/getVideoOnlineAddQx', ({ userId }) => {
    const party = everybody.find(({ id }) => id === userId)?.party
    return { hasAddPermiss: party === 'operator' || party === 'supervision' ? 1 : 0 }
  })

  platform.on('POST', 'orvex/videoonline/start', (ask) => {
    const meeting = meetingOf(platform, ask)
    const credentials = credentialsFor(platform, meeting, ask.userId)
    return credentials && { ...credentials, videoData: recordOf(meeting) }
  })

  platform.on('POST', 'orvex/videodetailed/submitContent', (ask) => {
    const meeting = meetingOf(platform, ask)
    if (meeting.status !== '1') refuse('会议已经结束')
    const { result, remark } = ask.body as { result: number; remark: string }
    meeting.opinions[ask.userId] = { result: String(result), remark }
    return true
  })

  // The creator gives no opinion, and so is never waited for.
  platform.on('GET', 'orvex/videoonline/videoJoinUserList', (ask) => {
    const { joinUsers, createUser, opinions } = meetingOf(platform, ask)
    return joinUsers
      .split(',')
      .filter((id) => id && id !== createUser)
      .map((id) => ({ userName: namesOf(id), result: opinions[id]?.result }))
  })

  for (const path of ['closeVideo', 'skipVideo']) {
    platform.on('POST', `orvex/videoonline/${path}`, (ask) => endMeeting(platform, ask))
  }
}
