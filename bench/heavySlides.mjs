/*
 * Builds a presentation that is heavy to draw, as XML strings zipped into an archive in memory.
 * Small helpers write the markup for positions, frames and text, and the contents of the slides
 * are put together from them once, when the module loads. writeSlides then adds the relationships
 * and packs it all. The chart is also exported by itself, so that another kind of document can
 * hold it.
 */
import JSZip from 'jszip'

const [WIDTH, HEIGHT] = [9_144_000, 5_143_500]
const repeat = (count, write) => Array.from({ length: count }, (_, index) => write(index)).join('')
const place = (x, y, width, height) =>
  `<a:off x="${Math.round(x)}" y="${Math.round(y)}"/><a:ext cx="${Math.round(width)}" cy="${Math.round(height)}"/>`
const frame = (content) =>
  `<p:graphicFrame><p:xfrm>${place(0, 0, WIDTH, HEIGHT)}</p:xfrm><a:graphic><a:graphicData>${content}</a:graphicData></a:graphic></p:graphicFrame>`
const text = (letters) => `<p:txBody><a:p><a:r><a:rPr sz="1000"/><a:t>${letters}</a:t></a:r></a:p></p:txBody>`

const shapes = repeat(8000, (index) => {
  // 100 columns by 80 rows hold the 8,000 shapes: index 250 goes to column 50 of row 2, at x
  // 4,572,000 and y 128,588 after rounding.
  const [x, y] = [((index % 100) * WIDTH) / 100, (Math.floor(index / 100) * HEIGHT) / 80]
  const transform = `<a:xfrm>${place(x, y, WIDTH / 110, HEIGHT / 90)}</a:xfrm>`
  if (index % 2) return `<p:pic><p:blipFill><a:blip r:embed="r0"/></p:blipFill><p:spPr>${transform}</p:spPr></p:pic>`
  // Spreads the colours by index: index 2 gives 199,982, which is 30d2e in hexadecimal and is
  // padded to 030d2e.
  const color = ((index * 99_991) % 0xffffff).toString(16).padStart(6, '0')
  const fill = `<a:solidFill><a:srgbClr val="${color}"/></a:solidFill>`
  return `<p:sp><p:spPr>${transform}${fill}</p:spPr>${text(index)}</p:sp>`
})
const box = `<p:sp><p:spPr><a:xfrm>${place(0, 0, WIDTH, HEIGHT)}</a:xfrm></p:spPr>${text('桥南的灯会 the quick brown fox '.repeat(12_000))}</p:sp>`
/**
 * A table cell wants its text body under the prefix a; the replacement reaches both the opening
 * and the closing tag.
 */
const cell = `<a:tc>${text('4200').replaceAll('p:txBody', 'a:txBody')}</a:tc>`
const table = frame(
  `<a:tbl><a:tblGrid>${`<a:gridCol w="${WIDTH / 20}"/>`.repeat(20)}</a:tblGrid>${`<a:tr h="200000">${cell.repeat(20)}</a:tr>`.repeat(1000)}</a:tbl>`,
)
/**
 * Scattered but repeatable values from 0 to 999, beginning with 0, 919 and 838.
 */
const points = repeat(5000, (index) => `<c:pt idx="${index}"><c:v>${(index * 7919) % 1000}</c:v></c:pt>`)
const series = `<c:ser><c:val><c:numRef><c:numCache>${points}</c:numCache></c:numRef></c:val></c:ser>`
/** Ten lines of 5,000 points. */
export const chart = `<c:chartSpace><c:chart><c:plotArea><c:lineChart><c:marker val="1"/>${series.repeat(10)}</c:lineChart></c:plotArea></c:chart></c:chartSpace>`

/**
 * Ids count from r0 in the order of the targets, and the slides refer to them by that number.
 */
const relations = (...targets) =>
  `<Relationships>${targets.map((target, index) => `<Relationship Id="r${index}" Target="${target}"/>`).join('')}</Relationships>`

const lamp = '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9"><circle cx="4" cy="4" r="4" fill="#fa0"/></svg>'

/** Slides with 8,000 shapes of which every other is a picture, a text of 300,000 letters, a table of 20,000 cells and a chart of 50,000 points. */
export function writeSlides() {
  // The position becomes the file name, so the relationships of 0 and 3 below belong to the shapes
  // and the chart; a new order has to move them too.
  const slides = [shapes, box, table, frame('<c:chart r:id="r0"/>')]
  const archive = new JSZip()
  const ids = slides.map((_, index) => `<p:sldId r:id="r${index}"/>`).join('')
  archive.file('ppt/presentation.xml', `<p:presentation><p:sldIdLst>${ids}</p:sldIdLst></p:presentation>`)
  archive.file('ppt/_rels/presentation.xml.rels', relations(...slides.map((_, index) => `slides/${index}.xml`)))
  archive.file('ppt/media/lamp.svg', lamp)
  archive.file('ppt/slides/_rels/0.xml.rels', relations('../media/lamp.svg'))
  archive.file('ppt/slides/_rels/3.xml.rels', relations('../charts/chart.xml'))
  archive.file('ppt/charts/chart.xml', chart)
  for (const [index, content] of slides.entries())
    archive.file(`ppt/slides/${index}.xml`, `<p:sld><p:cSld><p:spTree>${content}</p:spTree></p:cSld></p:sld>`)
  return archive.generateAsync({ type: 'nodebuffer', compression: 'DEFLATE' })
}
