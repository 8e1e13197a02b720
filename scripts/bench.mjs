import { findBrowser, installPackages, run } from './install.mjs'

installPackages()
// Only the whole browser can use its camera at an address without a certificate.
run('npx', ['tsx', 'bench/run.ts'], { CHROMIUM: findBrowser('chromium') })
