/*
 * Drives the login page in a browser against a faked host, service and captcha. `answers` maps a
 * request path to its handler, and tests swap entries to make the service refuse, stall or reply
 * oddly. `outcomes` scripts the captcha widgets in the order they are made, and `tell` records
 * what reaches the host, which is the proof of a sign-in. The setup before each test resets these
 * and mounts the page last.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { CaptchaWidget, OutsideScripts } from '../../../shared/service/outsideScripts'
import { fakeHost, fakeService } from '../../shell/fakeSurroundings'
import { showForTest } from '../../shell/showForTest'
import { LoginPage } from './LoginPage'

// Replaces `loadScript` alone and keeps the other utilities, so the captcha comes from the factory
// put on `window` below.
vi.mock('../../shell/utilities', async (original) => ({
  ...(await original<object>()),
  loadScript: () => Promise.resolve(),
}))

const session = { ssoSessionId: 'session', account_id: '7' }
/**
 * The last field is deliberately not ASCII: its UTF-8 bytes E7 A0 81 become `56CB` in Base64,
 * which shows that the text is encoded by bytes before it is sent.
 */
const solved = { geetest_challenge: 'c', geetest_validate: 'v', geetest_seccode: '码' }
const encoded = { ...solved, geetest_seccode: '56CB' }
const refuse = () => {
  throw new Error('refused')
}

/** What became of each widget that is made: solved, or broken before it showed. */
let outcomes: ('success' | 'error')[]
/**
 * Counts widgets made, which tells a restarted captcha from one that never began.
 */
let widgets: number
const tell = vi.fn()
const answers: Record<string, (body: Record<string, unknown>) => unknown> = {}
let leave: () => void

/**
 * Stands in for the captcha script: it hands over the widget at once and reports ready or error a
 * moment later.
 */
function createWidget(_options: unknown, callback: (widget: CaptchaWidget) => void): void {
  widgets++
  // An empty list means success, so a test lists just the failures it wants.
  const outcome = outcomes.shift() ?? 'success'
  const handlers: Record<string, () => void> = {}
  // Returns the widget so that registrations can be chained.
  const on = (event: string) => (handler: () => void) => {
    handlers[event] = handler
    return widget
  }
  const widget: CaptchaWidget = {
    onReady: on('ready'),
    onSuccess: on('success'),
    onClose: on('close'),
    onError: on('error'),
    // Solves the challenge immediately, with no user involved.
    verify: () => handlers.success?.(),
    getValidate: () => solved,
    destroy: () => {},
  }
  callback(widget)
  // Deferred so that handlers registered inside the callback are in place before one is fired.
  setTimeout(() => handlers[outcome === 'error' ? 'error' : 'ready']?.())
}

beforeEach(() => {
  outcomes = []
  widgets = 0
  ;(window as OutsideScripts).initCaptcha = createWidget
  fakeHost()
  window.pageChannel!.send = tell
  fakeService(answers)
  Object.assign(answers, {
    '/plug/validate': () => ({ gt: 'gt', challenge: 'c', success: true, new_captcha: true }),
    '/send-verify-code': vi.fn(),
    '/phone-quick-login': vi.fn(() => session),
    '/check-account': vi.fn(() => session),
  })
  // Mounted after the answers are set, so that nothing the page asks for finds an old handler.
  leave = showForTest(<LoginPage />)
})
afterEach(() => {
  // Unmounts before the record is cleared, so a message sent on the way out can't count in the
  // next test.
  leave()
  tell.mockClear()
})

