import { removeStorage } from '@/platform/storage'

/** A signature lets whoever holds it into its room under its user's name, so it goes when that user does. */
export function forgetRoomCredentials(): void {
  for (const key of ['TEMP_APP_ID', 'TEMP_ROOM_NUM', 'TEMP_USER_SIGN'] as const) removeStorage(key)
}
