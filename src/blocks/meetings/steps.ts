import { isUnjudged } from '@/blocks/forms/judging'
import { namesKnown, requestNames, type Participants } from '@/blocks/pickers/participants'
import { passes } from '@/common/checks'
import { request, showToast } from '@/common/helper'
import type { Step } from '@/common/sending'
import { listOf, splitList } from '@/common/util'
import { askUser, tellUser } from '@/platform/dialogs'
import { getStorage } from '@/platform/storage'
import { objectionOf, othersOf, type Opinion } from './agreement'
import type { Meeting } from './context'

/** The small steps of which each kind of meeting makes its own road. */

/** Starts a meeting with its record, and gives the answer; false when there was none, which `notStarted` tells. */
export async function startMeeting<Answer = unknown>(
  path: string,
  record: object,
  notStarted: string,
): Promise<{ answer: Answer } | false> {
  if (!passes(record, [namesKnown])) return false
  const answer = await request<Answer | null>(path, record, 'POST', true)
  showToast(answer == null ? notStarted : '发起会议成功!')
  return answer != null && { answer }
}

/** The platform's own record of a meeting, as its lists give it. One that its start will make has none yet. */
export const requestMeeting = async <Row>({ videoOnlineId: id }: Meeting) =>
  id ? request<Row | null>('orvex/videoonline/detail', { id }) : null

/** The same for the kinds that name themselves, and are told their own fields with it. */
export const requestMeetingOfKind = <Row>({ videoOnlineId: id, checkType }: Meeting) =>
  request<Row | null>('orvex/videoonline/detail', { id, checkType })

/**
 * Lets a meeting end only when every other participant has agreed; else its creator is told who is still to be asked.
 */
export function everybodyAgrees(
  { joinUsers }: Partial<Participants>,
  query: { videoOnlineId: string } | { flightVideoOnlineId: string },
  path = 'orvex/videoonline/videoJoinUserList',
): Step[] {
  const userId = getStorage('user_id')
  const isInvited = splitList(joinUsers).includes(userId)
  let opinions: Opinion[]
  let others: Opinion[]
  return [
    async () => {
      opinions = listOf(await request<Opinion[]>(path, query))
      others = isInvited ? othersOf(opinions, await requestNames(userId)) : opinions
    },
    async () => {
      const objection = objectionOf(others)
      if (objection) await tellUser(objection, { title: '提示:' })
      else if (!opinions.length) showToast('请联系未填写意见的参会人员填写意见！')
      return opinions.length > 0 && !objection
    },
  ]
}

/**
 * The last question before a meeting ends. Verdicts are given over the video only: who hung up in place of handing them
 * in is told so, also by the kinds that have no `usual` question.
 */
export function askToClose(verdicts: unknown[], usual?: string): Promise<boolean> | true {
  const question = isUnjudged(verdicts)
    ? '会议中还没有提交任何检查结果，结束后无法补填。确定关闭会议吗？'
    : usual
  return !question || askUser(question)
}

/** Ends a meeting for everybody. Some kinds send their completed check along. */
export async function closeMeeting(
  { videoOnlineId: id, projectId, checkType, roomNum }: Meeting,
  check: object = {},
  path = 'orvex/videoonline/closeVideo',
): Promise<void> {
  await request(path, { projectId, checkType, roomNum, status: 2, id, ...check }, 'POST', true)
}

/** Goes on without holding the meeting. */
export async function skipMeeting({ videoOnlineId: id, projectId, checkType }: Meeting): Promise<void> {
  await request('orvex/videoonline/skipVideo', { projectId, checkType, id }, 'POST', true)
}

/** What a second tap is told while the platform is closing a meeting. */
export const closingText = '数据正在提交，下载会议视频中，请不要重复提交！'
