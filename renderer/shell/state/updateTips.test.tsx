/*
 * Checks in the real store that a reset brings back only dots last changed before the given time.
 */
import { expect, test } from 'vitest'
import { haveSeenUpdate, resetUpdateTip, useWebAppUpdateTipStore } from './updateTips'

test('a seen dot stays away until something newer comes', () => {
  const tip = () => useWebAppUpdateTipStore.getState().botCategory25
  haveSeenUpdate('botCategory25')
  expect(tip()).toMatch(/^\d{13},0$/)
  resetUpdateTip(['botCategory25'], 1_746_598_183_598)
  expect(tip()).toMatch(/,0$/)
  // `other` has no entry yet, which counts as time 0.
  resetUpdateTip(['botCategory25', 'other'], Date.now() + 1)
  expect(tip()).toBe('0,1')
  expect(useWebAppUpdateTipStore.getState().other).toBe('0,1')
})
