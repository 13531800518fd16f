import { App, ConfigProvider } from 'antd'
import { getDefaultStore } from 'jotai'
import { StrictMode } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { MemoryRouter, Route, Routes } from 'react-router-dom'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { isEbgPageAtom } from '../shell/atoms/account'
import { fakeHost, fakeService } from '../shell/fakeSurroundings'
import { PopupHolder } from '../shell/popups'
import { buttonConfig } from '../shell/theme/buttonConfig'
import '../shell/theme/page.css'
import '../shell/theme/tokens.css'
import { NewHome } from './NewHome'

let root: Root

beforeEach(() => {
  fakeHost()
  root = createRoot(document.body.appendChild(document.createElement('div')))
})
afterEach(() => {
  root.unmount()
  document.body.replaceChildren()
})

// strict mode asks twice, and the second request cancels the first
const open = () =>
  root.render(
    <StrictMode>
      <ConfigProvider button={buttonConfig}>
        <App component={false}>
          <PopupHolder />
          <MemoryRouter>
            <Routes>
              <Route element={<NewHome />}>
                <Route path="/" element="工作台" />
              </Route>
            </Routes>
          </MemoryRouter>
        </App>
      </ConfigProvider>
    </StrictMode>,
  )

test.each([
  [2, '工作台'],
  [4, '工作台'],
  [0, '欢迎使用BranticOndrel'],
  [1, '欢迎使用BranticOndrel'],
])('status %i leads to "%s"', async (status, text) => {
  fakeService({ '/checkUserV2': () => ({ status, spe: '13' }) })
  open()
  await expect.element(page.getByText(text)).toBeVisible()
  expect(getDefaultStore().get(isEbgPageAtom)).toBe(true)
})

test('without a connection the user may ask again', async () => {
  window.fetch = () => Promise.reject(new TypeError())
  open()
  const again = page.getByRole('button', { name: '重试' })
  await expect.element(again).toBeVisible()
  fakeService({ '/checkUserV2': () => ({ status: 2 }) })
  await again.click()
  await expect.element(page.getByText('工作台')).toBeVisible()
})

test('a deleted account can be reopened', async () => {
  const recover = vi.fn()
  fakeService({ '/delete/recover': recover })
  const answer = window.fetch
  window.fetch = async (address, init) =>
    init?.method === 'GET' ? Response.json({ code: 99900 }) : answer(address, init)
  open()
  await page.getByRole('button', { name: '立即开通' }).click()
  await expect.element(page.getByText('重新开通成功')).toBeVisible()
  expect(recover).toHaveBeenCalledOnce()
})
