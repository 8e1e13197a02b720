/*
 * Builds the demo's 5000 projects once, when the module loads, and finds one by its id. Each
 * record is worked out from its index, with no chance or clock in it, so every start gives the
 * same ids, codes and coordinates. The lists of villages, spots and builds must stand above
 * `projects`, because `makeProject` reads them while that array is being filled.
 */
import { cities, companies, people } from './people'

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
/**
 * Order counts: the entry at position 3 is the one rebuilt tower, which `makeProject` knows by
 * that position. Each text starts with two characters that are cut off for the construction type,
 * so 新建角钢塔 gives 角钢塔.
 */
const builds = ['新建落地单管塔', '新建角钢塔', '新建楼面抱杆', '改造拉线塔', '新建景观塔']

/** Every project of the demo province, the newest first. The first one lies in the forest, the second does not. */
export const projects: Project[] = Array.from({ length: 5000 }, (_, index) => makeProject(index))

export const projectOf = (id: string): Project | undefined => projects.find((project) => project.id === id)

/**
 * Ids are summed as BigInt, since they lie beyond the integers that a number holds exactly. From
 * index 650 on the name ends in a phase, beginning with 2期.
 */
function makeProject(index: number): Project {
  const city = cities[index % 3]
  const area = cities.find(({ parentId }) => parentId === city.id) ?? city
  // Indexes 0 to 1699 fall in 2026, 1700 to 3399 in 2025 and the rest in 2024, which keeps the
  // newest first.
  const year = 2026 - Math.floor(index / 1700)
  const village = villages[index % villages.length]
  // Moves on once the villages have gone round: index 14 is the second village at the second spot.
  const spot = spots[Math.floor(index / villages.length) % spots.length]
  const build = index % builds.length
  const number = String(index + 1).padStart(6, '0')
  return {
    id: String(1459100000000000000n + BigInt(index) * 7919n),
    name: `${city.name.replace('市', '')}${area.name}${village}${spot}${builds[build]}项目${index < 650 ? '' : `（${Math.floor(index / 650) + 1}期）`}`,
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
    buildType: build === 3 ? '2' : '1',
    buildTypeStr: build === 3 ? '改造' : '新建',
    constructionType: String(build + 1),
    constructionTypeStr: builds[build].slice(2),
    isForestGrassland: index % 2 ? '1' : '2',
    supervision: companies[2].id,
    superScene: people.supervisor.id,
    superSceneName: people.supervisor.name,
    superChief: people.chiefSupervisor.id,
    safetyriskType: '1',
    safetyriskTypeStr: '一般风险',
    repairType: '',
    repairTypeStr: '',
    repairContent: '',
    acceptRequir: '1',
    acceptRequirName: '单站验收',
  }
}
