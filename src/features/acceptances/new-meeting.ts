import { chosenOn, entry, type Field } from '@/blocks/forms/fields'
import type { Project } from '@/blocks/pickers/records'
import { useNewRecord } from '@/blocks/records'
import { needed, type Check } from '@/common/checks'
import { fillIn } from '@/common/filled'
import { request, showToast } from '@/common/helper'
import { askedFirst, retryLater } from '@/common/lost-answer'
import { askReload } from '@/common/reload'
import { sendOnce, type Step } from '@/common/sending'
import { returnTo, useLeave } from '@/platform/pages'

/** What an acceptance is put on its list with. */
export interface NewMeeting extends Pick<Project, 'buildType' | 'acceptRequir' | 'acceptRequirName'> {
  projectId: string
  projectName: string
  checkMethods: number | string
  checkMethodsName?: string
}

interface Kind {
  checkType: string
  /** Its name in the toasts. */
  name: string
  list: string
  busy: string
}

/** The project of an acceptance, with what else is taken from it. */
export const projectField = (
  picker: string,
  taken?: (project: Project) => Partial<NewMeeting>,
): Field<NewMeeting> =>
  chosenOn('项目名称', 'projectName', picker, {
    hint: '请选择项目',
    key: 'TEMP_PORJECT',
    take(form, project) {
      const { id: projectId, name: projectName, buildType } = project
      Object.assign(form, { projectId, projectName, buildType }, taken?.(project))
      fillIn(form, 'checkMethods', 1)
    },
  })
export const methodField = entry<NewMeeting>('检查方式', 'checkMethods', 'check_methods', {
  hint: '请选择检查方式',
  text: 'checkMethodsName',
})
export const projectChosen: Check<NewMeeting> = needed('projectName', '请选择项目')
export const methodChosen: Check<NewMeeting> = needed('checkMethods', '请选择检查方式')

const unused = { joinUsers: '', joinUsersName: '', projectCode: '', address: '', roomNum: '', innerType: '' }

export function useNewMeeting({ checkType, name, list, busy }: Kind) {
  const form = useNewRecord<NewMeeting>({ projectId: '', projectName: '', checkMethods: '' })
  const once = sendOnce(busy)
  const call = askedFirst(form)
  const leave = useLeave()

  /** The first steps may need a signal, too. */
  const createVideo = (...first: Step[]) => once(...first, send).catch((failure) => retryLater(form, failure))

  async function send() {
    const meeting = { ...unused, ...form.record, checkType }
    const isMade = (await call(() => request('orvex/videoonline/submit', meeting, 'POST', true))) != null
    showToast(`创建${name}${isMade ? '成功' : '失败'}!`)
    if (!isMade) return false
    form.sent()
    askReload()
    leave(500, () => returnTo(list))
    return true
  }

  return { form, createVideo }
}
