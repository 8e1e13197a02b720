import { pageOf, refuse, type Ask, type Platform } from '../../machinery/platform'
import { rooms } from '../meeting-room/rooms'
import { listOf, meetingsOf, namesOf, setStatus, type Meeting } from './meetings'

/** What all kinds of meeting do alike, for those that have paths of their own. */

type Named = Partial<Record<'id' | 'videoOnlineId' | 'projectId' | 'checkType' | 'roomNum', string>>

/** The meeting that a request names by its id, or by project, kind and room; without a room, the latest. */
export function findMeeting(platform: Platform, { fields, body }: Ask): Meeting | undefined {
  const { id, videoOnlineId = id, projectId, checkType, roomNum } = { ...fields, ...(body as Named) }
  return meetingsOf(platform).find((one) =>
    videoOnlineId
      ? one.id === videoOnlineId
      : one.projectId === projectId &&
        one.checkType === String(checkType) &&
        one.roomNum === (roomNum ?? one.roomNum),
  )
}

export const meetingOf = (platform: Platform, ask: Ask): Meeting =>
  findMeeting(platform, ask) ?? refuse('会议不存在')

/** The same, for what only its creator may do, and only until it has ended. */
export function ownMeetingOf(platform: Platform, ask: Ask): Meeting {
  const meeting = meetingOf(platform, ask)
  if (meeting.createUser !== ask.userId) refuse('只有会议发起人可以操作')
  if (meeting.status === '2') refuse('会议已经结束')
  return meeting
}

/** The record without what only its own paths give. */
export const recordOf = (meeting: Meeting) => ({ ...meeting, form: undefined, opinions: undefined })

/** A page of the meetings of these kinds, or of the one that is asked for. */
export function meetingPage(
  platform: Platform,
  fields: Ask['fields'],
  kinds = [fields.checkType],
  ofLine?: string,
) {
  const searched = fields.roomName ?? fields.keywords ?? ''
  const found = meetingsOf(platform).filter(
    (one) =>
      kinds.includes(listOf(one)) &&
      one.line === ofLine &&
      `${one.roomNum} ${one.roomName} ${one.projectCode}`.includes(searched),
  )
  return pageOf(found.map(recordOf), fields)
}

/** Starts a meeting with the form that the request brings. */
export function startMeeting(platform: Platform, ask: Ask): true {
  const meeting = ownMeetingOf(platform, ask)
  if (meeting.status !== '0') refuse('会议已经开始')
  const form = ask.body as Record<string, string>
  if (form.joinUsers && !form.joinUsersName) refuse('参会人员姓名不能为空')
  meeting.form = form
  meeting.joinUsers = form.joinUsers
  meeting.joinUsersName = form.joinUsersName
  meeting.remarks = form.remarks ?? ''
  setStatus(platform, meeting, '1')
  return true
}

export const roomOf = ({ roomNum }: Meeting) => ({ appId: '1400026088', roomId: roomNum })

/** What lets a user into the room; null unless the meeting runs. */
export const credentialsFor = (meeting: Meeting) =>
  meeting.status === '1'
    ? { appId: roomOf(meeting).appId, roomNum: meeting.roomNum, userSign: crypto.randomUUID() }
    : null

export function takeOpinion(meeting: Meeting, { body, userId }: Ask): true {
  if (meeting.status !== '1') refuse('会议已经结束')
  const { result, remark } = body as { result: number; remark: string }
  meeting.opinions[userId] = { result: String(result), remark }
  return true
}

/** The creator gives no opinion, and so is never waited for. */
export const opinionsOf = ({ joinUsers, createUser, opinions }: Meeting) =>
  joinUsers
    .split(',')
    .filter((id) => id && id !== createUser)
    .map((id) => ({ userName: namesOf(id), result: opinions[id]?.result }))

export function endMeeting(platform: Platform, ask: Ask): true {
  const meeting = ownMeetingOf(platform, ask)
  meeting.closing?.(ask.body as Record<string, unknown>)
  setStatus(platform, meeting, '2')
  platform.state(rooms).close(roomOf(meeting))
  return true
}
