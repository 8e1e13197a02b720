import {
  computed,
  inject,
  onBeforeMount,
  onScopeDispose,
  ref,
  shallowReactive,
  watch,
  type InjectionKey,
  type Ref,
} from 'vue'
import { backOutOfDialog, hideLoading, holdBackKey, holdTaps, ownDialogs } from '@/platform/dialogs'
import { clearOverlays, closeOverlay } from './overlay'
import { livePages, navigateBack, topPage, type Page } from './stack'

export const pageKey: InjectionKey<Page> = Symbol('page')

const foreground = ref(document.visibilityState === 'visible')
const backHandlers = new Map<number, () => void>()
/** What closes the pages that are about to close by themselves: who goes back meanwhile takes that way, too. */
const waysOut = new Map<number, () => void>()
/** Counts how often `showAgain` was called, from 1. */
const round = ref(1)

document.addEventListener('visibilitychange', () => {
  foreground.value = document.visibilityState === 'visible'
  console.log(foreground.value ? 'App Show' : 'App Hide')
})

/** Whether it is the back key that closes a page at this moment. */
let isPressed = false

watch(
  topPage,
  (page, former) => {
    holdTaps()
    // Who wants to leave a page that closes by itself may press the key up to a second later.
    if (former && !livePages.value.includes(former) && !isPressed) holdBackKey(1000)
    clearOverlays()
    ownDialogs(page)
  },
  { flush: 'sync' },
)

/** The page that this component stands on: its route and the query it was opened with. */
export function usePage(): Page {
  const page = inject(pageKey)
  if (!page) throw new Error('usePage works on a page only')
  return page
}

/**
 * Runs when the page first shows, each time it comes back to the top, and when the app returns to the foreground.
 */
export function onShow(show: () => unknown): void {
  const page = usePage()
  const seenRound = () => foreground.value && topPage.value?.id === page.id && round.value
  onBeforeMount(show)
  watch(seenRound, (seen) => (seen ? show() : undefined))
}

/** Whether anybody can see this page: it is on top, and the app is in the foreground. */
export function useSeen(): Readonly<Ref<boolean>> {
  const page = usePage()
  return computed(() => foreground.value && topPage.value?.id === page.id)
}

/** Lets the page on top do again what it does when it shows, such as to load what a bad connection kept away. */
export function showAgain(): void {
  round.value += 1
}

/** Runs when the app goes to the background, at once: the phone may end it there. */
export function onHide(hide: () => unknown): void {
  watch(foreground, (seen) => (seen ? undefined : hide()), { flush: 'sync' })
}

/** What the back control of this page does, and so the phone's back key too. */
export function onBackPress(handler: () => void): void {
  const { id } = usePage()
  backHandlers.set(id, handler)
  onScopeDispose(() => backHandlers.delete(id))
}

/** What is being sent off at the moment, each from its page. */
const holds = shallowReactive(new Set<{ page?: Page }>())

/** Whether the page on top is held: the waiting mask covers it, but for the questions that are asked meanwhile. */
export const isHeld = computed(() => [...holds].some(({ page }) => page === topPage.value))

// What one page waits for doesn't hold up another.
watch(topPage, hideLoading, { flush: 'sync' })

/**
 * Holds the page while this runs, whatever the masks of single requests do: neither its buttons nor the back key can
 * take back what has been tapped, and what was entered is still there if it is needed again.
 */
export async function stayDuring<T>(send: () => Promise<T>): Promise<T> {
  const hold = { page: topPage.value }
  holds.add(hold)
  try {
    return await send()
  } finally {
    holds.delete(hold)
    // Who pressed the key in vain meanwhile hasn't seen yet what came of it.
    if (hold.page === topPage.value) holdBackKey(350)
  }
}

/** Gives the back key to what stands over the page, or holds it; false when it is the page's own. */
export const isBackTaken = () => backOutOfDialog() || isHeld.value || closeOverlay()

export function pressBack(): void {
  if (isBackTaken()) return
  const id = topPage.value!.id
  const leave = waysOut.get(id) ?? backHandlers.get(id) ?? navigateBack
  isPressed = true
  leave()
  isPressed = false
}

/**
 * The way out of a page: it acts once, and only while the page is on top, so that a late timer never throws anybody
 * out of the page below, nor out of what has been begun on this one meanwhile: then the page is left when that is done.
 *
 *     const leave = useLeave()
 *     leave()                                        // back now
 *     leave(500)                                     // back when the toast has been read
 *     leave(0, () => navigateTo('pages/apps/video'))
 */
export function useLeave(): (after?: number, go?: () => void) => void {
  const page = usePage()
  let leaving = false
  onShow(() => {
    leaving = false
  })
  return (after = 0, go = () => navigateBack()) => {
    if (leaving) return
    leaving = true
    const act = () => {
      waysOut.delete(page.id)
      if (topPage.value?.id !== page.id) return
      if (after && isHeld.value) watch([isHeld, topPage], act, { once: true })
      else go()
    }
    if (!after) return act()
    waysOut.set(page.id, act)
    setTimeout(act, after)
  }
}
