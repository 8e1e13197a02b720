import { readFileSync } from 'node:fs'
import { relative } from 'node:path'
import { build } from 'vite'
import oldest from './oldest.json' with { type: 'json' }
import { harmless } from './harmless.mjs'
import { tooNewInScript, tooNewInStyles } from './too-new.mjs'

/** Fails when the built app, its packages included, uses something that the oldest browsers lack. */

const outDir = '.cache/browsers'
const { output } = await build({ logLevel: 'error', build: { outDir } })

/** The package that a module belongs to, or our own file. */
function placeOf(id) {
  const path = relative('.', id.replace(/\0|\?.*/g, '')).replaceAll('\\', '/')
  return /.*node_modules\/((?:@[^/]+\/)?[^/]+)/.exec(path)?.[1] ?? path
}

const inScripts = output
  .flatMap(({ modules = {} }) => Object.entries(modules))
  .concat([['src/sw.ts', { code: readFileSync(`${outDir}/sw.js`, 'utf8') }]])
  .flatMap(([id, { code }]) => tooNewInScript(code ?? '').map((feature) => ({ feature, place: placeOf(id) })))
const inStyles = output
  .filter(({ fileName }) => fileName.endsWith('.css'))
  .flatMap(({ source }) => tooNewInStyles(String(source)))

const faults = [
  ...inScripts.filter(
    ({ feature, place }) => !harmless.scripts[place]?.some((known) => ['*', feature].includes(known)),
  ),
  ...inStyles.filter(
    ({ feature }) => !harmless.styles.some((known) => [feature, feature.split(': ')[0]].includes(known)),
  ),
].map(({ feature, place }) => `  ${place}  ${feature}`)

if (faults.length) {
  console.error(`Chromium ${oldest.chrome} or iOS ${oldest.ios} lacks:\n${[...new Set(faults)].join('\n')}`)
  console.error(
    'Do without it, or say in scripts/browsers/harmless.mjs why the app works there all the same.',
  )
  process.exit(1)
}
