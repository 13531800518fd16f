/*
 * Checks that a font gets substitutes before the next name only where its kind differs from the
 * last one's.
 */
import { expect, test } from 'vitest'
import { fontStack } from './fonts'

test.each([
  [['Calibri', '宋体'], '"Calibri","Arial","Liberation Sans","DejaVu Sans","宋体",serif'],
  [['Times New Roman', '宋体'], '"Times New Roman","宋体",serif'],
  [['Calibri', undefined], '"Calibri",sans-serif'],
])('letters in %s stay of their kind where the fonts are missing', (names, stack) =>
  expect(fontStack(names)).toBe(stack),
)
