import { installPackages, run } from './install.mjs'

installPackages()
run('npx', ['vite', 'build', '--mode', 'release', ...process.argv.slice(2)])
