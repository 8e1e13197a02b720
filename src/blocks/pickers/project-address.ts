import { fillIn } from '@/common/filled'
import { isChosen, same } from '@/common/util'
import type { Project } from './records'

/** Takes the address of a project that has just been picked. One that was typed stays, unless it is that of another. */
export function takeAddress(record: { projectId?: string; address?: string }, project: Project): void {
  if (isChosen(record.projectId) && !same(record.projectId, project.id)) record.address = ''
  fillIn(record, 'address', project.address ?? '')
}
