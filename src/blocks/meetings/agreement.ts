import { isChosen, same } from '@/common/util'

/** What a participant thinks of the meeting's check. */
export interface Opinion {
  userName: string
  /** "0" agrees, "1" doesn't; empty until there is an opinion. */
  result?: string | number | null
}

/** Without the one who asks, who has no way to give an opinion. A namesake may be invited, too, and is waited for. */
export function othersOf(opinions: Opinion[], ownName: string): Opinion[] {
  const own = opinions.find(({ userName, result }) => userName === ownName && !isChosen(result))
  return opinions.filter((opinion) => opinion !== own)
}

/** What the first participant who has not agreed stands for, or undefined when there is none. */
export function objectionOf(opinions: Opinion[]): string | undefined {
  const open = opinions.find(({ result }) => !same(result, 0))
  if (!open) return undefined
  const { userName, result } = open
  return !isChosen(result)
    ? `当前会议,${userName}没有填写会议意见，无法结束会议，请联系${userName}填写会议意见！`
    : `当前会议,${userName}意见不通过，无法结束会议，请联系${userName}填写同意意见后结束会议！`
}
