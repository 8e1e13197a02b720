import { request, showToast } from '@/common/helper'
import { askUser, tellUser } from '@/platform/dialogs'
import { kilometresBetween } from '@/blocks/position/distance'
import type { MeetingForm, MeetingKind } from '@/blocks/meetings/kind'
import { closeMeeting, skipMeeting } from '@/blocks/meetings/protocol'

/** Where a mast is wanted, what stands nearby, and what was measured on site. */
export interface RemoteSurvey extends MeetingForm {
  projectName: string
  detailedAddress: string
  demandLongitude: string
  demandLatitude: string
  latelyLongitude: string
  latelyLatitude: string
  actualLongitude: string
  actualLatitude: string
  /** Kilometres; a number when the app has computed it. */
  offsetDistance: string | number
  heightRequirement: string
  machineRoomType: string
  orvexType: string
  floorStationHeight: string
  groundStationHeight: string
  introductionType: string
  leadInDistance: string
  otherInstructions: string
  /** Always empty here, yet part of what the platform is sent. */
  name: string
  checkTypeStr: string
}

const nextStep = '设计单位负责人登录电脑端云平台➜待办处理➜待办项目➜设计图纸传阅处理'

export const remoteSurvey: MeetingKind<RemoteSurvey> = {
  title: '视频查勘',
  fields: [
    { label: '项目名称：', field: 'projectName', placeholder: '项目名称', as: 'fixed' },
    { label: '详细地址：', field: 'detailedAddress', placeholder: '详细地址', as: 'address' },
    {
      label: '需求经度：',
      field: 'demandLongitude',
      placeholder: '请输入需求经度',
      missing: '请填写需求经度',
      as: 'number',
      changed: getDistance,
    },
    {
      label: '需求纬度：',
      field: 'demandLatitude',
      placeholder: '请输入需求纬度',
      missing: '请填写需求纬度',
      as: 'number',
      changed: getDistance,
    },
    {
      label: '距离最近的存量站址经度：',
      field: 'latelyLongitude',
      placeholder: '请输入距离最近的存量站址经度',
      missing: '请填写距离最近的存量站址经度',
      as: 'number',
    },
    {
      label: '距离最近的存量站址纬度：',
      field: 'latelyLatitude',
      placeholder: '请输入距离最近的存量站址纬度',
      missing: '请填写距离最近的存量站址纬度',
      as: 'number',
    },
    { label: '实际经度：', field: 'actualLongitude', placeholder: '请输入实际经度', as: 'number' },
    { label: '实际纬度：', field: 'actualLatitude', placeholder: '请输入实际纬度', as: 'number' },
    {
      label: '与订单偏移距离(公里)：',
      field: 'offsetDistance',
      placeholder: '请输入与订单偏移距离',
      missing: '请填写与订单偏移距离',
      as: 'number',
    },
    {
      label: '挂高要求(米)：',
      field: 'heightRequirement',
      placeholder: '请输入挂高要求(米)',
      missing: '请填写挂高要求(米)',
    },
    {
      label: '机房类型：',
      field: 'machineRoomType',
      placeholder: '请输入机房类型',
      missing: '请填写机房类型',
    },
    { label: '塔型：', field: 'orvexType', placeholder: '请输入塔型', missing: '请填写塔型' },
    {
      heading: '澜岫',
      label: '楼面站(拟建楼面高度)：',
      field: 'floorStationHeight',
      placeholder: '请输入楼面站',
      missing: '请填写楼面站(拟建楼面高度)',
    },
    {
      label: '地面站(拟建场地高度)：',
      field: 'groundStationHeight',
      placeholder: '请输入地面站',
      missing: '请填写地面站(拟建场地高度)',
    },
    {
      heading: '外电引入（选填）',
      label: '引入类型：',
      field: 'introductionType',
      placeholder: '请输入引入类型',
    },
    { label: '引入距离(米)：', field: 'leadInDistance', placeholder: '请输入引入距离(米)' },
    {
      label: '参会人员：',
      field: 'joinUsers',
      placeholder: '请选择参会人员',
      missing: '请选择参会人员',
      as: 'participants',
    },
    {
      label: '其他说明：',
      field: 'otherInstructions',
      placeholder: '请输入其他说明',
      missing: '请填写其他说明',
      as: 'long',
    },
  ],
  prefill: ({ projectName }) => ({ projectName, name: '', checkTypeStr: '' }),

  async prepare({ meeting, form }) {
    const project = await request<{ name?: string; address?: string } | null>('project/project/detail', {
      id: meeting.projectId,
    })
    form.projectName = project?.name || form.projectName
    form.detailedAddress ||= project?.address ?? ''
  },

  locate(form, { latitude, longitude }) {
    form.actualLatitude ||= String(latitude)
    form.actualLongitude ||= String(longitude)
    if (typeof form.offsetDistance === 'number') getDistance(form)
  },

  start: 'orvex/videoonline/remoteSurvey-start-process',
  notStarted: '发起会议失败！',
  reloadsAfterStart: true,

  async skip({ meeting, leave }) {
    if (!(await askUser('是否确认跳过会议？', { title: '温馨提示:' }))) return false
    await tellUser(nextStep, { title: '下一步操作提示:' })
    await skipMeeting(meeting)
    showToast('操作成功')
    leave(500)
  },

  async close({ meeting, leave }) {
    if (!(await askUser(nextStep, { title: '下一步操作提示:' }))) return false
    await closeMeeting(meeting)
    showToast('操作成功!')
    leave(500)
  },
  closing: '数据已提交，正在下载视频资源，请勿重复提交...',

  record: 'orvex/videoremotesurvey/detail',
  keys: ['projectId', 'checkType', 'roomNum', 'videoOnlineId'],
  asksStatus: true,
  rows: [
    { label: '项目名称:', value: 'projectName' },
    { label: '详细地址:', value: 'detailedAddress' },
    { label: '需求经度:', value: 'demandLongitude' },
    { label: '需求纬度:', value: 'demandLatitude' },
    { label: '距离最近的存量站址经度:', value: 'latelyLongitude' },
    { label: '距离最近的存量站址纬度:', value: 'latelyLatitude' },
    { label: '实际经度:', value: 'actualLongitude' },
    { label: '实际纬度:', value: 'actualLatitude' },
    { label: '与订单偏移距离:', value: 'offsetDistance' },
    { label: '挂高要求（米）:', value: 'heightRequirement' },
    { label: '机房类型:', value: 'machineRoomType' },
    { label: '塔型:', value: 'orvexType' },
    { label: '澜岫', heading: true },
    { label: '楼面站（拟建楼面高度）:', value: 'floorStationHeight' },
    { label: '地面站（拟建场地高度）:', value: 'groundStationHeight' },
    { label: '外电引入（选填）', heading: true },
    { label: '引入类型：', value: 'introductionType' },
    { label: '引入距离（米）:', value: 'leadInDistance' },
    { label: '其他说明', value: 'otherInstructions', below: true },
  ],
}

/** How far the place that was measured lies from the place that the order asks for. */
function getDistance(form: RemoteSurvey): void {
  const distance = kilometresBetween(
    { latitude: form.demandLatitude, longitude: form.demandLongitude },
    { latitude: form.actualLatitude, longitude: form.actualLongitude },
  )
  form.offsetDistance = Number.isNaN(distance) ? '' : distance
}
