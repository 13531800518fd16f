/*
 * Plays the deletion dialog through in a browser, with a fake host and a fake service. `Settings`
 * stands in for the owner that opens and closes it. Before each test the dialog is mounted and
 * opened, so every test starts at the warning and takes the further steps itself.
 */
import { useState } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { fakeHost, fakeService } from '../../shell/fakeSurroundings'
import { showForTest } from '../../shell/showForTest'
import { DeleteAccount } from './DeleteAccount'

/** Opens the dialog as the settings will. */
function Settings() {
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <button onClick={() => setOpen(true)}>注销账号</button>
      <DeleteAccount
        isDeleteAccountShow={isOpen}
        handleCancel={() => setOpen(false)}
        userInfo={{ account: '13800138000' }}
      />
    </>
  )
}

const submit = vi.fn<(fields: Record<string, unknown>) => void>()
const check = vi.fn()
let host: ReturnType<typeof fakeHost>
let leave: () => void
const button = (name: string) => page.getByRole('button', { name, exact: true })

beforeEach(async () => {
  vi.spyOn(console, 'error').mockImplementation(vi.fn())
  // This is the account id that the dialog reads from the host before it deletes. The same '7'
  // must come back with 'session:account-deleted'.
  host = fakeHost({ 'store:get': () => '7' })
  check.mockReturnValue({ status: 0 })
  fakeService({ '/delete/check': check, '/delete/submitDelete': submit })
  leave = showForTest(<Settings />)
  await button('注销账号').click()
})
// `submit` and `check` are shared by all tests. Without the reset, calls from one test would show
// up in the lists and counts of the next.
afterEach(() => {
  leave()
  vi.restoreAllMocks()
  vi.resetAllMocks()
})

// Only state 0 leads straight to the code. State 1, where the answer is unknown, gets the same
// extra warning as state 2.
test.each([
  [0, '请先验证身份'],
  [1, '账号注销后您的智能体API tokens在用尽后将不能继续调用，请问确认注销吗？'],
  [2, '账号注销后您的智能体API tokens在用尽后将不能继续调用，请问确认注销吗？'],
])('an account whose agent interfaces have the state %i', async (status, text) => {
  check.mockReturnValue({ status })
  await button('确认').click()
  await expect.element(page.getByText(text)).toBeVisible()
})

const code = page.getByLabelText('验证码', { exact: true })

test.each([
  ['', '请输入验证码'],
  ['12 4', '验证码格式不正确'],
])('the code "%s" is not sent', async (typed, fault) => {
  // `check` answers 0 here, so one click leads to the form. The empty code breaks the rule that
  // one is required, and '12 4' breaks the digits-only pattern because of its space.
  await button('确认').click()
  await code.fill(typed)
  await button('确认注销').click()
  await expect.element(page.getByText(fault)).toBeVisible()
  expect(submit).not.toHaveBeenCalled()
})

test('a wrong code changes nothing, the right one deletes once and ends the session', async () => {
  await button('确认').click()
  // Fails once only; the next submission succeeds with the mock's default answer.
  submit.mockImplementationOnce(() => {
    throw new Error('验证码错误')
  })
  await code.fill('11111111')
  await button('确认注销').click()
  await expect.element(page.getByText(/验证码错误/)).toBeVisible()
  await expect.element(code).toHaveValue('11111111')
  expect(host.heard('session:account-deleted')).toBeUndefined()

  await code.fill('123456')
  // The double click must add a single call: the list at the end holds one entry for the wrong
  // code and one for the right one.
  await button('确认注销').dblClick()
  await expect.element(page.getByText('注销成功')).toBeVisible()
  // The host hears of the deletion only when the toast closes after 1 s, so this has to wait.
  await expect.poll(() => host.heard('session:account-deleted'), { timeout: 5000 }).toEqual(['7'])
  expect(submit.mock.calls).toEqual([[{ verifyCode: '11111111' }], [{ verifyCode: '123456' }]])
})

// Two things must be undone by closing: the step that was reached, and the '123' that was typed.
test('each opening begins with the warning', async () => {
  await button('确认').click()
  await code.fill('123')
  await button('取消').click()
  await button('注销账号').click()
  await expect.element(page.getByText('您帐户下全部未上架内容将全部清除，请谨慎操作')).toBeVisible()
  await button('确认').click()
  await expect.element(code).toHaveValue('')
})
