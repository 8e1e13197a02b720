import { handedOnMeeting, handOnMeeting } from '@/blocks/meetings/context'
import { openTasksOf } from '@/blocks/workflow/context'
import { requestUser } from '@/blocks/persons/user-record'
import { getStoragePerrsion, request, showToast } from '@/common/helper'
import { same } from '@/common/util'
import { askUser, tellUser } from '@/platform/dialogs'
import { redirectTo, returnTo } from '@/platform/pages'
import { getStorage, takeStorage } from '@/platform/storage'
import type { FaceCheckKind } from './face-check'
import { faceResultOf, type FacePerson } from './persons'
import { openSignInForm, openSignInTask } from './sign-in-pages'

/** The pages that check faces. Each takes its record from storage when it is created, and stays with it. */

declare module '@/platform/storage' {
  interface Stored {
    /** "1" leads from the faces of a sign-in to its form. */
    baseType: string
  }
}

const library = 'system/addvzface/recognitionTwo'
const signers = 'js/scene/signin/signface'
const usual = { again: '继续识别', opensAfter: 1000, posing: 2000 }
const title = '提示:'

const crewOf = (query: object) => () => request<FacePerson[] | null>('js/scene/signin/checkAiUserList', query)
const writeSignIn = (fields: object) => request('js/scene/signin/upadteFace', fields, 'POST', true)

/** The gate before a sign-in or a forest check, by what its opener asked for. */
export function gate(): FaceCheckKind {
  getStoragePerrsion()
  const flow = takeStorage('faceHoodType')
  const crew = { ...usual, match: library, persons: crewOf({ dailyWorkId: getStorage('dailyWorkId') }) }
  if (same(flow, 1)) return { ...crew, ...beforeSignIn() }
  if (!same(flow, 3)) return crew
  const { record, goOn } = beforeForestCheck()
  return {
    ...crew,
    goOn,
    record(persons, recognised) {
      if (recognised) showToast('人脸识别成功！')
      return record(persons)
    },
  }
}

function beforeSignIn() {
  const id = getStorage('singinId')
  return {
    record: (persons: FacePerson[]) => writeSignIn({ id, ...faceResultOf(persons) }),
    async goOn(everybody: boolean) {
      if (!everybody) return tellUser('还有人员未认证成功，请继续认证！', { title, confirmText: '继续认证' })
      await tellUser('人脸全部认证成功！', { title })
      openSignInForm(id)
    },
  }
}

/** Those who were not recognised don't hold up a forest check: its meeting shows them. */
function beforeForestCheck() {
  const meeting = handedOnMeeting()
  const id = meeting.videoOnlineId
  return {
    record: (persons: FacePerson[]) =>
      request('orvex/videoonline/update', { id, ...faceResultOf(persons) }, 'POST', true),
    async goOn(everybody: boolean) {
      const choice = { title, confirmText: '继续认证', cancelText: '下一步' }
      if (everybody) await tellUser('人脸全部认证成功！', { title })
      else if (await askUser('还有人员未认证成功，是否继续认证？否则继续下一步！', choice)) return
      handOnMeeting(meeting)
      // The way back from there leads to the list.
      redirectTo('pages/task/videofom/videoreport_eight_handle')
    },
  }
}

/** Only tells whether the library knows a face. */
export function anyFace(): FaceCheckKind {
  getStoragePerrsion()
  return { ...usual, match: library, again: '再次识别', posing: 4000 }
}

/** The construction project manager's own face, before the review of a sign-in. */
export function ownFace(): FaceCheckKind {
  const id = getStorage('businessId')
  const projectId = getStorage('PROJECT_ID_TEMP')
  const review = () => openSignInTask(id, projectId)
  const own: FaceCheckKind = {
    ...usual,
    persons: theUser,
    alone: true,
    match: signers,
    again: '再次识别',
    posing: 1000,
    goOn: (verified) => verified && review(),
  }
  if (!same(takeStorage('faceHoodType'), 1)) return own
  return {
    ...own,
    record(persons) {
      const { faceResults, faceContent } = faceResultOf(persons)
      return writeSignIn({ id, sgxmjlFaceResults: faceResults, sgxmjlFaceContent: faceContent })
    },
    async goOn(verified) {
      const choice = { title, confirmText: '重新认证', cancelText: '返回' }
      if (verified) await tellUser('人脸认证成功！', { title }).then(review)
      else if (!(await askUser('人脸认证失败，是否重新认证？', choice))) openTasksOf(projectId, returnTo)
    },
  }
}

async function theUser(): Promise<FacePerson[] | null> {
  const user = await requestUser(getStorage('user_id'))
  if (!user?.name) return null
  const { name, card, ucard, roleName } = user
  return [{ uname: name, card, ucard, roleName, Aistatus: 0, score: 0 }]
}

/** The crew of a sign-in, found by the sign-in and not by its plan. */
export function signInCrew(): FaceCheckKind {
  const id = getStorage('singinId')
  const leadsOn = same(takeStorage('baseType'), 1)
  return {
    ...usual,
    persons: crewOf({ singinId: id }),
    match: signers,
    record: beforeSignIn().record,
    async goOn(everybody) {
      await tellUser(everybody ? '人脸全部认证成功！' : '还有人员未认证成功，请继续认证！', { title })
      if (everybody && leadsOn) openSignInForm(id)
    },
  }
}

/** The crew of a forest check, on a page of its own. */
export function forestCrew(): FaceCheckKind {
  const persons = crewOf({ dailyWorkId: getStorage('dailyWorkId') })
  return { ...usual, ...beforeForestCheck(), persons, match: signers, opensAfter: 2000, posing: 4000 }
}
