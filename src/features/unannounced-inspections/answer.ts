import { ref } from 'vue'
import { request } from '@/common/helper'
import { lookedUp, tells } from '@/common/lost-answer'
import { sendOnce } from '@/common/sending'
import { same } from '@/common/util'
import { askUser } from '@/platform/dialogs'
import { entriesIn } from './record'
import { api, requestSiteCheck, type SiteCheck } from './site-check'

/** The inspected party's answer to a result: confirmed, and sent once. While it is `given` its page has no buttons. */
export function useAnswerToResult(path: 'confirmrs' | 'explainSubmit', question: string) {
  const given = ref(false)
  const once = sendOnce()
  let sent: SiteCheck
  const post = lookedUp(() => tells(requestSiteCheck(sent.id), hasAnswer))

  /** The words for where it stands are the platform's own, and change with any answer, also with a colleague's. */
  const hasAnswer = (known: SiteCheck) =>
    entriesIn(known) === entriesIn(sent) &&
    (path === 'explainSubmit' || !same(known.approvedName, sent.approvedName))

  async function send(record: SiteCheck) {
    given.value = true
    try {
      await post(() => {
        sent = record
        return request(api + path, record, 'POST', true)
      })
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
