/*
 * Checks the router together with the real feature client; only the statistics client and the
 * global fetch are replaced. A test sets `features` to what the service answers, asks for a
 * decision and reads the context behind its handle. `features` and `identity` are read at the time
 * of the call, so a test can change them under a running router.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { StatisticsClient } from '../statistics/statisticsModule'
import type { Experiment, Feature } from './ExperimentClient'
import { ExperimentRouter } from './ExperimentRouter'

const name = 'ondrel.app.general_chat_route_830'
/**
 * The weights give the whole range from 0 to 1 to the first variation, so a subject gets index 0
 * whatever its hash.
 */
const experiment: Experiment = { key: 'routes', phase: '3', variations: ['old', 'old'], weights: [1, 0] }
const uuid = '7c9e6679-7425-40de-944b-e07fc1f90ae7'
/**
 * Its phase is '7' where the experiment says '3', so the result shows which of the two was used.
 */
const companion = {
  protocolVersion: 1,
  experimentId: 'routes',
  allocationPhaseId: '7',
  coverage: 1,
  weights: [
    { variationId: '0', weight: 1 },
    { variationId: '1', weight: 0 },
  ],
}

let features: Record<string, Feature>
let identity: ReturnType<StatisticsClient['getExperimentIdentity']>
const expose = vi.fn<StatisticsClient['trackExperimentExposure']>()

const createRouter = () =>
  new ExperimentRouter(
    { getExperimentIdentity: () => identity, trackExperimentExposure: expose } as unknown as StatisticsClient,
    {
      platform: 'windows',
      version: '1.0.0',
      configuration: { address: 'https://features.test', clientKey: 'key', hashSalt: '' },
    },
  )

beforeEach(() => {
  identity = { subjectId: 'subject', canCollect: true, generation: 1 }
  expose.mockReset().mockResolvedValue({ status: 'enqueued' })
  // The client takes globalThis.fetch when it is created, so the stub has to be in place before
  // the first decide().
  vi.stubGlobal('fetch', () => Promise.resolve(Response.json({ features })))
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test.each<[string, Feature | undefined, 'v2' | 'legacy', string | undefined]>([
  ['an unknown feature', undefined, 'v2', undefined],
  ['a value without an experiment', { defaultValue: 'old' }, 'legacy', undefined],
  ['an experiment', { rules: [{ experiment }] }, 'legacy', '3'],
  [
    'an experiment with the new protocol',
    { rules: [{ experiment: { ...experiment, variations: ['new'] } }] },
    'v2',
    '3',
  ],
  ['a UUID as phase', { rules: [{ experiment: { ...experiment, phase: uuid } }] }, 'legacy', uuid],
  ['a phase that the companion tells', { rules: [{ experiment: { ...experiment, phase: '03' } }] }, 'legacy', '7'],
  [
    'other weights than the companion',
    { rules: [{ experiment: { ...experiment, phase: '', weights: [0.9, 0.1] } }] },
    'legacy',
    undefined,
  ],
  ['a passthrough', { rules: [{ experiment: { ...experiment, passthrough: true } }] }, 'legacy', undefined],
  [
    'another audience',
    { rules: [{ audience: { platform: ['macos'] }, value: 'old' }], defaultValue: 'new' },
    'v2',
    undefined,
  ],
])('%s', async (_why, feature, route, phase) => {
  // The companion is there in every case, so an undefined phase never comes from its absence. An
  // undefined feature spreads to no key at all.
  features = { ...(feature && { [name]: feature }), [`${name}.__allocation_phase`]: { defaultValue: companion } }
  const router = createRouter()
  const decision = await router.decide('surface', 'chat')
  expect(decision.route).toBe(route)
  expect((await router.context('surface', decision.handle, false))?.allocation_phase_id).toBe(phase)
})

test('a conversation keeps its route, and its exposure is reported once', async () => {
  features = { [name]: { rules: [{ experiment }] } }
  const router = createRouter()
  const [first, second] = [await router.decide('surface', 'chat'), await router.decide('surface', 'chat')]
  expect(first.handle).not.toBe(second.handle)
  // The first report fails and is forgotten, the second call with the same handle reports again,
  // and the second handle finds that report under the same key: three contexts, two reports.
  expose.mockRejectedValueOnce(new Error('offline'))
  for (const { handle } of [first, first, second]) expect(await router.context('surface', handle, true)).toBeDefined()
  expect(expose).toHaveBeenCalledTimes(2) // the failed one and the one that counts

  expect([router.owns('surface', first.handle), router.owns('other', first.handle)]).toEqual([true, false])
  identity = { ...identity, generation: 2 }
  expect(router.owns('surface', first.handle)).toBe(false)
})

test('without a subject, and when the service is silent, the answer is "v2" in time', async () => {
  // This service never answers and rejects only when the client aborts after 1000 ms, which leaves
  // 500 ms for everything else.
  vi.stubGlobal(
    'fetch',
    (_address: string, { signal }: RequestInit) =>
      new Promise((_resolve, reject) => signal?.addEventListener('abort', () => reject(signal.reason as Error))),
  )
  const begun = performance.now()
  expect((await createRouter().decide('surface', 'chat')).route).toBe('v2')
  expect(performance.now() - begun).toBeLessThan(1500)
  // Without a subject the answer comes before a handle is made, so the route stands alone.
  identity = { canCollect: true, generation: 1 }
  expect(await createRouter().decide('surface', 'chat')).toEqual({ route: 'v2' })
})