/**
 * Without `exact`, 登录 would also match 账号密码登录 and 扫码登录.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })
const field = (name: string) => page.getByPlaceholder(name)
async function agree(): Promise<void> {
  await page.getByRole('checkbox').click()
  await expect.element(page.getByRole('checkbox')).toBeChecked()
}
const said = (text: string) => expect.element(page.getByText(text, { exact: true })).toBeVisible()

test('an SMS code signs in, from the keyboard, once the agreement is accepted', async () => {
  // The spaces must be gone from the request: `138 0013 8000` is sent as `13800138000`.
  await field('请输入手机号').fill('138 0013 8000')
  await userEvent.keyboard('{Enter}')
  await said('验证码已发送')
  expect(answers['/send-verify-code']).toHaveBeenCalledWith({ ...encoded, mobile: '13800138000', countryCode: '86' })
  await expect.element(page.getByRole('button', { name: '秒后重新发送' })).toBeDisabled()

  // Typed without choosing a field, so this also checks that focus moved to the code field. Five
  // digits leave the button disabled; the sixth completes the code.
  await userEvent.keyboard('12345{Enter}')
  await expect.element(button('登录')).toBeDisabled()
  await userEvent.keyboard('6{Enter}')
  await button('同意').click()
  await expect.element(page.getByRole('checkbox')).toBeChecked()
  // Agreeing ticks the box but signs nobody in, hence the second click on 登录.
  expect(answers['/phone-quick-login']).not.toHaveBeenCalled()
  await button('登录').click()
  await said('登录成功')
  // Polled because the hand-over waits 300 ms after the success message; the order of the four
  // messages matters too.
  await expect
    .poll(() => tell.mock.calls)
    .toEqual([
      ['session:signed-in', session],
      ['client:credentials-refreshed'],
      ['session:reload-pages'],
      ['history:list-changed'],
    ])
})

// The last column is what remains in the code field: a refused code is cleared, while one that met
// a lost connection is kept for another try.
test.each([
  ['a wrong code', () => (answers['/phone-quick-login'] = refuse), '验证码错误', ''],
  ['a lost connection', () => (window.fetch = () => Promise.reject(new TypeError())), '响应超时，请重试', '123456'],
])('%s is told as such', async (_why, happen, text, kept) => {
  happen()
  await agree()
  await field('请输入手机号').fill('13800138000')
  await field('请输入验证码').fill('123456')
  await button('登录').click()
  await said(text)
  await expect.element(field('请输入验证码')).toHaveValue(kept)
  expect(tell).not.toHaveBeenCalled()
})

test('an answer without an identity is no success', async () => {
  answers['/phone-quick-login'] = () => undefined
  await agree()
  await field('请输入手机号').fill('13800138000')
  await field('请输入验证码').fill('123456')
  await button('登录').click()
  await expect.element(button('登录')).toBeEnabled()
  await expect.element(page.getByText('登录成功')).not.toBeInTheDocument()
})

test('a password signs in behind a captcha', async () => {
  await button('账号密码登录').click()
  await agree()
  await field('请输入Ondrel账号').fill('a@b.test')
  await field('请输入密码').fill('12345')
  await userEvent.keyboard('{Enter}')
  await said('请输入6-20位密码')
  // Five characters break the length rule, which is checked before any captcha is made.
  expect(widgets).toBe(0)
  await field('请输入密码').fill('123456')
  await userEvent.keyboard('{Enter}')
  await said('登录成功')
  expect(answers['/check-account']).toHaveBeenCalledWith({ ...encoded, accountName: 'a@b.test', accountPwd: '123456' })
})

test('a broken captcha starts again once, then waits for a click', async () => {
  // The first click uses up both errors, one on the original widget and one on its restart. The
  // second click makes the third widget, which succeeds by default.
  outcomes = ['error', 'error']
  await field('请输入手机号').fill('13800138000')
  await button('发送验证码').click()
  await expect.poll(() => widgets).toBe(2)
  await expect.element(button('发送验证码')).toBeEnabled()
  await button('发送验证码').click()
  await said('验证码已发送')
  expect(widgets).toBe(3)
})

test('a failed challenge leaves the button ready for another try', async () => {
  answers['/plug/validate'] = refuse
  await field('请输入手机号').fill('13800138000')
  await button('发送验证码').click()
  await said('Error: refused')
  answers['/plug/validate'] = () => ({ gt: 'gt', challenge: 'c', success: true, new_captcha: true })
  await button('发送验证码').click()
  await said('验证码已发送')
})

test('a captcha that comes after its form has gone asks for nothing', async () => {
  let offer: ((challenge: object) => void) | undefined
  // Keeps the challenge pending until the test releases it, after the form has been swapped.
  answers['/plug/validate'] = () => new Promise((resolve) => (offer = resolve))
  await field('请输入手机号').fill('13800138000')
  await button('发送验证码').click()
  await expect.poll(() => offer).toBeDefined()
  await button('账号密码登录').click()
  offer?.({ gt: 'gt', challenge: 'c', success: true, new_captcha: true })
  await expect.poll(() => widgets).toBe(1)
  // Something that must not happen can't be polled for, so a late request gets 50 ms to turn up.
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(answers['/send-verify-code']).not.toHaveBeenCalled()
})

test('a code scanned with the phone signs in, an expired one can be renewed', async () => {
  // Fakes just the timeouts, so that a minute of polling passes at once.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const keys: unknown[] = []
  const poll = vi.fn(refuse)
  // `push` returns the new length, so the first code is polled as `poll-1` and the renewed one as
  // `poll-2`.
  answers['/scan/qrcode'] = ({ fd }) => ({ img: 'data:image/svg+xml,<svg/>', fd: `poll-${keys.push(fd)}` })
  answers['/scan/uids'] = poll
  await button('扫码登录').click()
  await expect.element(page.getByAltText('登录二维码')).toBeInTheDocument()

  await vi.advanceTimersByTimeAsync(60_000)
  await said('二维码已失效')
  // The count must stand still for ten more seconds: an expired code is no longer polled.
  const asked = poll.mock.calls.length
  await vi.advanceTimersByTimeAsync(10_000)
  expect(poll).toHaveBeenCalledTimes(asked)

  // Accepts the second code alone, so signing in proves that polling moved to the renewed one.
  answers['/scan/uids'] = ({ fd }) => (fd === 'poll-2' ? session : refuse())
  await button('刷新二维码').click()
  await vi.advanceTimersByTimeAsync(1_000)
  vi.useRealTimers()
  await expect.poll(() => tell.mock.calls[0]).toEqual(['session:signed-in', session])
  // The page's own key has eight characters and stays the same when the code is renewed.
  expect(keys[0]).toMatch(/^\w{8}$/)
  expect(keys[1]).toBe(keys[0])
})
