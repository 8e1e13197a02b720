import { inject, onScopeDispose, provide, reactive, watch, type InjectionKey } from 'vue'
import { addForm } from '@/common/checks'
import { showToast } from '@/common/helper'
import { isCameraOpen } from '@/platform/camera'
import { now } from '@/platform/clock'
import { dialogs } from '@/platform/dialogs'
import {
  followPlace,
  obstacleToPlace,
  presentPlace,
  seekAgain,
  seekPlace,
  type Obstacle,
  type Place,
} from '@/platform/location'
import { isHeld, useLeave, usePage, useSeen } from '@/platform/pages'

/** Where the user of a page is. */
export interface Position {
  /** Missing until the phone has told it. The last one stays when the phone doesn't tell another. */
  readonly place: Place | undefined
  /** Whether that is where its user is now. */
  readonly isPresent: boolean
  /** Whether the phone may still tell the present one. */
  readonly isAwaited: boolean
}

/** Tells where something is that has just been captured, as `followPlace` does. */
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
const slowText = '仍在定位，请确认已打开定位，并到开阔处稍候'
const usualTexts = { missing: '请打开定位', failed: '请打开定位或授权定位权限' }

const hereKey: InjectionKey<Here> = Symbol('here')

/**
 * The position of a page: while it is seen, the phone searches. What tells the position waits until the phone has told a
 * present one, or can't; it isn't sent without a position that it needs. Nothing else waits. Who refuses the position is
 * kept by a form that needs it only with something that was entered, or is being sent.
 */
export function usePosition({
  texts = usualTexts,
  when = () => true,
  neededBy = () => undefined,
  told = () => false,
}: PositionOptions = {}): Position {
  const seen = useSeen()
  const leave = useLeave()
  const position = reactive({
    place: undefined as Place | undefined,
    get isPresent() {
      return !!presentPlace()
    },
    get isAwaited() {
      return !presentPlace() && !obstacleToPlace.value
    },
  })
  const isWanted = () => seen.value && !!when()
  const formInNeed = () => !position.place && !!when() && neededBy()
  /** Whether its user has waited during this visit. Who asks the phone once more needn't wait again. */
  let hasWaited = false
  const mustWait = () => !!when() && !!told() && ((position.isAwaited && !hasWaited) || !!formInNeed())

  watch(
    isWanted,
    (wanted, _, onCleanup) => {
      hasWaited = false
      if (wanted) onCleanup(seekPlace())
    },
    { immediate: true },
  )
  watch(
    () => (isWanted() ? presentPlace() : undefined),
    (place) => place && (position.place = place),
    { immediate: true },
  )
  watch(
    () => (isWanted() ? obstacleToPlace.value : undefined),
    (obstacle) => obstacle && !presentPlace() && tellOf(obstacle),
    { immediate: true },
  )
  provide(hereKey, (tell) => followPlace(now().getTime(), tell))
  onScopeDispose(
    addForm({
      page: usePage(),
      judge: () => undefined,
      refusals: () => (mustWait() ? [{ text: locatingText, remedy: seekAgain }] : []),
    }),
  )

  /** By the time that the phone tells this, its user may see another page, or the camera. */
  async function tellOf(obstacle: Obstacle): Promise<void> {
    hasWaited ||= obstacle === 'slow'
    showToast(
      { refused: texts.failed, unavailable: texts.failed, empty: texts.missing, slow: slowText }[obstacle],
    )
    const form = obstacle === 'refused' && formInNeed()
    if (!form || (await form.hasEntries())) return
    const isBusy = isHeld.value || isCameraOpen() || dialogs.length
    if (seen.value && !isBusy && formInNeed()) leave()
  }

  return position
}

/** For the fields of a page. Where that asks for no positions, nobody waits for one. */
export const useHere = () => inject(hereKey, () => Promise.resolve())
