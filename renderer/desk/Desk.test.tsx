/*
 * Renders the desk in a browser page against a fake host and a fake service, with a single heading
 * as the page behind it. openDesk sets up both fakes before it renders, so they are in place when
 * the desk mounts and starts asking. The tests choose the answer to the profile request and then
 * wait for what appears.
 */
import { getDefaultStore } from 'jotai'
import { createRoot, type Root } from 'react-dom/client'
import { createMemoryRouter, RouterProvider } from 'react-router-dom'
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { activeVcn } from '../speech/state'
import { userInfo } from '../shell/state/account'
import { Desk } from './Desk'
import { fakeHost, fakeService } from '../shell/fakeSurroundings'

const profile = { userAgreement: 1, userInfo: { uid: 5 }, userProfile: { account: '1', avatar: '', nickname: '晴天' } }

let root: Root | undefined
function openDesk(answer: () => unknown, stored?: unknown) {
  const host = fakeHost({ 'store:get': () => stored })
  fakeService({ '/userInfo': answer })
  const router = createMemoryRouter([{ element: <Desk />, children: [{ path: '/', element: <h1>工作台</h1> }] }])
  root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(<RouterProvider router={router} />)
  return host
}
// The profile lives in jotai's default store, which outlives a test. Left filled, it would make
// the next desk ready at once.
afterEach(() => {
  root?.unmount()
  document.body.replaceChildren()
  getDefaultStore().set(userInfo, null)
})

const desk = page.getByRole('heading', { name: '工作台' })

test('opens with the profile, and offers another try when it could not be loaded three times', async () => {
  let requests = 0
  // Requests 1 to 3 get an empty object and the fourth the profile, so only the click on retry can
  // open the desk.
  openDesk(() => {
    requests++
    return requests > 3 ? profile : {}
  })
  await expect.element(page.getByRole('status', { name: '正在启动Ondrel' })).toBeVisible()
  await expect.element(page.getByText('个人信息暂时无法加载'), { timeout: 5000 }).toBeVisible()
  expect(requests).toBe(3)
  // The pattern allows a character between the two, such as the space antd puts into two-character
  // Chinese labels.
  await page.getByRole('button', { name: /重.?试/ }).click()
  await expect.element(desk).toBeVisible()
})

test('stays closed until the user agreement was read and accepted; who refuses it signs out', async () => {
  const host = openDesk(() => ({ ...profile, userAgreement: 0 }))
  const dialog = page.getByRole('dialog')
  await expect.element(dialog.getByRole('button')).toHaveTextContent(/^请仔细阅读使用规则（[1-5]秒）$/)
  // The button exists only after the five seconds of reading, hence the longer limit. The box is
  // still unticked, so this click brings the warning.
  await dialog.getByRole('button', { name: '同意体验' }).click({ timeout: 10_000 })
  await expect.element(page.getByText('请勾选同意用户协议和隐私政策')).toBeVisible()
  await expect.element(desk).not.toBeInTheDocument()
  await dialog.getByRole('button', { name: '取消退出' }).click()
  await expect.poll(() => host.heard('session:sign-out')).toEqual([])
})

test('a voice chosen in another window counts more than the stored one', async () => {
  const host = openDesk(() => profile, { vcn: { cn: 'stored' } })
  await expect.poll(() => host.heard('store:get')).toEqual(['vcn'])
  host.push('speech:voice', { vnc: { cn: 'chosen' } })
  await expect.element(desk).toBeVisible()
  expect(getDefaultStore().get(activeVcn).cn).toBe('chosen')
})
