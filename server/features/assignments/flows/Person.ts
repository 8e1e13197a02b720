/*
 * Defines a flow of one step, in which the chief named in the record assigns people to a project.
 * `present` adds the choices and the names already chosen, and the seeds give it three open
 * examples and a finished one.
 */
import { candidates, nameOf, people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'

/**
 * The role to choose from for each `personType`, as text: '3' offers designers.
 */
const roles: Record<string, string> = { 2: 'surveyuser', 3: 'designuser', 4: 'superscene' }

export default flow({
  key: 'Person',
  name: '人员分配',
  category: 'flow_5',
  categoryName: '人员分配',
  steps: {
    assign: { name: '分配现场人员', who: 'chief' },
  },
  detail: 'blade-desk/process/person/detail',
  // A record without a type finds no role, so `person1` is an empty list. The other two choices do
  // not depend on the type.
  present: ({ personType = '', personUser1, personUser2, personUser3 }) => ({
    person1: candidates(roles[personType]),
    person2: candidates('superscene'),
    person3: candidates('superchief', 'superscene'),
    personName1: nameOf(personUser1),
    personName2: nameOf(personUser2),
    personName3: nameOf(personUser3),
  }),
  seeds: [
    { by: people.projectManager, project: 21, record: { personType: '2', chief: people.surveyor.id } },
    {
      by: people.projectManager,
      project: 23,
      record: { personType: '3', buidType: '1', chief: people.designer.id },
    },
    { by: people.projectManager, project: 0, record: { personType: '4', chief: people.chiefSupervisor.id } },
    {
      by: people.projectManager,
      project: 22,
      record: { personType: '2', chief: people.surveyor.id, personUser1: people.surveyor.id },
      finished: true,
    },
  ],
})
