/*
 * Describes the other side-stations, four kinds that share one flow with a single step. The
 * station function gives each seed the name and type of its kind, so the flow itself needs no
 * branches. The seeds are open reports of each kind, followed by the finished ones.
 */
import { people } from '../../../blocks/persons/people'
import { flow, type Seed } from '../../../machinery/workflow'
import { blankReport, filledReport, sampleVideo, withProject } from '../reports'

const standTypes = { 2: '开工旁站', 3: '塔身旁站', 4: '验收旁站', 5: '改造旁站' }

/**
 * The type is written after the record's own fields and so wins over them. Type 3 gives the name
 * 监理旁站--塔身旁站, standType '3' and standTypeStr 塔身旁站.
 */
const station = (standType: keyof typeof standTypes, project: number, record: object): Seed => ({
  by: people.chiefSupervisor,
  project,
  name: `监理旁站--${standTypes[standType]}`,
  record: { ...record, standType: String(standType), standTypeStr: standTypes[standType] },
})

/**
 * Laid over a blank report: an excuse for a missed stand together with the reason for its refusal.
 */
const declined = {
  missReason: '进站道路塌方，未能按时到场。',
  missImg: 'media/sample0.svg',
  passStatus: 2,
  nopassReason: '佐证图片看不出道路中断，请补充。',
}

/**
 * Made like open seeds; the flow below marks them as finished when it spreads them in.
 */
const finished = [
  station(2, 6, {
    ...filledReport,
    standDesc: '施工单位已对全体作业人员进行安全技术交底，签字齐全。',
    northImg: sampleVideo,
    disclosure: 'media/sample5.svg',
  }),
  station(3, 6, {
    ...filledReport,
    standDesc: '塔身分三段吊装，法兰螺栓紧固到位，垂直度符合要求。',
    northImg: 'media/sample5.svg',
    eastImg: 'media/sample2.svg',
    southImg: sampleVideo,
  }),
  station(4, 6, {
    ...filledReport,
    standDesc: '塔基、塔桅、外市电各分部已完工，接地电阻实测3.2Ω。',
    northImg: 'media/sample3.svg,media/sample4.svg',
    eastImg: sampleVideo,
  }),
  station(5, 8, {
    ...filledReport,
    standDesc: '更换拉线三根，新增抱杆两副。',
    northImg: 'media/sample2.svg',
  }),
]

export default flow({
  key: 'SupervisorReport',
  name: '监理旁站',
  category: 'flow_20',
  categoryName: '监理旁站',
  steps: {
    record: { name: '现场监理填写旁站记录', status: 1, who: 'superScene' },
  },
  detail: 'blade-desk/process/supervisorreport/detail',
  present: withProject,
  seeds: [
    station(2, 1, blankReport),
    station(3, 10, blankReport),
    station(4, 5, blankReport),
    station(5, 3, { ...blankReport, ...declined }),
    ...finished.map((seed) => ({ ...seed, finished: true })),
  ],
})
