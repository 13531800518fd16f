import { expect, test } from 'vitest'
import { grantAccess, isPresignedAddress, isServiceRequest } from './requestRules'

const hosts = ['www.site.test', '127.0.0.1:81']

test.each([
  ['the host', 'https://www.site.test/a', true],
  ['a subdomain', 'https://files.www.site.test/a', true],
  ['a socket', 'wss://www.site.test/a', true],
  ['the host in the clear', 'http://www.site.test/a', false],
  ['a socket in the clear', 'ws://www.site.test/a', false],
  ['this machine in the clear', 'http://127.0.0.1:81/a', true],
  ['another program of this machine', 'http://127.0.0.1:82/a', false],
  ['a host that only ends so', 'https://evilwww.site.test/a', false],
])('identity for %s', (_why, address, expected) =>
  expect(isServiceRequest(address, { hosts, allowPlain: false })).toBe(expected),
)

test.each([
  ['https://files.test/a?x-oss-SIGNATURE=1', true],
  ['https://files.test/a?X-Amz-Date=1', true],
  ['https://files.test/signature?a=credential', false],
])('%s brings its own right: %s', (address, expected) => expect(isPresignedAddress(address)).toBe(expected))

test('a grant replaces what the service allows and keeps the rest', () => {
  const headers = { 'access-control-allow-ORIGIN': ['*'], vary: ['Accept'], 'content-type': ['text/plain'] }
  expect(grantAccess(headers, { origin: 'null', headers: 'X-A' })).toEqual({
    'content-type': ['text/plain'],
    'Access-Control-Allow-Origin': ['null'],
    'Access-Control-Allow-Credentials': ['true'],
    'Access-Control-Allow-Methods': ['GET, POST, PUT, DELETE, OPTIONS'],
    'Access-Control-Allow-Headers': ['X-A'],
    Vary: ['Accept, Origin'],
  })
})
