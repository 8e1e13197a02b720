import { completeMeeting, type Meeting } from './context'

/** A meeting as the platform's lists give it. */
export interface MeetingRow {
  id: string
  roomName: string
  roomNum: string
  checkType: number | string
  checkTypeName: string
  /** "1" by video, "2" on site. */
  checkMethods?: string
  checkMethodsName?: string
  /** "0" not started, "1" in meeting, "2" ended. */
  status: string
  statusName: string
  /** The last line of its card, where that has other words than usual. */
  statusLine?: string
  createUser: string
  createUserName: string
  createTime: string
  projectId: string
  projectName: string
  projectCode?: string
  address?: string
}

/** A meeting as its list hands it on. */
export const meetingOf = (row: MeetingRow, title: string): Meeting =>
  completeMeeting({ ...row, videoOnlineId: row.id, title })

/**
 * What a tap on a meeting does: it opens a page, enters the room, tells in a toast or a dialog why it doesn't, or takes a
 * road of its kind's own.
 */
export type Tap = { open: string } | 'enter' | { tell: string } | { notice: string } | { run: () => unknown }

/** What a guest is told who comes before the meeting's creator has started it. */
export const notStarted = '会议尚未开始，请稍后下拉刷新再进入'

/** A line of a card; of two texts, the second stands out. */
export type CardLine = string | [caption: string, word: string]

/** What every card tells of its meeting, above its status. */
export const usualLines = (row: MeetingRow) => [
  `发起人：${row.createUserName ?? ''}`,
  `时间：${row.createTime ?? ''}`,
]
