/*
 * Sends phone requests straight into the Hono app and checks both the replies and what the
 * platform, the media server and the log get to see. Each test calls open(), which puts fresh
 * rooms behind a mocked platform, so no stay carries over from one test to the next. The tests
 * that exchange signals keep an order: entering yields the stay id, the first news reveal the
 * other guest's id, and only then can a signal be addressed to that guest.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Cameras } from './cameras'
import type { AskPlatform } from './door'
import { MediaServer } from './media-server'
import { roomRequests } from './requests'
import { Rooms } from './rooms'

const invalid = '会议凭证无效，请返回后重新进入会议'
const sessionOver = '登录失效，请重新登录'
const asked = { path: 'orvex/videoonline/start', data: { id: '7' } }
/**
 * The ids are strings here and numbers in the platform's answer below, so a successful entry also
 * shows that '14' and 14 count as the same.
 */
const entry = { appId: '14', roomId: '501', userId: 'sunmei', token: 'token-of-sunmei', asked }
const granted = { appId: 14, roomNum: 501, userSign: 'signed' }

/**
 * The code stands in the body while the HTTP status stays 200, so reply(null, 401) is a different
 * case from a Response whose own status is 401.
 */
const reply = (data: unknown, code = 200, msg = '') => Response.json({ code, msg, data })

/** Rooms beside a platform that gives everybody the room 501, unless it has one of these answers. */
function open(
  answers: Record<string, () => Response | Promise<Response>> = {},
  mediaServers: MediaServer[] = [],
) {
  const platform = vi.fn<AskPlatform>(async (address, { headers }) => {
    // Answers are looked up without the query, so one key serves a path whatever id is asked for.
    const path = address.split('?')[0]
    // The account comes from the token: 'token-of-hejun' makes the caller hejun. A test that
    // enters somebody else therefore has to change userId and token together.
    const account = new Headers(headers).get('blade-auth')?.replace('bearer token-of-', '')
    return answers[path]?.() ?? reply(path === 'blade-user/myInfo' ? { account } : granted)
  })
  const server = roomRequests(new Rooms(platform, mediaServers), new Cameras(platform))
  async function post(path: string, body: unknown) {
    const text = typeof body === 'string' ? body : JSON.stringify(body)
    // The app routes by what follows the last slash, so '/any/prefix/enter' has to reach the same
    // handler as '/enter'.
    const response = await server.request(`/any/prefix/${path}`, { method: 'POST', body: text })
    // A refusal is an HTTP 200 with its code in the body and comes back parsed. A bare number
    // means the HTTP status itself was an error.
    return response.ok ? response.json() : response.status
  }
  return { post, platform }
}

// Every seated guest has a silence timeout of 8 s; on a fake clock it doesn't run down with real
// time.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('the name is that of the record, of the user’s own information, or of the user’s detail', async () => {
  const byRecord = { path: 'blade-desk/process/departaccept/detailByVideo', data: { id: '7&x=1' } }
  const { post, platform } = open({
    [byRecord.path]: () => reply({ ...granted, userName: 'jl_sunmei' }),
    'blade-user/myInfo': () => reply({ id: '3' }),
    'blade-user/detail': () => reply({ account: 'sunmei' }),
  })
  expect(await post('enter', { ...entry, asked: byRecord })).toMatchObject({ msg: invalid })
  expect(await post('enter', { ...entry, asked: byRecord, userId: 'jl_sunmei' })).toMatchObject({ code: 200 })
  // Unless the id were encoded, its & and = would add a parameter x to the question.
  expect(platform.mock.lastCall?.[0]).toBe(`${byRecord.path}?id=7%26x%3D1`)
  expect(await post('enter', entry)).toMatchObject({ code: 200 })
  // The user's own information holds only the id 3 here, so the account has to be fetched with a
  // further question.
  expect(platform.mock.lastCall?.[0]).toBe('blade-user/detail?id=3')
})

