/** Charts and pictures that lie on a sheet. */
import { type Chart, type ReadCells, readChart } from '../charts/readChart'
import type { Theme } from '../office/colors'
import { pixels } from '../office/fills'
import { type ReadPart, readPicture, readXmlPart, relationsOf } from '../office/parts'
import { childrenOf, descend, findAll, type XmlNode } from '../office/xml'
import { readLoneShapes, type Shape } from '../slides/readSlide'

/**
 * Column and row count from 0, and x and y are how far the corner lies inside that cell.
 */
interface Corner {
  column: number
  row: number
  /** In pixels of the file. */
  x: number
  y: number
}

export interface SheetDrawing {
  from: Corner
  /** Else `width` and `height` say where it ends. */
  to?: Corner
  width: number
  height: number
  name: string
  chart?: Chart
  picture?: Blob
  /** As large as its cell allows. */
  isInCell?: boolean
  /** A text box or another shape, in its own measures. */
  shape?: Shape
  /** Those in the shape, by their paths. */
  pictures?: ReadonlyMap<string, Blob>
}

/**
 * What is missing or no number becomes 0, so a corner is complete even where its node is absent.
 */
const numberIn = (node: XmlNode | undefined, name: string): number => Number(descend(node, name)?.text) || 0
const cornerOf = (node: XmlNode | undefined): Corner => ({
  column: numberIn(node, 'col'),
  row: numberIn(node, 'row'),
  x: pixels(numberIn(node, 'colOff')),
  y: pixels(numberIn(node, 'rowOff')),
})

/** @param path of the sheet's part */
export function readDrawings(read: ReadPart, path: string, theme: Theme, readCells: ReadCells): SheetDrawing[] {
  // The name has to begin with "drawing" right after the folder, so other parts kept there are
  // passed over. A sheet without such a part has no drawings.
  const drawingPath = [...relationsOf(read, path).values()].find((target) => /drawings\/drawing[^/]*$/.test(target))
  const drawing = drawingPath && readXmlPart(read, drawingPath)
  if (!drawing) return []
  const relations = relationsOf(read, drawingPath)
  // Each anchor gives at most one drawing: a chart is tried first, then a picture, then a shape.
  return childrenOf(drawing, 'twoCellAnchor', 'oneCellAnchor', 'absoluteAnchor').flatMap((anchor): SheetDrawing[] => {
    const { cx, cy } = descend(anchor, 'ext')?.attributes ?? {}
    // An anchor without a size of its own, or with a size of 0, gets 480 by 288.
    const place = {
      from: cornerOf(descend(anchor, 'from')),
      to: anchor.name === 'twoCellAnchor' ? cornerOf(descend(anchor, 'to')) : undefined,
      width: pixels(cx) || 480,
      height: pixels(cy) || 288,
      name: findAll(anchor, 'cNvPr')[0]?.attributes.descr ?? '',
    }
    const [frame] = findAll(anchor, 'chart')
    const chart = frame && readXmlPart(read, relations.get(frame.attributes['r:id'] ?? '') ?? '')
    if (chart) return [{ ...place, chart: readChart(chart, theme, readCells) }]
    const [image] = findAll(anchor, 'blip')
    // An image alone doesn't make a picture, for a shape can be filled with one. Such an anchor
    // goes on to the shapes below.
    if (image && descend(anchor, 'pic')) {
      return [{ ...place, picture: readPicture(read, relations.get(image.attributes['r:embed'] ?? '') ?? '') }]
    }
    const [shape] = readLoneShapes(anchor, { read, root: drawing, path: drawingPath, theme, fontSize: 11 })
    if (!shape) return []
    // Keyed by the part's path and not by the relation's id. An image used twice is held once, and
    // one that can't be read is left out.
    const pictures = findAll(anchor, 'blip').flatMap(({ attributes }): [string, Blob][] => {
      const path = relations.get(attributes['r:embed'] ?? '') ?? ''
      const picture = readPicture(read, path)
      return picture ? [[path, picture]] : []
    })
    // The anchor already says where the shape lies, so its own place is moved to 0, 0; otherwise
    // it would be shifted twice.
    return [{ ...place, shape: { ...shape, place: { ...shape.place, x: 0, y: 0 } }, pictures: new Map(pictures) }]
  })
}
