import { getToday } from '@/common/dates'
import { showToast } from '@/common/helper'
import { tellUser } from '@/platform/dialogs'
import type { MeetingForm, MeetingKind } from '@/blocks/meetings/kind'
import { closeMeeting } from '@/blocks/meetings/protocol'

/** What was examined when a finished site was handed over. */
export interface DeliveryCheck extends MeetingForm {
  baseStationName: string
  xxhAddress: string
  checkDate: string
  longitude: string
  latitude: string
  oneReview: string
  twoReview: string
  threeReview: string
  fourReview: string
  fiveReview: string
  sixReview: string
  sevenReview: string
  eightReview: string
  checkConclusion: string
  VIDEO_TITLE: string
}

export const deliveryCheck: MeetingKind<DeliveryCheck> = {
  title: '现场交付验收',
  fields: [
    { label: '基站名称：', field: 'baseStationName', as: 'fixed' },
    { label: '详细地址：', field: 'xxhAddress', as: 'fixed' },
    { label: '交付验收日期：', field: 'checkDate', missing: '请填写交付验收日期', as: 'date' },
    { label: '经度：', field: 'longitude', as: 'fixed' },
    { label: '纬度：', field: 'latitude', as: 'fixed' },
    {
      label: '天线挂高：',
      field: 'oneReview',
      placeholder: '请输入天线挂高内容',
      missing: '请填写天线挂高内容',
      as: 'long',
    },
    {
      label: '天线支臂：',
      field: 'twoReview',
      placeholder: '请输入天线支臂内容',
      missing: '请填写天线支臂内容',
      as: 'long',
    },
    {
      label: '楼顶支撑杆（含美化天线）基础位置：',
      field: 'threeReview',
      placeholder: '请输入内容',
      missing: '请填写楼顶支撑杆（含美化天线）基础位置内容',
      as: 'long',
    },
    {
      label: '机柜设备安装空间：',
      field: 'fourReview',
      placeholder: '请输入机柜设备安装空间内容',
      missing: '请填写机柜设备安装空间内容',
      as: 'long',
    },
    {
      label: '直流配电：',
      field: 'fiveReview',
      placeholder: '请输入直流配电内容',
      missing: '请填写直流配电内容',
      as: 'long',
    },
    {
      label: '线缆走道：',
      field: 'sixReview',
      placeholder: '请输入线缆走道内容',
      missing: '请填写线缆走道内容',
      as: 'long',
    },
    {
      label: '穿线孔：',
      field: 'sevenReview',
      placeholder: '请输入穿线孔内容',
      missing: '请填写穿线孔内容',
      as: 'long',
    },
    {
      label: '接地：',
      field: 'eightReview',
      placeholder: '请输入接地内容',
      missing: '请填写接地内容',
      as: 'long',
    },
    {
      label: '验收结论：',
      field: 'checkConclusion',
      placeholder: '请输入验收结论',
      missing: '请填写验收结论',
      as: 'long',
    },
    {
      label: '参会人员：',
      field: 'joinUsers',
      placeholder: '请选择参会人员',
      missing: '请选择参会人员',
      as: 'participants',
    },
  ],
  prefill: ({ projectName, address, title }) => ({
    baseStationName: projectName,
    xxhAddress: address,
    checkDate: getToday(),
    VIDEO_TITLE: title,
  }),
  locate(form, { latitude, longitude }) {
    form.latitude = String(latitude)
    form.longitude = String(longitude)
  },
  pictures: ['deliveryone', 'deliverytwo', 'deliverythree'].map((name) => `./static/delivery/${name}.jpg`),

  start: 'orvex/videoonline/deliverCheck-start-process',
  notStarted: '发起会议失败!',
  reloadsAfterStart: true,
  async close({ meeting, leave }) {
    await closeMeeting(meeting)
    showToast('操作成功')
    await tellUser('任务已结束！')
    leave(500)
  },

  record: 'orvex/videodelivercheck/detail',
  keys: ['projectId', 'checkType', 'roomNum', 'videoOnlineId'],
  asksStatus: true,
  rows: [
    { label: '基站名称:', value: 'baseStationName' },
    { label: '详细地址:', value: 'xxhAddress' },
    { label: '交付验收日期:', value: 'checkDate' },
    { label: '经度:', value: 'longitude' },
    { label: '纬度:', value: 'latitude' },
    { label: '天线挂高', value: 'oneReview', below: true },
    { label: '天线支臂', value: 'twoReview', below: true },
    { label: '楼顶支撑杆（含美化天线）基础位置', value: 'threeReview', below: true },
    { label: '机柜设备安装空间', value: 'fourReview', below: true },
    { label: '直流配电', value: 'fiveReview', below: true },
    { label: '线缆走道', value: 'sixReview', below: true },
    { label: '穿线孔', value: 'sevenReview', below: true },
    { label: '接地', value: 'eightReview', below: true },
    { label: '验收结论', value: 'checkConclusion', below: true },
  ],
}
