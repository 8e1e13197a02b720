import { constructionUnits } from '../../blocks/persons/directory'
import { projectOf, projects } from '../../blocks/projects/projects'
import { numberedPageOf, refuse, type Platform } from '../../machinery/platform'
import { workflow, type Fields } from '../../machinery/workflow'
import { diariesOf, templateOf, withNames, writtenDay } from './diaries'

/** Diaries as records, and what their forms pick from. */
export default function diary(platform: Platform): void {
  const diaries = diariesOf(platform)
  for (const [place, { id, name }] of projects.slice(1, 13).entries())
    diaries.push({
      ...writtenDay(place + 1),
      logType: '1',
      id: platform.newId(),
      projectId: id,
      projectName: name,
    })

  platform.on('GET', 'project/project/constructlist', ({ fields }) => unitsOf(fields.projectId))

  platform.on('GET', 'scene/supervisionlog/spectadata', ({ fields }) => templateOf(fields.id))

  platform.on('GET', 'scene/supervisionlog/list', ({ fields }) =>
    numberedPageOf(
      diaries.filter(({ projectName }) => projectName?.includes(fields.projectName ?? '')).map(withNames),
      fields,
    ),
  )

  platform.on('GET', 'scene/supervisionlog/detail', ({ fields }) => {
    const found =
      diaries.find(({ id }) => id === fields.id) ?? workflow(platform).processOf(fields.id)?.record
    return found && withNames(found)
  })

  platform.on('POST', 'scene/supervisionlog/submit', ({ body }) => {
    const written = body as Fields
    const project = projectOf(written.projectId ?? '') ?? refuse('项目不存在')
    if (!unitsOf(project.id).some(({ id }) => id === written.constId)) refuse('施工单位不属于该项目')
    diaries.unshift({ ...written, id: platform.newId(), projectName: project.name })
    return true
  })
}

/** The demo crew's company works on every project, beside one other. */
function unitsOf(projectId: string) {
  const [first, ...others] = constructionUnits
  const place = projects.findIndex(({ id }) => id === projectId)
  return place < 0 ? [] : [first, others[place % others.length]]
}
