import { people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'

export default flow({
  key: 'SurveyReport',
  name: '地勘报告',
  category: 'flow_3',
  categoryName: '地勘报告',
  steps: {
    task0: { name: '地勘负责人提交地勘计划、地勘报告', who: 'surveyChief', next: { ok: 'task1' } },
    task1: { name: '分配现场地勘人员', status: 1, who: 'surveyChief', next: { ok: 'task2' } },
    task2: { name: '现场地勘人员视频查勘', status: 2, who: 'sceneUser', next: { ok: 'task3' } },
    task3: { name: '地勘负责人审核', status: 3, who: 'surveyChief', next: { ok: 'task4', '': 'task2' } },
    task4: { name: '设计负责人审核', status: 4, who: 'designUser', next: { '': 'task5' } },
    task5: { name: '地勘负责人重新提交', status: 5, who: 'surveyChief', next: { ok: 'task4' } },
  },
  detail: 'blade-desk/process/surveyreport/detail',
  seeds: [
    { by: people.projectManager, project: 20, record: { surveyChief: people.surveyor.id } },
    { by: people.projectManager, project: 21, step: 'task1', record: { surveyChief: people.surveyor.id } },
    {
      by: people.projectManager,
      project: 22,
      step: 'task2',
      record: { surveyChief: people.surveyor.id, sceneUser: people.surveyor.id },
    },
    {
      by: people.projectManager,
      project: 23,
      step: 'task4',
      record: { surveyChief: people.surveyor.id, designUser: people.designer.id },
    },
  ],
})
