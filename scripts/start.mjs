import { installPackages, run } from './install.mjs'

installPackages()
run('npx', ['tsx', 'server/start.ts', ...process.argv.slice(2)])
