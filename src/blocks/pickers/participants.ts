import { computed, ref } from 'vue'
import { check, complaint, type Check } from '@/common/checks'
import { useReturn } from '@/common/choice'
import { latest, request } from '@/common/helper'
import { same, splitList } from '@/common/util'
import { navigateTo } from '@/platform/pages'
import { setStorage, takeStorage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Stored {
    /** Ids of the people of a meeting, joined with ",": the present choice on the way there, the new one on the way back. */
    userId: string
  }
}

/** The people of a meeting, as its form keeps them: their ids and their names, each joined with ",". */
export interface Participants {
  joinUsers: string
  joinUsersName: string
}

/**
 * Lets the user choose the people of a meeting, and perhaps only others than the user; the page that lists them starts
 * with the present choice ticked.
 */
export function useParticipants(form: () => Participants, others = false) {
  const newest = latest()
  const awaited = ref(0)
  /** Who was written down without an account. */
  let unlisted: string[] = []

  const open = useReturn(() => {
    const ids = takeStorage('userId')
    const meeting = form()
    if (same(ids, meeting.joinUsers) && !lacksNames(meeting)) return
    unlisted = splitList(meeting.joinUsersName).slice(splitList(meeting.joinUsers).length)
    Object.assign(meeting, { joinUsers: ids, joinUsersName: '' })
    return askForNames()
  })

  const choose = () =>
    open(() => {
      setStorage('userId', form().joinUsers ?? '')
      navigateTo('pages/task/videofom/user_select', { others })
    })

  async function askForNames() {
    const meeting = form()
    if (complaint.value?.at === 'joinUsers') complaint.value = undefined
    awaited.value++
    const names = await newest(requestNames(meeting.joinUsers)).finally(() => awaited.value--)
    if (names || !meeting.joinUsers) meeting.joinUsersName = [...splitList(names), ...unlisted].join()
  }

  return { choose, askForNames, awaitsNames: computed(() => awaited.value > 0) }
}

/** People are chosen, and their names have not come. */
export const lacksNames = ({ joinUsers, joinUsersName }: Partial<Participants>) =>
  !!joinUsers && !joinUsersName

/** The platform keeps the names as they are sent, so the ids never travel alone. */
export const namesKnown: Check<Partial<Participants>> = check(
  lacksNames,
  '参会人员姓名尚未获取，请重新获取后再提交',
  {
    at: 'joinUsers',
  },
)

/** The names of the users with these ids, both joined with ",". */
export async function requestNames(userIds: string): Promise<string> {
  if (!userIds) return ''
  const answer = await request<{ userNames?: string } | null>('orvex/videoonline/userInfo-list', { userIds })
  return answer?.userNames ?? ''
}
