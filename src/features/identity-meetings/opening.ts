import { handOnMeeting, type Meeting } from '@/blocks/meetings/context'
import { notStarted, type MeetingRow, type Tap } from '@/blocks/meetings/lists'
import { same } from '@/common/util'
import { navigateTo } from '@/platform/pages'
import { setStorage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Stored {
    /** The sign-in that a new identity meeting is about, and how the check of its faces came out. */
    signInId: string
    faceContent: string
  }
}

export const title = '施工人员身份人工认证'
const page = 'pages/apps/jsgl/js_face_meit_edit'

type Known = Partial<Omit<Meeting, 'status'>>
type SignIn = Known & { id: string; faceContent?: string }

/** The work that a sign-in and its meeting are both about. */
export function workOf(known: Known) {
  const { projectId, projectName, dailyWorkId, workType, workTypeName, workDateTime } = known
  return { projectId, projectName, dailyWorkId, workType, workTypeName, workDateTime }
}

/** Opens the meeting in which people vouch for a crew whose faces did not pass: the one it has, or a new one. */
export function openIdentityMeeting(signIn: SignIn): void {
  const { videoOnlineId } = signIn
  handOnMeeting({ ...workOf(signIn), videoOnlineId, checkType: '12', checkTypeName: title, status: '0' })
  setStorage('signInId', signIn.id)
  setStorage('faceContent', signIn.faceContent ?? '')
  navigateTo(page)
}

export function tapOnIdentityMeeting({ status }: MeetingRow, isCreator: boolean): Tap {
  if (!isCreator && same(status, 0)) return { tell: notStarted }
  return !isCreator && same(status, 1) ? 'enter' : { open: page }
}
