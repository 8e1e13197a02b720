/*
 * Puts the platform's API and the files of the built app behind one HTTP or HTTPS server. Requests
 * pass the handlers in the order they are added, so compression comes first and the static files,
 * which take any path, come last. The promise resolves once the server listens, with its address
 * and a way to stop it.
 */
import { createServer } from 'node:https'
import type { AddressInfo } from 'node:net'
import { serve, type ServerType } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { compress } from 'hono/compress'
import type { Certificate } from './certificate'
import type { Platform } from './platform'

export interface ServeOptions {
  /** 0 takes any free port. */
  port: number
  /** Who can reach the server; by default this machine only. */
  hostname?: string
  /**
   * Taken apart as `packs`, because its own name would hide the imported middleware.
   */
  compress?: boolean
  /** The folder of the built app. */
  root?: string
  /** Serves over HTTPS with this certificate. */
  certificate?: Certificate
}

/** Serves the built app and the platform at one address. */
export async function serveApp(
  platform: Platform,
  { port, hostname = 'localhost', compress: packs = false, root = '.cache/app', certificate }: ServeOptions,
): Promise<{ url: string; close: () => Promise<void> }> {
  const app = new Hono()
  if (packs) app.use(compress())
  // The platform gets the raw request, whose body and query it reads itself, and the path without
  // its root: `/api/flight/x` becomes `flight/x`.
  app.all('/api/*', (context) =>
    platform.answer(context.req.raw, new URL(context.req.url).pathname.slice('/api/'.length)),
  )
  if (certificate) {
    app.get('/packages/authority.crt', (context) =>
      context.body(certificate.authority, 200, { 'Content-Type': 'application/x-x509-ca-cert' }),
    )
  }
  // The header is set after `next`, on the finished response. A browser then keeps an asset for a
  // year without asking, so changed content needs a new file name.
  app.use('/assets/*', async (context, next) => {
    await next()
    context.header('Cache-Control', 'public, max-age=31536000, immutable')
  })
  app.use('*', serveStatic({ root }))
  const server = await new Promise<ServerType>((resolve) => {
    const started = serve(
      {
        fetch: app.fetch,
        port,
        hostname,
        overrideGlobalObjects: false,
        ...(certificate && { createServer, serverOptions: certificate }),
      },
      () => resolve(started),
    )
  })
  // Port 0 lets the system choose, so the real port is read from the listening server.
  const taken = (server.address() as AddressInfo).port
  return {
    url: `${certificate ? 'https' : 'http'}://localhost:${taken}`,
    close: () =>
      new Promise((resolve) => {
        // `close` calls back only when all connections have ended. Idle ones that a browser keeps
        // open would delay it, so they are cut, where this kind of server can do so.
        server.close(() => resolve())
        if ('closeAllConnections' in server) server.closeAllConnections()
      }),
  }
}
