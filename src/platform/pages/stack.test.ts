/*
 * Runs the page stack through its exported functions and compares the routes that are open
 * afterwards. The stack is module state shared by the tests, so each one begins by resetting it to
 * the home tab alone.
 */
import { beforeEach, expect, test } from 'vitest'
import {
  configurePages,
  livePages,
  navigateBack,
  navigateTo,
  pageStack,
  reLaunch,
  redirectTo,
  returnTo,
  switchTab,
  urlOf,
} from './stack'

const open = () => pageStack.value.map((page) => page.route)

beforeEach(() => {
  configurePages({
    routes: { login: {}, home: {}, apps: {}, list: {}, form: {} },
    tabs: ['home', 'apps'],
    entry: 'login',
  })
  // Login is no tab, so this empties the kept tabs too; `switchTab` alone would bring back the
  // home page of the test before.
  reLaunch('login')
  switchTab('home')
})

test('the same route can stand in the stack twice, each with its own query', () => {
  navigateTo('/form?type=6', { name: 'a&b=c' })
  navigateTo('form')
  expect(open()).toEqual(['home', 'form', 'form'])
  const [, first, second] = pageStack.value
  expect(first.id).not.toBe(second.id)
  expect(first.query).toEqual({ type: '6', name: 'a&b=c' })
  expect(urlOf(first)).toBe('form?type=6&name=a%26b%3Dc')
})

test('a tab keeps its page while another tab shows, until the app starts over', () => {
  const [home] = pageStack.value
  navigateTo('form')
  switchTab('apps')
  expect(open()).toEqual(['apps'])
  expect(livePages.value.map((page) => page.route)).toEqual(['home', 'apps'])
  navigateTo('home')
  // Equal ids prove that it is the kept page, not a new one.
  expect(pageStack.value).toEqual([home])
  reLaunch('login')
  expect(livePages.value.map((page) => page.route)).toEqual(['login'])
})

test('going back stops at the lowest page', () => {
  navigateTo('list')
  navigateTo('form')
  // Three pages less nine is below one, so the length is held at 1.
  navigateBack(9)
  navigateBack()
  expect(open()).toEqual(['home'])
})

test('a named way back leads to the page that is open already, or opens it', () => {
  navigateTo('list')
  navigateTo('form')
  returnTo('list')
  expect(open()).toEqual(['home', 'list'])
  // List is replaced, leaving home and form; `returnTo` then finds no list and opens one in place
  // of form.
  redirectTo('form')
  returnTo('list')
  expect(open()).toEqual(['home', 'list'])
  navigateTo('form')
  // Apps isn't in the stack, and as a tab it replaces all of it.
  returnTo('apps')
  expect(open()).toEqual(['apps'])
})

test('an unknown address opens nothing', () => {
  navigateTo('nowhere')
  redirectTo('nowhere')
  expect(open()).toEqual(['home'])
})
