/*
 * Checks the reading of slides from the archive to the finished shapes. `open` packs a small
 * presentation with one slide, one layout and one master, opens it with `openDeck` and runs
 * `readSlide` to its end. The tests hand it the XML of a slide, built by the small helpers, and
 * compare only the properties they name. Two tests look at inheritance and groups; the table of
 * cases after them has one shape for each rule.
 */
import JSZip from 'jszip'
import { expect, test } from 'vitest'
import { openDeck } from './deck'
import { finish } from '../office/Turn'
import { readSlide } from './readSlide'

/**
 * Each entry is an id, a target and, for targets outside the archive, a mode.
 */
const relations = (...targets: [id: string, target: string, mode?: string][]): string =>
  `<Relationships>${targets.map(([id, target, mode = '']) => `<Relationship Id="${id}" Target="${target}" TargetMode="${mode}"/>`).join('')}</Relationships>`
/**
 * Takes pixels and writes the units of the file, 9525 to the pixel, so the expected places can be
 * read straight from the calls.
 */
const place = (x: number, y: number, cx: number, cy: number): string =>
  `<a:off x="${x * 9525}" y="${y * 9525}"/><a:ext cx="${cx * 9525}" cy="${cy * 9525}"/>`
/**
 * Slide, layout and master share this frame. `rest` comes after the shapes, where the master has
 * its text styles.
 */
const sheet = (shapes: string, rest = ''): string => `<p:s><p:cSld><p:spTree>${shapes}</p:spTree></p:cSld>${rest}</p:s>`
/**
 * Used in both the layout and the slide, since the type of the placeholder is what links the two.
 * It holds no place, so a slide with it has to take that of the layout.
 */
const placeholder = '<p:nvSpPr><p:cNvPr id="2" name="Title"/><p:nvPr><p:ph type="title"/></p:nvPr></p:nvSpPr>'

async function open(slide: string) {
  // The relations lead from the presentation to the slide, on to its layout and from there to the
  // master; without one of them the inheritance would break off. The slide is 960 by 540 pixels.
  const parts: Record<string, string> = {
    'ppt/presentation.xml':
      '<p:p><p:sldIdLst><p:sldId r:id="r1"/></p:sldIdLst><p:sldSz cx="9144000" cy="5143500"/></p:p>',
    'ppt/_rels/presentation.xml.rels': relations(['r1', 'slides/slide1.xml']),
    'ppt/slides/slide1.xml': slide,
    'ppt/slides/_rels/slide1.xml.rels': relations(
      ['r1', '../slideLayouts/slideLayout1.xml'],
      ['r2', 'javascript:alert(1)', 'External'],
    ),
    'ppt/slideLayouts/slideLayout1.xml': sheet(
      `<p:sp>${placeholder}<p:spPr><a:xfrm>${place(40, 30, 800, 90)}</a:xfrm></p:spPr></p:sp>`,
    ),
    'ppt/slideLayouts/_rels/slideLayout1.xml.rels': relations(['r1', '../slideMasters/slideMaster1.xml']),
    'ppt/slideMasters/slideMaster1.xml': sheet(
      '',
      '<p:txStyles><p:titleStyle><a:lvl1pPr algn="ctr"><a:defRPr sz="3600" b="1"><a:solidFill><a:schemeClr val="accent1"/></a:solidFill></a:defRPr></a:lvl1pPr></p:titleStyle></p:txStyles>',
    ),
  }
  const archive = new JSZip()
  for (const [path, content] of Object.entries(parts)) archive.file(path, content)
  const deck = await openDeck(
    new Uint8Array(await archive.generateAsync({ type: 'arraybuffer' })),
    new AbortController().signal,
  )
  // `readSlide` works in steps, and `finish` takes them all at once.
  return finish(readSlide(deck, deck.slides[0]!))
}

test('a title stands where its layout says, in the letters of the master; its link leads only to the web', async () => {
  const { shapes } = await open(
    sheet(
      `<p:sp>${placeholder}<p:txBody><a:p><a:r><a:rPr i="1"><a:hlinkClick r:id="r2"/></a:rPr><a:t>夜市</a:t></a:r></a:p></p:txBody></p:sp>`,
    ),
  )
  expect(shapes).toMatchObject([{ place: { x: 40, y: 30, width: 800, height: 90 } }])
  const [paragraph] = shapes[0]!.text!.paragraphs
  // The size comes from the master: 3600 hundredths of a point are 36 points, or 48 pixels. Bold
  // and centred come from there, too, while italic is the run's own.
  expect(paragraph).toMatchObject({ align: 'center', runs: [{ text: '夜市', size: 48, isBold: true, isItalic: true }] })
  // The target of `r2` isn't a web address, so the run has to come out without a link.
  expect(paragraph!.runs[0]!.link).toBeUndefined()
})

test('what lies in a group lies in its measures', async () => {
  const { shapes } = await open(
    sheet(
      `<p:grpSp><p:grpSpPr><a:xfrm>${place(100, 100, 200, 100)}<a:chOff x="952500" y="0"/><a:chExt cx="952500" cy="952500"/></a:xfrm></p:grpSpPr>
        <p:sp><p:spPr><a:xfrm>${place(150, 50, 50, 50)}</a:xfrm></p:spPr></p:sp></p:grpSp>`,
    ),
  )
  // The group shows an inner area of 100 by 100 pixels, beginning at x = 100, on 200 by 100. The
  // shape at 150 thus lands at (150 - 100) * 2 = 100 and is 50 * 2 = 100 wide, while its height
  // stays 50. Its place is counted from the group's corner.
  expect(shapes[0]).toMatchObject({ place: { x: 100 }, shapes: [{ place: { x: 100, y: 50, width: 100, height: 50 } }] })
})

