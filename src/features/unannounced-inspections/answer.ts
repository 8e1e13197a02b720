import { ref } from 'vue'
import { request } from '@/common/helper'
import { sendOnce } from '@/common/sending'
import { askUser } from '@/platform/dialogs'
import { api } from './site-check'

/** The inspected party's answer to a result: confirmed, and sent once. While it is `given` its page has no buttons. */
export function useAnswerToResult(path: 'confirmrs' | 'explainSubmit', question: string) {
  const given = ref(false)
  const once = sendOnce()

  async function post(record: object) {
    given.value = true
    try {
      await request(api + path, record, 'POST', true)
    } catch (error) {
      given.value = false
      throw error
    }
  }

  /** The record is read after the question: a photo may arrive while that stands. */
  const give = (record: () => object) =>
    once(
      () => askUser(question),
      () => post(record()),
    )

  return { given, give }
}
