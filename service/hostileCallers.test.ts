/** Every site that the user visits can send requests to the service's port. */
import { once } from 'node:events'
import { get } from 'node:http'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { MediaServer } from './media/MediaServer'
import { startService, type TestClient } from './testClient'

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
    get(origin, { path, headers }, (answer) => resolve(answer.resume().statusCode)).on('error', reject)
  })

async function openSocket(address: string, headers: Headers = {}): Promise<WebSocket | undefined> {
  const socket = new WebSocket(address.replace('http', 'ws'), { headers })
  return once(socket, 'open').then(
    () => socket,
    () => undefined,
  )
}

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
  expect(policy).not.toContain('allow-same-origin')
})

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

test('nothing that is sent ends the service', async () => {
  for (const origin of [client.origin, media.address]) {
    expect(await statusOf(origin, '//')).toBeGreaterThanOrEqual(400)
    for (const path of ['//', '/__proto__']) expect(await openSocket(origin + path)).toBeUndefined()
  }
  expect(await statusOf(media.address, '/control/cut')).toBeGreaterThanOrEqual(400)
  for (const address of [`${client.origin}/speech/synthesis?speed=-1`, `${media.address}/pemra`]) {
    for (const message of ['null', '{', Buffer.from([0xff])]) {
      const socket = (await openSocket(address))!
      socket.send('{"text":"你好"}')
      socket.send(message, { binary: false })
      await once(socket, 'close')
    }
  }
  expect(await statusOf(client.origin, '/')).toBe(200)
})
