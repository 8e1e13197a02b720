import { textOf } from '../../blocks/dictionary/dictionaries'
import { seededPicture } from '../../blocks/media/pictures'
import {
  createMeeting,
  kindOf,
  meetingsOf,
  namesOf,
  type Meeting,
  type NewMeeting,
} from '../../blocks/meetings/meetings'
import { meetingOf, ownMeetingOf, recordOf, startMeeting } from '../../blocks/meetings/steps'
import { people } from '../../blocks/persons/people'
import { projectOf, projects } from '../../blocks/projects/projects'
import { refuse, type Platform } from '../../machinery/platform'

/** By `innerType`: the name of the sub-item, and its check items. The first two of each need a verdict. */
const subItems: Record<string, [name: string, ...items: string[]]> = {
  1: [
    '塔身',
    '塔材镀锌层：镀锌层均匀，无锈蚀、无漏镀',
    '塔身垂直度：偏差不大于塔高的1/1500',
    '爬梯与平台：安装牢固，护笼完整',
  ],
  2: [
    '塔基',
    '基础外观：混凝土表面无蜂窝、无露筋',
    '接地电阻：实测不大于10欧',
    '场地恢复：回填密实，排水通畅',
  ],
  4: ['外市电', '电缆敷设：规格与路由符合设计', '配电箱：接线牢固，孔洞封堵严实'],
}

export const checkItemsOf = (innerTypes: string[]) =>
  innerTypes.flatMap((innerType) => {
    const [innerTypeName, ...items] = subItems[innerType] ?? []
    return items.map((item, index) => {
      const [hideTableName, remarks] = item.split('：')
      return {
        id: `${innerType}0${index}`,
        innerType,
        innerTypeName,
        hideTableName,
        remarks,
        imgIcon: index < 2 ? '1' : '2',
      }
    })
  })

/** An acceptance of a completion or of a handover, by video or on site. Its close brings the whole record. */
export function callAcceptance(platform: Platform, called: NewMeeting, checkMethods: string): Meeting {
  const { acceptRequir, acceptRequirName } = projectOf(called.projectId) ?? refuse('项目不存在')
  const meeting = createMeeting(platform, called)
  meeting.closing = ({ videoAcceptCheckVO, videoDimensionCheckVO }) => {
    meeting.form = { ...meeting.form, ...((videoAcceptCheckVO ?? videoDimensionCheckVO) as object) }
  }
  const method = { checkMethods, checkMethodsName: textOf('check_methods', checkMethods) }
  return Object.assign(meeting, method, {
    acceptRequir,
    acceptRequirName,
    acceptOverdate: '2026-04-24 11:30:00',
  })
}

/** The record of a meeting that has one, with its participants' opinions in one text. */
export function acceptanceOf(meeting: Meeting) {
  const { form, id, createUser, opinions } = meeting
  const vidoeOption = Object.entries(opinions)
    .map(([userId, { remark }]) => `${namesOf(userId)}：${remark}`)
    .join('\n')
  return form
    ? { ...recordOf(meeting), ...form, id: `${id}1`, videoOnlineId: id, createUser, vidoeOption }
    : null
}

export default function completionAcceptance(platform: Platform): void {
  seed(platform)

  // A renovation counts as unfinished.
  platform.on('GET', 'project/project/isComplete', ({ fields }) =>
    projectOf(fields.projectId)?.buildType === '2'
      ? { isComplete: false, msg: '该项目还有未完成的作业打卡，暂不能发起完工验收' }
      : { isComplete: true },
  )

  platform.on('POST', 'orvex/videoonline/submit', ({ body, userId }) => {
    const { projectId, checkType, checkMethods } = body as Record<string, string>
    const called = { projectId, checkType: kindOf(checkType), createUser: userId }
    return callAcceptance(platform, called, String(checkMethods)).id
  })

  platform.on('GET', 'orvex/videoonline/js_project_unit', () =>
    Object.keys(subItems).map((unitType) => ({ unitType })),
  )
  platform.on('GET', 'system/videoaccepdict/jsqdlist', ({ fields }) =>
    checkItemsOf(fields.inInnerType.split(',')),
  )
  platform.on('POST', 'orvex/videoonline/insideCheckStart', (ask) => startMeeting(platform, ask))
  platform.on('GET', 'videoacceptcheck/videoacceptcheck/detail', (ask) =>
    acceptanceOf(meetingOf(platform, ask)),
  )

  platform.on('POST', 'videoacceptcheck/videoacceptcheck/submit', (ask) => {
    ownMeetingOf(platform, ask).form = ask.body as Meeting['form']
    return true
  })

  platform.on('GET', 'orvex/videoonline/videoByProIdOrTypeDetail', ({ fields }) =>
    meetingsOf(platform)
      .filter(
        ({ projectId, checkType, status }) =>
          projectId === fields.projectId && checkType === '3' && status === '2',
      )
      .map((meeting) => {
        const [innerTableList, hideTableList] = [
          meeting.form?.innerResultJson,
          meeting.form?.checkResultJson,
        ].map((text): unknown => JSON.parse(String(text ?? '[]')))
        return {
          ...recordOf(meeting),
          videoAcceptCheckVO: { ...acceptanceOf(meeting), innerTableList, hideTableList },
        }
      }),
  )
}

/** The record of a completion before anything is judged. */
export const unjudged = {
  innerResultJson: JSON.stringify(
    Object.entries(subItems).map(([innerType, [innerTypeName]]) => ({
      innerType,
      innerTypeName,
      hideRadio: '',
    })),
  ),
  checkResultJson: JSON.stringify(checkItemsOf(Object.keys(subItems))),
}

function seed(platform: Platform): void {
  const joinUsers = people.supervisor.id
  const held = { joinUsers, joinUsersName: namesOf(joinUsers), remarks: '塔身、塔基完工，请各方验收' }
  const problemsList = [
    { title: '场地未清理', textNotes: '塔基东侧遗留模板和余土', beforePhotos: seededPicture(3) },
  ]
  const judged = {
    innerResultJson: unjudged.innerResultJson.replace('"hideRadio":""', '"hideRadio":"1"'),
    checkResultJson: JSON.stringify(checkItemsOf(['1']).map((item) => ({ ...item, hideRadio: '合格' }))),
    problems: '2',
    evMap: { problemsList },
  }
  const onSite = {
    innerTypeName: '塔基',
    sitePhotos: [1, 2].map(seededPicture).join(),
    siteVideos: 'media/sample.mp4',
  }
  const seeds: [project: number, checkMethods: string, Partial<Meeting>][] = [
    [0, '1', { status: '2', ...held, form: judged }],
    [1, '2', { status: '2', form: { ...judged, ...onSite } }],
    [2, '2', {}],
    [5, '1', { status: '1', ...held, form: unjudged }],
    [6, '1', {}],
  ]
  for (const [project, checkMethods, more] of seeds) {
    const called = { projectId: projects[project].id, createUser: people.areaManager.id, ...more }
    callAcceptance(platform, { checkType: '3', createTime: '2026-04-24 10:00:00', ...called }, checkMethods)
  }
}
