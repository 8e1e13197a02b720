import { createMeeting, namesOf, type Kind, type Meeting } from '../../blocks/meetings/meetings'
import {
  endMeeting,
  meetingOf,
  meetingPage,
  ownMeetingOf,
  recordOf,
  startMeeting,
} from '../../blocks/meetings/steps'
import { people } from '../../blocks/persons/people'
import { refuse, type Platform } from '../../machinery/platform'
import { timeText } from '../../machinery/time'
import { plansOf } from '../plans/plans'

const lines = [
  {
    line: 'js',
    checkType: '8',
    api: 'orvex/videospecialremote',
    meetings: 'orvex/videoonline',
    start: 'videoSpecialRemote',
  },
  {
    line: 'wh',
    checkType: '11',
    api: 'videospecialremote/whvideospecialremote',
    meetings: 'wh/orvex/videoonline',
    start: 'whVideoSpecialRemote',
  },
] as const

/** The checks for fire safety before and after a day's work in a forest. */
export default function forestChecks(platform: Platform): void {
  for (const { line, checkType, api, meetings, start } of lines) {
    seed(platform, line, checkType)

    platform.on('GET', `${meetings}/chatroom-list-phone`, ({ fields }) => meetingPage(platform, fields))
    platform.on('POST', `${meetings}/${start}-start-process`, (ask) => startMeeting(platform, ask))

    platform.on('GET', `${api}/detail`, (ask) => {
      const meeting = meetingOf(platform, ask)
      const { id, form, status } = meeting
      return form ? { ...recordOf(meeting), ...form, id: `8${id.slice(1)}`, videoOnlineId: id, status } : null
    })

    platform.on('POST', `${api}/submit`, (ask) => {
      const meeting = ownMeetingOf(platform, ask)
      const { checkResultJson, agreeEnter } = ask.body as Record<string, string>
      meeting.form = { ...meeting.form, checkResultJson, agreeEnter }
      return true
    })
  }

  platform.on('POST', `${lines[1].api}/whPhoneCloseVideo`, (ask) => endMeeting(platform, ask))
}

/** Today's entry and exit wait for the crew; one check is made on site, and one has ended. */
function seed(platform: Platform, line: 'js' | 'wh', checkType: Kind) {
  const [tomorrows, todays] = plansOf(platform, line)
  const joined = { joinUsers: people.supervisor.id, joinUsersName: namesOf(people.supervisor.id) }
  const entry = { workType: '1', workTypeName: '进场' }
  const exit = { workType: '2', workTypeName: '离场' }
  const checkResultJson = JSON.stringify([
    { hideTableName: '周围环境', remark: '①施工现场无遗留火种，无安全隐患。', hideRadio: '合格' },
  ])
  const form = { checkResultJson, agreeEnter: '2', remarks: '基坑回填，清理现场枯枝' }
  const earlier = { workDateTime: '2026-04-24', createTime: '2026-04-24 17:10:00' }

  for (const [plan, check] of [
    [tomorrows, { ...exit, ...joined, ...earlier, status: '2', form }],
    [tomorrows, { ...entry, checkMethods: '2', checkMethodsName: '现场检查' }],
    [todays, { ...exit, faceType: '1' }],
    [todays, entry],
  ] as const) {
    const work = { dailyWorkId: plan.id, workDateTime: plan.workDateTime, createTime: timeText() }
    const meeting = createMeeting(platform, {
      projectId: plan.projectId ?? '',
      checkType,
      createUser: people.worker.id,
      ...{ ...work, checkMethods: '1', checkMethodsName: '远程会议视频检查', ...check },
    })
    meeting.closing = (body) => keepPhotos(meeting, body)
  }
}

function keepPhotos(meeting: Meeting, { videoSpecialRemoteVO, ...record }: Record<string, unknown>) {
  if (meeting.form?.agreeEnter !== '2') refuse('核查未通过，不能结束会议')
  meeting.form = { ...meeting.form, ...(videoSpecialRemoteVO ?? record) }
}
