/*
 * Installs the packages before it serves the room server's start module.
 */
import { installPackages, serve } from './install.mjs'

installPackages()
await serve('room-server/start.ts')
