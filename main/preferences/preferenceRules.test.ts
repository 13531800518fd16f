/*
 * Runs the preference rules as plain functions, one table per rule: which values are valid, how a
 * stored record becomes a full set, which blocking follows from task, lock and preferences, and
 * whether a link opens in a tab. Expected records are spread over the shared defaults, so a row
 * names only what differs from them.
 */
import { expect, test } from 'vitest'
import { DEFAULT_DESKTOP_PREFERENCES as defaults } from '../../shared/channels/preferences'
import { chooseBlocking, chooseLinkTarget, isValidDesktopPreference, readDesktopPreferences } from './preferenceRules'

// '2' is refused because nothing is converted. 'toString' exists on every plain object, so that
// row fails if the key is looked up beyond the table's own properties.
test.each([
  ['fontSizeLevel', 6, true],
  ['fontSizeLevel', 0, false],
  ['fontSizeLevel', 7, false],
  ['fontSizeLevel', 2.5, false],
  ['fontSizeLevel', '2', false],
  ['keepAwake', 'true', false],
  ['proxyMode', 'direct', true],
  ['toString', 'direct', false],
])('%s %s is valid: %s', (key, value, valid) => expect(isValidDesktopPreference(key, value)).toBe(valid))

// 1.2 is at index 3 of the old scales, which gives level 4. Scale 3 is not found: -1 + 1 is 0, no
// valid level, so the default stays.
test.each([
  ['nothing stored', undefined, defaults],
  ['an older scale', { contentScale: 1.2 }, { ...defaults, fontSizeLevel: 4 }],
  ['both, the level counts', { contentScale: 1.2, fontSizeLevel: 1 }, { ...defaults, fontSizeLevel: 1 }],
  ['an unknown scale', { contentScale: 3, linkOpenMode: 'internal' }, { ...defaults, linkOpenMode: 'internal' }],
  [
    'an invalid value and a foreign key',
    { keepAwake: 1, runWhileLocked: true, x: 1 },
    { ...defaults, runWhileLocked: true },
  ],
])('reads %s', (_why, stored, expected) => expect(readDesktopPreferences(stored)).toEqual(expected))

/**
 * The rows count on both flags being off in the defaults: each then shows that one flag has no
 * effect in the other lock state.
 */
const awake = { ...defaults, keepAwake: true }
test.each([
  ['no task', false, false, awake, undefined],
  ['unlocked', true, false, awake, 'prevent-display-sleep'],
  ['locked, only the display matters', true, true, awake, undefined],
  ['locked, must run', true, true, { ...awake, runWhileLocked: true }, 'prevent-app-suspension'],
  ['unlocked, only locked matters', true, false, { ...defaults, runWhileLocked: true }, undefined],
])('%s', (_why, runs, locked, preferences, expected) =>
  expect(chooseBlocking(runs, locked, preferences)).toBe(expected),
)

// The third address only begins with the service host, so hosts must be compared whole. False
// means outside the tabs; undefined means that no target came back at all.
test.each([
  ['https://www.site.test/a', 'smart', true],
  ['https://other.test/', 'smart', false],
  ['https://www.site.test.evil.test/', 'smart', false],
  ['https://other.test/', 'internal', true],
  ['https://www.site.test/a', 'external', false],
  ['https://user@www.site.test/', 'internal', undefined],
  ['javascript:alert(1)', 'internal', undefined],
  ['ftp://www.site.test/', 'external', undefined],
  ['no address', 'external', undefined],
] as const)('%s with "%s" opens in a tab: %s', (link, mode, inTab) =>
  expect(chooseLinkTarget(link, mode, ['www.site.test'])?.inTab).toBe(inTab),
)
