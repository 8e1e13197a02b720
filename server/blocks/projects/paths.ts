/*
 * Lists projects for the different business lines, gives one project with its people, and creates
 * a meeting for a project. The lists share one handler and differ only in the test that a project
 * must pass. Creating a meeting is the one route here that changes state, and it leaves that to
 * `createMeeting`.
 */
import { createMeeting, kindOf } from '../meetings/meetings'
import { people } from '../persons/people'
import { pageOf, refuse, type Platform } from '../../machinery/platform'
import { projectOf, projects, type Project } from './projects'

/** The project lists of the business lines, who works on a project, and the meetings created for one. */
export default function projectLists(platform: Platform): void {
  // The two phone lists split the projects between them: maintenance, '3', is only in the second,
  // everything else only in the first.
  const lists: Record<string, (project: Project) => boolean> = {
    'project/project/list': () => true,
    'project/project/projectAlllist': () => true,
    'project/project/phonelist': ({ buildType }) => buildType !== '3',
    'wh/project/project/whphonelist': ({ buildType }) => buildType === '3',
  }
  for (const [path, holds] of Object.entries(lists)) {
    platform.on('GET', path, ({ fields }) => {
      // Every text contains the empty one, so without a name the search lets all projects through.
      const name = fields.name ?? ''
      return pageOf(
        projects.filter(
          (project) => holds(project) && (project.name.includes(name) || project.projectCode.includes(name)),
        ),
        fields,
      )
    })
  }

  platform.on('GET', 'project/project/detail', ({ fields }) => projectOf(fields.id) ?? refuse('项目不存在'))

  // Carriers have a person for those sites only that they will use.
  platform.on('GET', 'project/project/projectUser', ({ fields: { id } }) => ({
    manageUser: people.projectManager,
    srveyChiefUser: people.surveyor,
    yidong: Number(id.at(-1)) % 2 ? { name: '韩东' } : undefined,
    liantong: Number(id.at(-1)) % 3 ? { name: '秦联' } : undefined,
  }))

  platform.on('POST', 'orvex/videoonline/start-chatroom', ({ userId, body }) => {
    const { projectId = '', checkType, ...named } = body as Record<string, string>
    // The requesting user becomes the creator. Without a project name the spread adds no keys at
    // all, rather than passing `projectName` and `roomName` as undefined.
    const { id } = createMeeting(platform, {
      projectId,
      checkType: kindOf(checkType),
      createUser: userId,
      ...(named.projectName && { projectName: named.projectName, roomName: named.projectName }),
    })
    return { id }
  })
}
