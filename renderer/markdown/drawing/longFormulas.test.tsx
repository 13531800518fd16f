/*
 * Runs testLongTexts on many small formulas, on long ones and on deeply nested roots.
 */
import { fill, testLongTexts } from './longTextTests'

const formula = String.raw`x^2+\frac{a}{b}+`.repeat(200)

testLongTexts({
  'small formulas': `${fill('$x$ ')}ж`,
  'large formulas': fill(`$${formula}$ ж\n\n`),
  'roots in roots': fill(`$${String.raw`\sqrt{`.repeat(150)}x${'}'.repeat(150)}$ ж\n\n`),
})
