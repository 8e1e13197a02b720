/*
 * Types a new text between two pages: `loadMore` keeps the text that page 1 was asked with, and
 * `reload` takes up the new one.
 */
import { expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { usePagedList } from './paged-list'

test('the next page belongs to the search that shows, not to what has been typed since', async () => {
  const typed = ref('基坑')
  const load = vi.fn(() => Promise.resolve({ records: [1], total: 9 }))
  const list = usePagedList(load, typed)
  await list.reload()
  typed.value = '塔身'
  await list.loadMore()
  await list.reload()
  expect(load.mock.calls).toEqual([
    [1, '基坑'],
    [2, '基坑'],
    [1, '塔身'],
  ])
})
