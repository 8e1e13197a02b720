/*
 * Runs the internal acceptance meetings of the maintenance line, from the call to the end. `call`
 * creates a waiting meeting, `begin` ties it to a sub-item and gives it an empty form, and
 * `fillIn` merges the submitted answers into that form. Status goes from '0' when waiting to '1'
 * when begun, and the seeds set '2' for ended. The seeds pass through the same three functions as
 * the requests.
 */
import { createMeeting, meetingsOf, namesOf, setStatus, type Meeting } from '../../blocks/meetings/meetings'
import {
  credentialsFor,
  endMeeting,
  meetingOf,
  meetingPage,
  ownMeetingOf,
  recordOf,
} from '../../blocks/meetings/steps'
import { people } from '../../blocks/persons/people'
import { projects } from '../../blocks/projects/projects'
import { refuse, type Platform } from '../../machinery/platform'

/** The five sub-items from `innerType` 1 on, with the number of items in each section of their checklists. */
const subItems = [
  { name: '塔桅', path: 'install', sections: [3, 3, 3, 4, 1, 1] },
  { name: '塔桅基础', path: 'basic', sections: [6, 5, 4, 5, 6] },
  { name: '机房机柜', path: 'room', sections: [16, 6] },
  { name: '外市电', path: 'external', sections: [5, 11] },
  { name: '电源、蓄电池、空调', path: 'power', sections: [6, 6, 6] },
]
/**
 * Each of these answers gets a twin field with its wording, such as `pmsWorkFitName`.
 */
const questions = ['frequentlyReform', 'pmsWorkFit', 'senseDeviceFit', 'monitorFit']

/**
 * `innerType` is the place in `subItems` plus one, as text, and stays unset until `begin`.
 */
type Acceptance = Meeting & { innerType?: string }
type Sent = Record<string, string>

const line = 'maintenance'

/** The maintenance line's internal acceptances: each meeting has the checklist of one sub-item. */
export default function internalAcceptance(platform: Platform): void {
  seed(platform)
  const api = 'wh/orvex/videoonline/'

  platform.on('GET', `${api}chatroom-list`, ({ fields }) => meetingPage(platform, fields, ['3'], line))

  platform.on('GET', `${api}project-unit`, () =>
    subItems.map(({ name }, index) => ({ unitType: String(index + 1), unitTypeStr: name })),
  )

  platform.on('POST', `${api}start-wh-chatroom`, ({ body, userId }) => {
    const { projectId, roomNum } = body as Sent
    // A meeting that waits under the same room number, project and creator is taken up; otherwise
    // a new one is called.
    const listed = meetingsOf(platform).find(
      (one) =>
        one.status === '0' &&
        one.roomNum === roomNum &&
        one.projectId === projectId &&
        one.createUser === userId,
    )
    return recordOf(begin(platform, listed ?? call(platform, projectId, userId), body as Sent))
  })

  platform.on('POST', `${api}into-wh-chatroom`, (ask) => {
    const meeting = meetingOf(platform, ask)
    return { ...credentialsFor(meeting), videoOnline: recordOf(meeting) }
  })

  platform.on('GET', `${api}videoOnlineDetail`, (ask) => {
    const meeting = meetingOf(platform, ask)
    return { videoData: recordOf(meeting), form: meeting.form }
  })

  // One submit route for each sub-item, such as `videoinnerbasic/submit` for the second.
  for (const [index, { path }] of subItems.entries()) {
    platform.on('POST', `wh/orvex/videoinner${path}/submit`, (ask) => {
      const meeting: Acceptance = ownMeetingOf(platform, ask)
      // The place counts from 0 and `innerType` from 1, so the route at place 1 takes only
      // meetings with '2'. This keeps a checklist from landing on another sub-item's form.
      if (Number(meeting.innerType) !== index + 1) refuse('验收分项不匹配')
      fillIn(meeting, ask.body as Sent)
      return true
    })
  }

  platform.on('POST', `${api}closeVideo`, (ask) => endMeeting(platform, ask))
}

