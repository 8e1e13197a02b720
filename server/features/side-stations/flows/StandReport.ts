/*
 * Describes the foundation side-station: the site supervisor fills in the report and the chief
 * supervisor reads it. The seeds build up in layers, from a blank report through a filled one to
 * one with review remarks, one for each stage of the flow.
 */
import { people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'
import { blankReport, filledReport, sampleVideo, withProject } from '../reports'

/**
 * The fields after the spread replace those of the general filled report.
 */
const poured = {
  ...filledReport,
  superChief: people.chiefSupervisor.id,
  surveyFlag: true,
  standDesc:
    '钢筋规格、间距与地脚螺栓定位符合图纸。C30商品混凝土分三层浇筑，振捣密实，坍落度160mm，留置试块两组。',
  northImg: 'media/sample1.svg,media/sample3.svg',
  eastImg: sampleVideo,
  southImg: 'media/sample0.svg',
}
/**
 * Laid over the poured report for the finished seed only, since the seed still in review has no
 * remarks yet.
 */
const reviewed = {
  agreeFlag: '2',
  remark: '持力层为粉质黏土，与地勘报告一致',
  deal: '按原设计施工',
  comment: '已阅，同意。',
}

export default flow({
  key: 'StandReport',
  name: '监理旁站--基础旁站',
  category: 'flow_20',
  categoryName: '基础旁站',
  steps: {
    record: { name: '现场监理填写旁站记录', status: 1, who: 'superScene', next: { ok: 'review' } },
    review: { name: '总监收阅', status: 2, who: 'superChief' },
  },
  detail: 'blade-desk/process/standreport/detail',
  present: withProject,
  seeds: [
    { by: people.chiefSupervisor, project: 0, record: { ...blankReport, surveyFlag: true } },
    { by: people.supervisor, project: 10, step: 'review', record: poured },
    { by: people.chiefSupervisor, project: 6, finished: true, record: { ...poured, ...reviewed } },
  ],
})
