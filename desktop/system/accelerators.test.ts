/*
 * Checks that accelerators fit a key's place and exactly the modifiers held: an extra Shift is
 * refused, and `num1` means the keypad, not `Digit1`.
 */
import { expect, test } from 'vitest'
import { fitsAccelerator } from './accelerators'

const [ALT, CONTROL, SHIFT] = [1, 2, 8]

test.each([
  ['Alt+V', 'KeyV', ALT, true],
  ['Option+V', 'KeyV', ALT, true],
  ['Alt+V', 'KeyV', ALT | SHIFT, false],
  ['Alt+V', 'KeyV', 0, false],
  ['CommandOrControl+Shift+1', 'Digit1', CONTROL | SHIFT, true],
  ['Ctrl+Up', 'ArrowUp', CONTROL, true],
  ['Alt+num1', 'Digit1', ALT, false],
  ['F2', 'F2', 0, true],
])('%s and the key %s with %i: %s', (accelerator, code, modifiers, expected) =>
  expect(fitsAccelerator(accelerator, { code, modifiers })).toBe(expected),
)
