import { installPackages } from './install.mjs'

installPackages()
// In this process, so that whoever stops it stops the rooms.
const { tsImport } = await import('tsx/esm/api')
await tsImport('../room-server/start.ts', import.meta.url)
