import { watch } from 'vue'
import type { Loaded } from '@/blocks/records'
import { getNowDate } from '@/common/dates'
import { onShow, useSeen } from '@/platform/pages'
import { usePosition, type Position } from '.'

interface Stamp<R> {
  texts?: Parameters<typeof usePosition>[0]
  /** Other records keep the time and the place that they have. */
  when?: (record: R) => unknown
  /** Writes a fix into the record, where the record has no use for all of it. */
  write?: (record: R, fix: Position) => unknown
  /** Follows a fix while the page is seen: a fix can take half a minute, and nothing may then come up over another. */
  located?: (record: R) => unknown
}

interface Stamped {
  collectTime?: string
}

/**
 * Marks a record with the present time and place, when it arrives and each time its page is shown. Neither is an entry:
 * no draft brings back those of an earlier visit, and an address that was typed stays.
 */
export function useStamp<R extends Stamped>(
  source: Loaded<R>,
  { texts, when = () => true, write = writeFix, located }: Stamp<R> = {},
): { position: Position; stamp: () => Promise<void> } {
  const position = usePosition(texts)
  const seen = useSeen()

  watch(() => source.record, stamp)
  onShow(stamp)

  async function stamp() {
    const { record } = source
    if (!record || !when(record)) return
    source.preset((arrived) => (arrived.collectTime = getNowDate()))
    if (!(await position.locate())) return
    source.preset((arrived) => write(arrived, position))
    if (seen.value) await located?.(record)
  }

  return { position, stamp }
}

export function writeFix(record: object, { latitude, longitude, address }: Position): void {
  Object.assign(record, { latitude, longitude }, address && { address })
}

/** How the pages of the maintenance line tell that there is no fix. */
export const maintenanceTexts = { missing: '请打开定位或授权定位权限', failed: '定位权限异常' }
