/*
 * Runs `systemName` over desktop and mobile agent texts and compares the whole result. The second
 * column is the platform version that arrives apart from the agent text.
 */
import { expect, test } from 'vitest'
import { systemName } from './userAgent'

// The same Windows text comes three times: 15.0.0 reaches the limit of 13 and gives Windows11,
// while 10.0.0 or no version stays at Windows10.
test.each([
  ['Mozilla/5.0 (Windows NT 10.0; Win64; x64) Chrome/140.0', '15.0.0', 'Windows11'],
  ['Mozilla/5.0 (Windows NT 10.0; Win64; x64) Chrome/140.0', '10.0.0', 'Windows10'],
  ['Mozilla/5.0 (Windows NT 10.0; Win64; x64) Chrome/140.0', undefined, 'Windows10'],
  ['Mozilla/5.0 (Windows NT 6.1) Chrome/99.0', undefined, 'Windows7'],
  ['Mozilla/5.0 (X11; Linux x86_64) Chrome/140.0', undefined, 'Linux-'],
  ['Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) Chrome/140.0', undefined, 'Mac OS X10_15_7'],
  ['Mozilla/5.0 (Linux; Android 14; Pixel) Chrome/140.0 Mobile', undefined, 'Android14'],
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 17_4 like Mac OS X) Version/17.4', undefined, 'iOS17.4.0'],
])('%s %s', (agent, platformVersion, name) => expect(systemName(agent, platformVersion)).toBe(name))
