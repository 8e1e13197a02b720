/*
 * Takes a survey from its order through assignment, field work and two reviews. The survey chief
 * can send it back to the field from task3; the designer's review leads to task5, where the chief
 * hands it in again to task4. The seed records build on one another, each adding what the next
 * steps need, so that a process can start halfway.
 */
import { seededDocument, seededPicture } from '../../../blocks/media/pictures'
import { candidates, nameOf, people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'

const { projectManager: by, surveyor, designer } = people
const ordered = { surveyChief: surveyor.id, stationName: '山顶基站', comment: '' }
/**
 * sceneUser must be known before task2, which finds its person by it.
 */
const assigned = { ...ordered, sceneUser: surveyor.id, methodDate: '2026-04-20' }
/**
 * file2 holds two pictures in one string, joined by a comma.
 */
const surveyed = {
  ...assigned,
  methodName: '钻探',
  methodTool: 'XY-100型钻机',
  other: '地下水位埋深约6米',
  file1: seededPicture(1),
  file2: [2, 3].map(seededPicture).join(),
  file4: seededPicture(4),
  file5: 'media/sample.mp4',
}
/**
 * designUser is what task4 waits for, so seeds at task4 and task5 build on this record.
 */
const reported = { ...surveyed, fileReport: seededDocument, designUser: designer.id }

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
  // The choice of people depends on the step: at status '1' field surveyors are offered for the
  // assignment, at any other status designers.
  present: ({ status, sceneUser, designUser }) => ({
    surveyScene: sceneUser,
    surveySceneName: nameOf(sceneUser),
    designUserName: nameOf(designUser),
    person: candidates(status === '1' ? 'surveyuser' : 'designuser'),
  }),
  seeds: [
    { by, project: 20, record: ordered },
    { by, project: 21, step: 'task1', record: ordered },
    { by, project: 22, step: 'task2', record: assigned },
    { by, project: 23, step: 'task4', record: reported },
    { by, project: 25, step: 'task3', record: surveyed },
    { by, project: 26, step: 'task5', record: { ...reported, comment: '请补充持力层承载力' } },
    { by, project: 27, step: 'task3', record: reported, finished: true },
  ],
})
