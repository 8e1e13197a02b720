/*
 * Lists the side-stations of maintenance work and lets the named supervisor fill each in. The
 * stored stands keep codes and ids; present adds the texts for both list and detail. The number of
 * waiting stands is kept in the counts shared with the meetings, so it has to be worked out anew
 * after each change.
 */
import { textOf } from '../../blocks/dictionary/dictionaries'
import { meetingCounts } from '../../blocks/meetings/counts'
import { everybody, people } from '../../blocks/persons/people'
import { projects } from '../../blocks/projects/projects'
import { pageOf, refuse, type Platform } from '../../machinery/platform'
import type { Fields } from '../../machinery/workflow'
import { namesOf, writtenDay } from '../diary/diaries'

/** The side-stations of maintenance work. Each waits for its site supervisor, who fills it in once. */
export default function maintenanceStations(platform: Platform): void {
  const stands = platform.state(maintenanceStands)
  // Compares as text, so a status sent as the number 1 still counts as waiting.
  const isWaiting = ({ status }: Fields) => String(status) === '1'
  // Counts the waiting stands of all supervisors, not just those of the person asking.
  const count = () => (platform.state(meetingCounts).videoCountNine = stands.filter(isWaiting).length)
  const present = (stand: Fields) => ({
    ...stand,
    ...namesOf(stand),
    specialLogtypeName: textOf('special_logtype', stand.specialLogtype),
    isSuperName: { 1: '否', 2: '是' }[stand.isSuper ?? ''] ?? '',
    superUserName: everybody.find(({ id }) => id === stand.superUser)?.name,
    statusName: isWaiting(stand) ? '待填写' : '已提交',
  })
  const standOf = (id?: string) => stands.find((stand) => stand.id === id) ?? refuse('旁站记录不存在')
  // Sets the number at the start, before anything has been submitted.
  count()

  platform.on('GET', 'scene/mainsuperstand/list', ({ fields }) =>
    pageOf(
      stands.filter(({ projectName }) => projectName?.includes(fields.projectName ?? '')).map(present),
      fields,
    ),
  )

  platform.on('GET', 'scene/mainsuperstand/detail', ({ fields }) => present(standOf(fields.id)))

  platform.on('POST', 'scene/mainsuperstand/submit', ({ userId, body }) => {
    const stand = standOf((body as Fields).id)
    // Both checks come before the assign, so a refused submission leaves the stand as it was.
    if (!isWaiting(stand)) refuse('该旁站记录已提交')
    if (stand.superUser !== userId) refuse('只有现场监理可以填写旁站记录')
    Object.assign(stand, body)
    // Has to follow the assign, since the status it counts by may have come with the body.
    count()
    return true
  })
}

/**
 * Shared by the stands from the fourth on; the spread gives each its own copy of these fields.
 */
const filled = {
  ...writtenDay(5),
  status: '2',
  isSuper: '2',
  specialLogtype: '1',
  workUnitBefore: '已核对登高证，班组完成安全技术交底并签字。',
  workSafety: '提示高处坠落风险，全程双钩挂设；当日工作已完成。',
}

/** The first two wait for the demo supervisor, the third for a colleague. */
export function maintenanceStands(platform: Platform): Fields[] {
  const colleague = everybody.find(({ account }) => account === 'jlytfanwei')
  // Takes at most 13 projects of build type '3', so there may be fewer stands.
  const maintained = projects.filter(({ buildType }) => buildType === '3').slice(0, 13)
  // The spread at the end decides the state: places 0 to 2 wait with empty fields, the others are
  // filled in. Place 2 goes to the colleague, so the demo supervisor sees a waiting stand that he
  // may not submit.
  return maintained.map((project, place) => ({
    id: platform.newId(),
    dailyWorkId: platform.newId(),
    projectId: project.id,
    projectName: project.name,
    projectNum: project.projectCode,
    cityId: project.cityName,
    cityName: project.cityNameStr,
    areaId: project.areaName,
    areaName: project.areaNameStr,
    address: project.address,
    longitude: project.longitude,
    latitude: project.latitude,
    superUnit: project.supervision,
    superUser: place === 2 ? colleague?.id : people.supervisor.id,
    allSuperUser: project.superChief,
    ...(place < 3 ? { status: '1', isSuper: '', supervisionDate: '', imgPath: '' } : filled),
  }))
}
