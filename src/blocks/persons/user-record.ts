import { request } from '@/common/helper'

/** What the platform keeps about a user. */
export interface UserRecord {
  name: string
  phone: string
  /** Identity numbers: as entered, and as a face was matched with them. */
  card: string
  ucard: string
  roleName: string
  /** 2 when the user takes part in unannounced inspections. */
  isFlight: string | number
}

export function requestUser(id: string): Promise<UserRecord | null> {
  return request('blade-user/detail', { id })
}
