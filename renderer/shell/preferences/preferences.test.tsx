import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DEFAULT_DESKTOP_PREFERENCES, type DesktopPreferences } from '../../../shared/channels/preferences'
import '../theme/tokens.css'
import { mountDesktopPreferences } from './mount'

const invoke = vi.fn<(name: string, ...values: unknown[]) => Promise<unknown>>()
let push: (preferences: DesktopPreferences) => void
let answer: (preferences: DesktopPreferences) => void
let dispose: () => void
const atLevel = (fontSizeLevel: number) => ({ ...DEFAULT_DESKTOP_PREFERENCES, fontSizeLevel })

beforeEach(() => {
  invoke.mockImplementation((name) =>
    name === 'preferences:get' ? new Promise((resolve) => (answer = resolve)) : Promise.resolve(),
  )
  window.pageChannel = {
    send: vi.fn(),
    invoke,
    receive: (_name, callback) => {
      push = (preferences) => callback(undefined, preferences)
      return vi.fn()
    },
    removeListener: vi.fn(),
    getStoreValue: vi.fn(),
  }
  dispose = mountDesktopPreferences()
})
afterEach(() => {
  dispose()
  invoke.mockClear()
  document.body.innerHTML = ''
  delete window.pageChannel
})

const overrides = () => document.getElementById('desktop-font-size-overrides')
const sizeOf = (selector: string) => getComputedStyle(document.querySelector(selector)!).fontSize

test('the font-size level reaches every size in pixels, in conversations beyond the limit of the page', async () => {
  document.body.innerHTML = `
    <style>
      .label { font-size: 14px } .tiny { font-size: 7px } .relative { font-size: 1.5em }
      @media (min-width: 1px) { .wide { font-size: 12.5px } }
      .outer { .inner { font-size: 20px } }
    </style>
    <p class="label">a</p> <p class="tiny">a</p> <div style="font-size: 10px"><p class="relative">a</p></div>
    <p class="wide">a</p> <div class="outer"><p class="inner">a</p></div>
    <div data-conversation-typography><p class="label conversation">a</p></div>`
  push(atLevel(6))
  expect(['.label', '.tiny', '.relative', '.wide', '.inner', '.conversation'].map(sizeOf)).toEqual(
    ['16px', '7px', '15px', '14.5px', '22px', '18px'], //
  )

  const late = document.createElement('style')
  late.textContent = '.tiny { font-size: 10px }'
  document.head.append(late)
  await expect.poll(() => sizeOf('.tiny')).toBe('12px')
  late.remove()

  push(atLevel(2))
  expect(overrides()).toBeNull()
  expect(sizeOf('.label')).toBe('14px')
})

test('an answer that comes after a push is older and ignored', async () => {
  push(atLevel(4))
  answer(atLevel(2))
  await Promise.resolve()
  expect(overrides()).not.toBeNull()
})

test.each([
  ['a web link in an answer', 'markdown-body', '<a href="https://site.test/x">', { ctrlKey: true }, true],
  ['the middle button', 'markdown-body', '<a href="https://site.test/x">', { button: 1 }, false],
  ['a mail link', 'markdown-body', '<a href="mailto:a@site.test">', {}, false],
  ['a download', 'markdown-body', '<a download href="https://site.test/x">', {}, false],
  ['a link elsewhere', 'menu', '<a href="https://site.test/x">', {}, false],
])('the host opens %s: %#', (_what, className, link, click, expected) => {
  document.body.innerHTML = `<div class="${className}">${link}<b>text</b></a></div>`
  const stay = (event: Event) => event.preventDefault()
  window.addEventListener('click', stay)
  document.querySelector('b')!.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, ...click }))
  window.removeEventListener('click', stay)
  const asked = invoke.mock.calls.filter(([name]) => name === 'tab:open-conversation-link')
  expect(asked).toEqual(expected ? [['tab:open-conversation-link', 'https://site.test/x']] : [])
})
