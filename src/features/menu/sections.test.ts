/*
 * Runs the menu filter over small menus built from platform entries and compares each remaining
 * section as one line of text. A line that starts with a space has entries but no title.
 */
import { expect, test, vi } from 'vitest'
import { menuOf, noMenu } from './codes'
import { shownSections, type MenuUser } from './sections'

// Empty modules are enough here, because the functions under test never call into these two.
// Vitest hoists the mocks above the imports.
vi.mock('@/common/helper', () => ({}))
vi.mock('@/platform/pages', () => ({}))

/** Each section as its title with its entries. */
const shown = (user: Partial<MenuUser>) =>
  shownSections({ menu: noMenu, offline: false, flight: false, ...user }).map(({ title, entries }) =>
    [title, ...entries.map(({ text }) => text)].join(' '),
  )
const scene = (code: string) => ({ code, path: `/scene/${code}` })
const offline = ['常用工具 照相采集 视频采集', '项目实施', '项目验收', '视频监控']

test('what nobody is refused stands there before the menu has arrived', () => {
  expect(shown({})).toEqual([' 人脸效验', ' 上站路线详述', ' 分部验收'])
})

test('a code shows its own entry only, and a group its titles', () => {
  // Both codes lie under /scene/, so the titles of that group appear, even 项目验收 without an entry.
  // The tools group is absent, which leaves 人脸效验 untitled.
  expect(shown({ menu: menuOf([scene('safecheck2'), scene('vmonitor')]) })).toEqual([
    ' 人脸效验',
    '项目设计 上站路线详述',
    '项目实施 分部验收',
    '项目验收',
    '视频监控 视频监控',
  ])
})

test('without a connection the two ways to capture are left, whatever the menu says', () => {
  expect(shown({ offline: true })).toEqual(offline)
  const menu = menuOf([{ code: 'addvzface', path: '/tools/addvzface' }])
  expect(shown({ offline: true, menu })).toEqual(offline)
})

test('unannounced inspections show to those who take part in them', () => {
  const menu = menuOf([scene('flightsitesingle')])
  expect(shown({ menu }).join()).not.toContain('飞行检查')
  expect(shown({ menu, flight: true }).at(-1)).toBe('飞行检查 待办任务(飞) 单站检查')
  expect(shown({ flight: true }).at(-1)).toBe(' 待办任务(飞)')
})

// A leading slash makes the first part empty: "/tools/photographic" splits into "", "tools" and
// "photographic", and the first two join to "tools".
test.each([
  ['/tools/photographic', 'tools'],
  ['tools/photo/graphic', 'toolsphoto'],
  ['tools/photographic', ''],
  ['/photographic', ''],
])('the path %s belongs to the group "%s"', (path, group) => {
  expect(menuOf([{ code: 'photographic', path }]).groups).toEqual([group])
})
