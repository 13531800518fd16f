/*
 * Renders `App` with one stub route and a stubbed appearance channel, pushes a dark appearance,
 * and then moves to a hash that no route matches.
 */
import { createRoot } from 'react-dom/client'
import { HashRouter } from 'react-router-dom'
import { expect, test, vi } from 'vitest'
import type { DesktopAppearance } from '../../shared/channels/appearance'
import { App } from './App'
import { startAppearance } from './theme/appearance'
import './theme/tokens.css'

// Vitest hoists this above the imports, so the factory has to import React and antd itself.
vi.mock('../routes', async () => {
  const still = { pointerEvents: 'none' } as const // the pointer may rest on it and change its colour
  const [{ createElement }, { Button }] = await Promise.all([import('react'), import('antd')])
  return { routes: [{ path: '/', element: createElement(Button, { type: 'primary', style: still }, '开始') }] }
})

test('controls on the screen follow a change of the appearance; an unknown address shows nothing', async () => {
  // Does nothing until `subscribe` hands over the real callback, which the test then calls in the
  // host's place.
  let push: (appearance: DesktopAppearance) => void = () => {}
  window.desktopAppearance = {
    initial: { preference: 'system', resolved: 'light' },
    set: vi.fn(),
    subscribe: (callback) => {
      push = callback
      return vi.fn()
    },
  }
  startAppearance()
  const page = document.body.appendChild(document.createElement('div'))
  createRoot(page).render(
    <HashRouter>
      <App />
    </HashRouter>,
  )
  await expect.poll(() => page.querySelector('button')).not.toBeNull()
  const button = page.querySelector('button')!
  const color = () => getComputedStyle(button).backgroundColor
  expect(color()).toBe('rgb(36, 36, 36)')

  push({ preference: 'system', resolved: 'dark' })
  await expect.poll(color).toBe('rgb(238, 238, 238)')
  // The same element is still in the page: the new colour reached it without a remount.
  expect(page.contains(button)).toBe(true)

  window.location.hash = '#/nowhere'
  await expect.poll(() => page.textContent).toBe('')
  // The container still stands, so only the route's content is gone.
  expect(page.querySelector('.app-container')).not.toBeNull()
})
