import { computed, reactive, ref, watch } from 'vue'
import { firstProblem, sendOnce, showProblem, type Check } from '@/common/checks'
import { useDraft } from '@/common/draft'
import { latest, request, RequestFailure, showToast } from '@/common/helper'
import { isEmpty } from '@/common/util'
import { usePosition } from '@/blocks/position'
import { askReload } from '@/common/reload'
import { useParticipants } from '@/blocks/pickers/participants'
import { onShow, stayDuring, useLeave } from '@/platform/pages'
import { setStorage, takeStorage } from '@/platform/storage'
import { handedOnMeeting, type Meeting } from './context'
import { requestRecord, type FormField, type MeetingForm, type MeetingKind } from './kind'
import { useMeetingEntry } from './protocol'

/** A meeting on the page from which its creator holds it: filled in, started, entered and ended. */
export function useMeeting<Form extends MeetingForm>(kind: MeetingKind<Form>) {
  const leave = useLeave()
  const enter = useMeetingEntry(kind.room)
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
  if (!statusType.value && left?.videoOnlineId === meeting.videoOnlineId) Object.assign(form, left.form)
  if (kind.locate) onShow(takePosition)
  onShow(() => kind.prepare?.(page))
  onShow(loadWhenNeeded)

  async function takePosition() {
    if (!position.latitude && !(await position.locate())) leave()
  }

  // The address of a position comes later, or never.
  watch(
    () => position.latitude,
    () => statusType.value || kind.locate?.(form, position),
  )

  /** The record is asked for until it is here, and again when a start or the form in the room has changed it. */
  function loadWhenNeeded() {
    const changed = [takeStorage('startType'), takeStorage('IS_NEED_SHOW')].some(Boolean)
    return statusType.value && (changed || record.value !== 'here') && load()
  }

  async function load() {
    if (record.value === 'missing') record.value = 'awaited'
    try {
      Object.assign(form, filled(await newest(requestRecord(kind, meeting))))
      record.value = 'here'
    } catch (error) {
      if (error instanceof RequestFailure && error.kind === 'overtaken') return
      if (record.value !== 'here') record.value = 'missing'
      throw error
    }
    if (kind.asksStatus) await loadStatus()
  }

  /** The meeting can have ended since its list was loaded. It never goes back, whatever a late answer says. */
  async function loadStatus() {
    const { videoOnlineId: id } = meeting
    const { status } = (await request<{ status?: string } | null>('orvex/videoonline/detail', { id })) ?? {}
    if (status && Number(status) > statusType.value) meeting.status = status
  }

  async function startVideoAllUser() {
    const problem = firstProblem(form, startChecks(kind))
    if (problem) return showProblem(problem)
    const started = await stayDuring(() => request(kind.start, form, 'POST', true))
    if (started == null) return showToast(kind.notStarted)
    showToast('发起会议成功!')
    askReload()
    meeting.status = '1'
    if (kind.reloadsAfterStart) {
      setStorage('status', '1')
      setStorage('startType', '1')
    }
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