const box = place(0, 0, 100, 100)
const red = '<a:solidFill><a:srgbClr val="ff0000"/></a:solidFill>'
const numbered = (type: string, text: string): string =>
  `<a:p><a:pPr><a:buAutoNum ${type}/></a:pPr><a:r><a:t>${text}</a:t></a:r></a:p>`

test.each([
  [
    'shapes take the fill of their groups',
    `<p:grpSp><p:grpSpPr><a:xfrm>${box}</a:xfrm>${red}</p:grpSpPr><p:grpSp><p:grpSpPr><a:xfrm>${box}</a:xfrm><a:grpFill/></p:grpSpPr>
      <p:sp><p:spPr><a:xfrm>${box}</a:xfrm><a:grpFill/></p:spPr></p:sp></p:grpSp></p:grpSp>`,
    { shapes: [{ shapes: [{ fill: { kind: 'color', color: '#ff0000' } }] }] },
  ],
  [
    'a photo reaches beyond its frame',
    `<p:sp><p:spPr><a:xfrm>${box}</a:xfrm><a:blipFill><a:blip/><a:stretch><a:fillRect l="-50000" r="-50000"/></a:stretch></a:blipFill></p:spPr></p:sp>`,
    { fill: { crop: { left: 0.25, top: 0, right: 0.25, bottom: 0 } } },
  ],
  [
    'a pattern has the colour that it has from afar',
    `<p:sp><p:spPr><a:xfrm>${box}</a:xfrm><a:pattFill prst="pct20"><a:fgClr><a:srgbClr val="000000"/></a:fgClr></a:pattFill></p:spPr></p:sp>`,
    { fill: { color: '#cccccc' } },
  ],
  [
    'numbers of another kind begin anew',
    `<p:sp><p:spPr><a:xfrm>${box}</a:xfrm></p:spPr><p:txBody>${numbered('type="arabicPeriod"', '甲') + numbered('type="arabicPeriod"', '乙') + numbered('type="arabicParenR" startAt="3"', '丙')}</p:txBody></p:sp>`,
    { text: { paragraphs: ['1.', '2.', '3)'].map((text) => ({ bullet: { text } })) } },
  ],
  [
    'an arrow is a letter of another font, in which the words after it remain; hollow letters are seen',
    `<p:sp><p:spPr><a:xfrm>${box}</a:xfrm></p:spPr><p:txBody><a:p><a:r><a:rPr><a:ln>${red}</a:ln><a:noFill/><a:sym typeface="Wingdings"/></a:rPr><a:t>à 3×4 m²</a:t></a:r></a:p></p:txBody></p:sp>`,
    { text: { paragraphs: [{ runs: [{ text: '→ 3×4 m²', color: '#ff0000' }] }] } },
  ],
  [
    'words stay within a diamond',
    `<p:sp><p:spPr><a:xfrm>${box}</a:xfrm><a:prstGeom prst="flowChartDecision"/></p:spPr><p:txBody><a:p><a:r><a:t>通过</a:t></a:r></a:p></p:txBody></p:sp>`,
    { textInsets: [25, 25, 25, 25] },
  ],
  [
    'words leave the tip of a mirrored sign free',
    `<p:sp><p:spPr><a:xfrm flipH="1">${box}</a:xfrm><a:prstGeom prst="homePlate"/></p:spPr><p:txBody><a:p><a:r><a:t>通过</a:t></a:r></a:p></p:txBody></p:sp>`,
    { textInsets: [0, 0, 0, 25] },
  ],
  [
    'a line with four bends goes where they are',
    `<p:cxnSp><p:spPr><a:xfrm>${box}</a:xfrm><a:prstGeom prst="bentConnector5"><a:avLst>${[-10, 50, 110].map((share, index) => `<a:gd name="adj${index + 1}" fmla="val ${share * 1000}"/>`).join('')}</a:avLst></a:prstGeom></p:spPr></p:cxnSp>`,
    { outline: [{ path: 'M0 0L-10 0L-10 50L110 50L110 100L100 100', shade: undefined }] },
  ],
  [
    'colours of the system need no value',
    `<p:sp><p:spPr><a:xfrm>${box}</a:xfrm><a:solidFill><a:sysClr val="windowText"/></a:solidFill></p:spPr></p:sp>`,
    { fill: { color: '#000000' } },
  ],
  [
    'a table has the style that every office knows',
    `<p:graphicFrame><p:xfrm>${box}</p:xfrm><a:graphic><a:graphicData><a:tbl><a:tblPr firstRow="1"><a:tableStyleId>{5C22544A-7EE6-4342-B048-85BDC9FD1C3A}</a:tableStyleId></a:tblPr>
      <a:tblGrid><a:gridCol w="9525"/></a:tblGrid>${'<a:tr h="9525"><a:tc/></a:tr>'.repeat(2)}</a:tbl></a:graphicData></a:graphic></p:graphicFrame>`,
    { table: { rows: ['#4472c4', '#dae3f3'].map((color) => ({ cells: [{ fill: { color } }] })) } },
  ],
])('%s', async (_what, shape, expected) => {
  // The list around `expected` also demands that the slide gives exactly one shape.
  expect((await open(sheet(shape))).shapes).toMatchObject([expected])
})
