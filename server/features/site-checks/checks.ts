/*
 * Turns the description of one check into a feature that defines its workflow and adds a route for
 * saving drafts. A failed check moves from the supervisor to the safety specialist; present adds
 * project, unit and person names whenever a record is told. The flows supply only their own rows
 * and texts, and `unit` for rows that belong to a construction unit.
 */
import { constructionUnits } from '../../blocks/persons/directory'
import { candidates, companies, nameOf, people } from '../../blocks/persons/people'
import { projectOf } from '../../blocks/projects/projects'
import { refuse, type Family } from '../../machinery/platform'
import { workflow, type Fields, type Flow } from '../../machinery/workflow'

/**
 * `report` becomes part of both the detail path and the temp-save path, so it must differ between
 * checks.
 */
interface SiteCheck extends Pick<Flow, 'key' | 'name'> {
  /** Its name in the paths. */
  report: string
  /** The project where one waits for the supervisor, and what it starts with. */
  project: number
  /**
   * Spread over superScene and an empty comment in the first seed, so it may replace either.
   */
  empty: object
  /** What a supervisor has found. */
  failed: object
}

/**
 * Serves as the choice of units, as the lookup for the rows and, by its first entry, as the unit
 * named in every check.
 */
const constructList = constructionUnits.slice(0, 3)
const { chiefSupervisor: by, supervisor, safetySpecialist } = people

/** The three checks with rows take the same road, and can be saved on the way. */
export const siteCheck =
  ({ key, name, report, project, empty, failed }: SiteCheck): Family =>
  (platform) => {
    const own = { superScene: supervisor.id, comment: '' }
    // The escalated step finds its person by safeUser, so seeds that start there must carry it.
    const escalated = { ...own, ...failed, safeUser: safetySpecialist.id, nopassNum: 1 }
    workflow(platform).define({
      key,
      name,
      category: 'flow_10',
      categoryName: `${name}--${constructList[0].deptName}`,
      steps: {
        check: { name: '现场监理检查', status: 1, who: 'superScene', next: { fail: 'escalated' } },
        escalated: { name: '安全质量专员处理', status: 3, who: 'safeUser' },
      },
      detail: `blade-desk/process/${report}/detail`,
      present,
      seeds: [
        { by, project, record: { ...own, ...empty } },
        { by, project: 15, step: 'escalated', record: escalated },
        {
          by,
          project: 16,
          step: 'escalated',
          record: { ...escalated, comment: '已督促整改并复查' },
          finished: true,
        },
      ],
    })

    // Merges the body into the stored record without moving the process on. Fields that aren't
    // sent keep their values, while a sent list replaces the old one whole.
    platform.on('POST', `blade-desk/process/${report}/temp-save`, ({ body }) => {
      // The target is looked up before anything is merged, so an unknown id is refused with no
      // record changed.
      Object.assign(
        workflow(platform).processOf((body as Fields).id ?? '')?.record ?? refuse('记录不存在'),
        body,
      )
      return true
    })
  }

/**
 * Computes names from ids at each telling, so they needn't be stored. Rows whose constId is
 * outside constructList get no constName, and a check without materialDetailList keeps it
 * undefined.
 */
function present(record: Fields): object {
  const project = projectOf(record.projectId ?? '')
  const { materialDetailList } = record as { materialDetailList?: Fields[] }
  const unitOf = ({ constId }: Fields) => constructList.find(({ id }) => id === constId)?.deptName
  return {
    projectCode: project?.projectCode,
    buildTypeStr: project?.buildTypeStr,
    constStr: constructList[0].deptName,
    supervisionStr: companies.find(({ id }) => id === project?.supervision)?.name,
    constructList,
    safeUsers: candidates('safequality'),
    safeUserName: nameOf(record.safeUser),
    materialDetailList: materialDetailList?.map((row) => ({ ...row, constName: unitOf(row) })),
  }
}

/**
 * Spread into seeded rows; its constId is in constructList, so present can find the name again.
 */
export const unit = { constId: constructList[0].id, constName: constructList[0].deptName }
