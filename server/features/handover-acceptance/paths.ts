import { seededDocument, seededPicture } from '../../blocks/media/pictures'
import { namesOf, setStatus, type Meeting } from '../../blocks/meetings/meetings'
import { meetingOf, ownMeetingOf, recordOf, startMeeting } from '../../blocks/meetings/steps'
import { people } from '../../blocks/persons/people'
import { projects } from '../../blocks/projects/projects'
import type { Platform } from '../../machinery/platform'
import { acceptanceOf, callAcceptance } from '../completion-acceptance/paths'

const categories = {
  塔桅: ['塔身', '平台', '爬梯', '避雷针'],
  机房: ['墙体', '门锁', '走线架', '馈线窗'],
  动力配套: ['开关电源', '蓄电池', '空调', '配电箱'],
  外市电: ['变压器', '电缆', '电表', '杆路'],
  动环监控: ['监控主机', '门禁', '烟感', '摄像头'],
}
const subjects = ['型号、数量与设计一致', '安装牢固，外观无损伤', '标识齐全，资料已移交']

/** Sixty items: three of each of twenty things. */
export const template = Object.entries(categories).flatMap(([acceptCategoryName, classes], place) =>
  classes.flatMap((resourceClass, kind) =>
    subjects.map((hideTableName, index) => ({
      id: `${place}${kind}${index}`,
      acceptCategory: place + 1,
      ...{ acceptCategoryName, resourceClass, hideTableName },
    })),
  ),
)

export default function handoverAcceptance(platform: Platform): void {
  const api = 'videodimensioncheck/videodimensioncheck/'
  seed(platform)

  platform.on('GET', 'system/videodimensiondict/checkDimensList', () => template)

  platform.on('GET', `${api}getAcceptRequir`, ({ fields }) => ({
    项目编码: fields.PMSXMBM,
    入网状态: '已入网',
    设计规模: '35米单管塔1座，一体化机柜2台，外市电引入180米',
  }))

  platform.on('POST', `${api}videoDimnesStart`, (ask) => startMeeting(platform, ask))
  platform.on('GET', `${api}detail`, (ask) => acceptanceOf(meetingOf(platform, ask)))

  for (const path of ['submit', 'videoDimensionCheckSubmit']) {
    platform.on('POST', api + path, (ask) => {
      const meeting = ownMeetingOf(platform, ask)
      meeting.form = ask.body as Meeting['form']
      if (path !== 'submit') setStatus(platform, meeting, '2')
      return true
    })
  }

  platform.on('GET', 'orvex/videoonline/videoOnlineDetail', (ask) => {
    const meeting = meetingOf(platform, ask)
    return {
      videoData: { ...recordOf(meeting), repairContent: meeting.form?.repairContent },
      videoDetailedList: Object.entries(meeting.opinions).map(([userId, { result, remark }]) => ({
        userName: namesOf(userId),
        resultName: result === '0' ? '同意' : '不同意',
        remark,
      })),
      videoDimensionCheckVO: acceptanceOf(meeting),
    }
  })
}

function seed(platform: Platform): void {
  const joinUsers = people.supervisor.id
  const held = { joinUsers, joinUsersName: namesOf(joinUsers), remarks: '站点交维，请代维单位接收' }
  const passed = {
    checkResultJson: JSON.stringify(
      template.map((item, index) => ({ ...item, hideRadio: '合格', checkPhoto: seededPicture(index) })),
    ),
    ...{
      mainAcceptResult: '2',
      problems: '1',
      sitePhotos: seededPicture(61),
      siteVideos: 'media/sample.mp4',
    },
    siteRecord: JSON.stringify([{ name: '交维验收记录表.pdf', url: seededDocument }]),
  }
  const seeds: [project: number, checkMethods: string, Partial<Meeting>][] = [
    [
      1,
      '1',
      { status: '2', ...held, form: passed, opinions: { [joinUsers]: { result: '0', remark: '同意接收' } } },
    ],
    [5, '1', { status: '1', ...held, form: { checkResultJson: JSON.stringify(template) } }],
    [0, '2', {}],
    [6, '1', {}],
  ]
  for (const [project, checkMethods, more] of seeds) {
    const called = { projectId: projects[project].id, createUser: people.areaManager.id, ...more }
    callAcceptance(platform, { checkType: '10', createTime: '2026-04-28 14:00:00', ...called }, checkMethods)
  }
}
