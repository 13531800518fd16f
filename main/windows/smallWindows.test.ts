/*
 * Checks only the `type` that `smallWindowOptions` returns, first without and then with
 * `isMovable`; undefined means that no special type is asked for.
 */
import { expect, test } from 'vitest'
import { smallWindowOptions } from './smallWindows'

test.each([
  ['tool', 'darwin', 'panel'],
  ['panel', 'darwin', undefined],
  ['tool', 'linux', 'toolbar'],
  ['panel', 'linux', 'toolbar'],
  ['tool', 'win32', undefined],
] as const)('a %s on %s is to the system a %s', (kind, system, type) =>
  expect(smallWindowOptions(kind, system).type).toBe(type),
)

test('a small window that is dragged or fills the screen is an ordinary one on Linux only', () => {
  // On macOS the flag changes nothing: a tool stays a panel.
  const types = (['linux', 'darwin'] as const).map((system) => smallWindowOptions('tool', system, true).type)
  expect(types).toEqual([undefined, 'panel'])
})
