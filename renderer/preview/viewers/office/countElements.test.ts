/*
 * Feeds small drawings to the element counter and runs it to its end without pauses. Drawings
 * whose references multiply must exceed the limit, ordinary ones must give exact counts, and long
 * runs of unfinished syntax must not slow it down too much.
 */
import { expect, test } from 'vitest'
import { countElements, MOST_ELEMENTS } from './countElements'
import { finish } from './Turn'

const count = (svg: string): number => finish(countElements(svg))
/** Each repeats the one before it ten times. */
const repeating = (refer: (id: string, index: number) => string): string =>
  Array.from({ length: 9 }, (_, index) => {
    // The innermost pattern holds one path, and eight levels of ten references around it make a
    // hundred million of it.
    const inside = index ? refer(`p${index - 1}`, index).repeat(10) : '<path d="M0 0h9"/>'
    return `<pattern id="p${index}">${inside}</pattern>`
  }).join('')
const styles = Array.from({ length: 9 }, (_, index) => `g .c${index}, .d { fill: url(#p${index - 1}) }`).join('\n')

// Repeated texts pass as well, because the counter answers them with Infinity.
test.each([
  ['by attributes', `<svg>${repeating((id) => `<rect fill="url(#${id})"/>`)}<rect fill="url(#p8)"/></svg>`],
  [
    'by the classes of a style sheet',
    `<svg><style>${styles}</style>${repeating((_id, index) => `<rect class="a c${index}"/>`)}<rect class="c8"/></svg>`,
  ],
  ...[
    ['.a级c', 'a级c'],
    ['.a\\31 c', 'a1c'],
    ['rect:not(.x.y).c', 'c'],
  ].map(([selector = '', name]): [string, string] => [
    `by the selector ${selector}`,
    `<svg><style>${styles.replaceAll('.c', selector)}</style>${repeating((_id, index) => `<rect class="${name}${index}"/>`)}</svg>`,
  ]),
  ['by escaped names', `<svg>${repeating((id) => `<rect fill="U\\72L(#\\${id})"/>`)}</svg>`],
  ['by named texts', '<!DOCTYPE svg [<!ENTITY a "<g/><g/>"><!ENTITY b "&a;&a;">]><svg>&b;</svg>'],
])('a drawing that repeats itself %s has too much', (_how, svg) => expect(count(svg)).toBeGreaterThan(MOST_ELEMENTS))

// The gradient makes six: five elements as written, and the gradient once more for the group whose
// class refers to it.
test.each([
  [
    'vocabularies by name',
    '<!DOCTYPE svg [<!ENTITY ns "http://a.test/">]><svg xmlns:x="&ns;" xmlns="&ns;"><g/></svg>',
    2,
  ],
  ['a gradient by class', '<svg><style>.a{fill:url(#g)}</style><linearGradient id="g"/><g class="a"/><g/></svg>', 6],
  ['usual signs', '<svg><text>a &amp; b</text></svg>', 2],
])('%s count as they are', (_what, svg, expected) => expect(count(svg)).toBe(expected))

test('the time grows with the length alone', () => {
  const begin = performance.now()
  // The declared entity matters: without one, the counter would skip its search for references to
  // named texts, and "&a" would test nothing there.
  for (const piece of ['&a', 'xmlns="', '<!ENTITY ', '.a{', 'url(#'])
    count(`<svg><!ENTITY a "b"><style>${piece.repeat(100_000)}</style></svg>`)
  expect(performance.now() - begin).toBeLessThan(10_000)
})
