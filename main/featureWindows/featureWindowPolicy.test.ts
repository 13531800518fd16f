import { expect, test, vi } from 'vitest'
import { isAllowedAddress } from './featureWindowPolicy'
import { centreIn } from '../windows/placement'

vi.mock('electron', () => ({ app: { isPackaged: false, getPath: () => '/nowhere' } }))

const site = 'https://research.test'
test.each([
  ['settings', 'https://site.test/', true],
  ['settings', 'about:blank', false],
  ['settings', `blob:${site}/1`, false],
  ['research', 'about:blank', true],
  ['research', `blob:${site}/1`, true],
  ['job', 'blob:https://site.test/1', false],
  ['job', 'file:///etc/passwd', false],
  ['job', 'javascript:alert(1)', false],
  ['job', 'no address', false],
] as const)('%s may open %s: %s', (kind, address, expected) =>
  expect(isAllowedAddress(kind, address, site)).toBe(expected),
)

test('a window keeps a margin on a small screen', () =>
  expect(
    centreIn({ x: 100, y: 0, width: 900, height: 600 }, { width: 980, height: 700 }, { width: 760, height: 520 }),
  ).toEqual({ x: 116, y: 16, width: 868, height: 568, minWidth: 760, minHeight: 520 }))
