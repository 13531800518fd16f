/*
 * Checks where the addresses open that a site window asks for, and how a window is fitted into a
 * small area.
 */
import { expect, test, vi } from 'vitest'
import { placeFor } from './featureWindowPolicy'
import { centreIn } from '../windows/placement'

// vi.hoisted runs before the imports, so a module that reads the environment while it loads
// already finds this value.
vi.hoisted(() => (process.env.ONDREL_ENVIRONMENT = 'production'))
vi.mock('electron', () => ({ app: { isPackaged: false, getPath: () => '/nowhere' } }))
vi.mock('../log/logger')
vi.mock('../windows/createWindow', () => ({}))

test.each([
  ['about:blank', 'window'],
  ['https://jobs.ondrel.example/form', 'window'],
  ['blob:https://jobs.ondrel.example/1', 'window'],
  ['https://cloud.ondrel.example/sign-in', 'window'],
  ['https://site.test/', 'tab'],
  ['http://localhost:3000/', 'tab'],
  ['blob:https://site.test/1', undefined],
  ['file:///etc/passwd', undefined],
  ['javascript:alert(1)', undefined],
  ['no address', undefined],
] as const)('what the site of a window asks for, %s, opens as: %s', (address, expected) =>
  expect(placeFor('job', address)).toBe(expected),
)

// Of 900 by 600, a margin of 16 on each side leaves 868 by 568, less than the wanted 980 by 700; x
// starts at 100 + 16.
test('a window keeps a margin on a small screen', () =>
  expect(
    centreIn({ x: 100, y: 0, width: 900, height: 600 }, { width: 980, height: 700 }, { width: 760, height: 520 }),
  ).toEqual({ x: 116, y: 16, width: 868, height: 568, minWidth: 760, minHeight: 520 }))
