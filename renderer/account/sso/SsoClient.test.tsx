/*
 * Runs the real client and transport against a stubbed `fetch` and a captcha widget that solves
 * itself, so the tests can compare the requests sent and the answers handed to callbacks. Each
 * test gets a new client, because the transport's base address and language live in module state
 * that outlasts a test, and the constructor sets both again. A callback becomes awaitable by
 * passing a promise's resolver in its place.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { OutsideScripts } from '../../../shared/service/outsideScripts'
import { SsoClient } from './SsoClient'

vi.mock('../captcha/loadCaptcha', () => ({
  loadCaptcha: async (): Promise<OutsideScripts['initCaptcha']> => (_options, callback) => {
    const result = { geetest_challenge: 'c', geetest_validate: 'v', geetest_seccode: 's' }
    let solved = (): void => {}
    const widget = {
      // Ready is reported in a microtask, after the client's chain has registered its other
      // handlers. Called at once, `verify` would run the empty `solved` and the protected request
      // would never follow.
      onReady: (ready: () => void) => (queueMicrotask(ready), widget),
      onSuccess: (handler: () => void) => ((solved = handler), widget),
      onClose: () => widget,
      onError: () => widget,
      verify: () => solved(),
      getValidate: () => result,
      destroy: () => {},
    }
    callback(widget)
  },
}))

const fetched = vi.fn<typeof fetch>()
let client: SsoClient
beforeEach(() => {
  vi.stubGlobal('fetch', fetched)
  fetched.mockImplementation(async () => Response.json({ code: 0, data: {} }))
  client = new SsoClient({ ssoOrigin: 'http://sso.test' })
})
afterEach(() => {
  vi.unstubAllGlobals()
  fetched.mockReset()
})

/** The requests so far, without what differs each time. */
const sent = () =>
  fetched.mock.calls.map(([address, init]) => {
    // The time differs on each run, so its digits are cut. With no fields before it, `?&_=123`
    // becomes `?&_`.
    const path = (address as string).replace('http://sso.test/SSOService', '').replace(/&_=\d+$/, '&_')
    return init?.body ? `${path} ${init.body as string}` : path
  })

/**
 * The seccode `s` travels as the Base64 text `cw==`, whose padding the form encoding turns into
 * `%3D%3D`.
 */
const PROOF = 'geetest_challenge=c&geetest_validate=v&geetest_seccode=cw%3D%3D'
type Operation = (client: SsoClient, done: (answer: unknown) => void) => void

test.each<[string, 'zh' | 'en', Operation, string[]]>([
  [
    'a password reset',
    'zh',
    (sso, done) => sso.forget({ pCode: '1' }, done),
    ['/login/password/reset countryCode=86&pCode=1'],
  ],
  [
    'the same in English',
    'en',
    (sso, done) => sso.forget({ pCode: '1', repassword: 'p', email: 'a@b' }, done),
    ['/login/pd/set?code=1&pd=p&account=a%40b&countryCode=86&_'],
  ],
  [
    'a code by e-mail',
    'en',
    (sso, done) => sso.getRegisterEmailCode({ email: 'a@b' }, done),
    ['/login/gee-en-captcha?&_', `/email/send-verify-code?${PROOF}&countryCode=CN&email=a%40b&type=1&_`],
  ],
  [
    'a code for a new number',
    'zh',
    (sso, done) => sso.getRegisterMobileCode({ mobile: '1', more: 2 }, done),
    [
      '/login/gee-captcha?&_',
      '/login/phone/check countryCode=86&mobile=1&more=2',
      `/mobile/send-verify-code ${PROOF}&countryCode=86&mobile=1`,
    ],
  ],
])('%s (%s)', async (_why, language, run, requests) => {
  client.setLanguage(language)
  expect(await new Promise((done) => run(client, done))).toEqual({ code: 0, data: {} })
  expect(sent()).toEqual(requests)
})

test.each<[string, () => Response, unknown]>([
  ['a refusal', () => Response.json({ code: 7, desc: 'no' }), { code: 7, desc: 'no' }],
  ['a page in place of an answer', () => new Response('<html>'), expect.objectContaining({ code: -1 })],
  ['a broken site', () => new Response('down', { status: 502 }), 'down'],
])('%s reaches the caller', async (_why, answer, failure) => {
  fetched.mockImplementation(async () => answer())
  expect(await new Promise((done) => client.forget({}, done))).toEqual(failure)
})

test('a sign-in hands over the identity and leaves the way to the site to the caller', async () => {
  const data = { ssoSessionId: 's', account_id: '5' }
  // The captcha question gets `data: false`, which means that none is needed, so the login itself
  // is the second request.
  fetched.mockImplementation(async (address) =>
    Response.json({ code: 0, data: !/captcha/.test(address as string) && data }),
  )
  const answer = await new Promise((done) => client.login({ accountName: 'ä', accountPwd: 'p' }, done, done))
  expect(answer).toEqual({ code: 0, data })
  // `ä` is encoded twice: the client makes it `%C3%A4`, then the form encoding turns each `%` into
  // `%25`.
  expect(sent()[1]).toBe('/login/check-account accountName=%25C3%25A4&accountPwd=p&isAct=false')
})