test.each([
  ['another room', reply({ ...granted, roomNum: 502 }), invalid],
  ['another application', reply({ ...granted, appId: 15 }), invalid],
  ['no signature', reply({ ...granted, userSign: '' }), invalid],
  ['nothing', reply(null), invalid],
  ['a refusal', reply(granted, 404, '会议不存在'), '会议不存在'],
  ['an ended session', reply(null, 401), sessionOver],
  ['an ended session as its status', new Response('', { status: 401 }), sessionOver],
])('who is answered with %s stays out', async (_, answer, msg) => {
  // Comparing the whole reply also shows that no stay id is given away with the refusal.
  expect(await open({ [asked.path]: () => answer }).post('enter', entry)).toEqual({ code: 400, msg })
})

// The limits behind these rows are 262,144 bytes for a request and 128 characters for a name. The
// token of two lines passes the check of lengths, so it is stopped only after the rooms have been
// asked to enter it.
test.each([
  ['another path', { ...entry, asked: { ...asked, path: 'blade-user/update-info' } }],
  ['a path that every object has', { ...entry, asked: { ...asked, path: 'constructor' } }],
  ['nested data', { ...entry, asked: { ...asked, data: { id: {} } } }],
  ['too many bytes', { ...entry, more: 'x'.repeat(300_000) }],
  ['a long name', { ...entry, userId: 'x'.repeat(200) }],
  ['a token of two lines', { ...entry, token: 'one\ntwo' }],
  ['no JSON', '{'],
])('a request with %s never reaches the platform', async (_, body) => {
  const { post, platform } = open()
  expect(await post('enter', body)).toMatchObject({ code: 400 })
  expect(platform).not.toHaveBeenCalled()
})

test.each([
  ['is down', () => Promise.reject(new TypeError(`failed with ${entry.token}`))],
  ['redirects', () => new Response(null, { status: 302 })],
  ['answers with a page', () => new Response('<html>')],
])('while the platform %s the phone may try again, and the log has no token', async (_, answer) => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined)
  // A lasting refusal would come back as an object with code 400; the bare 503 is what lets the
  // phone try again.
  expect(await open({ [asked.path]: answer }).post('enter', entry)).toBe(503)
  expect(String(log.mock.lastCall)).toContain(asked.path)
  expect(String(log.mock.lastCall)).not.toContain(entry.token)
  log.mockRestore()
})

test('an entry that the platform answers late doesn’t send out a newer one', async () => {
  const waiting: ((answer: Response) => void)[] = []
  const { post } = open({ [asked.path]: () => new Promise((answer) => waiting.push(answer)) })
  const [older, newer] = [post('enter', entry), post('enter', entry)]
  // Both questions must be pending before one is answered, or the answers couldn't be given in
  // reverse order.
  await vi.waitUntil(() => waiting.length === 2)
  waiting[1](reply(granted))
  expect(await newer).toMatchObject({ code: 200 })
  // Arrivals are counted before the platform is asked: the older entry has 1, the newer 2. When
  // the older one is seated at last, it finds its own user there with the higher number and is
  // refused.
  waiting[0](reply(granted))
  expect(await older).toMatchObject({ msg: '您已在其他设备上进入此会议' })
})

test('news wait until they are confirmed, but not without end', async () => {
  const { post } = open()
  const { data: stay } = await post('enter', entry)
  const { data: loud } = await post('enter', { ...entry, userId: 'hejun', token: 'token-of-hejun' })
  const [{ guest }] = (await post('news', { stay: loud, heard: 0 })).data
  const signalOf = (count: number) => ({ description: { type: 'offer', sdp: String(count) } })
  const signals = Array.from({ length: 600 }, (_, count) => ({ guest, signal: signalOf(count) }))
  await post('signal', { stay: loud, signals })
  const newsAfter = async (heard: number) => (await post('news', { stay, heard })).data
  // The news of hejun's entry comes first, so 499 signals, numbered 0 to 498, fill the 500 places
  // and the rest are dropped.
  expect(await newsAfter(0)).toHaveLength(500)
  // Confirming 499 removes the entry and the signals 0 to 497. Asking again with the same number
  // removes nothing, so a lost reply can be fetched once more.
  expect(await newsAfter(499)).toMatchObject([{ signal: signalOf(498) }])
  expect(await newsAfter(499)).toHaveLength(1)
})

