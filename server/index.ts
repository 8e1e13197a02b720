import { readdir } from 'node:fs/promises'
import { basename } from 'node:path'
import { Platform, type Family } from './machinery/platform'

/**
 * A fresh platform with its seeded data; what one test does to it, no other test sees. Every file under `blocks/` and
 * `features/` that has a default export adds itself, so a new feature brings a folder and touches nothing else.
 */
export async function createPlatform(): Promise<Platform> {
  const platform = new Platform()
  for (const family of await (families ??= findFamilies())) family(platform)
  return platform
}

let families: Promise<Family[]> | undefined

/** Flows come first: a feature can then start their processes, and take over their paths. */
async function findFamilies(): Promise<Family[]> {
  const files = (await readdir(new URL('.', import.meta.url), { recursive: true }))
    .map((file) => file.replaceAll('\\', '/'))
    .filter((file) => /^(blocks|features)\/.*(?<!\.test)\.ts$/.test(file))
    .sort()
  const flows = files.filter((file) => file.includes('/flows/'))
  flows.sort((a, b) => (basename(a) < basename(b) ? -1 : 1))
  const found: Family[] = []
  for (const file of new Set([...flows, ...files])) {
    const { default: family } = (await import(new URL(file, import.meta.url).href)) as { default?: Family }
    if (family) found.push(family)
  }
  return found
}
