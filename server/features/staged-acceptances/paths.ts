/*
 * Serves the acceptances once they have a meeting: it tells record and meeting as one, and lets
 * the supervisor start the meeting. Both kinds go through the same find, withMeeting and start,
 * and differ only in their paths and in where the id is sent. Starting moves record and meeting
 * together; the closing given by callMeeting later sets the record to 4.
 */
import { meetingsOf, setStatus } from '../../blocks/meetings/meetings'
import { credentialsFor, endMeeting } from '../../blocks/meetings/steps'
import { everybody } from '../../blocks/persons/people'
import { pageOf, refuse, type Platform } from '../../machinery/platform'
import { workflow } from '../../machinery/workflow'

/** The acceptances of concealed works and of sub-parts, from the side of their meetings. */
export default function stagedAcceptances(platform: Platform): void {
  // Needs both halves. A record still at its invitation has no videoOnlineId, matches no meeting
  // and is refused like an unknown id.
  const find = (id: string) => {
    const record = workflow(platform).processOf(id)?.record
    const meeting = meetingsOf(platform).find((one) => one.id === record?.videoOnlineId)
    return record && meeting ? { record, meeting } : refuse('验收记录不存在')
  }

  function withMeeting(id: string) {
    const { record, meeting } = find(id)
    const { roomName, createTime, joinUsersName, statusName, createUser, createUserName } = meeting
    const applicant = { applyUser: createUser, applyUserName: createUserName }
    // The meeting's fields are spread after the record's, so its createTime and joinUsersName win,
    // while `id` remains the acceptance's.
    return { ...record, ...applicant, roomName, createTime, joinUsersName, videoOnlineStatusName: statusName }
  }

  // Only the meeting's creator may start it, and only from status '0'. Both checks come before the
  // first change, so a refusal leaves record and meeting as they were.
  function start(id: string, userId: string) {
    const { record, meeting } = find(id)
    if (meeting.createUser !== userId) refuse('只有会议发起人可以操作')
    if (meeting.status !== '0') refuse('会议已经开始')
    record.status = '3'
    setStatus(platform, meeting, '1')
    return true
  }

  platform.on('GET', 'orvex/concealprojectreport/list', ({ fields }) => {
    // Records without a meeting are dropped first: a single one would make withMeeting refuse the
    // whole list.
    const found = workflow(platform)
      .records('ConcealProjectReport')
      .filter(
        ({ videoOnlineId, projectName }) => videoOnlineId && projectName?.includes(fields.projectName ?? ''),
      )
    return pageOf(
      found.map(({ id }) => withMeeting(id)),
      fields,
    )
  })
  platform.on('GET', 'orvex/concealprojectreport/detailByVideo', ({ fields }) => withMeeting(fields.id))
  // The id comes in the body here, whereas openVideo takes it from the fields.
  platform.on('POST', 'orvex/concealprojectreport/submit', ({ body, userId }) =>
    start((body as { id: string }).id, userId),
  )

  // The credentials come with the record, and before the start too.
  platform.on('GET', 'blade-desk/process/departaccept/detailByVideo', ({ fields, userId }) => ({
    ...withMeeting(fields.id),
    ...credentialsFor({ ...find(fields.id).meeting, status: '1' }),
    userName: everybody.find(({ id }) => id === userId)?.account,
  }))
  platform.on('POST', 'blade-desk/process/departaccept/openVideo', ({ fields, userId }) =>
    start(fields.id, userId),
  )
  // Hands the whole request on to endMeeting, without the checks of find or start.
  platform.on('POST', 'blade-desk/process/departaccept/skipVideoOnline', (ask) => endMeeting(platform, ask))
}
