/*
 * Installs the packages before it serves the platform server's start module.
 */
import { installPackages, serve } from './install.mjs'

installPackages()
await serve('server/start.ts')
