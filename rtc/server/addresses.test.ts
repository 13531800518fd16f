/*
 * Checks three steps towards the signalling socket: the address taken from a dispatcher's answer,
 * the error about an unusable server name, and the query of the socket address. The addresses are
 * compared whole, so a changed order, scheme or escaping fails here.
 */
import { inspect } from 'node:util'
import { expect, test } from 'vitest'
import { Ending } from '../Ending'
import { socketAddress } from '../signalling/socketAddress'
import { RtcServerApi } from './RtcServerApi'
import { signallingAddress } from './signallingAddress'

/**
 * One IPv6 host comes bare and the other in brackets; both must end up in exactly one pair.
 */
const metadata = { host: 'h', port: 80, sslHost: 'sh', sslPort: 443, hostV6: 'fd00::1', sslHostV6: '[fd00::2]' }

// media.test:8080 splits at its colon into two parts and stays a name, while [fd00::9]:443 gives
// four and counts as IPv6. Without metadata the scheme is wss even where ssl is false.
test.each([
  ['media.test', { metadata }, true, 'wss://sh:443'],
  ['media.test:8080', { metadata }, false, 'ws://h:80'],
  ['https://[fd00::9]:443', { metadata }, true, 'wss://[fd00::2]:443'],
  ['http://[fd00::9]:80', { metadata }, false, 'ws://[fd00::1]:80'],
  ['media.test', { host: 'x', port: 1 }, false, 'wss://x:1'],
])('the dispatcher of %s leads to its signalling server', (server, answer, ssl, address) => {
  expect(signallingAddress(server, answer, ssl)).toBe(address)
})

test.each([{}, { metadata: {} }, { metadata: { sslHost: 'sh' } }])(
  'a dispatcher that names no server is refused',
  (answer) => {
    expect(() => signallingAddress('media.test', answer, true)).toThrow('the dispatcher named no signalling server')
  },
)

test('an address that makes no sense is told without its secrets', async () => {
  const pairs = async () => ({ getQuery: { signed: 'secret' } })
  const api = new RtcServerApi({ sdkAppId: 'app', userId: 'anna', onCustomSignParam: pairs, ssl: true })
  const asking = api.getAppConfig('media .test', 'secret', new Ending())
  const error = (await asking.catch((reason: unknown) => reason)) as Error
  expect(error.message).toContain('media .test')
  // inspect also prints causes and own properties, so more than the message is searched.
  expect(inspect(error)).not.toContain('secret')
})

const user = { roomId: 'r', userId: 'a&b', appId: 'app' }

test.each([
  [{ ...user, userSig: 's+/=' }, 'roomNum=r&userId=a%26b&appKey=app&Authorization=s%2B%2F%3D'],
  [
    { ...user, privateKey: 'k', extendInfo: { location: 'gz' } },
    'roomNum=r&userId=a%26b&appKey=app&privateKey=k&location=gz&Authorization=',
  ],
  [
    { ...user, userSig: 's', onCustomSignParam: async () => ({ getHeader: { h: '1' }, getQuery: { q: '2' } }) },
    'roomNum=r&userId=a%26b&appKey=app&h=1&q=2',
  ],
])('the socket address carries who asks and their signature', async (options, query) => {
  expect(await socketAddress('ws://server', options)).toBe(`ws://server/pemra?${query}`)
})
