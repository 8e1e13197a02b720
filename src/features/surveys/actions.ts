/*
 * Maps a survey's status to the actions of its task, each with the checks it needs and the data it
 * sends. `approval` builds the steps forward, which share one payload, while each refusal writes
 * its own around the comment. A status without an entry has no actions.
 */
import { nextPerson, type TaskAction } from '@/blocks/workflow/task'
import { needed, type Check } from '@/common/checks'
import { getTaskUser } from '@/common/util'
import { announce } from '@/platform/dialogs'
import type { Survey } from './survey'

/** Every step goes on with the same variables. */
const approval = (text: string, checks: Check<Survey>[]): TaskAction<Survey> => ({
  text,
  deed: 'send',
  checks,
  // The fields named here are taken out one by one, and from what remains in `survey` only file1
  // to file5 are read. A file that is missing is sent as an empty text, while a missing method
  // field stays undefined.
  send: ({
    comment,
    surveyScene,
    designUser,
    methodDate,
    methodName,
    methodTool,
    other,
    fileReport,
    ...survey
  }) => ({
    flag: 'ok',
    comment,
    variables: {
      sceneUser: getTaskUser(surveyScene),
      designUser: getTaskUser(designUser),
      ...Object.fromEntries(files.map((name) => [name, survey[name] ?? ''])),
      ...{ methodDate, methodName, methodTool, other, fileReport },
    },
  }),
})

const files = ['file1', 'file2', 'file3', 'file4', 'file5'] as const

/**
 * Object keys are texts, so a status of 1 and one of '1' find the same entry.
 */
const byStatus: Partial<Record<string, TaskAction<Survey>[]>> = {
  1: [approval('分配', [needed('surveyScene', '请分配地勘现场人员')])],
  2: [
    approval('提交', [
      needed('methodDate', '请填写勘察时间'),
      needed('methodName', '请填写勘察方法'),
      needed('methodTool', '请填写勘察机具'),
      needed('file1', '请上传手持经纬仪定位照片'),
      needed('file2', '请上传周围环境照片'),
      needed('file4', '请上传勘察过程其他照片'),
      needed('file5', '请上传地质勘探过程视频'),
    ]),
  ],
  3: [
    approval('提交', [needed('designUser', '请选择设计单位负责人'), needed('fileReport', '请上传地勘报告')]),
    {
      text: '驳回',
      deed: 'refuse',
      checks: [needed('auditContent', '请先填写处理意见')],
      // The opinion goes out twice, as the comment and as a variable beside the survey's id.
      send: ({ id, auditContent }) => ({ comment: auditContent, variables: { entityId: id, auditContent } }),
    },
  ],
  4: [
    {
      ...approval('同意', [needed('comment', '请填写批复意见')]),
      before: () => announce('请在手机端应用页面中的视频查勘功能继续处理'),
    },
    {
      text: '驳回',
      deed: 'refuse',
      checks: [needed('comment', '请先填写处理意见')],
      send: ({ comment }) => ({ comment }),
    },
  ],
  5: [approval('提交', [nextPerson(({ designUser }) => designUser)])],
}

export const actionsOf = ({ status }: Survey) => byStatus[status] ?? []
