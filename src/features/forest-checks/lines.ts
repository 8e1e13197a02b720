import type { Meeting } from '@/blocks/meetings/context'
import { closeMeeting } from '@/blocks/meetings/steps'
import { request } from '@/common/helper'
import { isEntry, type ForestCheck } from './check'

/** What sets the forest checks of construction and of maintenance apart. */
export interface ForestLine {
  title: string
  /** The routes of its list, and of the page from which a check is held. */
  list: string
  page: string
  /** Where its records are read and submitted. */
  api: string
  startPath: string
  close: (ids: Meeting, record: ForestCheck) => Promise<void>
  /** The crew's faces are checked first, and photos of them belong to the check. */
  withFaces: boolean
  /** What the creator's text is called. */
  content: string
  /** The first caption of the form over the video. */
  projectLabel: string
}

export const construction: ForestLine = {
  title: '森林防火专项核查详情',
  list: 'pages/apps/jsgl/special_video_remote',
  page: 'pages/task/videofom/videoreport_eight_handle',
  api: 'orvex/videospecialremote/',
  startPath: 'orvex/videoonline/videoSpecialRemote-start-process',
  close: (ids, videoSpecialRemoteVO) => closeMeeting(ids, { videoSpecialRemoteVO }),
  withFaces: true,
  content: '今日具体施工内容',
  projectLabel: '项目名称:',
}

export const maintenance: ForestLine = {
  title: '森林专项核查(维护)',
  list: 'pages/apps/whgz/wh_special_video_remote',
  page: 'pages/apps/whgz/video/videoreport_eleven_handle',
  api: 'videospecialremote/whvideospecialremote/',
  startPath: 'wh/orvex/videoonline/whVideoSpecialRemote-start-process',
  async close(ids, record) {
    if (isEntry(record)) await request(`${maintenance.api}whPhoneCloseVideo`, record, 'POST', true)
    else await closeMeeting(ids)
  },
  withFaces: false,
  content: '会议内容',
  projectLabel: '项目名称：',
}

export const requestCheck = ({ api }: ForestLine, { projectId, checkType, roomNum }: Meeting) =>
  request<ForestCheck | null>(`${api}detail`, { projectId, checkType, roomNum })
