import { ref } from 'vue'
import { request } from '@/common/helper'
import { lookedUp } from '@/common/lost-answer'
import { sendOnce } from '@/common/sending'
import { same } from '@/common/util'
import { askUser } from '@/platform/dialogs'
import { api, requestSiteCheck, type SiteCheck } from './site-check'

/** The inspected party's answer to a result: confirmed, and sent once. While it is `given` its page has no buttons. */
export function useAnswerToResult(path: 'confirmrs' | 'explainSubmit', question: string) {
  const given = ref(false)
  const once = sendOnce()
  let answered: SiteCheck
  const post = lookedUp(isAnswered)

  /** The words for where it stands are the platform's own. Whatever they are, they change with an answer. */
  async function isAnswered() {
    const { approvedName } = (await requestSiteCheck(answered.id)) ?? answered
    return !same(approvedName, answered.approvedName)
  }

  async function send(record: SiteCheck) {
    given.value = true
    answered = record
    try {
      await post(() => request(api + path, record, 'POST', true))
    } catch (error) {
      given.value = false
      throw error
    }
  }

  /** The record is read after the question: a photo may arrive while that stands. */
  const give = (record: () => SiteCheck) =>
    once(
      () => askUser(question),
      () => send(record()),
    )

  return { given, give }
}
