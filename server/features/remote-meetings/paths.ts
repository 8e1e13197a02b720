import { unjudged } from '../completion-acceptance/paths'
import { createMeeting, kindOf, namesOf } from '../../blocks/meetings/meetings'
import { meetingOf, startMeeting } from '../../blocks/meetings/steps'
import { people } from '../../blocks/persons/people'
import { projects } from '../../blocks/projects/projects'
import type { Platform } from '../../machinery/platform'

/** Remote surveys, delivery acceptances and remote checks: each keeps the form that it was started with. */
export default function remoteMeetings(platform: Platform): void {
  seedMeetings(platform)

  for (const path of ['remoteSurvey', 'deliverCheck', 'videoRemote']) {
    platform.on('POST', `orvex/videoonline/${path}-start-process`, (ask) => startMeeting(platform, ask))
  }

  // Its room shows the check items of a completion beside the form.
  platform.on('POST', 'orvex/videoonline/insideCheck-start-process', (ask) =>
    startMeeting(platform, { ...ask, body: { ...unjudged, ...(ask.body as object) } }),
  )

  for (const record of ['videoremotesurvey', 'videoinsidecheck', 'videodelivercheck', 'videoremote']) {
    platform.on('GET', `orvex/${record}/detail`, (ask) => {
      const { form, id, createUser } = meetingOf(platform, ask)
      return form ? { ...form, videoOnlineId: id, createUser } : null
    })
  }
}

/** Of each kind one meeting that waits for its creator, one that runs and one that has ended. */
function seedMeetings(platform: Platform): void {
  const { areaManager, projectManager, supervisor, designer } = people
  const joinUsers = [supervisor, designer].map(({ id }) => id).join(',')
  const joined = { joinUsers, joinUsersName: namesOf(joinUsers) }
  const seeds = Object.entries(sampleForms).flatMap(([checkType, sample], kind) =>
    [
      { status: '0', createUser: areaManager.id, createTime: '2026-04-30 16:20:00' },
      { status: '1', createUser: projectManager.id, createTime: '2026-04-30 09:05:00', ...joined },
      { status: '2', createUser: areaManager.id, createTime: '2026-04-24 10:40:00', ...joined },
    ].map((meeting, index) => {
      const { id: projectId, name, address } = projects[kind * 3 + index]
      const site = { projectName: name, baseStationName: name, detailedAddress: address, xxhAddress: address }
      const form = meeting.status === '0' ? undefined : { ...sample, ...site, ...joined }
      return { projectId, checkType: kindOf(checkType), form, ...meeting }
    }),
  )
  // A finished and an unfinished project wait for their completion acceptance, below the deliveries.
  for (const buildType of ['2', '1']) {
    const projectId = projects.filter((project) => project.buildType === buildType)[6].id
    createMeeting(platform, { projectId, checkType: '3', listedAs: '4', createUser: areaManager.id })
  }
  for (const seed of seeds.reverse()) createMeeting(platform, seed)
}

/** What creators have entered on site, by the kind of the meeting. */
const sampleForms: Record<string, Record<string, unknown>> = {
  1: {
    demandLongitude: '104.2531',
    demandLatitude: '26.1387',
    latelyLongitude: '104.2702',
    latelyLatitude: '26.1411',
    actualLongitude: '104.2533',
    actualLatitude: '26.1392',
    offsetDistance: 0.0592,
    heightRequirement: '35',
    machineRoomType: '一体化机柜',
    orvexType: '单管塔',
    floorStationHeight: '无',
    groundStationHeight: '1.2',
    introductionType: '直供电',
    leadInDistance: '180',
    otherInstructions: '进场道路窄，吊车需从村东绕行。',
  },
  4: {
    checkDate: '2026-04-24',
    longitude: '104.2533',
    latitude: '26.1392',
    oneReview: '35米，与设计一致',
    twoReview: '6副，安装牢固',
    threeReview: '不涉及楼顶支撑杆',
    fourReview: '机柜前后预留空间满足要求',
    fiveReview: '直流配电已上电，熔丝容量符合要求',
    sixReview: '走道平直，已接地',
    sevenReview: '已用防火泥封堵',
    eightReview: '接地电阻4.2欧',
    checkConclusion: '验收合格，同意交付',
  },
  5: { remarks: '核查塔基回填与场地恢复情况' },
}
