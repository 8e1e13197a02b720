import { computed, reactive, ref, watch } from 'vue'
import { firstProblem, sendOnce, showProblem, type Check } from '@/common/checks'
import { useDraft } from '@/common/draft'
import { latest, request, RequestFailure, showToast } from '@/common/helper'
import { isEmpty } from '@/common/util'
import { usePosition } from '@/features/media/position'
import { askReload } from '@/features/pickers/handoff'
import { useParticipants } from '@/features/pickers/participants'
import { onShow, useLeave } from '@/platform/pages'
import { removeStorage, setStorage } from '@/platform/storage'
import { handedOnMeeting, handOnMeeting, type Meeting } from './context'
import { requestRecord, type FormField, type MeetingForm, type MeetingKind } from './kind'
import { useMeetingEntry } from './protocol'

/** A meeting on the page from which its creator holds it: filled in, started, entered and ended. */
export function useMeeting<Form extends MeetingForm>(kind: MeetingKind<Form>) {
  const leave = useLeave()
  const enter = useMeetingEntry()
  const once = sendOnce(kind.closing)
  const meeting = reactive(handedOnMeeting())
  const form = reactive(newForm(kind, meeting)) as Form
  const page = { meeting, form, leave }
  /** 0 not started, 1 in meeting, 2 ended. */
  const statusType = computed(() => Number(meeting.status))
  /** The record of a started meeting: nothing is decided about it before it is here. */
  const record = ref<'awaited' | 'here' | 'missing'>(statusType.value ? 'awaited' : 'here')
  const goUserChange = useParticipants(form)
  const position = usePosition()
  const newest = latest()

  const left = useDraft(() => ({ videoOnlineId: meeting.videoOnlineId, form }))
  if (!statusType.value) {
    if (left?.videoOnlineId === meeting.videoOnlineId) Object.assign(form, left.form)
    onShow(() => kind.prepare?.(page))
  }
  if (kind.locate) onShow(takePosition)
  onShow(load)

  async function takePosition() {
    if (!position.latitude && !(await position.locate())) leave()
  }

  // The address of a position comes later, or never.
  watch(
    () => position.latitude,
    () => statusType.value || kind.locate?.(form, position),
  )

  /** The check goes on in the room, and the meeting can have been started or ended elsewhere. */
  async function load() {
    // Whoever asks this page to load again gets it on every show.
    removeStorage('startType')
    removeStorage('IS_NEED_SHOW')
    try {
      const { videoOnlineId: id } = meeting
      const current = await newest(request<{ status?: string } | null>('orvex/videoonline/detail', { id }))
      if (Number(current?.status) > statusType.value) meeting.status = current!.status!
      if (statusType.value) Object.assign(form, filled(await newest(requestRecord(kind, meeting))))
      record.value = 'here'
    } catch (error) {
      if (error instanceof RequestFailure && error.kind === 'overtaken') return
      if (record.value !== 'here') record.value = 'missing'
      throw error
    }
  }

  async function startVideoAllUser() {
    const problem = firstProblem(form, startChecks(kind))
    if (problem) return showProblem(problem)
    const started = await request(kind.start, form, 'POST', true)
    if (started === null) return showToast(kind.notStarted)
    showToast('发起会议成功!')
    askReload()
    meeting.status = '1'
    handOnMeeting(meeting)
    setStorage('startType', '1')
    await getIntoVideo()
  }

  const getIntoVideo = () => enter(meeting)
  const skipVideo = () => once(async () => kind.skip?.(page))
  const closeVideo = () => once(async () => kind.close(page))

  return {
    meeting,
    form,
    statusType,
    record,
    load,
    goUserChange,
    startVideoAllUser,
    getIntoVideo,
    skipVideo,
    closeVideo,
  }
}

function newForm<Form extends MeetingForm>(kind: MeetingKind<Form>, meeting: Meeting): Form {
  const { projectId, checkType, roomNum, videoOnlineId } = meeting
  const form = Object.fromEntries(kind.fields.map(({ field }) => [field, ''])) as unknown as Form
  const own = { projectId, checkType, roomNum, videoOnlineId, joinUsersName: '' }
  return Object.assign(form, own, kind.prefill(meeting))
}

function startChecks<Form>({ fields }: { fields: FormField<Form>[] }): Check<Form>[] {
  return fields.flatMap(({ field, missing }) => (missing ? [[(form) => isEmpty(form[field]), missing]] : []))
}

/** The fields in which a record holds something; in the others stays what was entered here. */
function filled(record: object | null): object {
  return Object.fromEntries(Object.entries(record ?? {}).filter(([, value]) => !isEmpty(value)))
}
