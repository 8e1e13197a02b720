import { computed, ref } from 'vue'
import type { HeldMeeting } from '@/blocks/meetings/use-meeting'
import { request, showToast } from '@/common/helper'
import { askReload } from '@/common/reload'
import { same } from '@/common/util'
import { openProjectTasks, openSignInForm, openSignInTask } from '@/features/faces/sequels'
import { tellUser } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { isAboutManager, type Finding, type IdentityMeeting } from './identity'

declare module '@/platform/storage' {
  interface Stored {
    /** The meeting that has refused a crew and ended, while their plan is not cancelled yet. */
    CANCELLATION_OWED: string
  }
}

/** How the sign-in goes on after its meeting. A plan's cancellation that failed stays owed, also over the app's end. */
export function useSequel(meeting: HeldMeeting<IdentityMeeting>) {
  const { ids, leave } = meeting
  const owedBy = ref(getStorage('CANCELLATION_OWED'))
  const owesCancellation = computed(() => !!owedBy.value && same(owedBy.value, ids.videoOnlineId))

  async function goOn({ agreeEnter, workType, signInId = '', dailyWorkId }: Finding) {
    const hasPassed = same(agreeEnter, 2)
    if (isAboutManager(ids)) {
      if (hasPassed) return leave(0, () => openSignInTask(signInId, ids.projectId))
      await tellUser('施工项目经理人脸协助认证审核不通过，即将返回待办页面！', { title: '提示:' })
      return leave(500, () => openProjectTasks(ids.projectId))
    }
    // A crew that is leaving signs out, whoever it is.
    if (hasPassed || !same(workType, 1)) return leave(0, () => openSignInForm(signInId))
    owedBy.value = ids.videoOnlineId
    setStorage('CANCELLATION_OWED', owedBy.value)
    return cancelPlan(dailyWorkId)
  }

  async function cancelPlan(dailyWorkId?: string) {
    await request('orvex/js/dailywork/dailyWorkCancel', { dailyWorkId }, 'GET', true)
    owedBy.value = ''
    removeStorage('CANCELLATION_OWED')
    showToast('操作成功')
    askReload()
    leave(500, () => navigateTo('pages/apps/jsgl/signin_in_list'))
  }

  return { goOn, owesCancellation, cancelPlan }
}
