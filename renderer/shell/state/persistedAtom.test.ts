import { createStore } from 'jotai'
import { RESET } from 'jotai/utils'
import { beforeEach, expect, test, vi } from 'vitest'

const setItem = vi.fn()
let entry = ''
const stored = (): unknown => JSON.parse(entry)

/** As a page that loads with this entry. */
async function load(text: string) {
  vi.resetModules()
  entry = text
  return import('./persistedAtom')
}

beforeEach(() => {
  setItem.mockImplementation((_key: string, text: string) => void (entry = text))
  vi.stubGlobal('localStorage', { getItem: (key: string) => (key === 'recoil-persist' ? entry : null), setItem })
  vi.spyOn(console, 'warn').mockImplementation(vi.fn())
})

test('a change keeps the fields of others, also those written after the page loaded', async () => {
  const { persistedAtom } = await load('{"search":false,"locale":"en"}')
  const store = createStore()
  const search = persistedAtom('search', true)
  expect(store.get(search)).toBe(false)

  entry = '{"search":false,"locale":"en","voice":{"speed":60}}'
  store.set(search, (old) => !old)
  expect(stored()).toEqual({ search: true, locale: 'en', voice: { speed: 60 } })

  store.set(search, RESET)
  expect(store.get(search)).toBe(true)
  expect(stored()).toEqual({ locale: 'en', voice: { speed: 60 } })
})

test.each(['{"search"', '[1]', 'null'])('the damaged entry %s counts as empty', async (text) => {
  const { persistedAtom } = await load(text)
  const store = createStore()
  const search = persistedAtom('search', true)
  expect(store.get(search)).toBe(true)
  store.set(search, false)
  expect(stored()).toEqual({ search: false })
})

test('a value that can not be stored still counts on the page', async () => {
  const { persistedAtom } = await load('{}')
  const store = createStore()
  const search = persistedAtom('search', true)
  setItem.mockImplementation(() => {
    throw new Error('full')
  })
  store.set(search, false)
  expect(store.get(search)).toBe(false)
})
