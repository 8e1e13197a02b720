import { companies, people } from '../../blocks/persons/people'
import { projectOf } from '../../blocks/projects/projects'
import type { Fields } from '../../machinery/workflow'

/** The records of a side-station bring their project along, with the names of its units. */
export const withProject = ({ projectId = '' }: Fields) => ({
  project: { ...projectOf(projectId), constStr: companies[1].name, supervisionStr: companies[2].name },
})

/** A report that waits for its supervisor. */
export const blankReport = {
  superScene: people.supervisor.id,
  standDesc: '',
  northImg: '',
  eastImg: '',
  southImg: '',
  westImg: '',
  disclosure: '',
  starttime: '',
  outdis: '',
}

export const sampleVideo = 'media/sample.mp4'

/** A report as it came from the site. */
export const filledReport = {
  ...blankReport,
  starttime: '2026-04-21 08:40:12',
  endtime: '2026-04-21 11:55:40',
  standTime: 195,
  outdis: 1,
  deviate: 0.0412,
}
