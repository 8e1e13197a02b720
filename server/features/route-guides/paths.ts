/*
 * Builds route guides from the first 36 projects when the module loads, then serves them as a
 * searchable list, along with a plain text answer for navigation.
 */
import { people } from '../../blocks/persons/people'
import { projects } from '../../blocks/projects/projects'
import { pageOf, type Platform } from '../../machinery/platform'

/**
 * Handed out in turn by index % 3, so guides 0, 3 and 6 share the first text, which has a line
 * break to show.
 */
const ways = [
  '沿省道向北至K12+300处右转，进入2#林道。\n最后800米坡度约15%，雨天只能步行；大门钥匙在村委会&护林站各有一把。',
  '县城出发沿滨河路行驶6公里，过石桥后左转，站址在小学围墙东侧，车辆可直达。',
  '从小区北门进入，到物业登记后乘货梯上楼顶。',
]

/** The third guide has no coordinates. */
export const guides = projects.slice(0, 36).map((project, index) => ({
  id: project.id,
  projectName: project.name,
  projectCode: project.projectCode,
  cityName: project.cityNameStr,
  areaName: project.areaNameStr,
  createUserName: people.designer.name,
  arriveDesc: ways[index % ways.length],
  lng: index === 2 ? '' : project.longitude,
  lat: index === 2 ? '' : project.latitude,
  searchKey: index ? project.address : `${project.address}2#林道&护林站`,
}))

export default function routeGuides(platform: Platform): void {
  // Without a project name the search text is empty, which every name includes, so the whole list
  // is paged.
  platform.on('GET', 'scene/stationdesc/list', ({ fields }) =>
    pageOf(
      guides.filter(({ projectName }) => projectName.includes(fields.projectName ?? '')),
      fields,
    ),
  )
  // In the place of the map service.
  platform.onOpen(
    'GET',
    'map/navigation',
    ({ fields }) =>
      new Response(`导航至 ${fields.to}`, { headers: { 'content-type': 'text/plain; charset=utf-8' } }),
  )
}
