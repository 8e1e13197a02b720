/*
 * Adds the paths of remote inspections and seeds three of them: one that has ended and two that
 * have not. A check is a meeting with the data of `checkOf` spread into it, and its `line` tells
 * it from other meetings. Submitting replaces the items on that meeting, while its `closing`
 * function stores the final items together with the joined opinions. Lists and opinions work on
 * the same meeting objects.
 */
import { createMeeting, meetingsOf, type Meeting } from '../../blocks/meetings/meetings'
import {
  credentialsFor,
  endMeeting,
  meetingOf,
  opinionsOf,
  ownMeetingOf,
  recordOf,
  startMeeting,
  takeOpinion,
} from '../../blocks/meetings/steps'
import { projects, type Project } from '../../blocks/projects/projects'
import { pageOf, type Ask, type Platform } from '../../machinery/platform'
import { checkOf, inspected, inspector, itemsSent, matches } from './inspection'

type RemoteCheck = Meeting & ReturnType<typeof checkOf>

const line = 'flight'

/**
 * The cast relies on `seed`, which spreads `checkOf` into each meeting it makes for this line. A
 * meeting created under `flight` without that data would break `matches`.
 */
export const remoteChecks = (platform: Platform) =>
  meetingsOf(platform).filter((meeting) => meeting.line === line) as RemoteCheck[]

/** Checks over the video: the platform makes them, the inspector holds them. */
export default function flightMeetings(platform: Platform): void {
  const api = 'flight/flightvideoonline/'
  seed(platform, projects[10], true)
  for (const project of [projects[9], projects[8]]) seed(platform, project, false)

  /** Opinions name their meeting by a key of this line's own. */
  function aboutWhich(ask: Ask) {
    // The key may come in the query, a form or a JSON body; the body wins because it is spread
    // last. An absent body adds nothing. `meetingOf` then gets the key as a plain `id`.
    const { flightVideoOnlineId: id } = { ...ask.fields, ...(ask.body as Ask['fields']) }
    return meetingOf(platform, { ...ask, fields: { id } })
  }

  // Without credentials the falsy value goes back as it is; otherwise the meeting's id is added
  // under `videoData`.
  function admit(meeting: Meeting) {
    const credentials = credentialsFor(meeting)
    return credentials && { ...credentials, videoData: { id: meeting.id } }
  }

  // Meetings that run stand among the unchecked.
  platform.on('GET', `${api}list`, ({ fields }) => {
    // Compares two booleans: status '2' asks for the checks that are done, and any other value, or
    // none, gives all the rest.
    const found = remoteChecks(platform).filter(
      (check) => (check.status === '2') === (fields.status === '2') && matches(check, fields.keywords),
    )
    return pageOf(found.map(recordOf), fields)
  })

  platform.on('GET', `${api}detail`, (ask) => recordOf(meetingOf(platform, ask)))
  platform.on('POST', `${api}flightVideoStart`, (ask) => startMeeting(platform, ask))
  platform.on('POST', `${api}videoStart`, (ask) => admit(ownMeetingOf(platform, ask)))
  platform.on('POST', `${api}IntoVideoStart`, (ask) => admit(meetingOf(platform, ask)))

  platform.on('POST', `${api}submit`, (ask) => {
    // Replaces the items only. The status stays, so the check does not move to the other list.
    Object.assign(ownMeetingOf(platform, ask), { checkResultJson: itemsSent(ask.body) })
    return true
  })

  platform.on('POST', 'flight/flightvideodetailed/submitFlightContent', (ask) =>
    takeOpinion(aboutWhich(ask), ask),
  )
  platform.on('GET', `${api}videoJoinUserList`, (ask) => opinionsOf(aboutWhich(ask)))
  platform.on('POST', `${api}closeVideo`, (ask) => endMeeting(platform, ask))
}

function seed(platform: Platform, project: Project, hasEnded: boolean): void {
  const meeting = createMeeting(platform, {
    line,
    checkType: '',
    projectId: project.id,
    createUser: inspector.id,
    createTime: '2026-04-27 14:00:00',
    roomName: `${project.name}远程检查`,
    // Reads `meeting`, which is assigned only when `createMeeting` returns, so this must not be
    // called before then. Remarks "a" and "b" become "a；b"; without opinions the text is empty.
    closing(body) {
      const vidoeOption = Object.values(meeting.opinions)
        .map(({ remark }) => remark)
        .join('；')
      Object.assign(meeting, { checkResultJson: itemsSent(body), vidoeOption })
    },
    ...checkOf(project, hasEnded),
    ...(hasEnded && {
      status: '2',
      joinUsers: inspected.id,
      joinUsersName: inspected.name,
      remarks: '远程抽查现场安全措施',
      vidoeOption: '情况属实，三日内完成整改',
    }),
  })
}
