import { computed, reactive, toRefs, watch } from 'vue'
import { onFormShown } from '@/blocks/meeting-room/form'
import { lacksNames, requestNames, type Participants } from '@/blocks/pickers/participants'
import { useRecord, type Loaded, type RecordOptions } from '@/blocks/records'
import { request, showToast } from '@/common/helper'
import { giveUp } from '@/common/lost-answer'
import { askReload } from '@/common/reload'
import { sendOnce } from '@/common/sending'
import { same } from '@/common/util'
import { useLeave } from '@/platform/pages'
import { getStorage, setStorage } from '@/platform/storage'
import { handedOnMeeting, type Meeting } from './context'

/** The record of a meeting's check, as its room sees it. */
export interface CheckRecord {
  id?: string
  /** Who called the meeting. */
  createUser?: string
}

export interface RoomRecord<R> extends Loaded<R> {
  readonly ids: Meeting
  readonly isCreator: boolean
  /** Sends a completed check or an opinion, and leaves the room once it has been taken. */
  send: (path: string, entered: object) => Promise<boolean>
}

/** The record of the form over the video; `InMeetingForm` is its frame. */
export function useRoomRecord<R extends CheckRecord>(
  ask: (ids: Meeting) => Promise<R | null | undefined>,
  options?: RecordOptions<R>,
): RoomRecord<R> {
  const ids = handedOnMeeting()
  const userId = getStorage('user_id')
  const source = useRecord<R>(ids.videoOnlineId, () => ask(ids), options)
  const isCreator = computed(() => same(source.record?.createUser, userId))
  const once = sendOnce()
  const leave = useLeave()

  // What its creator has sent meanwhile is what the others judge.
  onFormShown(() => source.record && source.load())

  const send = (path: string, entered: object) =>
    once(async () => {
      // Also when no answer comes, the page below may have to show what was sent.
      if (isCreator.value) setStorage('IS_NEED_SHOW', true)
      askReload()
      if ((await request(path, entered, 'POST', true)) == null) {
        showToast('失败！')
        return false
      }
      source.sent()
      showToast('成功!')
      leave(500)
    }).catch(giveUp)

  return reactive({ ...toRefs(source), ids, isCreator, send }) as RoomRecord<R>
}

/** Asks for the names of the participants, of whom a record brings the ids; the form doesn't wait for them. */
export function nameParticipants<R extends Partial<Participants>>(form: Loaded<R>): void {
  const isNameless = () => !!form.record && lacksNames(form.record)

  async function askForNames() {
    if (!isNameless()) return
    const names = await requestNames(form.record!.joinUsers!)
    form.preset((record) => (record.joinUsersName = names))
  }

  // A record that has come anew lacks them again, and what got lost on the way is asked for at the next look.
  watch(isNameless, askForNames)
  onFormShown(askForNames)
}
