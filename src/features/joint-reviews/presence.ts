import { request, requestParam, showToast } from '@/common/helper'
import { isRecord, listOf, splitList } from '@/common/util'

interface RequiredParticipant {
  userId: number | string
  /** Whom this person stands for. */
  userType: string
  userName: string
}

/** Who keeps a decision from being taken, in the words of the toast; undefined when all are there. */
export function absenceOf(joinUsers: string, required: RequiredParticipant[] | null): string | undefined {
  if (!Array.isArray(required)) return '未能获取必须参会的人员，暂不能提交，请稍后再试'
  const present = splitList(joinUsers)
  const absent = listOf(required)
    .filter(({ userId }) => !present.includes(String(userId)))
    .map(({ userType, userName }) => `${userType}(${userName}),`)
  return absent.length ? `${absent.join('')}不在视频会议中,不能提交` : undefined
}

/** Whether the meeting has all who are required; when not, the user has been told. */
export async function checkAllUser({
  projectId,
  checkType,
}: {
  projectId: string
  checkType: number | string
}) {
  const obstacle = await findObstacle({ projectId, checkType })
  if (obstacle) showToast(obstacle)
  return !obstacle
}

async function findObstacle(query: Parameters<typeof checkAllUser>[0]) {
  const meeting = await request<{ joinUsers?: string } | null>('orvex/videoonline/detail', query)
  if (!isRecord(meeting)) return '请先进入视频会议才能提交'
  if (!meeting.joinUsers) return '视频会议还没有参会人员,不能提交'
  // The platform knows this path with two slashes after its base.
  const required = await requestParam<RequiredParticipant[] | null>(
    '/videoreport/videoreport/getuserlist',
    query,
    'GET',
  )
  return absenceOf(meeting.joinUsers, required)
}
