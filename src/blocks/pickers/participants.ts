import { toValue, type MaybeRefOrGetter } from 'vue'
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
 *     const chooseParticipants = useParticipants(form)
 *
 * The page that lists people starts with the form's present choice ticked. Nothing stays behind for another meeting.
 */
export function useParticipants(form: MaybeRefOrGetter<Participants>): () => void {
  const newest = latest()
  let choosing = false

  onShow(async () => {
    if (!choosing) return
    choosing = false
    const ids = takeStorage('userId')
    const meeting = toValue(form)
    if (!ids || (ids === meeting.joinUsers && meeting.joinUsersName)) return
    meeting.joinUsers = ids
    meeting.joinUsersName = ''
    meeting.joinUsersName = await newest(requestNames(ids))
  })

  return () => {
    choosing = true
    setStorage('userId', toValue(form).joinUsers ?? '')
    navigateTo('pages/task/videofom/user_select')
  }
}

/** The names of the users with these ids, both joined with ",". */
export async function requestNames(userIds: string): Promise<string> {
  const answer = await request<{ userNames?: string } | null>('orvex/videoonline/userInfo-list', { userIds })
  return answer?.userNames ?? ''
}
