import { forgetBadges } from '@/features/menu/badges'
import { clearStorageBut, type Stored } from '@/platform/storage'

/** All that outlasts a user in storage. A key that is not named here goes, so that none can be forgotten. */
const staying: (keyof Stored)[] = [
  // A login without a connection goes on with these, and the next one with a connection overwrites them.
  'username',
  'offState',
  'access_token',
  'user_id',
  'user_name',
  'role_name',
  'role_yname',
  'city_name',
  'company_name',
  'company_id',
  'dept_id',
  'avatar',
  // The synced projects belong to the phone: without a connection nobody could fetch them again.
  'projectTotal',
  'allProjectSync',
  'defaultProjectId',
  'defaultProjectName',
  // On a full phone, all users' photos and videos are listed here.
  'unwrittenTables',
  // The plan of a refused crew has to be cancelled, however long that takes.
  'CANCELLATION_OWED',
]

/**
 * Leaves the next user no record's ids, no hand-over between pages and no key to a room. Drafts, photos and videos are
 * kept elsewhere, each under its own user.
 */
export function forgetLastUser(): void {
  clearStorageBut(staying)
  forgetBadges()
}
