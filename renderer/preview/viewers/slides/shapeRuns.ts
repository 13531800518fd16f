/** Browsers lay out and draw a few hundred shapes at once. Slides with more, such as maps, have them as a picture. */
import { isIcon } from './icons'
import type { Shape } from './readSlide'

const MANY = 600

/** Undefined for a part that should stay as it is: a press, a large picture or a table in it does something of its own. */
function countPlain(shape: Shape): number | undefined {
  const { shapes, table, chart, fill, link, text } = shape
  if (table || chart || link || (fill?.kind === 'picture' && !isIcon(shape))) return undefined
  if (text?.paragraphs.some(({ runs }) => runs.some((run) => run.link))) return undefined
  let count = 1
  for (const one of shapes ?? []) {
    const inside = countPlain(one)
    if (inside === undefined) return undefined
    count += inside
  }
  return count
}

export interface ShapeRun {
  shapes: Shape[]
  isMany: boolean
}

/** Shapes that lie directly above one another, in their order. */
export function findRuns(shapes: readonly Shape[]): ShapeRun[] {
  const runs: ShapeRun[] = []
  let plain: Shape[] = []
  let count = 0
  const add = (more: Shape[], isMany: boolean): void => {
    const last = runs.at(-1)
    if (last && !last.isMany && !isMany) last.shapes.push(...more)
    else if (more.length > 0) runs.push({ shapes: more, isMany })
  }
  const close = (): void => {
    add(plain, count > MANY)
    plain = []
    count = 0
  }
  for (const shape of shapes) {
    const own = countPlain(shape)
    if (own === undefined) {
      close()
      add([shape], false)
    } else {
      plain.push(shape)
      count += own
    }
  }
  close()
  return runs
}

const sizeOf = (shape: Shape): number => (shape.shapes ?? []).reduce((sum, one) => sum + sizeOf(one), 1)

/** Cuts them into pieces of about so many; groups go on in the next piece. */
export function* piecesOf(shapes: readonly Shape[], size: number): Generator<Shape[]> {
  let piece: Shape[] = []
  let count = 0
  for (const shape of shapes) {
    const own = sizeOf(shape)
    if (count > 0 && count + own > size) {
      yield piece
      piece = []
      count = 0
    }
    if (shape.shapes && own > size) {
      for (const inside of piecesOf(shape.shapes, size)) yield [{ ...shape, shapes: inside }]
    } else {
      piece.push(shape)
      count += own
    }
  }
  if (count > 0) yield piece
}
