/** Every site that the user visits can send requests to the service's port. */
import { once } from 'node:events'
import { get, type IncomingMessage, request } from 'node:http'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { MediaServer } from './media/MediaServer'
import { startService, type TestClient } from './testClient'

/**
 * Both servers start once and serve all tests in this file, so records and connections left by one
 * test are still there for the next.
 */
let client: TestClient
const media = new MediaServer()
beforeAll(async () => {
  client = await startService()
  await media.listen()
})
afterAll(async () => {
  await client.stop()
  await media.close()
})

type Headers = Record<string, string>
const SITE = { origin: 'https://site.test' }

/** Sends the path as it is written. */
const statusOf = (origin: string, path: string, headers: Headers = {}) =>
  new Promise<number | undefined>((resolve, reject) => {
    // The path is passed as an option because a URL parser would already fold
    // `/x/../control/requests` into `/control/requests` before sending. resume() discards the
    // body, which frees the connection.
    get(origin, { path, headers }, (answer) => resolve(answer.resume().statusCode)).on('error', reject)
  })

/**
 * Gives undefined when the handshake is refused: `ws` then emits 'error', and once() turns that
 * into a rejection.
 */
async function openSocket(address: string, headers: Headers = {}): Promise<WebSocket | undefined> {
  const socket = new WebSocket(address.replace('http', 'ws'), { headers })
  return once(socket, 'open').then(
    () => socket,
    () => undefined,
  )
}

// The first three paths all become `/control/requests` in addressOf(): after `//` or `/\` the
// parser takes `x` for a host, and `..` removes it as a folder. A check of the raw text would miss
// them.
test.each<[string, Headers]>([
  ['//x/control/requests', SITE],
  ['/x/../control/requests', SITE],
  ['/\\x/control/requests', SITE],
  // sent by a program in the name of a site's form
  ['/control/requests', { 'content-type': 'application/x-www-form-urlencoded' }],
  // a script in the service's own origin names none when it reads
  ['/control/requests', { 'sec-fetch-site': 'same-origin' }],
])('no page gets at the control by %s %o', async (path, headers) => {
  expect(await statusOf(client.origin, path, headers)).toBe(403)
})

test('the page that runs code has no part in the origin', async () => {
  const policy = (await client.send('code-runner')).headers.get('Content-Security-Policy')
  expect(policy).toMatch(/^sandbox\b/)
  // A sandboxed document gets an opaque origin unless this token is present; with it, code on the
  // page could read the service's answers as its own.
  expect(policy).not.toContain('allow-same-origin')
})

// The last row has no origin and fails by its host alone, which is what a browser sends when a
// site's name leads to this machine.
test.each<[Headers, boolean]>([
  [{ origin: 'file://' }, true],
  [SITE, false],
  [{ host: 'site.test' }, false],
])('sockets open for %o: %s', async (headers, expected) => {
  for (const address of [`${client.origin}/speech/recognition`, `${media.address}/pemra`]) {
    const socket = await openSocket(address, headers)
    expect(socket !== undefined).toBe(expected)
    socket?.close()
  }
})

test('a site cuts no film', async () => expect(await statusOf(media.address, '/control/cut', SITE)).toBe(403))

test('what is too long for the service is refused before it is worked on', async () => {
  const text = JSON.stringify({ text: 'a'.repeat(200_000) })
  for (const path of ['speech/synthesis', 'speech/recognition']) {
    const socket = (await openSocket(`${client.origin}/${path}`))!
    socket.send(text)
    // 1009 is the WebSocket close code for a message that is too big; this one has 200,011 bytes.
    expect((await once(socket, 'close'))[0]).toBe(1009)
  }
  // readBody() allows 33,554,432 bytes. The first request exceeds that by its header alone after
  // one byte of body; the second has 34,603,008 bytes and no length, so only counting the chunks
  // can stop it.
  const announced = { headers: { 'content-length': 150_000_000 }, body: 'a' }
  const unannounced = { headers: {}, body: Buffer.alloc(33 * 1024 * 1024) }
  for (const origin of [client.origin, media.address]) {
    for (const { headers, body } of [announced, unannounced]) {
      const sending = request(`${origin}/control/cut`, { method: 'POST', headers })
      // The request is never ended, so an answer shows that nobody waited for the rest. The empty
      // listener keeps a connection that breaks during the upload from throwing.
      sending.on('error', () => {}).write(body)
      const [answer] = (await once(sending, 'response')) as [IncomingMessage]
      expect(answer.statusCode).toBe(400)
      sending.destroy()
    }
  }
})

test('the records of requests sign nobody in', async () => {
  const secret = 'as-a-secret'
  await fetch(`${client.origin}/page?ssoSessionId=${secret}&url=${encodeURIComponent(`/?accessToken=${secret}`)}`, {
    headers: { cookie: `account_id=7;ssoSessionId=${secret}`, authorization: secret, referer: `/?token=${secret}` },
  })
  const records = await client.control.requests('page')
  expect(records[0]?.headers.cookie).toBe('account_id=7;ssoSessionId=***')
  expect(JSON.stringify(records)).not.toContain(secret)
})

test('nothing that is sent ends the service', async () => {
  for (const origin of [client.origin, media.address]) {
    expect(await statusOf(origin, '//')).toBeGreaterThanOrEqual(400)
    for (const path of ['//', '/__proto__']) expect(await openSocket(origin + path)).toBeUndefined()
  }
  expect(await statusOf(media.address, '/control/cut')).toBeGreaterThanOrEqual(400)
  for (const address of [`${client.origin}/speech/synthesis?speed=-1`, `${media.address}/pemra`]) {
    // In turn: JSON that is no object, JSON that doesn't parse, and a text frame that isn't UTF-8.
    // Each follows a good message, so it arrives when work has already been asked for.
    for (const message of ['null', '{', Buffer.from([0xff])]) {
      const socket = (await openSocket(address))!
      socket.send('{"text":"你好"}')
      socket.send(message, { binary: false })
      await once(socket, 'close')
    }
  }
  expect(await statusOf(client.origin, '/')).toBe(200)
})
