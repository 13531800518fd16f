/*
 * Checks who may finish a plugin's consent. Each row puts a kept state into local storage, or
 * none, and calls returnFromConsent twice with the same code: the first call may return the
 * conversation, the second must find nothing.
 */
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeHost, fakeService } from '../shell/fakeSurroundings'
import { endShow, showForTest } from '../shell/showForTest'
import { userInfo } from '../shell/state/account'
import { returnFromConsent } from './returnFromConsent'

const finish = vi.fn()
/**
 * The row that passes; the others change one value of it. An `askedAt` of undefined is dropped by
 * JSON.stringify, is then read as 0 and so counts as long past, just as 601 seconds exceed the
 * limit of 600.
 */
const state = { infoId: 17, dialogId: 5, botId: 7, selectedPluginIds: ['p'], uid: 'me', askedAt: Date.now() }

beforeEach(() => {
  vi.clearAllMocks()
  fakeHost()
  fakeService({ '/callback/17': finish })
  showForTest(null)
  getDefaultStore().set(userInfo, { uid: 'me' } as never)
})
afterEach(endShow)

test.each([
  ['who was sent there returns to the conversation, once', state, 'granted', 5],
  ['also when the maker refuses', state, 'refused', 5],
  ['another account finishes nothing', { ...state, uid: 'other' }, 'granted', undefined],
  ['nor who comes after ten minutes', { ...state, askedAt: Date.now() - 601_000 }, 'granted', undefined],
  ['nor who was sent by an earlier version', { ...state, askedAt: undefined }, 'granted', undefined],
  ['nor who was never sent there', null, 'granted', undefined],
])('%s', async (_who, kept, code, chatId) => {
  // Set anew for each row, since clearAllMocks leaves an implementation in place.
  finish.mockImplementation(() => {
    if (code === 'refused') throw new Error('no')
  })
  if (kept) localStorage.setItem('deskPluginInfo', JSON.stringify(kept))
  expect((await returnFromConsent(code))?.dialogId).toBe(chatId)
  expect(await returnFromConsent(code)).toBeUndefined()
  // Counted after both calls, so 1 also proves that the second did not reach the service.
  expect(finish).toHaveBeenCalledTimes(chatId ? 1 : 0)
})
