import { countMeetings, meetingsOf, namesOf, setStatus, type Meeting } from './meetings'
import { everybody } from '../persons/people'
import { pageOf, refuse, type Ask, type Platform } from '../../machinery/platform'
import { rooms } from '../meeting-room/rooms'

/** Live meetings: their lists, and the way of each from its creator's start to its end. */
export default function meetings(platform: Platform): void {
  const all = meetingsOf(platform)
  countMeetings(platform)

  /** The meeting that a request names by its id, or by project, kind and room. */
  function meetingOf({ fields, body }: Ask): Meeting {
    const { id, videoOnlineId = id, projectId, checkType, roomNum } = { ...fields, ...(body as Named) }
    const meeting = videoOnlineId
      ? all.find((one) => one.id === videoOnlineId)
      : all.find(
          (one) =>
            one.projectId === projectId && one.checkType === String(checkType) && one.roomNum === roomNum,
        )
    return meeting ?? refuse('会议不存在')
  }

  function ownMeetingOf(ask: Ask): Meeting {
    const meeting = meetingOf(ask)
    if (meeting.createUser !== ask.userId) refuse('只有会议发起人可以操作')
    if (meeting.status === '2') refuse('会议已经结束')
    return meeting
  }

  platform.on('GET', 'orvex/videoonline/chatroom-list', ({ fields }) => {
    const found = all.filter(
      ({ checkType, roomName, roomNum }) =>
        checkType === fields.checkType && `${roomNum} ${roomName}`.includes(fields.roomName ?? ''),
    )
    return pageOf(found.map(recordOf), fields)
  })

  platform.on('GET', 'orvex/videoonline/detail', (ask) => recordOf(meetingOf(ask)))

  for (const path of ['remoteSurvey', 'deliverCheck', 'videoRemote']) {
    platform.on('POST', `orvex/videoonline/${path}-start-process`, (ask) => {
      const meeting = ownMeetingOf(ask)
      if (meeting.status !== '0') refuse('会议已经开始')
      const form = ask.body as Record<string, string>
      meeting.form = { ...form, joinUsersName: namesOf(form.joinUsers) || form.joinUsersName }
      meeting.joinUsers = form.joinUsers
      meeting.joinUsersName = namesOf(form.joinUsers)
      meeting.remarks = form.remarks ?? ''
      setStatus(platform, meeting, '1')
      return true
    })
  }

  for (const path of ['videoremotesurvey', 'videodelivercheck', 'videoremote']) {
    platform.on('GET', `orvex/${path}/detail`, (ask) => {
      const { form, id, createUser } = meetingOf(ask)
      return form ? { ...form, videoOnlineId: id, createUser } : null
    })
  }

  platform.on('POST', 'orvex/videoonline/start', (ask) => {
    const meeting = meetingOf(ask)
    if (meeting.status !== '1') return null
    const { appId } = platform.state(rooms)
    const account = everybody.find(({ id }) => id === ask.userId)?.account ?? ''
    return {
      appId,
      roomNum: meeting.roomNum,
      userSign: platform.state(rooms).signatureFor(meeting.roomNum, account),
      videoData: recordOf(meeting),
    }
  })

  platform.on('POST', 'orvex/videodetailed/submitContent', (ask) => {
    const meeting = meetingOf(ask)
    if (meeting.status !== '1') refuse('会议已经结束')
    const { result, remark } = ask.body as { result: number; remark: string }
    meeting.opinions[ask.userId] = { result: String(result), remark }
    return true
  })

  // The creator gives no opinion, and so is never waited for.
  platform.on('GET', 'orvex/videoonline/videoJoinUserList', (ask) => {
    const { joinUsers, createUser, opinions } = meetingOf(ask)
    return joinUsers
      .split(',')
      .filter((id) => id && id !== createUser)
      .map((id) => ({ userName: namesOf(id), result: opinions[id]?.result }))
  })

  for (const path of ['closeVideo', 'skipVideo']) {
    platform.on('POST', `orvex/videoonline/${path}`, (ask) => {
      const meeting = ownMeetingOf(ask)
      setStatus(platform, meeting, '2')
      platform.state(rooms).close(meeting.roomNum)
      return true
    })
  }
}

type Named = Partial<Record<'id' | 'videoOnlineId' | 'projectId' | 'checkType' | 'roomNum', string>>

/** The record without what only its own paths give. */
const recordOf = (meeting: Meeting) => ({ ...meeting, form: undefined, opinions: undefined })
