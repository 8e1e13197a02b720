import { shallowRef, watch } from 'vue'
import { chosenOn, longText, pick, type Field } from '@/blocks/forms/fields'
import type { Meeting } from '@/blocks/meetings/context'
import { participants } from '@/blocks/meetings/fields'
import { startMeeting } from '@/blocks/meetings/steps'
import type { Participants } from '@/blocks/pickers/participants'
import type { Project } from '@/blocks/pickers/records'
import { needed, type Check } from '@/common/checks'
import { latest, request } from '@/common/helper'
import { listOf, same } from '@/common/util'
import { onShow } from '@/platform/pages'
import type { AcceptanceMeeting } from './acceptance'

/** What an internal acceptance is started with. */
export interface Invitation
  extends Participants, Pick<Meeting, 'projectId' | 'projectName' | 'projectCode' | 'address' | 'roomNum'> {
  innerType: number | string
  innerTypeName?: string
  buildType?: string
  remarks?: string
}

interface ProjectUnit {
  unitType: number | string
  unitTypeStr: string
}

export function emptyInvitation(listed: Partial<Meeting> = {}): Invitation {
  const { projectId = '', projectName = '', projectCode = '', address = '', roomNum = '' } = listed
  return {
    projectId,
    projectName,
    projectCode,
    address,
    roomNum,
    joinUsers: '',
    joinUsersName: '',
    innerType: '',
  }
}

export const checks: Check<Invitation>[] = [
  needed('projectName', '请选择项目'),
  needed('innerType', '请选择分项类型'),
  needed('joinUsers', '请选择参会人员'),
  needed('remarks', '请输入会议内容'),
]

function takeProject(form: Invitation, { id, name, projectCode = '', address = '', buildType }: Project) {
  if (same(form.projectId, id)) return
  Object.assign(form, { projectId: id, projectName: name, innerType: '', innerTypeName: '' })
  // A meeting that is listed already keeps the kind of building work that it was made for.
  Object.assign(form, form.roomNum ? { projectCode, address } : { buildType })
}

/** The fields of the invitation that stands on the page, with the sub-items of its project. */
export function useInvitationFields(
  invitation: () => Invitation | undefined,
  preset: (known: Partial<Invitation>) => void,
): Field<Invitation>[] {
  const projectUnits = shallowRef<ProjectUnit[]>()
  const newest = latest()

  watch(() => invitation()?.projectId, getProjetAndUnit)
  onShow(() => (projectUnits.value?.length ? undefined : getProjetAndUnit()))

  async function getProjetAndUnit() {
    const form = invitation()
    projectUnits.value = undefined
    preset({ innerType: '', innerTypeName: '' })
    if (!form?.projectId) return
    const answer = request<ProjectUnit[]>('wh/orvex/videoonline/project-unit', { projectId: form.projectId })
    const [first] = (projectUnits.value = listOf(await newest(answer)))
    if (!first) return
    const proposed = { innerType: first.unitType, innerTypeName: first.unitTypeStr }
    preset(proposed)
    // Another project has emptied the field, which counts as an entry.
    if (!form.innerType) Object.assign(form, proposed)
  }

  const units = () =>
    projectUnits.value?.map(({ unitType, unitTypeStr }) => ({ value: unitType, text: unitTypeStr }))
  return [
    chosenOn('项目名称', 'projectName', 'pages/apps/whgz/projectchooselist', {
      hint: '请选择项目',
      key: 'TEMP_PORJECT',
      take: takeProject,
    }),
    pick('验收分项', 'innerType', units, {
      hint: '请选择验收分项',
      text: 'innerTypeName',
      first: ({ projectId }) => !projectId && '请选择项目',
    }),
    participants(),
    longText('会议内容：', 'remarks', { hint: '请输入会议内容', lines: 4 }),
  ]
}

/** Starts the meeting, and tells by which ids it goes on, as far as the answer has them; false when it has not started. */
export async function sendInvitation(form: Invitation): Promise<Partial<Meeting> | false> {
  const path = 'wh/orvex/videoonline/start-wh-chatroom'
  const started = await startMeeting<AcceptanceMeeting>(path, { ...form, checkType: 3 }, '发起会议失败！')
  if (!started) return false
  const { projectId, projectName, innerType } = form
  const { id } = started.answer
  return { ...(id && { videoOnlineId: id }), checkType: 3, projectId, projectName, innerType }
}
