import { computed, shallowRef } from 'vue'
import { lastOf } from '../lists'

/** What the app tells the page runtime about a route. */
export interface Route {
  title?: string
  /** Drawn by the phone itself: a black page with a title bar of its own. */
  native?: boolean
  /** A long list, which loads on before its end is reached and doesn't bounce. */
  list?: boolean
  /** The title bar of a native page; its left button always goes back. */
  bar?: { title?: string; right?: string }
}

/** One opened page. The same route can be open twice, so a page is known by its id. */
export interface Page {
  readonly id: number
  readonly route: string
  readonly query: Readonly<Record<string, string>>
}

export type Query = Record<string, string | number | boolean>

let routes: Record<string, Route> = {}
let tabRoutes: string[] = []
let entryRoute = ''
let lastId = 0

const tabs = shallowRef<Page[]>([])
const stack = shallowRef<Page[]>([])

/** The pages from the bottom to the top; only the last one is seen. */
export const pageStack = computed(() => stack.value)
export const topPage = computed(() => lastOf(stack.value))
/** All pages that are alive: the stack, and the tabs that were visited. */
export const livePages = computed(() => [
  ...tabs.value,
  ...stack.value.filter((page) => !tabs.value.includes(page)),
])

export function configurePages(config: {
  routes: Record<string, Route>
  tabs: string[]
  entry: string
}): void {
  routes = config.routes
  tabRoutes = config.tabs
  entryRoute = config.entry
}

export const routeOf = (path: string): Route | undefined => routes[path]
export const isTab = (path: string): boolean => tabRoutes.includes(path)
export const isEntry = (path: string): boolean => path === entryRoute

/** Opens a page on top of the present one. A tab can't stand on top: the app switches to it. */
export function navigateTo(url: string, query?: Query): void {
  const page = createPage(url, query)
  if (!page) return
  if (isTab(page.route)) switchTab(page.route)
  else stack.value = [...stack.value, page]
}

/** Opens a page in the place of the present one. */
export function redirectTo(url: string, query?: Query): void {
  const page = createPage(url, query)
  if (!page) return
  if (isTab(page.route)) switchTab(page.route)
  else stack.value = [...stack.value.slice(0, -1), page]
}

/** Closes every page, the tabs included, and opens this one. */
export function reLaunch(url: string, query?: Query): void {
  const page = createPage(url, query)
  if (!page) return
  tabs.value = isTab(page.route) ? [page] : []
  stack.value = [page]
}

/** Closes the pages that stand on a tab and shows another one, as it was left. */
export function switchTab(url: string): void {
  const known = tabs.value.find((tab) => tab.route === routePath(url))
  const tab = known ?? createPage(url)
  if (!tab) return
  if (!known) tabs.value = [...tabs.value, tab]
  stack.value = [tab]
}

/** Closes the uppermost pages; the lowest one stays. */
export function navigateBack(delta = 1): void {
  if (stack.value.length > 1) stack.value = stack.value.slice(0, Math.max(1, stack.value.length - delta))
}

/**
 * Goes back to the nearest page with this route and query; when there is none, it opens in the place of the present page.
 * So what has been sent doesn't stay below its list.
 */
export function returnTo(url: string, query: Query = {}): void {
  const isMeant = (page: Page) =>
    page.route === routePath(url) &&
    Object.entries(query).every(([name, value]) => page.query[name] === String(value))
  const place = stack.value.slice(0, -1).map(isMeant).lastIndexOf(true)
  if (place >= 0) stack.value = stack.value.slice(0, place + 1)
  else redirectTo(url, query)
}

/** The address of a page, as it is written after the "#/" of the browser's address. */
export function urlOf(page: Page): string {
  const query = new URLSearchParams(page.query).toString()
  return query ? `${page.route}?${query}` : page.route
}

function createPage(url: string, query: Query = {}): Page | undefined {
  const route = routePath(url)
  if (!routes[route]) {
    console.warn(`unknown page ${route}`)
    return undefined
  }
  const given = new URLSearchParams(url.split('?')[1])
  for (const [name, value] of Object.entries(query)) given.set(name, String(value))
  return { id: ++lastId, route, query: Object.fromEntries(given) }
}

function routePath(url: string): string {
  return url.replace(/^\/+/, '').split('?')[0]
}
