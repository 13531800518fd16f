/*
 * Checks in a real browser whom `NewHome` lets through to the route inside it and what the others
 * see. The page asks the service as soon as it is mounted, so each test prepares its answers
 * before it calls `open`. That function leaves the unmounting to `leave`, which runs after each
 * test.
 */
import { getDefaultStore } from 'jotai'
import { StrictMode } from 'react'
import { MemoryRouter, Route, Routes } from 'react-router-dom'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type Locator, page } from 'vitest/browser'
import { isEbgPageAtom } from '../shell/state/account'
import { fakeHost, fakeService } from '../shell/fakeSurroundings'
import { showForTest } from '../shell/showForTest'
import { NewHome } from './NewHome'

let leave: () => void

beforeEach(() => void fakeHost())
afterEach(() => leave())

// strict mode asks twice, and the second request cancels the first
const open = (): void => {
  leave = showForTest(
    <StrictMode>
      <MemoryRouter>
        <Routes>
          <Route element={<NewHome />}>
            <Route path="/" element="工作台" />
          </Route>
        </Routes>
      </MemoryRouter>
    </StrictMode>,
  )
}

test.each([
  [2, '工作台'],
  [4, '工作台'],
  [0, '欢迎使用BranticOndrel'],
  [1, '欢迎使用BranticOndrel'],
])('status %i leads to "%s"', async (status, text) => {
  // The service gives `spe` as text, and the page compares it as a number: '13' becomes 13 and
  // sets the atom to true, for signed-out users as well.
  fakeService({ '/checkUserV2': () => ({ status, spe: '13' }) })
  open()
  await expect.element(page.getByText(text)).toBeVisible()
  expect(getDefaultStore().get(isEbgPageAtom)).toBe(true)
})

test.each([
  ['the user asks again', (again: Locator) => again.click()],
  ['some time has passed', () => {}],
])('a service that could not be reached lets the user in once %s', { timeout: 20_000 }, async (_when, act) => {
  // `fetch` rejects with a TypeError when the network fails.
  window.fetch = () => Promise.reject(new TypeError())
  open()
  const again = page.getByRole('button', { name: '重试' })
  await expect.element(again).toBeVisible()
  // The service comes back only after the notice is visible, so the first attempt has surely
  // failed. Where `act` does nothing, the page's own retry after 5 s must succeed, hence the
  // longer waits.
  fakeService({ '/checkUserV2': () => ({ status: 2 }) })
  await act(again)
  await expect.element(page.getByText('工作台'), { timeout: 10_000 }).toBeVisible()
})

test('a deleted account can be reopened', async () => {
  const recover = vi.fn()
  fakeService({ '/delete/recover': recover })
  const answer = window.fetch
  // Only GET requests report the deleted account. The request that reopens it uses another method
  // and reaches the fake service.
  window.fetch = async (address, init) =>
    init?.method === 'GET' ? Response.json({ code: 99900 }) : answer(address, init)
  open()
  await page.getByRole('button', { name: '立即开通' }).click()
  await expect.element(page.getByText('重新开通成功')).toBeVisible()
  expect(recover).toHaveBeenCalledOnce()
})
