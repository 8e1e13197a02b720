import compat from '@mdn/browser-compat-data/forLegacyNode'
import postcss from 'postcss'
import { parseAst } from 'vite'
import oldest from './oldest.json' with { type: 'json' }

/** Finds in scripts and styles what the oldest browsers lack, by MDN's tables. What these don't know is let through. */

const browsers = { chrome_android: oldest.chrome, safari_ios: oldest.ios }

/** Whether one of the oldest browsers lacks a feature; `prefixes` are those with which it is written as well. */
function isMissing(feature, prefixes = []) {
  const support = feature?.__compat?.support
  const has = ([browser, version]) =>
    [support[browser]]
      .flat()
      .some(
        ({ version_added: added, version_removed: removed, prefix, flags, alternative_name: other }) =>
          parseFloat(String(added).replace('≤', '')) <= version &&
          !(parseFloat(removed) <= version) &&
          (!prefix || prefixes.includes(prefix)) &&
          !flags &&
          !other,
      )
  return !!support && !Object.entries(browsers).every(has)
}

const classes = { ...compat.api, ...compat.javascript.builtins }
const own = (table, name) => (table && Object.hasOwn(table, name) ? table[name] : undefined)
const globalNamed = (name) => own(classes, name) ?? own(classes.Window, name)

/** The classes of the objects that every page has. */
const instances = {
  navigator: ['Navigator'],
  document: ['Document', 'Node'],
  screen: ['Screen'],
  crypto: ['Crypto'],
  history: ['History'],
  location: ['Location'],
  performance: ['Performance'],
}

/** A call doesn't show the class of its object, so a method counts as missing when no class has an old one of its name. */
const methods = new Map()
for (const [member, feature] of Object.values(classes).flatMap(Object.entries)) {
  const name = member.replace(/_static$/, '')
  methods.set(name, (methods.get(name) ?? true) && isMissing(feature))
}

/** A single word such as `take` is mostly somebody's own method, unless lists have it. */
const isMissingMethod = (name) => methods.get(name) && (/[A-Z]/.test(name) || name in classes.Array)

const newInPatterns = { 'look-behind': /\(\?<[=!]/, 'pattern modifier': /\(\?[ims-]+:/ }

/** What a module uses and the oldest browsers lack. */
export function tooNewInScript(code) {
  const nodes = [...nodesOf(parseAst(code))]
  const ownNames = new Set(nodes.flatMap(namesDeclaredBy))

  function* missingAt({ node, parent, role }) {
    const isRead = parent?.computed || !['property', 'key', 'label', 'imported', 'exported'].includes(role)
    if (node.type === 'Identifier' && isRead && !ownNames.has(node.name) && isMissing(globalNamed(node.name)))
      yield node.name

    if (node.type === 'MemberExpression' && !node.computed) {
      const [object, name] = [node.object.name, node.property.name]
      const feature = ownNames.has(object) ? undefined : memberOf(object, name)
      // `navigator.locks?.request()` and `video.requestPictureInPicture?.()` ask first.
      if (parent.optional && ['object', 'callee'].includes(role)) return
      if (isMissing(feature)) yield `${object}.${name}`
      else if (!feature && role === 'callee' && isMissingMethod(name)) yield `.${name}()`
    }

    // The build turns a pattern that is too new into `new RegExp(text)`, which fails only when it runs.
    const text = node.regex?.pattern ?? node.value?.cooked ?? node.value
    if (typeof text === 'string')
      yield* Object.keys(newInPatterns).filter((kind) => newInPatterns[kind].test(text))
    const flags = node.regex?.flags ?? (node.callee?.name === 'RegExp' ? node.arguments[1]?.value : '')
    if (flags?.includes('v')) yield 'pattern flag v'
  }

  return [...new Set(nodes.flatMap((place) => [...missingAt(place)]))]
}

function memberOf(object, name) {
  if (['window', 'self', 'globalThis'].includes(object)) return globalNamed(name)
  const owners = (own(instances, object) ?? [object]).map((owner) => own(classes, owner))
  return owners.map((owner) => own(owner, `${name}_static`) ?? own(owner, name)).find(Boolean)
}

function* nodesOf(node, parent, role) {
  yield { node, parent, role }
  for (const [key, value] of Object.entries(node)) {
    for (const child of [value].flat()) if (typeof child?.type === 'string') yield* nodesOf(child, node, key)
  }
}

function namesDeclaredBy({ node, parent, role }) {
  const declares = ['id', 'params', 'param', 'local'].includes(role) || /Pattern$/.test(parent?.type)
  const name = declares && (node.name ?? node.value?.name)
  return name ? [name] : []
}

const { properties, selectors, types, 'at-rules': atRules } = compat.css

const units = [
  [/\d[dsl]v(h|w|i|b|min|max)\b/, types.length.viewport_percentage_units_dynamic],
  [/\dcq(h|w|i|b|min|max)\b/, types.length.container_query_length_units],
  ...Object.entries(types.length).map(([unit, feature]) => [new RegExp(`\\d${unit}\\b`), feature]),
]
const functions = { ...types, ...types.color, ...types.image, ...types['easing-function'] }

/** What a style sheet uses and the oldest browsers lack, each with the selector where it stands. */
export function tooNewInStyles(css) {
  const found = []
  postcss.parse(css).walk((node) => {
    const place = node.selector ?? node.parent.selector ?? `@${node.name}`
    if (!isAskedFor(node)) found.push(...[...missingIn(node)].map((feature) => ({ feature, place })))
  })
  return found
}

const isAskedFor = (node) => node.name === 'supports' || (!!node.parent && isAskedFor(node.parent))

function* missingIn(node) {
  if (node.type === 'atrule') {
    if (isMissing(own(atRules, node.name))) yield `@${node.name}`
  } else if (node.type === 'rule') {
    for (const [pseudo, name] of node.selector.matchAll(/::?([a-z][\w-]*)/g)) {
      if (isMissing(own(selectors, name))) yield pseudo
    }
  } else if (node.type === 'decl' && !node.prop.startsWith('-webkit-')) {
    const before = node.parent.nodes.slice(0, node.parent.index(node)).map(({ prop }) => prop)
    // A browser keeps the last declaration that it understands.
    if (!before.includes(node.prop)) yield* missingInDeclaration(node)
  }
}

function* missingInDeclaration({ prop, value, parent }) {
  const prefixes = parent.some((other) => other.prop === `-webkit-${prop}`) ? ['-webkit-'] : []
  const property = own(properties, prop)
  if (isMissing(property, prefixes)) return yield prop
  const words = value.replace(/url\(.*?\)|".*?"|--[\w-]+/g, '')
  for (const [, word, isCall] of words.matchAll(/([a-z][a-z-]*)(\()?/g)) {
    if (isMissing(own(isCall ? functions : property, word), prefixes))
      yield isCall ? `${word}()` : `${prop}: ${word}`
  }
  for (const [unit, feature] of units)
    if (isMissing(feature) && unit.test(words)) yield unit.exec(words)[0].slice(1)
}
