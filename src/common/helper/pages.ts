import { listOf } from '@/common/util'
import { request } from './request'

/** One page of a list, and how many records all its pages hold. */
export interface PageOf<T> {
  records: T[]
  total: number
  /** How many were asked for: a page that brings fewer is the last. */
  size?: number
}

/** The fields of the search beside those that count the pages. */
type Search = Record<string, string | number | undefined>

/** Asks for a page by `current` and `size`; without a size the server decides how long it is. */
export async function requestPage<T>(
  path: string,
  query: { current: number; size?: number } & Search,
  loading = false,
): Promise<PageOf<T>> {
  const page = await request<Partial<PageOf<T>> | null>(path, query, 'GET', loading)
  return { records: listOf(page?.records), total: Number(page?.total ?? 0), size: query.size }
}

/** Asks for a page by `pageNum`, as a few older lists want it; the server decides how long a page is. */
export async function requestNumberedPage<T>(
  path: string,
  query: { pageNum: number } & Search,
  loading = false,
): Promise<PageOf<T>> {
  const page = await request<{ records?: T[]; pages?: { total?: number } } | null>(
    path,
    query,
    'GET',
    loading,
  )
  return { records: listOf(page?.records), total: Number(page?.pages?.total ?? 0) }
}
