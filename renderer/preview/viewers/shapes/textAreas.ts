import type { XmlNode } from '../office/xml'
import { type Measures, presetOf } from './outlines'

/** Free space between a shape's edges and its words, in pixels. */
export type Insets = [top: number, right: number, bottom: number, left: number]

const around = (x: number, y: number): Insets => [y, x, y, x]
/** Where a circle's largest square begins. */
const ROUND = (1 - Math.SQRT1_2) / 2
const inEllipse = ({ w, h }: Measures): Insets => around(w * ROUND, h * ROUND)
const inCloud = ({ w, h }: Measures): Insets => [h * 0.08, w * 0.21, h * 0.2, w * 0.07]

/** The slanted sides leave less room the further they reach. */
function inHexagon({ w, h, s, set }: Measures): Insets {
  const depth = (set(0, 0.25) * s) / w // half at most
  const share = (depth < 0.25 ? 2 + depth * 8 : 4 + (depth - 0.25) * 12) / 24
  return around(w * share, h * share)
}

function inArrow({ w, h, s, set }: Measures): Insets {
  const body = set(0, 0.5)
  const edge = (h * (1 - body)) / 2
  return [edge, Math.min(w, set(1, 0.5) * s) * (1 - body), edge, 0]
}

/** Where the words of shapes stand that don't fill their box. */
const AREAS: Record<string, (measures: Measures) => Insets> = {
  roundRect: ({ s, set }) => around(set(0, 0.16667) * s * 0.29289, set(0, 0.16667) * s * 0.29289),
  ellipse: inEllipse,
  wedgeEllipseCallout: inEllipse,
  diamond: ({ w, h }) => around(w / 4, h / 4),
  triangle: ({ w, h, set }) => [h / 2, (w * (1 - set(0, 0.5))) / 2, 0, (w * set(0, 0.5)) / 2],
  rtTriangle: ({ w, h }) => [(h * 7) / 12, (w * 5) / 12, h / 12, w / 12],
  parallelogram: ({ w, h, s, set }) => {
    const share = (1 + (5 * set(0, 0.25) * s) / w) / 12
    return around(w * share, h * share)
  },
  trapezoid: ({ w, h, s, set }) => {
    const share = (set(0, 0.25) * s * 2) / w / 3
    return [h * share, w * share, 0, w * share]
  },
  hexagon: inHexagon,
  homePlate: ({ s, set }) => [0, (set(0, 0.5) * s) / 2, 0, 0],
  chevron: ({ w, s, set }) => around(Math.min(w / 4, set(0, 0.5) * s), 0),
  rightArrow: inArrow,
  leftArrow: (measures) => {
    const [top, right, bottom, left] = inArrow(measures)
    return [top, left, bottom, right]
  },
  can: ({ s, set }) => [set(0, 0.25) * s, 0, 0, 0],
  cloud: inCloud,
  cloudCallout: inCloud,
  star5: ({ w, h }) => [h * 0.38, w * 0.31, h * 0.23, w * 0.31],
  flowChartDocument: ({ h }) => [0, 0, h / 5, 0],
}

interface Place {
  width: number
  height: number
  isFlippedAcross: boolean
  isFlippedDown: boolean
}

export function textInsets(properties: XmlNode | undefined, place: Place): Insets {
  const { width, height, isFlippedAcross, isFlippedDown } = place
  const { name, measures } = presetOf(properties, width, height)
  const [top, right, bottom, left] = (width > 0 && height > 0 && AREAS[name]?.(measures)) || around(0, 0)
  // words are never mirrored, and a shape that stands on its head turns them with it
  return isFlippedAcross === isFlippedDown ? [top, right, bottom, left] : [top, left, bottom, right]
}