function call(
  platform: Platform,
  projectId: string,
  createUser: string,
  more: Partial<Meeting> = {},
): Meeting {
  const roomName = `${projects.find(({ id }) => id === projectId)?.name}内部验收`
  const named = { roomName, checkTypeName: '(维护)内部验收' }
  // `more` is spread last, so a caller can override any of the defaults; the seeds use it to set
  // `createTime`.
  return createMeeting(platform, { projectId, createUser, line, checkType: '3', ...named, ...more })
}

/** With the start comes the empty checklist. */
function begin(platform: Platform, meeting: Meeting, invitation: Sent): Meeting {
  const { innerType, joinUsers, remarks } = invitation
  // Comes before `setStatus`, so a wrong or absent sub-item leaves the meeting waiting. Type '2'
  // reads place 1, while an absent one gives NaN and finds nothing.
  const innerTypeName = subItems[Number(innerType) - 1]?.name ?? refuse('请选择验收分项')
  setStatus(platform, meeting, '1')
  const { id: videoOnlineId, createUser, projectName, projectCode } = meeting
  const form = { id: platform.newId(), videoOnlineId, createUser, projectName, projectCode, isDeleted: 0 }
  // Changes the meeting in place and returns the same object, which lets the callers chain it.
  return Object.assign(meeting, {
    innerType,
    innerTypeName,
    joinUsers,
    joinUsersName: namesOf(joinUsers),
    remarks,
    form,
  })
}

function fillIn(meeting: Meeting, sent: Sent): void {
  // Only '2' reads as yes; '1' and a missing answer both read as no. The words are spread last and
  // so win over any that were sent.
  const words = questions.map((name) => [`${name}Name`, sent[name] === '2' ? '是' : '否'])
  meeting.form = { ...meeting.form, ...sent, ...Object.fromEntries(words) }
}

/** The answers of a checklist that found nothing wrong. */
export function passedChecklist(innerType: number): Sent {
  // Sections become letters and items numbers: type 4 has sections of 5 and 11, so its ids run
  // from A1 to A5 and from B1 to B11, 16 in all.
  const items = subItems[innerType - 1].sections.flatMap((count, place) =>
    Array.from({ length: count }, (_, index) => `${'ABCDEF'[place]}${index + 1}`),
  )
  // The first question, `frequentlyReform`, gets '1' and the other three '2', so `fillIn` words
  // them as no, yes, yes, yes.
  return {
    checkDate: '2026-04-22',
    reformContent: '汛期隐患专项整治',
    checkResult: '现场与设计一致，资料齐全',
    ...Object.fromEntries(questions.map((name, index) => [name, index ? '2' : '1'])),
    deviceWarnningReason: '无告警',
    ...Object.fromEntries(
      items.flatMap((id) => [
        [`check${id}`, '合格'],
        [`remark${id}`, '现场核对无误'],
      ]),
    ),
  }
}

/** An ended meeting for each sub-item, one that runs, and one that waits for its creator. */
function seed(platform: Platform): void {
  const { areaManager, supervisor, constructionManager } = people
  // Places 0 to 6 are read below, so at least seven projects must have `buildType` '3'.
  const repairs = projects.filter(({ buildType }) => buildType === '3')
  const invite = (innerType: number) => ({
    innerType: String(innerType),
    joinUsers: `${supervisor.id},${constructionManager.id}`,
    remarks: `${subItems[innerType - 1].name}整治完工，请各方验收`,
  })
  for (const index of subItems.keys()) {
    const meeting = call(platform, repairs[index].id, areaManager.id, { createTime: '2026-04-22 10:00:00' })
    // `begin` has to come first, because it replaces the form that `fillIn` adds to.
    fillIn(begin(platform, meeting, invite(index + 1)), passedChecklist(index + 1))
    setStatus(platform, meeting, '2')
  }
  begin(
    platform,
    call(platform, repairs[5].id, areaManager.id, { createTime: '2026-04-30 09:30:00' }),
    invite(2),
  )
  // Stays at the call, so it has neither sub-item nor form until its creator starts it.
  call(platform, repairs[6].id, areaManager.id, { createTime: '2026-04-30 15:10:00' })
}
