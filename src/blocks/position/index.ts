import { inject, onScopeDispose, provide, reactive, watch, type InjectionKey } from 'vue'
import { addForm } from '@/common/checks'
import { showToast } from '@/common/helper'
import { isCameraOpen } from '@/platform/camera'
import { now } from '@/platform/clock'
import { findPlace, type Place } from '@/platform/location'
import { isHeld, useLeave, usePage, useSeen } from '@/platform/pages'

/** Where the user of a page is. */
export interface Position {
  /** Missing until the phone has told it. The last one stays when the phone doesn't tell another. */
  readonly place: Place | undefined
  /** Asks the phone anew, unless it is being asked. */
  locate: () => Promise<Place | undefined>
  here: Here
  isAsking: () => boolean
  /** Whether its user may stand elsewhere than when the phone has answered last. It is being asked, then. */
  mayHaveMoved: () => boolean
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

/** After so many milliseconds the user may be elsewhere. */
const longestStay = 5 * 60_000
const longestWait = 3000

const hereKey: InjectionKey<Here> = Symbol('here')

/**
 * The position of a page. The phone is asked each time that the page comes into sight, and for each photo and video
 * that is captured on it. A form that needs a position keeps its user only with something that was entered, or is being
 * sent. What tells the position waits for the phone's first answer, and for the next one after a while away from the
 * page; it isn't sent without a position that it needs. Nothing else waits.
 */
export function usePosition({
  texts = usualTexts,
  when = () => true,
  neededBy = () => undefined,
  told = () => false,
}: PositionOptions = {}): Position {
  const seen = useSeen()
  const leave = useLeave()
  const position = reactive({ place: undefined as Place | undefined, locate, here, isAsking, mayHaveMoved })
  let asking: Promise<Place | undefined> | undefined
  /** When the phone was asked for the present place. */
  let askedAt = 0
  /** When the page has come into sight. */
  let seenAt = 0
  /** Until when the user was surely where the phone has answered last. */
  let stayedUntil = -Infinity

  watch(
    () => seen.value && !!when(),
    (isWanted) => {
      const time = now().getTime()
      if (isWanted) {
        seenAt = time
        void ask()
      } else if (!asking && !mayHaveMoved()) stayedUntil = time
    },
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
  const isAwaited = () => !!when() && !!told() && (mayHaveMoved() || !!formInNeed())

  function ask(): Promise<Place | undefined> {
    const asked = take(now().getTime()).finally(() => {
      if (asking === asked) asking = undefined
    })
    return (asking = asked)
  }

  function locate() {
    return asking ?? ask()
  }

  async function take(time: number): Promise<Place | undefined> {
    const place = await findPlace().catch(() => undefined)
    stayedUntil = Math.max(stayedUntil, time)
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
    if (seen.value && !isHeld.value && !isCameraOpen() && formInNeed()) leave()
  }

  async function here(tell: Parameters<Here>[0]): Promise<void> {
    const told = locate().then((place) => place && (tell(place), true))
    const isTold = await Promise.race([told, new Promise((wake) => setTimeout(wake, longestWait))])
    const isGood = now().getTime() - askedAt < longestStay
    if (!isTold && isGood && position.place) tell(position.place)
  }

  function isAsking() {
    return !!asking
  }

  function mayHaveMoved() {
    return seenAt - stayedUntil > longestStay
  }

  return position
}

/** The same for the fields of a page that asks for positions. */
export const useHere = () => inject(hereKey, () => Promise.resolve())
