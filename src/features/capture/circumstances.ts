import { computed, shallowRef, watch } from 'vue'
import { notePlace } from '@/blocks/media/media-table'
import { newRecord, type Circumstances, type MediaRecord } from '@/blocks/media/records'
import { getDefaultProject } from '@/blocks/pickers/default-project'
import { usePosition } from '@/blocks/position'
import { useAddress } from '@/blocks/position/address'
import { isElsewhere } from '@/blocks/position/distance'
import { useDraft } from '@/blocks/records'
import { getNowDate } from '@/common/dates'
import { forgetEmptied } from '@/common/filled'
import { showToast } from '@/common/helper'
import { askUser } from '@/platform/dialogs'
import { followPlace, presentPlace, seekAgain, type Place } from '@/platform/location'
import { onShow, useSeen } from '@/platform/pages'
import type { MediaKind } from './kinds'

export interface CaptureForm extends Circumstances {
  title: string
  address: string
}

const nowhere = { latitude: '', longitude: '', address: '' }
/** Where the phone is, as far as it has told that lately. */
const here = () => presentPlace() ?? nowhere

/**
 * When, where and for which project something is captured. Each photo has its own, as of the moment at which it was
 * taken; neither the next site nor the next project changes them, only its user does. So the form says what a photo would
 * have that is taken now.
 *
 * There is but one video on a page. Once it is there the form tells of that, and its user can correct it.
 */
export function useCircumstances({ type }: MediaKind, records: () => MediaRecord[]) {
  // It has no draft of its own, but is kept together with what was captured.
  const source = useDraft<CaptureForm>('', {
    ...{ title: '', projectId: '', projectName: '', collectTime: '' },
    ...nowhere,
  })
  const { record: form, preset } = source
  const video = () => (type === '2' ? records()[0] : undefined)
  const photos = () => (type === '1' ? records() : [])
  const seen = useSeen()
  /** What the phone has told for the video. */
  const placeOfVideo = shallowRef<Place>()
  const { address, ask: askAddress } = useAddress(source, () =>
    video() ? placeOfVideo.value : presentPlace(),
  )

  /** Writes what the app has found out. What was typed stands. */
  const learn = (news: Partial<CaptureForm>) => preset((shown) => Object.assign(shown, news))

  usePosition()
  onShow(renew)
  watch(
    () => (seen.value && !video() ? here() : undefined),
    (place) => place && showPlace(place),
    { immediate: true },
  )

  /** Writes what its user has asked for, in the place of what was typed. */
  function take(news: Partial<CaptureForm>) {
    if ('address' in news) forgetEmptied(form)
    Object.assign(form, news)
    learn(news)
  }

  /** The present time and project. Who had none when something was captured may have one by now. */
  function renew() {
    const project = projectOfUser()
    if (!video()) learn({ collectTime: getNowDate(), ...project })
    else if (!form.projectId) learn(project)
    for (const photo of photos()) if (!photo.projectId) Object.assign(photo, project)
  }

  /** Its user has chosen another project: for the next photo, or because those that are there have a wrong one. */
  async function takeProject() {
    const project = projectOfUser()
    if (!project.projectId) return
    take(project)
    const others = photos().filter(({ projectId }) => projectId !== project.projectId)
    const question = `已拍的${others.length}张照片属于其他项目，是否也改为“${project.projectName}”？`
    const texts = { confirmText: '一起修改', cancelText: '保留原项目' }
    if (others.length && (await askUser(question, texts)))
      for (const photo of others) Object.assign(photo, project)
  }

  /** Takes the time and the position anew. */
  function getLocation() {
    seekAgain()
    if (video()) return showToast('视频保留录制时的时间和位置，可以手动修改')
    take({ collectTime: getNowDate(), ...nowhere })
    showPlace(here())
    void askAddress()
  }

  function showPlace(place: Place | typeof nowhere) {
    learn({ address: address.value, ...place })
  }

  /** The record of something that has just been captured. */
  function recordNew(): MediaRecord {
    const collectTime = getNowDate()
    if (video()) {
      // What was corrected of the last video says nothing of this one.
      take({ collectTime, ...nowhere })
      placeOfVideo.value = undefined
      const project = projectOfUser()
      if (project.projectId !== form.projectId) take(project)
    } else learn({ collectTime, ...(!presentPlace() && nowhere) })
    const { projectId, projectName } = form
    return newRecord(type, '', { collectTime, projectId, projectName })
  }

  /**
   * Gives a capture the place of its own moment. The phone may find that when the capture has been saved, and its page
   * left.
   */
  const place = (record: MediaRecord, isSaved: () => boolean) =>
    followPlace(Date.parse(record.collectTime.replace(' ', 'T')), (found) => {
      if (record === video()) {
        placeOfVideo.value = found
        showPlace(found)
      } else Object.assign(record, asTexts(found))
      correctVideo()
      if (isSaved()) void notePlace(record).catch(console.error)
    })

  /** A video is what its form says. */
  function correctVideo() {
    const { projectId, projectName, collectTime } = form
    Object.assign(video() ?? {}, { projectId, projectName, collectTime, ...asTexts(form) })
  }

  /** The photos of which the form says something else, with their numbers. */
  const apart = computed(() =>
    photos()
      .map((photo, index) => ({ ...photo, number: index + 1 }))
      .filter(
        (photo) =>
          photo.projectId !== form.projectId ||
          photo.collectTime.slice(0, 10) !== form.collectTime.slice(0, 10) ||
          (form.latitude && (!photo.latitude || isElsewhere(photo, form))),
      ),
  )

  return { form, learn, renew, takeProject, getLocation, recordNew, place, correctVideo, apart }
}

function projectOfUser() {
  const { id, name } = getDefaultProject()
  return { projectId: id, projectName: name }
}

const asTexts = ({ latitude, longitude }: Pick<Circumstances, 'latitude' | 'longitude'>) => ({
  latitude: String(latitude),
  longitude: String(longitude),
})

/** Older drafts keep in their form what their photos lack. */
export function fillGaps(record: MediaRecord, form: Partial<CaptureForm>): void {
  const { projectId = '', projectName = '', latitude = '', longitude = '' } = form
  if (!record.projectId) Object.assign(record, { projectId, projectName })
  if (!record.latitude) Object.assign(record, asTexts({ latitude, longitude }))
}