test('of a signal only what phones say goes on, and what is too long doesn’t', async () => {
  const { post } = open()
  const { data: stay } = await post('enter', entry)
  const { data: other } = await post('enter', { ...entry, userId: 'hejun', token: 'token-of-hejun' })
  const [{ guest }] = (await post('news', { stay: other, heard: 0 })).data
  const send = (signal: object) => post('signal', { stay: other, signals: [{ guest, signal }] })
  const nested = JSON.parse('['.repeat(1000) + ']'.repeat(1000)) as unknown
  const candidate = { candidate: 'candidate:1', sdpMid: '0', sdpMLineIndex: 0 }
  const known = { candidate, missing: ['video'] }
  // Unknown fields and a size that isn't a boolean are dropped silently, and the list of what is
  // missing is filtered, whereas a malformed description or candidate refuses the whole request.
  expect(await send({ ...known, missing: [nested, 'video'], large: nested, more: nested })).toMatchObject({
    code: 200,
  })
  expect(await send({ description: { type: 'offer', sdp: 'x'.repeat(20_000) } })).toMatchObject({ code: 400 })
  expect(await send({ candidate: { ...candidate, candidate: nested } })).toMatchObject({ code: 400 })
  // The first news is the entry of hejun. Exactly one signal may follow it, since the refused
  // requests must have passed on nothing.
  const [, ...signals] = (await post('news', { stay, heard: 0 })).data
  expect(signals).toEqual([expect.objectContaining({ signal: known })])
})

test('rooms with one number belong to their applications', async () => {
  let appId = 14
  // The answer reads appId when it is called, so changing the variable moves the platform and the
  // next entries to the other application together.
  const { post } = open({ [asked.path]: () => reply({ ...granted, appId }) })
  const enter = (account: string) =>
    post('enter', { ...entry, appId: String(appId), userId: account, token: `token-of-${account}` })
  await enter('sunmei')
  appId = 15
  await enter('hejun')
  const { data: stay } = await enter('liwei')
  expect((await post('news', { stay, heard: 0 })).data).toMatchObject([{ userId: 'hejun' }])
})

test('who stays out has nothing on the media server', async () => {
  const mediaServer = new MediaServer('http://127.0.0.1:9/janus', 'secret')
  const attach = vi.spyOn(mediaServer, 'attach')
  const { post } = open({ [asked.path]: () => reply({ ...granted, userSign: '' }) }, [mediaServer])
  expect(await post('enter', entry)).toMatchObject({ msg: invalid })
  const signals = [{ guest: 'anybody', signal: { description: { type: 'offer', sdp: '' } } }]
  // The invented stay is unknown to the rooms, which refuse it before they look at its signals.
  expect(await post('signal', { stay: 'invented', signals })).toMatchObject({ code: 404 })
  expect(attach).not.toHaveBeenCalled()
})

test('a media server that is down is told to each phone, which may try again, and to the log once', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const { post } = open({}, [new MediaServer('http://127.0.0.1:9/janus', 'secret')])
  // The field phone isn't read by the server; both entries are alike and neither gets seated.
  for (const phone of ['one', 'another'])
    expect(await post('enter', { ...entry, phone })).toMatchObject({ code: 503, msg: '连线失败' })
  // The request handler itself logs nothing for a media server that is down, so the single line
  // has to come from beneath it, however many phones are turned away.
  expect(log).toHaveBeenCalledOnce()
  log.mockRestore()
})
