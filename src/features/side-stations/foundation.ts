/*
 * Sets out what a foundation's side-station shows, demands and sends in its two steps. While the
 * report is to be recorded, step gives the record action, which names the chief as the next
 * person; at status 2 it gives the review action. The field lists follow the same two conditions,
 * so a change to one of them has to suit both fields and step.
 */
import { answers, choice, heading, longText, text, video, type Field } from '@/blocks/forms/fields'
import { phoneVideos } from '@/blocks/media/sources'
import { nextPerson, type TaskAction } from '@/blocks/workflow/task'
import { needed } from '@/common/checks'
import { getTaskUser, same, splitList } from '@/common/util'
import { tellUser } from '@/platform/dialogs'
import {
  description,
  duration,
  isToBeRecorded,
  presenceOf,
  projectFields,
  reportChecks,
  sitePhotos,
  type StandReport,
  type StationKind,
} from './stand-report'

const awaitsReview = ({ status }: StandReport) => same(status, 2)
const isCompared = ({ surveyFlag }: StandReport) => same(surveyFlag, true)

/**
 * Description and video can be edited only while the report is to be recorded, so a reviewer just
 * sees them. The video count comes from finishedFields alone; the running form passes none.
 */
const evidence = (videoCount?: string): Field<StandReport>[] => [
  { ...description, editable: isToBeRecorded },
  sitePhotos('主要受力构配件规格、型号:', 'northImg'),
  video('基础浇筑过程视频:', 'eastImg', {
    editable: isToBeRecorded,
    hint: videoCount,
    media: { sources: [phoneVideos] },
  }),
  sitePhotos('地基基础土质照片:', 'southImg'),
]

const comparison: Field<StandReport>[] = [
  heading('地勘报告管理'),
  choice('是否相符', 'agreeFlag', answers(['2', '是'], ['1', '否'])),
  text('描述内容', 'remark', { hint: '请输入描述内容' }),
  text('处理回复', 'deal', { hint: '请输入处理回复' }),
]

const opinion = longText<StandReport>('批复意见:', 'comment', { hint: '请输入批复意见' })

/**
 * A report whose project names no chief is held back by the last check, since the task would have
 * nobody to go to.
 */
const record: TaskAction<StandReport> = {
  text: '处理',
  deed: 'send',
  checks: [
    ...reportChecks([
      needed('northImg', '请至少上传一张主要受力构配件规格、型号照片'),
      needed('eastImg', '请至少上传一个基础浇筑过程视频'),
      needed('southImg', '请至少上传一张地基基础土质照片'),
    ]),
    nextPerson(({ project }) => project?.superChief),
  ],
  send(report) {
    const { surveyFlag, projectId, southImg, eastImg, northImg, standDesc, project } = report
    const entered = { surveyFlag, projectId, southImg, eastImg, northImg, standDesc }
    // Only who goes on is named as a task's user.
    const people = { superScene: project?.superScene, superChief: getTaskUser(project?.superChief) }
    return { flag: 'ok', variables: { ...entered, ...presenceOf(report), ...people } }
  },
  // The page is left only once the message has been answered, or it would vanish under the reader.
  async after(leave) {
    await tellUser('请联系总监收阅监理旁站-基础旁站任务', { title: '下一部操作提示' })
    leave()
  },
}

/**
 * With surveyFlag unset the three comparison fields aren't on the form, so their checks carry the
 * same condition; otherwise the review could never be sent. The opinion is needed either way.
 */
const review: TaskAction<StandReport> = {
  text: '处理',
  deed: 'send',
  checks: [
    needed('agreeFlag', '请选择地勘报告是否相符', isCompared),
    needed('remark', '请填写地勘描述内容', isCompared),
    needed('deal', '请填写地勘处理回复', isCompared),
    needed('comment', '请填写批复意见'),
  ],
  send: ({ agreeFlag, remark, deal, comment, project }) => ({
    flag: 'ok',
    variables: {
      agreeFlag,
      remark,
      deal,
      comment,
      superScene: project?.superScene,
      status: 'director_attention',
    },
  }),
}

/** The pouring of a mast's foundation: recorded on site, then reviewed by the chief supervisor. */
export const foundation: StationKind = {
  path: 'blade-desk/process/standreport/detail',
  title: () => '基础旁站',
  isTimed: isToBeRecorded,
  offSiteQuestion:
    '偏离实际旁站点位，是否继续旁站，继续旁站只能选择相册中的照片，不能直接拍照？偏离标准：项目站点经纬度与当前位置偏离过大！',
  fields: (report, stopwatch) => [
    ...projectFields,
    ...(isToBeRecorded(report) ? [stopwatch] : []),
    ...evidence(),
    ...(awaitsReview(report) ? [...(isCompared(report) ? comparison : []), opinion] : []),
  ],
  // A finished report shows the comparison whatever its surveyFlag. Two entries in eastImg give
  // the hint "2/4".
  finishedFields: ({ eastImg }) => [
    ...projectFields,
    duration,
    ...evidence(`${splitList(eastImg).length}/4`),
    ...comparison,
    opinion,
  ],
  step(report) {
    if (isToBeRecorded(report)) return record
    return awaitsReview(report) ? review : undefined
  },
}
