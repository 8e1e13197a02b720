/*
 * Asks the shell whether commands can be found, and has the system choose a port by listening on
 * 0, closing before it returns.
 */
import { spawnSync } from 'node:child_process'
import { createServer, type AddressInfo } from 'node:net'

export function isInstalled(...commands: string[]): boolean {
  return commands.every((command) => spawnSync('sh', ['-c', `command -v ${command}`]).status === 0)
}

export async function freePort(): Promise<number> {
  const server = createServer().listen(0)
  const { port } = server.address() as AddressInfo
  await new Promise((closed) => server.close(closed))
  return port
}
