/** Drawings tell their points by formulas, which may use those before them: `x1` is "*\/ w adj 100000". */
import { UNITS_PER_PIXEL } from '../office/fills'
import { childrenOf, type XmlNode } from '../office/xml'

/** In parts of 60,000 of a degree, as files count angles. */
const ROUND = 21_600_000
export const toRadians = (angle: number): number => (angle / ROUND) * 2 * Math.PI

/** Far more than any office writes. */
const MOST_FORMULAS = 20_000

const OPERATIONS = new Map<string, (x: number, y: number, z: number) => number>([
  ['val', (x) => x],
  ['*/', (x, y, z) => (x * y) / z],
  ['+-', (x, y, z) => x + y - z],
  ['+/', (x, y, z) => (x + y) / z],
  ['?:', (x, y, z) => (x > 0 ? y : z)],
  ['abs', (x) => Math.abs(x)],
  ['sqrt', (x) => Math.sqrt(x)],
  ['min', (x, y) => Math.min(x, y)],
  ['max', (x, y) => Math.max(x, y)],
  ['pin', (x, y, z) => (y < x ? x : y > z ? z : y)],
  ['mod', (x, y, z) => Math.hypot(x, y, z)],
  ['sin', (x, y) => x * Math.sin(toRadians(y))],
  ['cos', (x, y) => x * Math.cos(toRadians(y))],
  ['tan', (x, y) => x * Math.tan(toRadians(y))],
  ['at2', (x, y) => (Math.atan2(y, x) / 2 / Math.PI) * ROUND],
  ['cat2', (x, y, z) => x * Math.cos(Math.atan2(z, y))],
  ['sat2', (x, y, z) => x * Math.sin(Math.atan2(z, y))],
])

/** The number that a name or a number of the drawing stands for. */
export type ValueOf = (text: string | undefined) => number

/** @param lists of formulas, in their order. @param width in pixels, like the height */
export function workOut(lists: (XmlNode | undefined)[], width: number, height: number): ValueOf {
  const [w, h] = [width * UNITS_PER_PIXEL, height * UNITS_PER_PIXEL]
  const [shorter, longer] = w < h ? [w, h] : [h, w]
  const values = new Map([
    ['w', w],
    ['h', h],
    ['ss', shorter],
    ['ls', longer],
    ['l', 0],
    ['t', 0],
    ['r', w],
    ['b', h],
    ['hc', w / 2],
    ['vc', h / 2],
  ])
  const valueOf: ValueOf = (text = '') => {
    const known = values.get(text) ?? Number(text)
    if (!Number.isNaN(known)) return known
    // "wd2" is half the width, "3cd4" three quarters of a round
    const [, times, name = '', parts] = /^(\d*)(w|h|ss|ls|c)d(\d+)$/.exec(text) ?? []
    const whole = name === 'c' ? ROUND : values.get(name)!
    return parts ? (Number(times || 1) * whole) / Number(parts) : 0
  }
  const formulas = lists.flatMap((list) => childrenOf(list, 'gd')).slice(0, MOST_FORMULAS)
  for (const { attributes } of formulas) {
    const [name = '', x, y, z] = (attributes.fmla ?? '').trim().split(/\s+/)
    const value = OPERATIONS.get(name)?.(valueOf(x), valueOf(y), valueOf(z))
    // a line has no height by which one could divide
    values.set(attributes.name ?? '', value || 0)
  }
  return valueOf
}
