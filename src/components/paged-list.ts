import { reactive, shallowRef, watch, type Ref, type ShallowRef } from 'vue'
import { latest, RequestFailure, showToast, type PageOf } from '@/common/helper'
import { useSeen } from '@/platform/pages'

/** A list that is loaded page by page. */
export interface PagedRows<T> {
  readonly rows: ShallowRef<T[]>
  readonly state: {
    loading: boolean
    /** The rows that show are about to be replaced. */
    outdated: boolean
    refreshing: boolean
    finished: boolean
    failed: boolean
    loaded: boolean
  }
  /** Asks for the first page again; its rows replace those that show. */
  reload: () => Promise<void>
  /** Asks for the next page and adds its rows. */
  loadMore: () => Promise<void>
}

/**
 * Holds the rows of a paged list. Only the newest question counts: an answer to an older search changes nothing.
 *
 *     const projects = usePagedList((current, name) => requestPage<Project>(path, { current, size: 20, name }), typed)
 *     onShow(projects.reload)
 *
 * All pages belong to the text that was searched for with the first one, whatever is typed meanwhile.
 */
export function usePagedList<T>(
  load: (page: number, text: string) => Promise<PageOf<T>>,
  typed?: Readonly<Ref<string>>,
): PagedRows<T> {
  const rows = shallowRef<T[]>([])
  const state = reactive({
    loading: false,
    outdated: false,
    refreshing: false,
    finished: true,
    failed: false,
    loaded: false,
  })
  const newest = latest()
  let shownPages = 0
  let searched = ''

  async function show(page: number): Promise<void> {
    state.loading = true
    state.outdated = page === 1 && rows.value.length > 0
    state.failed = false
    state.finished = false
    // A page that doesn't come is the next one to ask for.
    shownPages = page - 1
    if (page === 1) searched = typed?.value ?? ''
    try {
      const { records, total, size = 1 } = await newest(load(page, searched))
      rows.value = page === 1 ? records : [...rows.value, ...records]
      shownPages = page
      state.finished = records.length < size || rows.value.length >= total
      state.loaded = true
    } catch (error) {
      if (error instanceof RequestFailure && error.kind === 'overtaken') return
      state.failed = true
      if (!(error instanceof RequestFailure)) console.error(error)
    }
    state.loading = false
    state.outdated = false
    state.refreshing = false
  }

  return { rows, state, reload: () => show(1), loadMore: () => show(shownPages + 1) }
}

/** For the lists that say so in a toast, each time an answer leaves them empty before their user's eyes. */
export function tellWhenEmpty({ rows, state }: PagedRows<unknown>, isShown = () => true): void {
  const seen = useSeen()
  const tell = () => !rows.value.length && seen.value && isShown() && showToast('未检索到数据')
  watch(
    () => state.loading,
    (isLoading) => isLoading || state.failed || tell(),
    { flush: 'sync' },
  )
}
