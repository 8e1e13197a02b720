/*
 * Runs the meetings that settle a failed face check. A start either takes up an existing meeting
 * or creates one about a sign-in, submits record the decision on the meeting's form, and the
 * `closing` hook set here checks the evidence and carries the outcome back to the sign-in. Sign-in
 * and meeting are tied by `videoOnlineId`, which also blocks a second meeting.
 */
import { createMeeting, type Meeting } from '../../blocks/meetings/meetings'
import { meetingOf, meetingPage, ownMeetingOf, recordOf, startMeeting } from '../../blocks/meetings/steps'
import { people } from '../../blocks/persons/people'
import { refuse, type Platform } from '../../machinery/platform'
import { timeText } from '../../machinery/time'
import { workflow, type Fields } from '../../machinery/workflow'
import { signInOf } from '../faces/checks'
import seedSignins from '../sign-ins/seeds'

const api = 'jsfacemetting/jsfacemetting'

/** The meetings in which people vouch for those whose faces did not pass. */
export default function identityMeetings(platform: Platform): void {
  seed(platform)

  platform.on('GET', 'orvex/videoonline/chatroomTwlist', ({ fields }) =>
    meetingPage(platform, fields, ['12', '13']),
  )

  platform.on('POST', 'orvex/videoonline/videoJsFaceStart', (ask) => {
    const form = ask.body as Fields
    const meeting = form.id ? meetingOf(platform, ask) : meetingForCrew(platform, form, ask.userId)
    // A meeting made just now has an id the request couldn't know, so it is put into the body that
    // `startMeeting` gets.
    startMeeting(platform, { ...ask, body: { ...form, id: meeting.id } })
    return recordOf(meeting)
  })

  platform.on('GET', `${api}/detail`, (ask) => {
    const { form, id, roomNum, createUser } = meetingOf(platform, ask)
    // The form gets an id of its own by swapping the first character of the meeting's for 9:
    // '1234' gives '9234', while `videoOnlineId` keeps the real one. Before there is a form, the
    // answer is null.
    return form ? { ...form, id: `9${id.slice(1)}`, videoOnlineId: id, roomNum, createUser } : null
  })

  platform.on('POST', `${api}/submit`, (ask) => {
    const meeting = ownMeetingOf(platform, ask)
    // Takes nothing but `agreeEnter` from the body; the other answers on the form stay.
    meeting.form = { ...meeting.form, agreeEnter: (ask.body as Fields).agreeEnter }
    return true
  })
}

/** A sign-in has one meeting. Whom that lets through, or whoever is leaving, has passed. */
function meetingForCrew(platform: Platform, form: Fields, createUser: string): Meeting {
  const signIn = signInOf(platform, form.signInId)
  if (signIn.videoOnlineId) refuse('该打卡已发起人工认证会议')
  // The callback runs when the meeting closes, not now. With `agreeEnter` '1' and `workType` '1',
  // `faceResults` stays as it was.
  const meeting = meetingAbout(platform, signIn, { checkType: '12', createUser }, ({ agreeEnter }) => {
    if (agreeEnter === '2' || signIn.workType === '2') signIn.faceResults = '2'
  })
  signIn.videoOnlineId = meeting.id
  return meeting
}

function meetingAbout(
  platform: Platform,
  signIn: Fields,
  own: Pick<Meeting, 'checkType' | 'createUser'>,
  closed?: (finding: Fields) => void,
): Meeting {
  // These defaults step in only for fields that are undefined; the date falls back to the first
  // ten characters of the current time.
  const { id: signInId, projectId = '', dailyWorkId, workType = '1', workTypeName = '进场' } = signIn
  const { workDateTime = timeText().slice(0, 10) } = signIn
  const work = { signInId, projectId, dailyWorkId, workType, workTypeName, workDateTime }
  const meeting = createMeeting(platform, { ...work, ...own })
  meeting.closing = ({ jsFaceMettingVO }) => {
    const finding = jsFaceMettingVO as Fields | undefined
    // Refuses before anything is written, so an incomplete finding changes neither the form nor
    // the sign-in.
    if (!finding?.agreeEnter || !finding.facePath) return refuse('认证资料不完整')
    meeting.form = finding
    closed?.(finding)
  }
  return meeting
}

/** The construction project manager's own face did not pass before the review of a sign-in. */
function seed(platform: Platform) {
  seedSignins(platform)
  const { id, name, roleName } = people.constructionManager
  const review = workflow(platform)
    .open(id)
    .find(({ process }) => process.flow.key === 'DailyOpention')
  if (!review) return
  const faceContent = JSON.stringify([{ uname: name, roleName, Aistatus: 0 }])
  // No callback is given, so closing this meeting stores the finding but leaves `faceResults`
  // alone.
  const meeting = meetingAbout(platform, review.process.record, { checkType: '13', createUser: id })
  Object.assign(meeting, { faceContent, remarks: '施工项目经理人脸协助认证' })
}
