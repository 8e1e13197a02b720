import { randomBytes, randomUUID } from 'node:crypto'
import { existsSync, linkSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

const file = fileURLToPath(new URL('janus/secret.local', import.meta.url))

/** What the media server asks of whoever speaks to it. Whoever needs it first makes it up. */
export function mediaServerSecret(): string {
  if (!existsSync(file)) makeUp()
  return /"(.+)"/.exec(readFileSync(file, 'utf8'))![1]
}

function makeUp(): void {
  const draft = file.replace('secret', randomUUID())
  writeFileSync(draft, `api_secret = "${randomBytes(24).toString('hex')}"\n`, { mode: 0o600 })
  try {
    // Never replaces what another process has made up meanwhile, and never shows half a file.
    linkSync(draft, file)
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error
  } finally {
    rmSync(draft)
  }
}
