import { ref, shallowRef } from 'vue'
import { latest, request } from '@/common/helper'
import { isOffline } from '@/common/session'
import { setTabBadge } from '@/platform/pages'

/** The numbers on the tabs: projects with open tasks, meetings and sign-ins that wait, unread messages. */

const counted = [
  'videoCountOne',
  'videoCountThree',
  'whVideoCountThree',
  'videoCountFour',
  'videoCountFive',
  'videoCountSix',
  'videoCountSeven',
  'jsVideoCountEight',
  'whVideoCountEight',
  'videoCountNine',
  'videoCountTen',
  'videoCountEleven',
  'videoCountTwelve',
] as const

/** What waits for the user on the lists of the apps tab, by the list's own field. */
export type MeetingCounts = Partial<Record<(typeof counted)[number], number>>

/** As the server last counted them; they stay when a new count fails. */
export const meetingCounts = shallowRef<MeetingCounts>({})
export const unreadMessages = ref(0)

const newestCounts = latest()
const newestUnread = latest()

export function badgeText(count: number): string {
  if (count > 99) return '99+'
  return count > 0 ? String(count) : ''
}

/** Another user doesn't see the numbers of the one before. */
export function forgetBadges(): void {
  meetingCounts.value = {}
  unreadMessages.value = 0
  for (const tab of [1, 2, 3]) setTabBadge(tab, '')
}

export function showTaskBadge(projects: number): void {
  setTabBadge(1, badgeText(projects))
}

export async function refreshMeetingBadge(): Promise<void> {
  const counts = await newestCounts(request<MeetingCounts | null>('orvex/videoonline/chatroom-listCount'))
  if (!counts) return
  meetingCounts.value = counts
  setTabBadge(2, badgeText(counted.reduce((sum, name) => sum + Number(counts[name] ?? 0), 0)))
}

export async function refreshMessageBadge(): Promise<void> {
  const unread = await newestUnread(
    request<{ pushMsg: number } | null>('pushMsg/pushmsg/number', { status: 1 }, 'GET', !isOffline()),
  )
  if (!unread) return
  unreadMessages.value = Number(unread.pushMsg)
  setTabBadge(3, badgeText(unreadMessages.value))
}
