import type { Checklist } from '@/blocks/forms/checklist'
import { same } from '@/common/util'

declare module '@/platform/storage' {
  interface Stored {
    /** The sign-in that a form or a detail opens. */
    singinId: string
    /** The sign-in that an audit of the base line opens; its plan stands in `dailyWorkId`. */
    signinId: string
    dailyWorkId: string
    /** The same on the maintenance line. */
    whSigninId: string
    whDailyWorkId: string
  }
}

type Code = string | number

/** What a crew records on site before or after the work of one plan. Each line fills its own part. */
export interface SignInRecord {
  id: string
  /** 1 open, 2 timed out, 3 signed, 4 with the construction project manager, 5 finished. */
  status?: Code
  statusName?: string
  /** "1" before the work, "2" after it. */
  workType?: string
  workTypeName?: string
  createTime?: string
  createUser?: string
  createUserName?: string
  /** The signer. */
  videoStartUser?: string

  dailyWorkId?: string
  dailyWorkStatus?: Code
  dailyWorkStatusName?: string
  workDateTime?: string
  firePeriodName?: string
  /** "2" for a simple renovation. */
  isSimple?: Code
  /** "1" when the plan has a second pouring; in the rows of a list, the text of how far that is. */
  isAgain?: string

  projectId?: string
  projectName?: string
  projectNum?: string
  cityName?: string
  areaName?: string
  collectTime?: string
  address?: string
  longitude?: Code
  latitude?: Code

  constructionType?: Code
  constructionTypeStr?: string
  buildType?: Code
  buildTypeStr?: string
  /** The second and the third level of the work's type. */
  workItem?: Code
  workItemName?: string
  workItemType?: Code
  workItemTypeName?: string
  workItemSenceName?: string
  repairType?: Code
  repairTypeStr?: string
  itemSenceOneName?: string
  safetyriskType?: Code
  safetyriskTypeStr?: string
  /** "1" online, "2" offline. */
  workMode?: Code
  workModeName?: string
  workContent?: string
  /** The JSON texts of the check items before and after the work. */
  path?: string
  pathTwo?: string

  faceType?: Code
  faceResults?: Code
  faceContent?: string
  videoOnlineId?: string

  /** The construction project manager, and the review. */
  dailySgxmjl?: string
  dailySgxmjlName?: string
  sgxmjlAuditContent?: string
  sgxmjlAuditTime?: string

  /** Whether an offline sign-in was reported: "1" yes, "2" no. */
  offlineClock?: Code
  /** The verdicts of the audits: "0" has passed, "1" has not. */
  isCityexamine?: Code
  cityExamine?: string
  cityexamineAuditName?: string
  cityexamineAuditTime?: string
  isProexamine?: Code
  proExamine?: string
  proexamineAuditName?: string
  proexamineAuditTime?: string
  proAuditType?: Code
  proAuditTypeName?: string
  proAuditTypeCause?: Code
  proAuditTypeCauseName?: string
}

export interface CheckItem {
  hideTableName: string
  /** "1" when it has to be answered before the work. */
  imgIcon?: Code
  /** The mark that the legend explains. */
  imgIconName?: string
  /** 2 hides it. */
  hideNotes?: Code
  /** "合格", "不合格" or empty. */
  hideRadio?: string
  url?: string
  uploadTime?: string
  remark?: string
}

/**
 * What a page keeps of a sign-in beside the platform's fields. All of it is preset but the answers to the items, and so
 * only these get into a draft, each under the name of its item.
 */
interface Sheet {
  /** The items of all lists that have come: another type or mode may bring one back. */
  items: Record<string, CheckItem>
  /** Which of them the present list has; missing while none has come. */
  checklist?: Checklist<string>
  /** The list belongs to a type or mode that has been changed since. */
  outdated: boolean
  /** What the record held when it came. */
  stored: SignInRecord
}

/** A sign-in on a page. */
export interface SignIn extends SignInRecord {
  sheet: Sheet
}

/** The record as the platform knows it. */
export function withoutSheet(signIn: SignIn): SignInRecord {
  const record: Partial<SignIn> & SignInRecord = { ...signIn }
  delete record.sheet
  return record
}

export const isOneOf = (code: unknown, ...codes: Code[]) => codes.some((one) => same(code, one))

/** Whether a type or the mode that its list depends on is no longer the one that the record came with. */
export const isRetyped = (signIn: SignIn) =>
  (['workItem', 'workItemType', 'workMode', 'safetyriskType'] as const).some(
    (name) => !same(signIn[name], signIn.sheet.stored[name]),
  )

export const isEntry = ({ workType }: SignInRecord) => same(workType, 1)
export const isExit = ({ workType }: SignInRecord) => same(workType, 2)
export const isRepair = ({ buildType }: SignInRecord) => same(buildType, 3)
export const isOnline = ({ workMode }: Pick<SignInRecord, 'workMode'>) => same(workMode, 1)
export const isOpen = ({ status }: SignInRecord) => isOneOf(status, 1, 2)
export const isFinished = ({ status }: SignInRecord) => same(status, 5)
