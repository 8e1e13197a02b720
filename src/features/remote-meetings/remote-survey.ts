import { given, heading, longText, text, type Field } from '@/blocks/forms/fields'
import type { HeldMeeting } from '@/blocks/meetings/use-meeting'
import { kilometresBetween } from '@/blocks/position/distance'
import { keysOf, type Meeting } from '@/blocks/meetings/context'
import { participants } from '@/blocks/meetings/fields'
import { needed, type Check } from '@/common/checks'
import { request } from '@/common/helper'
import { followPosition, type MeetingForm } from '@/blocks/meetings/meeting-form'

/** Where a mast is wanted, what stands nearby, and what was measured on site. */
export interface RemoteSurvey extends MeetingForm {
  projectName: string
  /** A joint review has it in place of the project's name. */
  stationName?: string
  detailedAddress: string
  demandLongitude: string
  demandLatitude: string
  latelyLongitude: string
  latelyLatitude: string
  /** Numbers when they are the phone's own. */
  actualLongitude: string | number
  actualLatitude: string | number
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

/** What a joint review asks as well. */
export const siteFields: Field<RemoteSurvey>[] = [
  text('需求经度：', 'demandLongitude', {
    hint: '请输入需求经度',
    keyboard: 'decimal',
    changed: getDistance,
  }),
  text('需求纬度：', 'demandLatitude', { hint: '请输入需求纬度', keyboard: 'decimal', changed: getDistance }),
  text('距离最近的存量站址经度：', 'latelyLongitude', {
    hint: '请输入距离最近的存量站址经度',
    keyboard: 'decimal',
  }),
  text('距离最近的存量站址纬度：', 'latelyLatitude', {
    hint: '请输入距离最近的存量站址纬度',
    keyboard: 'decimal',
  }),
  text('实际经度：', 'actualLongitude', { hint: '请输入实际经度', keyboard: 'decimal' }),
  text('实际纬度：', 'actualLatitude', { hint: '请输入实际纬度', keyboard: 'decimal' }),
  text('与订单偏移距离(公里)：', 'offsetDistance', { hint: '请输入与订单偏移距离', keyboard: 'decimal' }),
  text('挂高要求(米)：', 'heightRequirement', { hint: '请输入挂高要求(米)' }),
  text('机房类型：', 'machineRoomType', { hint: '请输入机房类型' }),
  text('塔型：', 'orvexType', { hint: '请输入塔型' }),
  heading('澜岫'),
  text('楼面站(拟建楼面高度)：', 'floorStationHeight', { hint: '请输入楼面站' }),
  text('地面站(拟建场地高度)：', 'groundStationHeight', { hint: '请输入地面站' }),
  heading('外电引入（选填）'),
  text('引入类型：', 'introductionType', { hint: '请输入引入类型' }),
  text('引入距离(米)：', 'leadInDistance', { hint: '请输入引入距离(米)' }),
  participants(),
  longText('其他说明：', 'otherInstructions', { hint: '请输入其他说明' }),
]

export const fields: Field<RemoteSurvey>[] = [
  given('项目名称：', 'projectName'),
  text('详细地址：', 'detailedAddress', { hint: '详细地址' }),
  ...siteFields,
]

export const siteChecks: Check<RemoteSurvey>[] = [
  needed('demandLongitude', '请填写需求经度'),
  needed('demandLatitude', '请填写需求纬度'),
  needed('latelyLongitude', '请填写距离最近的存量站址经度'),
  needed('latelyLatitude', '请填写距离最近的存量站址纬度'),
  needed('offsetDistance', '请填写与订单偏移距离'),
  needed('heightRequirement', '请填写挂高要求(米)'),
  needed('machineRoomType', '请填写机房类型'),
  needed('orvexType', '请填写塔型'),
  needed('floorStationHeight', '请填写楼面站(拟建楼面高度)'),
  needed('groundStationHeight', '请填写地面站(拟建场地高度)'),
]

export const checks: Check<RemoteSurvey>[] = [
  ...siteChecks,
  needed('joinUsers', '请选择参会人员'),
  needed('otherInstructions', '请填写其他说明'),
]

/** As everybody reads it over the video. */
export const roomFields: Field<RemoteSurvey>[] = [
  given('项目名称:', 'projectName'),
  given('详细地址:', 'detailedAddress'),
  given('需求经度:', 'demandLongitude'),
  given('需求纬度:', 'demandLatitude'),
  given('距离最近的存量站址经度:', 'latelyLongitude'),
  given('距离最近的存量站址纬度:', 'latelyLatitude'),
  given('实际经度:', 'actualLongitude'),
  given('实际纬度:', 'actualLatitude'),
  given('与订单偏移距离:', 'offsetDistance'),
  given('挂高要求（米）:', 'heightRequirement'),
  given('机房类型:', 'machineRoomType'),
  given('塔型:', 'orvexType'),
  heading('澜岫'),
  given('楼面站（拟建楼面高度）:', 'floorStationHeight'),
  given('地面站（拟建场地高度）:', 'groundStationHeight'),
  heading('外电引入（选填）'),
  given('引入类型：', 'introductionType'),
  given('引入距离（米）:', 'leadInDistance'),
  given('其他说明', 'otherInstructions', { below: true }),
]

/** How far the place that was measured lies from the place that the order asks for, unless somebody has typed it. */
function getDistance(form: RemoteSurvey): void {
  if (form.offsetDistance && typeof form.offsetDistance !== 'number') return
  const distance = kilometresBetween(
    { latitude: form.demandLatitude, longitude: form.demandLongitude },
    { latitude: form.actualLatitude, longitude: form.actualLongitude },
  )
  form.offsetDistance = Number.isNaN(distance) ? '' : distance
}

/** The place that is measured is where the user stands. */
export const followActualPosition = (meeting: HeldMeeting<RemoteSurvey>) =>
  followPosition(meeting, ['actualLatitude', 'actualLongitude'], getDistance)

export const requestRemoteSurvey = (ids: Meeting) =>
  request<RemoteSurvey>('orvex/videoremotesurvey/detail', keysOf(ids))
