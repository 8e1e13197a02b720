import { handOnMeeting } from '@/blocks/meetings/context'
import { navigateTo } from '@/platform/pages'
import { setStorage } from '@/platform/storage'

/** What an identity meeting takes from its sign-in. */
interface SignIn {
  dailyWorkId: string
  workType: string
  workTypeName: string
  workDateTime: string
  faceContent: string
}

declare module '@/platform/storage' {
  interface Stored extends SignIn {
    signInId: string
    checkTypeName: string
  }
}

type Unrecognised = Partial<SignIn & Record<'projectId' | 'projectName' | 'videoOnlineId', string>> & {
  id: string
}

/** Opens the meeting in which people vouch for a crew whose faces did not pass: the one it has, or a new one. */
export function openIdentityMeeting(signIn: Unrecognised): void {
  const title = '施工人员身份人工认证'
  handOnMeeting({
    videoOnlineId: signIn.videoOnlineId ?? '',
    projectId: signIn.projectId ?? '',
    projectName: signIn.projectName ?? '',
    projectCode: '',
    address: '',
    checkType: '12',
    roomNum: '',
    status: '0',
    title,
  })
  setStorage('signInId', signIn.id)
  setStorage('checkTypeName', title)
  for (const key of ['dailyWorkId', 'workType', 'workTypeName', 'workDateTime', 'faceContent'] as const)
    setStorage(key, signIn[key] ?? '')
  navigateTo('pages/apps/jsgl/js_face_meit_edit')
}
