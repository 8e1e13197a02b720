/*
 * Reads the sources as plain text and searches them with patterns: which blocks and features
 * import one another, and which pages are named. The routes are held against both the page files
 * and those names.
 */
import { expect, test } from 'vitest'
import { routes } from './app/routes'

const files = import.meta.glob<string>(['./**/*.{ts,vue}', '!**/*.test.ts'], {
  query: '?raw',
  import: 'default',
  eager: true,
})

test('blocks and features use one another one way, never in a circle', () => {
  const uses = new Map<string, Set<string>>()
  for (const [path, text] of Object.entries(files)) {
    const feature = path.match(/(?:blocks|features)\/[\w-]+/)?.[0]
    if (!feature) continue
    // Only quoted paths that begin with `@/` count; a relative import adds no use.
    const used = [...text.matchAll(/['"]@\/((?:blocks|features)\/[\w-]+)/g)].map(([, name]) => name)
    uses.set(feature, new Set([...(uses.get(feature) ?? []), ...used.filter((name) => name !== feature)]))
  }
  // Goes depth first and carries the way so far: if a uses b and b uses a, it returns a, b, a.
  // Without the first check a circle would recurse until the stack overflows.
  const circle = (feature: string, way: string[]): string[] | undefined => {
    if (way.includes(feature)) return [...way, feature]
    for (const next of uses.get(feature) ?? []) {
      const found = circle(next, [...way, feature])
      if (found) return found
    }
    return undefined
  }
  expect([...uses.keys()].map((feature) => circle(feature, []))).toEqual(
    [...uses.keys()].map(() => undefined),
  )
})

test('every route has its page', () => {
  const pages = Object.keys(import.meta.glob('./pages/**/*.vue'))
  expect(Object.keys(routes).filter((route) => !pages.includes(`./${route}.vue`))).toEqual([])
})

test('every page that the app names is a route', () => {
  // A name must end in a word character, so a beginning like `pages/task/` is not taken for a
  // page.
  const named = Object.values(files).flatMap((text) =>
    [...text.matchAll(/['"`](pages\/[\w/]*\w)['"`?]/g)].map(([, page]) => page),
  )
  expect(named.filter((page) => !(page in routes))).toEqual([])
})
