import { nextTick } from 'vue'
import { holdTaps } from '@/platform/dialogs'

/** Changes what stands above a row that was tapped. The row stays under the finger, whose second tap meets nothing new. */
export async function stayInPlace({ currentTarget }: Event, change: () => void): Promise<void> {
  const row = currentTarget as HTMLElement
  const { top } = row.getBoundingClientRect()
  holdTaps()
  change()
  await nextTick()
  row.closest('main')!.scrollTop += row.getBoundingClientRect().top - top
}
