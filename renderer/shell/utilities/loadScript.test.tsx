/*
 * Failures come first, for an address that can't be reached and one given no time, then the late
 * one is loaded again by two calls at once.
 */
import { expect, test } from 'vitest'
import { loadScript } from './loadScript'

test('a script that fails or comes too late can be asked for again', async () => {
  const address = 'data:text/javascript,window.scriptRuns=(window.scriptRuns??0)+1'
  await expect(loadScript('http://127.0.0.1:1/', 5000)).rejects.toThrow('could not be loaded')
  await expect(loadScript(address, 0)).rejects.toThrow('in time')
  // The failure took its entry and its tag away, so the first call starts afresh and the second
  // gets the same promise: one tag.
  await Promise.all([loadScript(address, 5000), loadScript(address, 5000)])
  expect(document.querySelectorAll(`script[src="${address}"]`)).toHaveLength(1)
})
