import { expect, test } from 'vitest'
import { isBrowserSupported } from './systemRequirements'

test.each([
  ['Chrome/73.0', false],
  ['Chrome/74.0', true],
  ['Chrome/120.0 Edge/79.0', false],
  ['Chrome/120.0 Edge/80.0', true],
  ['Firefox/65.0', false],
  ['Firefox/66.0', true],
  ['Chrome/120.0 OPR/59.0', false],
  ['Chrome/120.0 OPR/60.0', true],
  ['Version/12.1 Safari/605', false],
  ['Version/13.0 Safari/605', true],
  ['Safari/605', false],
  ['Trident/7.0; rv:11.0', false],
  ['SomethingElse/500', false],
  ['SomethingElse/1 Mobile', true],
])('%s: %s', (agent, expected) => expect(isBrowserSupported(`Mozilla/5.0 ${agent}`)).toBe(expected))
