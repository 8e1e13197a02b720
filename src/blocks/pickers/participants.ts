import { computed, ref, toValue, type MaybeRefOrGetter } from 'vue'
import { check, complaint, type Check } from '@/common/checks'
import { latest, request } from '@/common/helper'
import { navigateTo, onShow } from '@/platform/pages'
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
 * Lets the user choose the people of a meeting, and puts them into its form:
 *
 *     const { choose } = useParticipants(form)
 *
 * The page that lists people starts with the form's present choice ticked. Nothing stays behind for another meeting.
 */
export function useParticipants(form: MaybeRefOrGetter<Participants>) {
  const newest = latest()
  const awaited = ref(0)
  let choosing = false

  onShow(() => {
    if (!choosing) return
    choosing = false
    const ids = takeStorage('userId')
    const meeting = toValue(form)
    if (!ids || (ids === meeting.joinUsers && meeting.joinUsersName)) return
    meeting.joinUsers = ids
    meeting.joinUsersName = ''
    return askForNames()
  })

  function choose() {
    choosing = true
    setStorage('userId', toValue(form).joinUsers ?? '')
    navigateTo('pages/task/videofom/user_select')
  }

  async function askForNames() {
    const meeting = toValue(form)
    if (complaint.value?.at === 'joinUsers') complaint.value = undefined
    awaited.value++
    meeting.joinUsersName = await newest(requestNames(meeting.joinUsers)).finally(() => awaited.value--)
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
  const answer = await request<{ userNames?: string } | null>('orvex/videoonline/userInfo-list', { userIds })
  return answer?.userNames ?? ''
}
