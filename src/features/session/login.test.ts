/*
 * Tests the two pure functions of the login: the order in which typed credentials are refused, and
 * the reading of a login handed over as text.
 */
import { expect, test, vi } from 'vitest'
import { loginProblem, readHandOver } from './login'

vi.mock('@/common/helper', () => ({}))
vi.mock('@/platform/launch', () => ({}))
vi.mock('@/platform/pages', () => ({}))
vi.mock('./leftovers', () => ({}))

const right = { username: 'sgytchenyu', password: 'Demo@2026', code: '', isUserCode: '1' }
const current = { server: '1.9.9', local: '1.9.9' }
const weak = '您的密码复杂度太低,请输入包含大小写字母和数字、特殊符号[@.$#_-!*&%=;?]的组合，至少有8位数'

// The versions differ in each case, so the first three show that the version is looked at last. A
// single blank counts as a user name.
test.each([
  [{ username: '', password: '' }, '请输入用户名'],
  [{ username: ' ', password: '' }, '请输入密码'],
  [{ password: 'demo' }, weak],
  [{}, '最新版本APP(2.0.0),当前手机版本为(1.9.9),请更新后版本后登录。'],
])('%o is refused with %s', (entered, text) => {
  expect(loginProblem({ ...right, ...entered }, { server: '2.0.0', local: '1.9.9' })).toBe(text)
})

test('a login passes while the versions agree, or the server has named none', () => {
  expect(loginProblem(right, current)).toBeUndefined()
  expect(loginProblem(right, { server: '', local: '' })).toBeUndefined()
})

test('only a JSON object is a login that another app hands over', () => {
  expect(readHandOver('{"username":"a","password":"b","code":"","isUserCode":1}')).toEqual({
    username: 'a',
    password: 'b',
    code: '',
    isUserCode: '1',
  })
  // The first two make JSON.parse throw; the others parse, but not to an object.
  expect(['', 'no JSON', 'null', '1'].map(readHandOver)).toEqual([undefined, undefined, undefined, undefined])
})
