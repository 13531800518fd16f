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
