import { computed, ref } from 'vue'
import type { HeldMeeting } from '@/blocks/meetings/use-meeting'
import { openTasksOf } from '@/blocks/workflow/context'
import { request, showToast } from '@/common/helper'
import { lookedUp, tells } from '@/common/lost-answer'
import { askReload } from '@/common/reload'
import { sendOnce } from '@/common/sending'
import { same, splitList } from '@/common/util'
import { openSignInForm, openSignInTask } from '@/features/faces/sign-in-pages'
import { wasCancelled } from '@/features/plans/conditions'
import type { Plan } from '@/features/plans/plan'
import { tellUser } from '@/platform/dialogs'
import { returnTo } from '@/platform/pages'
import { getStorage, setStorage } from '@/platform/storage'
import { isAboutManager, type Finding, type IdentityMeeting } from './identity'

declare module '@/platform/storage' {
  interface Stored {
    /** The meetings whose close has refused a crew, while their plan is not cancelled yet; ids joined with ",". */
    CANCELLATION_OWED: string
  }
}

const owingMeetings = () => splitList(getStorage('CANCELLATION_OWED'))

/** A crew that is leaving signs out, whoever it is. */
const refusesEntry = ({ agreeEnter, workType }: Finding) => same(workType, 1) && !same(agreeEnter, 2)

/** How the sign-in goes on after its meeting. A plan's cancellation that failed stays owed, also over the app's end. */
export function useOutcome(meeting: HeldMeeting<IdentityMeeting>) {
  const { ids, leave } = meeting
  const isOwed = ref(owingMeetings().includes(String(ids.videoOnlineId)))
  const once = sendOnce()
  let refusedPlan: string | undefined
  const cancel = lookedUp(() =>
    tells(request<Plan>('orvex/js/dailywork/detail', { id: refusedPlan }), wasCancelled),
  )
  /** The close may have failed, and the crew may have passed since; and whoever else has this phone owes nothing. */
  const owesCancellation = computed(() => {
    const { createUser, finding } = meeting.record ?? {}
    const isOwner = same(createUser, getStorage('user_id'))
    return isOwed.value && isOwner && meeting.stage === 'ended' && !!finding && refusesEntry(finding)
  })

  function owe(owed: boolean) {
    const id = String(ids.videoOnlineId)
    const others = owingMeetings().filter((other) => other !== id)
    setStorage('CANCELLATION_OWED', (owed ? [...others, id] : others).join(','))
    isOwed.value = owed
  }

  /** Before the close is sent: its answer may never come. */
  const noteVerdict = (finding: Finding) => owe(!isAboutManager(ids) && refusesEntry(finding))

  async function goOn(finding: Finding) {
    const { agreeEnter, signInId = '', dailyWorkId } = finding
    if (isAboutManager(ids)) {
      if (same(agreeEnter, 2)) return leave(0, () => openSignInTask(signInId, ids.projectId))
      await tellUser('施工项目经理人脸协助认证审核不通过，即将返回待办页面！', { title: '提示:' })
      return leave(500, () => openTasksOf(ids.projectId, returnTo))
    }
    return refusesEntry(finding) ? cancelPlan(dailyWorkId) : leave(0, () => openSignInForm(signInId))
  }

  const cancelPlan = (dailyWorkId?: string) =>
    once(async () => {
      refusedPlan = dailyWorkId
      await cancel(() => request('orvex/js/dailywork/dailyWorkCancel', { dailyWorkId }, 'GET', true))
      owe(false)
      showToast('操作成功')
      askReload()
      leave(500, () => returnTo('pages/apps/jsgl/signin_in_list'))
    })

  return { noteVerdict, goOn, owesCancellation, cancelPlan }
}
