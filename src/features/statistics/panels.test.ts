/*
 * Checks which report types count as staff and which panel titles each type gets, in the order of
 * the panel list.
 */
import { expect, test } from 'vitest'
import { isStaff, shownPanels } from './panels'

// -1 must not count as staff, or every panel would show before the first answer.
test.each([
  [-1, false, ''],
  [1, false, '地勘单位'],
  [2, false, '施工双打卡 设计单位'],
  [3, false, '施工双打卡 监理单位'],
  [4, false, '施工双打卡 施工单位'],
  [0, true, '施工双打卡 地勘单位 设计单位 监理单位 施工单位'],
  [5, true, '施工双打卡 地勘单位 设计单位 监理单位 施工单位'],
])('a report of type %i shows its panels', (type, staff, titles) => {
  expect(isStaff(type)).toBe(staff)
  expect(
    shownPanels(type)
      .map(({ title }) => title)
      .join(' '),
  ).toBe(titles)
})
