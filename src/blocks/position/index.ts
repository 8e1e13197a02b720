import {
  computed,
  inject,
  onScopeDispose,
  provide,
  reactive,
  shallowRef,
  watch,
  type InjectionKey,
} from 'vue'
import { addForm } from '@/common/checks'
import { showToast } from '@/common/helper'
import { isCameraOpen } from '@/platform/camera'
import { now } from '@/platform/clock'
import { findPlace, type Place } from '@/platform/location'
import { useLeave, usePage, useSeen } from '@/platform/pages'

/** Where the user of a page is. */
export interface Position {
  /** Missing until the phone has told it. The last one stays when the phone doesn't tell another. */
  readonly place: Place | undefined
  /** While the phone is being asked, its user may be elsewhere than at that place. */
  readonly locating: boolean
  /** Asks the phone anew, unless it is being asked. */
  locate: () => Promise<Place | undefined>
  here: Here
  /** Whether what is captured now can be marked with the last place. */
  isRecent: () => boolean
}

/**
 * Tells where something is that has just been captured. Nobody waits longer for that than three seconds: then the last
 * place counts if it is still good, and the new one is told when the phone has found it.
 */
export type Here = (tell: (place: Place) => unknown) => Promise<void>

export interface PositionOptions {
  /** How the page tells that the phone has sent a place without coordinates, or none. */
  texts?: { missing: string; failed: string }
  /** Whether the page has any use for the position at this step. */
  when?: () => unknown
  /** The form that its user can't fill in without a position at this step. */
  neededBy?: () => { hasEntries: () => Promise<boolean> } | false | undefined
  /** Whether what the page sends tells where its user is. */
  told?: () => unknown
}

const locatingText = '尚未获取到当前位置，正在重新定位，请稍候再试'
const usualTexts = { missing: '请打开定位', failed: '请打开定位或授权定位权限' }

/** After so many milliseconds the user may be elsewhere, and what is captured is no longer marked with the place. */
const longestStay = 5 * 60_000
const longestWait = 3000

const hereKey: InjectionKey<Here> = Symbol('here')

/**
 * The position of a page. The phone is asked each time that the page comes into sight, and for each photo and video
 * that is captured on it. A form that needs a position keeps its user only with something that was entered. What tells
 * the position waits while the phone is being asked, and isn't sent without one that it needs; nothing else waits.
 */
export function usePosition({
  texts = usualTexts,
  when = () => true,
  neededBy = () => undefined,
  told = () => false,
}: PositionOptions = {}): Position {
  const seen = useSeen()
  const leave = useLeave()
  const asking = shallowRef<Promise<Place | undefined>>()
  const locating = computed(() => !!asking.value)
  const position = reactive({ place: undefined as Place | undefined, locating, locate, here, isRecent })
  /** When the phone was asked for the present place. */
  let askedAt = 0

  watch(
    () => seen.value && !!when(),
    (isWanted) => isWanted && ask(),
    { immediate: true },
  )
  provide(hereKey, here)
  onScopeDispose(
    addForm({
      page: usePage(),
      judge: () => undefined,
      refusals: () => (isAwaited() ? [{ text: locatingText, remedy: locate }] : []),
    }),
  )

  const formInNeed = () => !position.place && !!when() && neededBy()
  const isAwaited = () => !!when() && !!told() && (position.locating || !!formInNeed())

  function ask(): Promise<Place | undefined> {
    const asked = take(now().getTime()).finally(() => {
      if (asking.value === asked) asking.value = undefined
    })
    return (asking.value = asked)
  }

  function locate() {
    return asking.value ?? ask()
  }

  async function take(time: number): Promise<Place | undefined> {
    const place = await findPlace().catch(() => undefined)
    if (!place?.latitude || !place.longitude) {
      await tellOfNone(place ? texts.missing : texts.failed)
      return undefined
    }
    if (time >= askedAt) {
      askedAt = time
      position.place = place
    }
    return position.place
  }

  /** The phone may take half a minute to find nothing: by then the user may see another page, or the camera. */
  async function tellOfNone(text: string): Promise<void> {
    if (!seen.value) return
    showToast(text)
    const form = formInNeed()
    if (!form || (await form.hasEntries())) return
    if (seen.value && !isCameraOpen() && formInNeed()) leave()
  }

  async function here(tell: Parameters<Here>[0]): Promise<void> {
    const told = locate().then((place) => place && (tell(place), true))
    const isTold = await Promise.race([told, new Promise((wake) => setTimeout(wake, longestWait))])
    if (!isTold && isRecent() && position.place) tell(position.place)
  }

  function isRecent() {
    return now().getTime() - askedAt < longestStay
  }

  return position
}

/** The same for the fields of a page that asks for positions. */
export const useHere = () => inject(hereKey, () => Promise.resolve())
