/*
 * Pins down the SVG paths that readGeometry makes out of shape elements, in a place of 100 by 50
 * pixels. Small helpers write the XML of shapes with a name and of those drawn by hand, and the
 * table compares the paths letter by letter. The last two tests look at shades and lines, and at
 * the room that hand-drawn shapes use up between calls.
 */
import { expect, test } from 'vitest'
import { readXml } from '../office/xml'
import { readGeometry, type Room } from './outlines'

const place = { width: 100, height: 50, isFlippedAcross: false, isFlippedDown: false }
/**
 * Without a room each call gets a fresh one, so only tests that hand one over see it shrink.
 */
const read = (form: string, room?: Room) => readGeometry(readXml(`<spPr>${form}</spPr>`), place, room)
const drawn = (path: string, formulas = '') =>
  `<custGeom><gdLst>${formulas}</gdLst><pathLst>${path}</pathLst></custGeom>`
const formula = (name: string, value: string) => `<gd name="${name}" fmla="${value}"/>`
/**
 * Coordinates may be names of formulas as well as numbers.
 */
const to = (step: string, ...points: [x: number | string, y: number | string][]) =>
  `<${step}>${points.map(([x, y]) => `<pt x="${x}" y="${y}"/>`).join('')}</${step}>`

// "constructor" is a name that plain objects inherit, so a lookup in one instead of a Map would
// find something and fail here.
test.each<[string, string, string[]]>([
  [
    'the definitions lack the arrow upwards',
    '<prstGeom prst="upArrow"/>',
    ['M0 25L50 0L100 25L75 25L75 50L25 50L25 25Z'],
  ],
  [
    'settings of the file go before the usual ones',
    `<prstGeom prst="triangle"><avLst>${formula('adj', 'val 25000')}</avLst></prstGeom>`,
    ['M0 50L25 0L100 50Z'],
  ],
  ['a name that nobody knows is a box', '<prstGeom prst="constructor"/>', ['M0 0L100 0L100 50L0 50Z']],
  [
    'a path has its own measures, and the angles of arcs are those in them',
    drawn(`<path w="50" h="50">${to('moveTo', [25, 50])}<arcTo wR="25" hR="50" stAng="cd4" swAng="2700000"/></path>`),
    // from below 45° on, as one sees it on the ellipse that is drawn to a circle here
    ['M50 50A50 50 0 0 1 23.71 42.53A50 50 0 0 1 5.28 22.36'],
  ],
  [
    'points are told by formulas that use others',
    drawn(
      `<path>${to('moveTo', ['x', 't']) + to('lnTo', ['x2', 'vc'])}</path>`,
      formula('x', '*/ w 1 4') + formula('x2', '+- x wd2 0'),
    ),
    ['M25 0L75 25'],
  ],
  [
    'a formula without a result is nothing',
    drawn(
      `<path>${to('moveTo', ['x', 'y']) + to('lnTo', ['z', 'constructor'])}</path>`,
      formula('x', '*/ w 1 0') + formula('y', 'sqrt -1') + formula('z', 'constructor w'),
    ),
    ['M0 0L0 0'],
  ],
])('%s', (_why, form, paths) => {
  expect(read(form).outline.map(({ path }) => path)).toEqual(paths)
})

test('a shape has lighter and darker parts, and lines of their own', () => {
  // The part without a fill comes last because outlines are sorted that way, whatever the order in
  // the definition.
  expect(read('<prstGeom prst="can"/>').outline).toMatchObject([
    { shade: 0, hasLine: false },
    { shade: 0.4, hasLine: false },
    { shade: undefined, hasLine: true },
  ])
})

test('however much is drawn by hand, the page draws only so many lines, and shapes with a name all the same', () => {
  const room = { lines: 1000 }
  const path = `<path>${to('moveTo', [0, 0])}${to('lnTo', [9525, 9525]).repeat(299)}</path>`
  const drawing = drawn(path.repeat(10) + '<path/>'.repeat(100))
  const lines = read(drawing, room).outline.map((part) => part.path.split('L').length - 1)
  // A path costs its 300 steps and 20 more, so three leave 1000 - 960 = 40: the fourth keeps its
  // moveTo and 39 lines, and the rest are dropped.
  expect(lines).toEqual([299, 299, 299, 39])
  // The room is the same object, now at -20, so not even the first path is drawn.
  expect(read(drawing, room).outline).toEqual([])
  expect(read('<prstGeom prst="diamond"/>', room).outline).toHaveLength(1)
})
