/*
 * Pins the toast text for attendance while the required people and the comma-separated ids in the
 * meeting vary.
 */
import { expect, test } from 'vitest'
import { absenceOf } from './presence'

/**
 * One id is a number and the other a string, because both have to match the text ids of the list.
 */
const designer = { userId: 12, userType: '设计', userName: '何俊' }
const supervisor = { userId: '7', userType: '监理', userName: '孙梅' }

test.each([
  ['all are there', '7,12,3', [designer, supervisor], undefined],
  ['nobody is required', '3', [], undefined],
  ['an id only stands inside another', '7,123', [designer, supervisor], '设计(何俊),不在视频会议中,不能提交'],
  ['two are missing', '3', [designer, supervisor], '设计(何俊),监理(孙梅),不在视频会议中,不能提交'],
  ['nobody knows who is required', '3', null, '未能获取必须参会的人员，暂不能提交，请稍后再试'],
])('a decision when %s', (_, joinUsers, required, obstacle) => {
  expect(absenceOf(joinUsers, required)).toBe(obstacle)
})
