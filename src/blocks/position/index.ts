import { inject, onScopeDispose, provide, reactive, watch, type InjectionKey } from 'vue'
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
  /** Asks the phone anew, unless it is being asked. */
  locate: () => Promise<Place | undefined>
  /** Where something is that has just been captured; undefined when the phone hasn't told that for a while. */
  here: () => Promise<Place | undefined>
}

export interface PositionOptions {
  /** How the page tells that the phone has sent a place without coordinates, or none. */
  texts?: { missing: string; failed: string }
  /** Whether the page has any use for the position at this step. */
  when?: () => unknown
  /** The form that can't do without a position at this step. */
  neededBy?: () => { hasEntries: () => Promise<boolean> } | false | undefined
}

const locatingText = '尚未获取到当前位置，正在重新定位，请稍候再试'
const usualTexts = { missing: '请打开定位', failed: '请打开定位或授权定位权限' }

/** After so many milliseconds the user may be elsewhere, and what is captured is no longer marked with the place. */
const longestStay = 5 * 60_000
/** A capture waits no longer than this for a newer place than one that is still good. */
const longestWait = 5000

const hereKey: InjectionKey<() => Promise<Place | undefined>> = Symbol('here')

/**
 * The position of a page. The phone is asked each time that the page comes into sight, and for each photo and video
 * that is captured on it. A form that needs a position isn't sent without one; on such a page the user stays only with
 * something that was entered.
 */
export function usePosition({
  texts = usualTexts,
  when = () => true,
  neededBy = () => undefined,
}: PositionOptions = {}): Position {
  const seen = useSeen()
  const leave = useLeave()
  const position = reactive({ place: undefined as Place | undefined, locate, here })
  /** When the phone was asked for the present place. */
  let askedAt = 0
  let asking: Promise<Place | undefined> | undefined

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
      refusals: () => (formInNeed() ? [{ text: locatingText, remedy: locate }] : []),
    }),
  )

  const formInNeed = () => !position.place && !!when() && neededBy()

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

  async function here(): Promise<Place | undefined> {
    const isGood = () => now().getTime() - askedAt < longestStay
    const asked = locate()
    await (isGood() ? Promise.race([asked, new Promise((wake) => setTimeout(wake, longestWait))]) : asked)
    return isGood() ? position.place : undefined
  }

  return position
}

/** The same for the fields of a page that asks for positions. */
export const useHere = () => inject(hereKey, () => Promise.resolve(undefined))
