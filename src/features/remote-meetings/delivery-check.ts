/*
 * Describes the delivery check as data: the fields to fill in, the checks on them, the fields
 * shown in the room, and the request for a stored record. The lists are tied to the record by
 * property name alone, so a new question needs an entry in each of them. What is typed in `fields`
 * is shown read-only in `roomFields`, where the participants are left out.
 */
import { date, given, longText, type Field } from '@/blocks/forms/fields'
import { keysOf, type Meeting } from '@/blocks/meetings/context'
import { participants } from '@/blocks/meetings/fields'
import { needed, type Check } from '@/common/checks'
import { request } from '@/common/helper'
import type { MeetingForm } from '@/blocks/meetings/meeting-form'

/** What was examined when a finished site was handed over. */
export interface DeliveryCheck extends MeetingForm {
  baseStationName: string
  xxhAddress: string
  checkDate: string
  /** Empty until the phone has a position. */
  longitude: number | ''
  /**
   * Neither coordinate has an entry in `checks`, so a form without a position still passes them.
   */
  latitude: number | ''
  /**
   * The numbers follow the order of the questions, and only the labels tell their subjects:
   * antenna height, antenna arms, rooftop pole foundations, cabinet space, DC power, cable trays,
   * cable holes, grounding.
   */
  oneReview: string
  twoReview: string
  threeReview: string
  fourReview: string
  fiveReview: string
  sixReview: string
  sevenReview: string
  eightReview: string
  checkConclusion: string
  /**
   * Stands in neither field list, so the form does not ask for it and the room does not show it.
   */
  VIDEO_TITLE: string
}

export const fields: Field<DeliveryCheck>[] = [
  given('基站名称：', 'baseStationName'),
  given('详细地址：', 'xxhAddress'),
  date('交付验收日期：', 'checkDate', { from: '2019-07-01', until: '3000-09-01' }),
  given('经度：', 'longitude'),
  given('纬度：', 'latitude'),
  longText('天线挂高：', 'oneReview', { hint: '请输入天线挂高内容' }),
  longText('天线支臂：', 'twoReview', { hint: '请输入天线支臂内容' }),
  longText('楼顶支撑杆（含美化天线）基础位置：', 'threeReview', { hint: '请输入内容' }),
  longText('机柜设备安装空间：', 'fourReview', { hint: '请输入机柜设备安装空间内容' }),
  longText('直流配电：', 'fiveReview', { hint: '请输入直流配电内容' }),
  longText('线缆走道：', 'sixReview', { hint: '请输入线缆走道内容' }),
  longText('穿线孔：', 'sevenReview', { hint: '请输入穿线孔内容' }),
  longText('接地：', 'eightReview', { hint: '请输入接地内容' }),
  longText('验收结论：', 'checkConclusion', { hint: '请输入验收结论' }),
  participants(),
]

/**
 * Same order as the form, so the first unmet check is the topmost gap. `joinUsers` belongs to the
 * `participants()` field.
 */
export const checks: Check<DeliveryCheck>[] = [
  needed('checkDate', '请填写交付验收日期'),
  needed('oneReview', '请填写天线挂高内容'),
  needed('twoReview', '请填写天线支臂内容'),
  needed('threeReview', '请填写楼顶支撑杆（含美化天线）基础位置内容'),
  needed('fourReview', '请填写机柜设备安装空间内容'),
  needed('fiveReview', '请填写直流配电内容'),
  needed('sixReview', '请填写线缆走道内容'),
  needed('sevenReview', '请填写穿线孔内容'),
  needed('eightReview', '请填写接地内容'),
  needed('checkConclusion', '请填写验收结论'),
  needed('joinUsers', '请选择参会人员'),
]

/** As everybody reads it over the video. */
export const roomFields: Field<DeliveryCheck>[] = [
  given('基站名称:', 'baseStationName'),
  given('详细地址:', 'xxhAddress'),
  given('交付验收日期:', 'checkDate'),
  given('经度:', 'longitude'),
  given('纬度:', 'latitude'),
  given('天线挂高', 'oneReview', { below: true }),
  given('天线支臂', 'twoReview', { below: true }),
  given('楼顶支撑杆（含美化天线）基础位置', 'threeReview', { below: true }),
  given('机柜设备安装空间', 'fourReview', { below: true }),
  given('直流配电', 'fiveReview', { below: true }),
  given('线缆走道', 'sixReview', { below: true }),
  given('穿线孔', 'sevenReview', { below: true }),
  given('接地', 'eightReview', { below: true }),
  given('验收结论', 'checkConclusion', { below: true }),
]

/**
 * Sends the keys as `keysOf` gives them, whereas a remote check blanks videoOnlineId first.
 */
export const requestDeliveryCheck = (ids: Meeting) =>
  request<DeliveryCheck>('orvex/videodelivercheck/detail', keysOf(ids))
