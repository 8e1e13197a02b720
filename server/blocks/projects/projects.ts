import { textOf } from '../dictionary/dictionaries'
import { cities, companies, people } from '../persons/people'

/** A project as the platform's lists give it, whole. */
export interface Project {
  id: string
  name: string
  projectCode: string
  stationCode: string
  year: number
  /** Ids of the city and the district, with their names beside them. */
  cityName: string
  cityNameStr: string
  areaName: string
  areaNameStr: string
  address: string
  latitude: string
  longitude: string
  buildType: string
  buildTypeStr: string
  constructionType: string
  constructionTypeStr: string
  /** "2" when the site lies in forest or grassland. */
  isForestGrassland: string
  supervision: string
  superScene: string
  superSceneName: string
  superChief: string
  safetyriskType: string
  safetyriskTypeStr: string
  repairType: string
  repairTypeStr: string
  repairContent: string
  acceptRequir: string
  acceptRequirName: string
}

const villages = [
  '白沙',
  '东岭',
  '上河',
  '枫林',
  '石桥',
  '青坪',
  '鹤峰',
  '柳塘',
  '云台',
  '双溪',
  '古渡',
  '红岩',
  '平湖',
]
const spots = ['村北', '小学旁', '高速服务区', '林场', '变电站', '工业园', '水库', '加油站', '乡政府', '岭顶']
/** What is built, as "1" a new build, "2" a renovation or "3" maintenance, of which project type. */
const works = [
  { work: '新建落地单管塔', buildType: '1', constructionType: '1' },
  { work: '新建角钢塔', buildType: '1', constructionType: '1' },
  { work: '新建楼面抱杆', buildType: '1', constructionType: '2' },
  { work: '改造拉线塔', buildType: '2', constructionType: '1' },
  { work: '整治塔桅机房', buildType: '3', constructionType: '1' },
]
const buildTypes: Record<string, string> = { 1: '新建', 2: '改造', 3: '维护整治' }

/**
 * Every project of the demo province, the newest first. The first one lies in the forest, the second does not. Of ten
 * projects, one has no project type yet, and of two in maintenance, one has neither repair type nor risk level.
 */
export const projects: Project[] = Array.from({ length: 5000 }, (_, index) => makeProject(index))

export const projectOf = (id: string): Project | undefined => projects.find((project) => project.id === id)

function makeProject(index: number): Project {
  const city = cities[index % 3]
  const area = cities.find(({ parentId }) => parentId === city.id) ?? city
  const year = 2026 - Math.floor(index / 1700)
  const village = villages[index % villages.length]
  const spot = spots[Math.floor(index / villages.length) % spots.length]
  const { work, buildType, constructionType: type } = works[index % works.length]
  const constructionType = index % 10 === 5 ? '' : type
  const repairType = buildType === '3' && index % 10 === 4 ? String(1 + (Math.floor(index / 10) % 5)) : ''
  const safetyriskType = repairType && '2'
  const number = String(index + 1).padStart(6, '0')
  return {
    id: String(1459100000000000000n + BigInt(index) * 7919n),
    name: `${city.name.replace('市', '')}${area.name}${village}${spot}${work}项目${index < 650 ? '' : `（${Math.floor(index / 650) + 1}期）`}`,
    projectCode: `${String(year).slice(2)}CYLX${number}`,
    stationCode: `CYZ${number}`,
    year,
    cityName: city.id,
    cityNameStr: city.name,
    areaName: area.id,
    areaNameStr: area.name,
    address: `${city.name}${area.name}${village}${spot}`,
    latitude: (26.1 + ((index * 37) % 1000) / 1000).toFixed(6),
    longitude: (104.2 + ((index * 53) % 1000) / 1000).toFixed(6),
    buildType,
    buildTypeStr: buildTypes[buildType],
    constructionType,
    constructionTypeStr: textOf('construction_type', constructionType),
    isForestGrassland: index % 2 ? '1' : '2',
    supervision: companies[2].id,
    superScene: people.supervisor.id,
    superSceneName: people.supervisor.name,
    superChief: people.chiefSupervisor.id,
    safetyriskType,
    safetyriskTypeStr: textOf('safetyrisk_type', safetyriskType),
    repairType,
    repairTypeStr: textOf('repair_type', repairType),
    repairContent: repairType && '塔桅1座，机房1间',
    acceptRequir: index % 2 ? '1' : '2',
    acceptRequirName: index % 2 ? '否' : '是',
  }
}
