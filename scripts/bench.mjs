import { findBrowser, installPackages, run } from './install.mjs'

installPackages()
run('npx', ['tsx', 'bench/run.ts'], { CHROMIUM: findBrowser() })
