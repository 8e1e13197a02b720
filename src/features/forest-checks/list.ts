import { notStarted, type CardLine, type MeetingRow, type Tap } from '@/blocks/meetings/lists'
import { getToday } from '@/common/dates'
import { same } from '@/common/util'
import { checkFacesForMeeting, facesPassed, type FaceState } from '@/features/faces/gate'
import type { ForestLine } from './lines'

/** A forest check as its list gives it. */
export interface ForestRow extends MeetingRow, FaceState {
  /** "2" is a check on site, without a meeting. */
  checkMethods?: string
  checkMethodsName?: string
  dailyWorkId?: string
  workTypeName?: string
  workDateTime?: string
}

export function tapOnCheck(line: ForestLine, row: ForestRow, isCreator: boolean): Tap {
  const page = { open: line.page }
  if (!same(row.status, 0)) return same(row.status, 1) && !isCreator ? 'enter' : page
  if (same(row.checkMethods, 2)) return { notice: '该森林检查方式为现场检查方式，请使用PC端进行资料填写!' }
  if (!isCreator) return { tell: notStarted }
  const day = row.workDateTime ?? ''
  if (day.slice(0, 10) !== getToday()) return { notice: `该任务计划作业时间为(${day})，今天不能开启会议!` }
  return line.withFaces && !facesPassed(row) ? { run: () => checkFacesForMeeting(row) } : page
}

const captions = {
  workDateTime: '计划日期：',
  checkMethodsName: '检查方式：',
  createUserName: '发起人：',
  workTypeName: '会议类型：',
  createTime: '时间：',
}

/** The lines of a card, in this order. The two checks of a day's work differ in one word. */
export const linesOf =
  (...names: (keyof typeof captions)[]) =>
  (row: ForestRow) =>
    names.map((name): CardLine => {
      const said = row[name] ?? ''
      return name === 'workTypeName' ? [captions[name], said] : captions[name] + said
    })
