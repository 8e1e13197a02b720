/*
 * Builds the app, then runs Playwright, handing on any command-line arguments.
 */
import { findBrowser, run } from './install.mjs'

run('npx', ['vite', 'build', '--logLevel', 'warn'])
run('npx', ['playwright', 'test', ...process.argv.slice(2)], { CHROMIUM: findBrowser() })
