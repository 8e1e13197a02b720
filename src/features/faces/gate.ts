import { same } from '@/common/util'
import { askUser } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { setStorage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Stored {
    /** What the faces are checked for: "1" a sign-in, "3" a forest check. The page that checks them removes it. */
    faceHoodType: string
    singinId: string
  }
}

/** What a sign-in or a forest check knows of its crew's faces. */
export interface FaceState {
  /** "1" when no check is needed. */
  faceType?: number | string
  /** 1 and 2 have passed; with 3 somebody has not. */
  faceResults?: number | string
}

export const facesPassed = ({ faceType, faceResults }: FaceState) =>
  same(faceType, 1) || same(faceResults, 1) || same(faceResults, 2)

interface Gated {
  id: string
  dailyWorkId?: string
}

/** Leads the crew of a sign-in to the check of their faces, and from there to the form of the sign-in. */
export const checkFacesForSignIn = (signIn: Gated) => openGate('1', 'singinId', signIn)

/** The same before a forest check, whose meeting has been handed on. */
export const checkFacesForMeeting = (meeting: Gated) => openGate('3', 'videoOnlineId', meeting)

async function openGate(flow: string, idKey: 'singinId' | 'videoOnlineId', { id, dailyWorkId }: Gated) {
  const order =
    '请施工班组长先进行人脸认证，再进行其他人脸认证，如涉及安全员或监理员旁站，也应进行人脸认证，认证通过后方可下步操作'
  if (!(await askUser(order, { title: '提示:' }))) return
  setStorage('faceHoodType', flow)
  setStorage('dailyWorkId', dailyWorkId ?? '')
  setStorage(idKey, id)
  navigateTo('pages/apps/jsgl/facehood/jsgl_face_hood')
}
