import { execFileSync, execSync, spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

process.chdir(fileURLToPath(new URL('..', import.meta.url)))

/** Runs a command and shows what it prints; the script ends when it fails. */
export function run(command, args, env = {}) {
  try {
    execFileSync(command, args, { stdio: 'inherit', env: { ...process.env, ...env } })
  } catch (error) {
    process.exit(error.status ?? 1)
  }
}

/** Runs a server in this process, so that whoever stops the script stops the server. */
export async function serve(file) {
  process.on('uncaughtException', (error) => {
    const taken = error.code === 'EADDRINUSE'
    console.error(taken ? `Port ${error.port} is taken. Choose another one with --port.` : error)
    process.exit(1)
  })
  const { tsImport } = await import('tsx/esm/api')
  await tsImport(`../${file}`, import.meta.url)
}

/** Installs the packages that the lock file names, unless these are there already. */
export function installPackages() {
  const mark = 'node_modules/.installed'
  const wanted = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex')
  if (existsSync(mark) && readFileSync(mark, 'utf8') === wanted) return
  run('npm', ['ci', '--include=dev', '--no-audit', '--no-fund', '--loglevel=error'])
  writeFileSync(mark, wanted)
}

/**
 * The browser for the journeys: the one in CHROMIUM, or what is on the path, or Debian's package. Chromium without a
 * window takes a third less time than the whole one.
 */
export function findBrowser(best = 'chromium-headless-shell') {
  const known = [best, 'chromium', 'chromium-browser', 'google-chrome']
  const found = process.env.CHROMIUM ?? known.map(which).find(Boolean)
  if (found) return found
  console.log('Installing Chromium and a Chinese font …')
  for (const [command, ...args] of aptInstall(best, 'fonts-noto-cjk')) run(command, args)
  return which(best)
}

/** The engine of an iPhone's browser, for one journey. Where Debian's packages can't be had, that one is left out. */
export function installWebKit() {
  const isThere = () => which('WebKitWebDriver') && which('xvfb-run')
  if (!isThere() && which('apt-get')) {
    console.log('Installing WebKit …')
    const steps = aptInstall('--no-install-recommends', 'webkit2gtk-driver', 'xvfb', 'xauth')
    for (const [command, ...args] of steps) spawnSync(command, args, { stdio: 'inherit' })
  }
  if (!isThere()) console.log('WebKit’s driver can’t be installed here: its journey is left out.')
}

/** For the tests of live pictures: the media server, what fetches a camera's picture, and what serves a film as a camera does. */
const livePictures = [
  'janus',
  'ffmpeg',
  'python3-gi',
  'gir1.2-gst-rtsp-server-1.0',
  'gstreamer1.0-plugins-good',
]

/** Where Debian's packages can't be had, those tests are left out. */
export function installMediaServer() {
  const isThere = () => spawnSync('dpkg', ['-s', ...livePictures]).status === 0
  if (!isThere() && which('apt-get')) {
    console.log('Installing Janus and ffmpeg …')
    const steps = aptInstall('--no-install-recommends', ...livePictures)
    // Debian starts it at once, open to everybody.
    if (which('systemctl')) steps.push([...asRoot, 'systemctl', 'disable', '--now', 'janus'])
    for (const [command, ...args] of steps) spawnSync(command, args, { stdio: 'inherit' })
  }
  if (!isThere())
    console.log('Janus or ffmpeg can’t be installed here: the tests that need them are left out.')
}

const asRoot = process.getuid?.() === 0 ? [] : ['sudo']

/** The commands that install Debian's packages. */
const aptInstall = (...packages) => [
  [...asRoot, 'apt-get', 'update', '-qq'],
  [...asRoot, 'apt-get', 'install', '-y', '-qq', ...packages],
]

function which(command) {
  try {
    return execSync(`command -v ${command}`, { encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'] }).trim()
  } catch {
    return undefined
  }
}
