import type { PageOf } from '@/common/helper'

/** One tab of a `TabbedList`. */
export interface ListTab<T> {
  title: string
  /** The prompt of its search field. Each search keeps its own text; tabs with the same prompt are one search. */
  search?: string
  load: (current: number, text: string) => Promise<PageOf<T>>
}
