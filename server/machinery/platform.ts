import { Refusal, refuse } from '../../room-server/refusal'

/**
 * A stand-in for the platform's server: the same paths and answers, state in memory. It serves development and
 * tests and is never part of the app.
 */

/** What a request brought, as the handler of its path sees it. */
export interface Ask {
  /** The id of the user whose token came along; empty on open paths. */
  userId: string
  /** The fields of the query and of a form body; ids are texts, as in the app. */
  fields: Record<string, string>
  /** The parsed JSON body. */
  body: unknown
  file?: File
  headers: Headers
  /** Where the app reaches this server, for links to stored files. */
  origin: string
}

/** One request that came in, for tests to look at. */
export interface Received {
  method: string
  path: string
  headers: Headers
  fields: Record<string, string>
  body: unknown
  /** The body as it was sent. */
  text: string
  file?: File
  userId: string
}

/** Answers with the data of a reply envelope, or with a whole response. */
export type Handler = (ask: Ask) => unknown

/** A family of paths adds itself to a platform. */
export type Family = (platform: Platform) => void

/** The platform refuses as the room server does: the text reaches the user. */
export { refuse }

type Usual = () => Promise<Response>

export class Platform {
  readonly received: Received[] = []
  private readonly handlers = new Map<string, { handler: Handler; open: boolean }>()
  private readonly states = new Map<unknown, unknown>()
  private readonly exceptions: { path: string; answer: (usual: Usual) => Response | Promise<Response> }[] = []
  private readonly tokens = new Map<string, string>()
  private lastId = 1_700_000_000_000_000_000n

  /** Answers a path for users who are logged in. */
  on(method: 'GET' | 'POST', path: string, handler: Handler): void {
    this.handlers.set(`${method} ${path}`, { handler, open: false })
  }

  /** Answers a path for everybody. */
  onOpen(method: 'GET' | 'POST', path: string, handler: Handler): void {
    this.handlers.set(`${method} ${path}`, { handler, open: true })
  }

  /** The one state of this platform that this function makes; families share it by sharing the function. */
  state<T>(make: (platform: Platform) => T): T {
    if (!this.states.has(make)) this.states.set(make, make(this))
    return this.states.get(make) as T
  }

  /** A new id: 19 digits, more than a number of the app could hold. */
  newId(): string {
    this.lastId += 7919n
    return String(this.lastId)
  }

  issueToken(userId: string): string {
    const token = crypto.randomUUID()
    this.tokens.set(token, userId)
    return token
  }

  /** Ends every session, as the platform does after a while. */
  expireTokens(): void {
    this.tokens.clear()
  }

  /** Lets a test answer the next request to a path: late, with a failure, or as usual. */
  once(path: string, answer: (usual: Usual) => Response | Promise<Response>): void {
    this.exceptions.push({ path, answer })
  }

  /** Keeps the next request to a path waiting until its answer, the usual one or another, is let go. */
  hold(
    path: string,
    answer: (usual: Usual) => Response | Promise<Response> = (usual) => usual(),
  ): () => void {
    let letGo = () => {}
    const free = new Promise<void>((resolve) => (letGo = resolve))
    this.once(path, (usual) => free.then(() => answer(usual)))
    return letGo
  }

  /** The requests that came to a path so far. */
  sent(path: string): Received[] {
    return this.received.filter((request) => request.path === path)
  }

  /** Answers a request to the API; `path` is what follows the API root. */
  async answer(request: Request, path: string): Promise<Response> {
    path = path.replace(/^\/+/, '')
    const read = await readRequest(request)
    const userId = this.userOf(request)
    this.received.push({ method: request.method, path, headers: request.headers, userId, ...read })
    const usual = () => this.handle(request, path, { userId, ...read })
    const place = this.exceptions.findIndex((exception) => exception.path === path)
    return place < 0 ? usual() : this.exceptions.splice(place, 1)[0].answer(usual)
  }

  /** Answers a server that runs within this one. Tests neither see such a request nor hold it up. */
  async answerWithin(address: string, init: RequestInit): Promise<Response> {
    const request = new Request(`http://localhost/${address}`, init)
    const ask = { userId: this.userOf(request), ...(await readRequest(request)) }
    return this.handle(request, address.split('?')[0], ask)
  }

  private userOf({ headers }: Request): string {
    return this.tokens.get(headers.get('blade-auth')?.replace(/^bearer /, '') ?? '') ?? ''
  }

  private async handle(
    request: Request,
    path: string,
    ask: Omit<Ask, 'headers' | 'origin'>,
  ): Promise<Response> {
    const known = this.handlers.get(`${request.method} ${path}`)
    if (!known) {
      console.warn(`platform: no answer for ${request.method} ${path}`)
      return Response.json({ msg: '' }, { status: 404 })
    }
    if (!known.open && !ask.userId) return envelope(401, '请求未授权')
    try {
      const data = await known.handler({
        ...ask,
        headers: request.headers,
        origin: new URL(request.url).origin,
      })
      return data instanceof Response ? data : envelope(200, '操作成功', data)
    } catch (error) {
      if (error instanceof Refusal) return envelope(error.code, error.message)
      console.error(error)
      return Response.json({ msg: '' }, { status: 500 })
    }
  }
}

export interface PageOf<T> {
  records: T[]
  total: number
}

/** One page of a list, by the `current` and `size` that a request sends. */
export function pageOf<T>(all: T[], fields: Record<string, string>): PageOf<T> {
  const size = Number(fields.size) || 10
  const from = ((Number(fields.current) || 1) - 1) * size
  return { records: all.slice(from, from + size), total: all.length }
}

/** One page of the lists that count by `pageNum`, with pages of ten. */
export function numberedPageOf<T>(all: T[], fields: Record<string, string>) {
  const { records, total } = pageOf(all, { current: fields.pageNum })
  return { records, pages: { total } }
}

function envelope(code: number, msg: string, data: unknown = null): Response {
  return Response.json({ code, msg, data })
}

async function readRequest(request: Request): Promise<Pick<Received, 'fields' | 'body' | 'text' | 'file'>> {
  const fields = Object.fromEntries(new URL(request.url).searchParams)
  const type = request.headers.get('content-type') ?? ''
  if (type.startsWith('multipart/')) {
    const form = await request.formData()
    const file = form.get('file')
    for (const [name, value] of form) if (typeof value === 'string') fields[name] = value
    return { fields, body: undefined, text: '', file: file instanceof File ? file : undefined }
  }
  const text = await request.text()
  if (type.startsWith('application/x-www-form-urlencoded')) {
    return { fields: { ...fields, ...Object.fromEntries(new URLSearchParams(text)) }, body: undefined, text }
  }
  return { fields, body: text ? JSON.parse(text) : undefined, text }
}
