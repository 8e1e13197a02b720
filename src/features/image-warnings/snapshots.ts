/*
 * Lets the pictures from a site be judged in two steps that follow `status`: at 1 each picture
 * gets a result, at 2 a handling opinion is given. `prepareSnapshots` readies a loaded record,
 * then the fields and actions are chosen by the same small predicates, so that what is shown,
 * required and sent agrees.
 */
import { answers, checkItems, choice, given, longText, own, type Field } from '@/blocks/forms/fields'
import { nameRows } from '@/blocks/records'
import {
  hasSpecialists,
  noSpecialist,
  presetSpecialist,
  specialist,
  specialistChosen,
  type Escalating,
} from '@/blocks/workflow/specialist'
import { askIfUnjudged, type TaskAction } from '@/blocks/workflow/task'
import { needed } from '@/common/checks'
import { showToast } from '@/common/helper'
import { getTaskUser, listOf, same } from '@/common/util'
import SnapshotField from './SnapshotField.vue'

export interface Snapshot {
  imagePath: string
  /** 1 passed, 2 failed; one that nobody has judged passes. */
  result?: number | string
}

/** What a site's cameras have taken, for its supervisor to judge. */
export interface Snapshots extends Escalating {
  projectName: string
  /** 1 with the supervisor, 2 with the safety and quality specialist. */
  status: number | string
  imgList?: Snapshot[]
  imgs?: string[]
  reformOpinion?: string
  dealOpinion?: string
  comment?: string
}

export const snapshotsPath = 'blade-desk/process/projectvideoimgreport/detail'

const awaitsReview = ({ status }: Snapshots) => same(status, 1)
const isEscalated = ({ status }: Snapshots) => same(status, 2)
/**
 * One failed picture is enough: the results 1, none and 2 fail, while 1 and none pass. At status 2
 * this is false whatever the results say.
 */
const fails = (record: Snapshots) =>
  awaitsReview(record) && listOf(record.imgList).some(({ result }) => same(result, 2))

/**
 * A specialist is preset during the first step alone, so a later step keeps the one the record
 * came with.
 */
export function prepareSnapshots(record: Snapshots): void {
  nameRows(listOf(record.imgList), ['imagePath'])
  if (awaitsReview(record)) presetSpecialist(record)
}

const project = given<Snapshots>('项目名称', 'projectName')
const snapshots = checkItems<Snapshots, Snapshot>(({ imgList }) => imgList, {
  editable: awaitsReview,
  caption: (_, number) => `抓拍图片 ${number}`,
  fields: ({ imgs }) => [
    own(SnapshotField, '查看大图', undefined, { all: listOf(imgs) }),
    choice('是否合格', 'result', answers([1, '合格'], [2, '不合格'])),
  ],
})
const demand = longText<Snapshots>('整改意见', 'reformOpinion', { hint: '整改意见', editable: awaitsReview })
const opinion = longText<Snapshots>('处理意见', 'dealOpinion', { hint: '处理意见' })

/**
 * The spreads make copies with a condition and leave the originals unconditional for
 * `reviewedFields`. The demand appears at status 1 as soon as a picture fails, and at status 2 it
 * stays visible but can no longer be edited.
 */
export const snapshotFields: Field<Snapshots>[] = [
  project,
  { ...snapshots, when: (record) => awaitsReview(record) || isEscalated(record) },
  { ...demand, when: (record) => fails(record) || isEscalated(record) },
  specialist(fails),
  { ...opinion, when: isEscalated },
]

export const reviewedFields: Field<Snapshots>[] = [project, snapshots, demand, opinion]

const review: TaskAction<Snapshots> = {
  text: '提交',
  deed: 'send',
  checks: [needed('reformOpinion', '请输入整改意见', fails), specialistChosen(fails)],
  async before(record) {
    // Unjudged pictures count as passed, so the user is asked first; a refusal makes this return
    // false.
    if (!(await askIfUnjudged(listOf(record.imgList).map(({ result }) => result)))) return false
    // The lack of a specialist is merely announced here, and the result is still true.
    if (!hasSpecialists(record)) showToast(noSpecialist)
    return true
  },
  // With the results 1 and 2 the flag is "fail" and the demand goes along. If all pass, the flag
  // is "ok" and a demand typed earlier is left out.
  send(record) {
    const { comment, safeUser, reformOpinion, imgList } = record
    const variables = { safeUser: getTaskUser(safeUser), imgList }
    return fails(record)
      ? { flag: 'fail', comment, variables: { ...variables, reformOpinion } }
      : { flag: 'ok', comment, variables }
  },
}

const handle: TaskAction<Snapshots> = {
  text: '提交',
  deed: 'send',
  checks: [needed('dealOpinion', '请输入处理意见')],
  send: ({ comment, safeUser, dealOpinion }) => ({
    flag: 'ok',
    comment,
    variables: { safeUser: getTaskUser(safeUser), dealOpinion },
  }),
}

/**
 * Any status other than 1 gets `handle`, a missing one included.
 */
export const snapshotActions = (record: Snapshots) => [awaitsReview(record) ? review : handle]
