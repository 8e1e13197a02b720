import { requestPage } from '@/common/helper'

/** Loads the pages of a list of checks with this status. */
export const listed =
  <Row>(path: string, status: number) =>
  (current: number, keywords: string) =>
    requestPage<Row>(path, { current, size: 10, status, ...(keywords && { keywords }) })
