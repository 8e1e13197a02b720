import { meetingCounts } from './counts'
import { everybody } from '../persons/people'
import { refuse, type Platform } from '../../machinery/platform'
import { projects, type Project } from '../projects/projects'
import { timeText } from '../../machinery/time'

/** The kinds of meeting by their `checkType`: a new one begins with a name here. */
const kindNames = {
  1: '视频查勘',
  2: '远程视频会审',
  3: '完工验收',
  4: '现场交付验收',
  5: '远程核查',
  6: '隐蔽工程验收',
  7: '分部验收',
  8: '森林防火专项核查',
  10: '交维验收',
  11: '森林防火专项核查',
  12: '施工人员身份人工认证',
  13: '施工项目经理人脸协助认证',
  /** An unannounced inspection names no kind. */
  '': '远程检查',
}

export type Kind = `${keyof typeof kindNames}`

/** The kind that a request names. */
export const kindOf = (checkType: unknown): Kind =>
  String(checkType) in kindNames ? (String(checkType) as Kind) : refuse('会议类型不存在')

/** A video meeting as the platform's lists and its detail give it. */
export interface Meeting {
  id: string
  projectId: string
  projectName: string
  projectCode: string
  stationCode: string
  address: string
  checkType: Kind
  checkTypeName: string
  /** Set where a line has its own meetings of a kind, in a list of their own. */
  line?: string
  /** The kind in whose list it stands, where its own has none. */
  listedAs?: string
  roomNum: string
  roomName: string
  /** "0" not started, "1" in meeting, "2" ended. */
  status: string
  statusName: string
  createUser: string
  createUserName: string
  createTime: string
  /** Ids, joined with ",". */
  joinUsers: string
  joinUsersName: string
  remarks: string
  /** What the creator's start brought: the record that the in-meeting form shows. */
  form?: Record<string, unknown>
  /** The participants' opinions by their ids: "0" agrees, "1" doesn't. */
  opinions: Record<string, { result: string; remark: string }>
  /** What its kind does when somebody is let into the room. */
  entering?: (userId: string) => void
  /** What its kind does with the body of the request that ends it; it may refuse. */
  closing?: (body: Record<string, unknown>) => void
}

const statusNames: Record<string, string> = { 0: '未开始', 1: '会议中', 2: '已结束' }

/** All meetings of a platform, the newest first. */
export const meetingsOf = (platform: Platform): Meeting[] => platform.state(noMeetings)

const noMeetings = (): Meeting[] => []

export type NewMeeting = Pick<Meeting, 'projectId' | 'checkType' | 'createUser'> & Partial<Meeting>

/** Makes a meeting that has not started, at the top of its list. */
export function createMeeting(platform: Platform, meeting: NewMeeting): Meeting {
  const made = newMeeting(platform, meeting)
  meetingsOf(platform).unshift(made)
  countMeetings(platform)
  return made
}

export function setStatus(platform: Platform, meeting: Meeting, status: string): void {
  meeting.status = status
  meeting.statusName = statusNames[status]
  countMeetings(platform)
}

export const listOf = ({ checkType, listedAs = checkType }: Meeting) => listedAs

/** Writes down how many meetings of each kind have not ended, for the entries of the apps tab. */
export function countMeetings(platform: Platform): void {
  const open = (kind: string, line?: string) =>
    meetingsOf(platform).filter((one) => listOf(one) === kind && one.line === line && one.status !== '2')
      .length
  Object.assign(platform.state(meetingCounts), {
    videoCountOne: open('1'),
    videoCountThree: open('3'),
    whVideoCountThree: open('3', 'maintenance'),
    videoCountFour: open('4'),
    videoCountFive: open('5'),
    videoCountSix: open('6'),
    videoCountSeven: open('7'),
    videoCountTen: open('8'),
    videoCountEleven: open('11'),
    videoCountTwelve: open('12') + open('13'),
  })
}

/** The names of the people with these ids, in the same order. */
export const namesOf = (ids: string): string =>
  ids
    .split(',')
    .flatMap((id) => everybody.find((person) => person.id === id)?.name ?? [])
    .join(',')

function newMeeting(platform: Platform, { projectId, checkType, createUser, ...rest }: NewMeeting): Meeting {
  const project = projects.find(({ id }) => id === projectId) ?? ({} as Partial<Project>)
  const id = platform.newId()
  const status = rest.status ?? '0'
  return {
    id,
    projectId,
    projectName: project.name ?? '',
    projectCode: project.projectCode ?? '',
    stationCode: project.stationCode ?? '',
    address: project.address ?? '',
    checkType,
    checkTypeName: kindNames[checkType],
    roomNum: id.slice(-6),
    roomName: `${project.name ?? ''}${kindNames[checkType]}`,
    status,
    statusName: statusNames[status],
    createUser,
    createUserName: namesOf(createUser),
    createTime: timeText(),
    joinUsers: '',
    joinUsersName: '',
    remarks: '',
    opinions: {},
    ...rest,
  }
}
