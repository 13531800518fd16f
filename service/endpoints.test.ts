/*
 * Calls the endpoints declared under shared/service one by one on a started service and gathers
 * those that answer with the refusal for unknown addresses or with code 500. Failures are compared
 * at the end, so one run names them all.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Endpoint } from '../shared/service/endpoint'
import type { ApiEnvelope } from '../shared/service/envelope'
import { startService, type TestClient } from './testClient'

const declarations = import.meta.glob<Record<string, unknown>>('../shared/service/*.ts', { eager: true })
const NO_ENDPOINT = '没有这个接口'

let client: TestClient
beforeAll(async () => void (client = await startService()))
afterAll(() => client.stop())

const isEndpoint = (value: unknown): value is Endpoint =>
  typeof value === 'object' && value !== null && 'method' in value && 'path' in value

test('every declared endpoint has somebody who answers, and none of them breaks on an empty call', async () => {
  const endpoints = Object.entries(declarations)
    .flatMap(([, exports]) =>
      Object.values(exports).flatMap((group) => (isEndpoint(group) ? [group] : Object.values(group ?? {}))),
    )
    .filter(isEndpoint)
  // Were the glob to match nothing, the loop would run zero times and the test would pass; this
  // lower bound prevents that.
  expect(endpoints.length).toBeGreaterThan(100)

  const failed: string[] = []
  for (const { method, path } of endpoints) {
    // Parameters need some value: `a/:id/b` is called as `a/1/b`.
    const address = path.replaceAll(/:\w+/g, '1')
    const response = await client.send(address, undefined, method)
    const isEnvelope = response.headers.get('content-type')?.includes('json')
    const { code, desc } = isEnvelope ? ((await response.json()) as ApiEnvelope) : { code: 0, desc: '' }
    if (desc === NO_ENDPOINT || code === 500) failed.push(`${method} ${path}: ${desc}`)
    await response.body?.cancel().catch(() => {})
  }
  expect(failed).toEqual([])
})
