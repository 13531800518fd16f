/** Files as other programs write them, and what must be read there. What isn't drawn at all stands in the README. */
import { CFB, utils, write } from '@e965/xlsx'
import JSZip from 'jszip'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { endShow } from '../../shell/showForTest'
import { copy, pack, paste, relations, show, text } from './showFile'

afterEach(endShow)

const TYPES = `<Types xmlns="http://schemas.openxmlformats.org/package/2006/content-types">
  <Override PartName="/xl/workbook.xml" ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.sheet.main+xml"/>
  <Override PartName="/xl/styles.xml" ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.styles+xml"/>
  <Override PartName="/xl/sharedStrings.xml" ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.sharedStrings+xml"/>
  <Override PartName="/xl/a.xml" ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.worksheet+xml"/></Types>`

/** A workbook of one sheet. @param looks formats of numbers, chosen by `s`: one from the file, or the number of one, which may be defined, too */
const workbook = (
  cells: string,
  {
    looks = [] as (string | number)[],
    defined = {} as Record<number, string>,
    settings = '',
    after = '',
    links = '',
    parts = {} as Record<string, string>,
  } = {},
) =>
  pack({
    '[Content_Types].xml': TYPES,
    'xl/workbook.xml': `<workbook xmlns="http://schemas.openxmlformats.org/spreadsheetml/2006/main"><sheets><sheet name="甲" sheetId="1" r:id="r0"/></sheets>${settings}</workbook>`,
    'xl/_rels/workbook.xml.rels': relations('a.xml', 'styles.xml', ...Object.keys(parts)).replaceAll(
      'Target="',
      'Type="http://schemas.openxmlformats.org/officeDocument/2006/relationships/worksheet" Target="',
    ),
    'xl/styles.xml': `<styleSheet><numFmts>${looks.map((look, index) => `<numFmt numFmtId="${200 + index}" formatCode="${look}"/>`).join('')}
      ${Object.entries(defined)
        .map(([id, format]) => `<numFmt numFmtId="${id}" formatCode="${format}"/>`)
        .join('')}</numFmts>
      <cellXfs><xf/>${looks.map((look, index) => `<xf numFmtId="${typeof look === 'number' ? look : 200 + index}"/>`).join('')}</cellXfs></styleSheet>`,
    'xl/_rels/a.xml.rels': `<Relationships>${links}</Relationships>`,
    'xl/a.xml': `<worksheet><sheetData>${cells}</sheetData>${after}</worksheet>`,
    ...Object.fromEntries(Object.entries(parts).map(([name, part]) => [`xl/${name}`, part])),
  })

const FIGURES = '<row r="1"><c r="A1"><v>12</v></c></row><row r="2"><c r="A2"><v>30.5</v></c></row>'
const YEN = '&quot;¥&quot;#,##0.00'

const bytesOf = (base64: string): string => text(Uint8Array.fromBase64(base64))
const GBK = '0NXD+wmzx8rQCsvvw7cJxc2+rg=='

/** The last part is empty, and marked as packed all the same: readers may go on unpacking what lies behind it. */
async function markedWorkbook(): Promise<string> {
  const archive = new JSZip()
  const parts = {
    '[Content_Types].xml': '<Types xmlns="http://schemas.openxmlformats.org/package/2006/content-types"/>',
    'xl/workbook.xml':
      '<workbook xmlns="http://schemas.openxmlformats.org/spreadsheetml/2006/main"><sheets><sheet name="a"/></sheets></workbook>',
    'xl/worksheets/sheet1.xml': `<worksheet><sheetData>${FIGURES}</sheetData></worksheet>`,
    z: '',
  }
  // what lies behind decides, so that the date does, too
  const options = { createFolders: false, date: new Date(Date.UTC(2020, 0, 1)) }
  for (const [path, content] of Object.entries(parts)) archive.file(path, content, options)
  const bytes = await archive.generateAsync({ type: 'uint8array' })
  const view = new DataView(bytes.buffer)
  const isEntry = (_byte: number, at: number): boolean =>
    at + 4 <= bytes.length && view.getUint32(at, true) === 0x02_01_4b_50
  const entry = bytes.findLastIndex(isEntry)
  view.setUint8(entry + 10, 8)
  view.setUint8(view.getUint32(entry + 42, true) + 8, 8)
  return text(new Uint8Array(bytes))
}

const record = (id: [number, number], ...data: number[]): number[] => [...id, data.length, 0, ...data]
const CITY = [0xc5, 0xcd, 0xbe, 0xae]
/** Without a container, and with its words in the national encoding. */
const bareWorkbook = (): string =>
  text(
    Uint8Array.from([
      ...record([9, 8], 0, 0, 16, 0, 0, 0, 0, 0),
      ...record([4, 2], 0, 0, 0, 0, 0, 0, CITY.length, 0, ...CITY),
      ...record([10, 0]),
    ]),
  )

/** Its writer counts its own formats from 60 on, offices from 5, which elsewhere stands for yuan. */
function oldWorkbook(): string {
  const sheet = utils.aoa_to_sheet([['房租', 46_027, 3200.5]])
  sheet.B1!.z = 'm/d/yy'
  sheet.C1!.z = '"$"#,##0.00'
  const book = write({ SheetNames: ['甲'], Sheets: { 甲: sheet } }, { type: 'array', bookType: 'biff8' })
  const bytes = new Uint8Array(book as ArrayBuffer)
  const [format, look] = [0x41e, 0xe0].map((id) => [id & 255, id >> 8])
  const isBefore = (id: number[] | undefined, at: number): boolean =>
    id!.every((byte, index) => bytes[at + index] === byte)
  for (const at of bytes.keys())
    if (bytes[at] === 60 && (isBefore(format, at - 4) || isBefore(look, at - 6))) bytes[at] = 5
  return text(bytes)
}

/** Each of its formulas asks to be worked out on loading, and has 0 for a result. */
function askingWorkbook(): string {
  const sheet = utils.aoa_to_sheet([
    ['办公', 12],
    ['餐饮', 30.5],
    ['', 0, 0],
  ])
  const [sum, bytesInText] = [
    [13, 0, 0x25, 0, 0, 1, 0, 1, 0xc0, 1, 0xc0, 0x42, 1, 4, 0],
    [8, 0, 0x44, 0, 0, 0, 0xc0, 0x41, 211, 0],
  ]
  Object.assign(sheet.B3!, { bf: sum })
  Object.assign(sheet.C3!, { bf: bytesInText })
  const book = write({ SheetNames: ['甲'], Sheets: { 甲: sheet } }, { type: 'array', bookType: 'biff8' })
  const bytes = new Uint8Array(book as ArrayBuffer)
  for (const formula of [sum, bytesInText])
    bytes[bytes.findIndex((_byte, at) => formula.every((byte, index) => bytes[at + index] === byte)) - 6] = 2
  return text(bytes)
}

const filledCells = (): string[] =>
  page
    .getByRole('cell')
    .elements()
    .map(({ textContent }) => textContent)
    .filter(Boolean)

test.each<[string, string, () => Promise<string> | string, string[]]>([
  [
    'formulas without results, as openpyxl writes them',
    'xlsx',
    () =>
      workbook(
        `${FIGURES}<row r="3"><c r="A3" s="1"><f>SUM(A1:A2)</f><v></v></c><c r="B3"><f>IF(A3&gt;40,"超支","正常")</f><v></v></c>
          <c r="C3"><f>TEXT(46027,"yyyy年m月")</f><v/></c></row>`,
        { looks: [YEN] },
      ),
    ['12', '30.5', '¥42.50', '超支', '2026年1月'],
  ],
  [
    'formulas that lean on others, as exceljs writes them',
    'xlsx',
    () =>
      workbook(`<row r="1"><c r="A1"><v>12</v></c><c r="B1"><f t="shared" ref="B1:B2" si="0">A1*2</f></c></row>
        <row r="2"><c r="A2"><v>1.005</v></c><c r="B2"><f t="shared" si="0"/></c><c r="C2"><f>ROUND(A2,2)</f></c></row>`),
    ['12', '24', '1.005', '2.01', '1.01'],
  ],
  [
    'zeros that stand for results, as XlsxWriter writes them',
    'xlsx',
    () =>
      workbook(
        `${FIGURES}<row r="3"><c r="A3"><f>合计</f><v>0</v></c><c r="B3"><f>HYPERLINK("https://a.test/","看")</f><v>0</v></c></row>`,
        {
          settings:
            '<definedNames><definedName name="合计">甲!$A$1:$A$1+1</definedName></definedNames><calcPr fullCalcOnLoad="1"/>',
        },
      ),
    ['12', '30.5', '13', '看'],
  ],
  [
    'a name that means something else on another sheet',
    'xlsx',
    () =>
      workbook(`${FIGURES}<row r="3"><c r="A3"><f>单价*2</f></c></row>`, {
        settings: `<definedNames><definedName name="单价" localSheetId="0">甲!$A$1</definedName>
          <definedName name="单价" localSheetId="1">甲!$A$2</definedName><definedName name="单价">甲!$A$2</definedName></definedNames>`,
      }),
    ['12', '30.5', '24'],
  ],
  [
    'days that are counted from 1904, as older offices on the Mac do',
    'xlsx',
    () =>
      workbook(
        `<row r="1"><c r="A1" s="1"><v>44619.5</v></c><c r="B1" s="2"><v>44619</v></c><c r="C1" s="3"><v>0.5</v></c></row>
         <row r="2"><c r="A2" s="1"><f>A1+1</f></c><c r="B2"><f>YEAR(B1)</f></c><c r="C2"><f>C1*24</f></c></row>`,
        { looks: [14, 'yyyy-mm-dd', 'h:mm'], settings: '<workbookPr date1904="1"/>' },
      ),
    ['2026/2/28', '2026-02-28', '12:00', '2026/3/1', '2026', '12'],
  ],
  [
    'formulas that nobody here can work out, and those that lean on them',
    'xlsx',
    () =>
      workbook(`${FIGURES}<row r="3"><c r="A3"><f>NUMBERSTRING(A1,1)</f></c><c r="B3"><f>IFERROR(A3,0)</f></c><c r="C3"><f>COUNT(A1:A3)</f></c>
        <c r="D3"><f>A1/0</f></c><c r="E3"><f>COUNT(A1:A2)</f></c><c r="F3"><f>LENB("中")</f></c></row>`),
    ['12', '30.5', '#DIV/0!', '2'],
  ],
  [
    'a sum over more rows than are shown',
    'xlsx',
    () =>
      workbook(
        '<row r="1"><c r="A1"><f>SUM(A2:A6000)</f></c></row><row r="5999"><c r="A5999"><v>5</v></c></row><row r="6000"><c r="A6000"><f>A5999*2</f></c></row>',
      ),
    ['15'],
  ],
  [
    'days and sums, as Chinese offices count their formats',
    'xlsx',
    () =>
      workbook(
        `<row r="1">${[14, 31, 57, 'x', 'x'].map((_, index) => `<c r="${'ABCDE'[index]}1" s="${index + 1}"><v>46027</v></c>`).join('')}</row>`,
        { looks: [14, 31, 57, '0!.0,&quot;万&quot;', 'aaaa'] },
      ),
    ['2026/1/5', '2026年1月5日', '2026年1月', '4.6万', '星期一'],
  ],
  [
    'days and sums, as offices of other countries write them',
    'xlsx',
    () =>
      workbook(
        `<row r="1">${[45356, 45356, 45356, -1234.5, -0.5, 1234.5].map((value, index) => `<c r="${'ABCDEF'[index]}1" s="${index + 1}"><v>${value}</v></c>`).join('')}</row>`,
        {
          looks: [
            'dd.mm.yyyy',
            'yyyy.mm.dd',
            '[$-407]mmmm',
            '0.00&quot;元&quot;;@',
            '[&lt;1]0.00%;0',
            '#,##0.00 [$€-407]',
          ],
        },
      ),
    ['05.03.2024', '2024.03.05', 'März', '-1234.50元', '-50.00%', '1,234.50 €'],
  ],
  [
    'dollars and pounds, under numbers that elsewhere stand for yuan',
    'xlsx',
    () =>
      workbook(
        `<row r="1">${[1, 2, 3].map((look) => `<c r="${'ABC'[look - 1]}1" s="${look}"><v>1234.5</v></c>`).join('')}</row>`,
        { looks: [7, 44, 8], defined: { 7: '&quot;$&quot;#,##0.00', 44: '&quot;£&quot;* #,##0.00' } },
      ),
    ['$1,234.50', '£1,234.50', '¥1,234.50'],
  ],
  ['an empty part that is marked as packed', 'xlsx', markedWorkbook, ['12', '30.5']],
  ['an old workbook under a new name', 'xlsx', oldWorkbook, ['房租', '2026/1/5', '$3,200.50']],
  ['the oldest kind of workbook, as Chinese data grids write it', 'xls', bareWorkbook, ['磐井']],
  ['a list that begins with an empty place', 'xls', () => text('\t城市\n孙梅\t磐井'), ['城市', '孙梅', '磐井']],
  [
    'a list in the older Chinese encoding, named as a workbook',
    'xls',
    () => bytesOf(GBK),
    ['姓名', '城市', '孙梅', '磐井'],
  ],
  [
    'a web page, named as a workbook',
    'xls',
    () => text('<html><meta charset="utf-8"><table><tr><th>编号</th></tr><tr><td>007</td></tr></table></html>'),
    ['编号', '007'],
  ],
  [
    'cells of several lines',
    'csv',
    () => text('地址,电话\n"磐井路 3 号\n二楼",1'),
    ['地址', '电话', '磐井路 3 号 二楼', '1'],
  ],
  [
    'lines that look different',
    'xlsx',
    () =>
      workbook(
        '<row r="1"><c r="A1" t="inlineStr"><is><r><t>白班</t></r><r><rPr><b/></rPr><t>\n(8:00-17:30)</t></r></is></c></row>',
      ),
    ['白班 (8:00-17:30)'],
  ],
  [
    'lines as older programs on the Mac end them',
    'csv',
    () => text('姓名,城市\r孙梅,磐井'),
    ['姓名', '城市', '孙梅', '磐井'],
  ],
  [
    'UTF-16 without its mark',
    'csv',
    () => text(Uint16Array.from('开支,城市\n', (one) => one.charCodeAt(0))),
    ['开支', '城市'],
  ],
  [
    'a text that was cut within a letter',
    'csv',
    () => text(new TextEncoder().encode('姓名,城市\n孙梅,磐井').slice(0, -1)),
    ['姓名', '城市', '孙梅', '磐\ufffd'],
  ],
])('%s (%s) can be read', async (_what, ext, file, expected) => {
  await show(ext, await file())
  await expect.poll(filledCells).toEqual(expected)
})

test.each<[string, string, () => Promise<string> | string, string[], string]>([
  [
    'over many cells at once',
    'xlsx',
    () => {
      const inArea = (place: string, formula: string) =>
        `<c r="${place}"><f t="array" ref="${place}">${formula}</f></c>`
      const cells = [
        ['办公', 12],
        ['餐饮', 30.5],
        ['办公', 7],
      ].map(
        ([use, sum], row) =>
          `<row r="${row + 1}"><c r="A${row + 1}" t="str"><v>${use}</v></c><c r="B${row + 1}"><v>${sum}</v></c></row>`,
      )
      return workbook(`${cells.join('')}
        <row r="4"><c r="A4"><f>SUMPRODUCT(--(A1:A3="办公"))</f></c><c r="B4"><f>SUMPRODUCT(--(A1:A3="办公"),B1:B3)</f></c>
          ${inArea('C4', 'SUM((A1:A3="餐饮")*B1:B3)')}${inArea('D4', 'MAX(IF(A1:A3="办公",B1:B3,0))')}</row>
        <row r="5">${inArea('A5', 'SUM(1/COUNTIF(A1:A3,A1:A3))')}<c r="B5"><f>IFERROR(A5,0)</f></c>${inArea('C5', 'AVERAGE(IF(A1:A3="办公",B1:B3))')}
          <c r="D5"><f>SUMPRODUCT(--ISNUMBER(SEARCH("公",A1:A3)))</f></c>${inArea('E5', 'SUM(LARGE(B1:B3,{1,2}))')}</row>`)
    },
    ['办公', '12', '餐饮', '30.5', '办公', '7', '2', '19', '30.5', '12'],
    '5 个公式没有结果',
  ],
  [
    'that write figures as texts',
    'xlsx',
    () =>
      workbook(`<row r="1"><c r="A1"><v>1234.5</v></c><c r="B1"><f>TEXT(A1,"¥#,##0.00")</f></c><c r="C1"><f>"共"&amp;TEXT(A1*2,"[DBNum2]")&amp;"元"</f></c>
        <c r="D1"><f>TEXT(A1,"0")</f></c><c r="E1"><f>TEXT("20260105","0000-00-00")</f></c><c r="F1"><f>LEN(TEXT(A1,"# ?/?"))</f></c>
        <c r="G1"><f>IFERROR(LENB(B1),0)</f></c></row>`),
    ['1234.5', '¥1,234.50', '共贰仟肆佰陆拾玖元', '1235', '2026-01-05', '8'],
    '1 个公式没有结果',
  ],
  [
    'that programs left to whoever opens them',
    'xls',
    askingWorkbook,
    ['办公', '12', '餐饮', '30.5', '42.5'],
    '1 个公式没有结果',
  ],
])('formulas %s (%s) show what is right, and what is missing is counted', async (_what, ext, file, expected, note) => {
  await show(ext, await file())
  await expect.poll(filledCells).toEqual(expected)
  await expect.element(page.getByText(note)).toBeVisible()
})

test('figures around a chart are written as its formats say', async () => {
  const figures = (format: string, value: number) =>
    `<c:numRef><c:numCache><c:formatCode>${format}</c:formatCode><c:pt idx="0"><c:v>${value}</c:v></c:pt></c:numCache></c:numRef>`
  const series = `<c:ser><c:cat>${figures('h:mm', 0.4)}</c:cat><c:val>${figures('[$¥-804]#,##0', 123_456)}</c:val><c:dLbls><c:showVal/></c:dLbls></c:ser>`
  const axes =
    '<c:catAx><c:axId val="1"/></c:catAx><c:valAx><c:axId val="2"/><c:numFmt formatCode="0.00E+00"/></c:valAx>'
  const chart = `<c:barChart>${series}<c:axId val="1"/><c:axId val="2"/></c:barChart>${axes}`
  const drawing = `<w:drawing><wp:inline><wp:extent cx="4000000" cy="3000000"/><a:graphic><a:graphicData><c:chart r:id="r0"/></a:graphicData></a:graphic></wp:inline></w:drawing>`
  await show(
    'docx',
    await pack({
      'word/document.xml': `<w:document><w:body><w:p><w:r>${drawing}</w:r></w:p></w:body></w:document>`,
      'word/_rels/document.xml.rels': relations('chart.xml'),
      'word/chart.xml': `<c:chartSpace><c:chart><c:plotArea>${chart}</c:plotArea></c:chart></c:chartSpace>`,
    }),
  )
  for (const figure of ['9:36', '¥123,456', '1.00E+05'])
    await expect.element(page.getByText(figure, { exact: true })).toBeVisible()
})

test('a chart shows days and sums as the cells do, though its program copied neither', async () => {
  const points = (cells: string) => `<c:numRef><c:f>甲!${cells}</c:f></c:numRef>`
  const series = `<c:ser><c:cat>${points('$A$1:$B$1')}</c:cat><c:val>${points('$A$2:$B$2')}</c:val><c:dLbls><c:showVal/></c:dLbls></c:ser>`
  const parts = {
    'drawings/drawing1.xml':
      '<xdr:wsDr><xdr:oneCellAnchor><xdr:from/><xdr:ext cx="4000000" cy="3000000"/><a:graphic><c:chart r:id="r0"/></a:graphic></xdr:oneCellAnchor></xdr:wsDr>',
    'drawings/_rels/drawing1.xml.rels': relations('chart.xml'),
    'drawings/chart.xml': `<c:chartSpace><c:chart><c:plotArea><c:barChart>${series}</c:barChart></c:plotArea></c:chart></c:chartSpace>`,
  }
  const cell = (name: string, look: number, value: number) => `<c r="${name}" s="${look}"><v>${value}</v></c>`
  const days = `<row r="1">${cell('A1', 1, 46_027)}${cell('B1', 1, 46_028)}</row>`
  const sums = `<row r="2">${cell('A2', 2, 1200)}${cell('B2', 2, 900)}</row>`
  const links = '<Relationship Id="r0" Target="drawings/drawing1.xml"/>'
  await show('xlsx', await workbook(days + sums, { looks: [14, YEN], links, parts }))
  const chart = page.getByRole('img')
  for (const figure of ['2026/1/5', '2026/1/6', '¥1,200.00', '¥900.00'])
    await expect.element(chart.getByText(figure, { exact: true })).toBeVisible()
})

/** A workbook with a raised 3 behind a 10: a text may go on in a further record, in letters of another size. */
function raisedInOldWorkbook(): string {
  const font = (place: number): number[] =>
    record([0x31, 0], 220, 0, 0, 0, 8, 0, 144, 1, place, 0, 0, 0, 0, 0, 1, 0, 65)
  const begin = (kind: number): number[] => record([9, 8], 0, 6, kind, 0, ...Array<number>(12).fill(0))
  const texts = [
    ...record([0xfc, 0], 1, 0, 0, 0, 1, 0, 0, 0, 3, 0, 8, 1, 0, 49, 48),
    ...record([0x3c, 0], 1, 51, 0, 2, 0, 1, 0),
  ]
  const before = [...begin(5), ...font(0), ...font(1), ...texts]
  const sheet = (at: number): number[] => record([0x85, 0], at, 0, 0, 0, 0, 0, 1, 0, 65)
  const start = before.length + sheet(0).length + 4
  const cell = record([0xfd, 0], ...Array<number>(10).fill(0))
  const file: unknown = CFB.utils.cfb_new()
  const records = [...before, ...sheet(start), ...record([10, 0]), ...begin(16), ...cell, ...record([10, 0])]
  CFB.utils.cfb_add(file, 'Workbook', Uint8Array.from(records))
  return text(CFB.write(file, { type: 'array' }) as BlobPart)
}

const RAISED = '<r><t>10</t></r><r><rPr><vertAlign val="superscript"/></rPr><t>3</t></r>'
const RED = '<r><rPr><b/><color rgb="FFFF0000"/></rPr><t>逾期</t></r>'

test.each<[string, string, () => Promise<string> | string, string[][]]>([
  [
    'within a cell',
    'xlsx',
    () => workbook(`<row r="1"><c r="A1" t="inlineStr"><is>${RAISED}${RED}</is></c></row>`),
    [
      ['10', 'baseline', '400', 'rgb(36, 36, 36)'],
      ['3', 'super', '400', 'rgb(36, 36, 36)'],
      ['逾期', 'baseline', '600', 'rgb(255, 0, 0)'],
    ],
  ],
  [
    'in a text that cells share',
    'xlsx',
    () =>
      workbook('<row r="1"><c r="A1" t="s"><v>0</v></c></row>', {
        parts: { 'sharedStrings.xml': `<sst><si>${RAISED}</si></sst>` },
      }),
    [
      ['10', 'baseline', '400', 'rgb(36, 36, 36)'],
      ['3', 'super', '400', 'rgb(36, 36, 36)'],
    ],
  ],
  [
    'in an older workbook',
    'xls',
    raisedInOldWorkbook,
    [
      ['10', 'baseline', '400', 'rgb(36, 36, 36)'],
      ['3', 'super', '400', 'rgb(0, 0, 0)'],
    ],
  ],
])('raised figures, colours and bold words stand %s (%s)', async (_where, ext, file, expected) => {
  await show(ext, await file())
  await expect
    .poll(() =>
      Array.from(document.querySelectorAll('[role="cell"] span > span'), (run) => {
        const { verticalAlign, fontWeight, color } = getComputedStyle(run)
        return [run.textContent, verticalAlign, fontWeight, color]
      }),
    )
    .toEqual(expected)
})

test('a row is as high as its file says in points', async () => {
  await show('xlsx', await workbook('<row r="1" ht="30"><c r="A1"><v>12</v></c></row>'))
  await expect.element(page.getByRole('cell')).toBeVisible()
  expect(page.getByRole('cell').element().getBoundingClientRect().height).toBeCloseTo(50, -1)
})

test('a form keeps its lines and its upright words, and counts the rows that it has', async () => {
  const cell = (name: string, look: number, words: string) =>
    `<c r="${name}" s="${look}" t="inlineStr"><is><t>${words}</t></is></c>`
  const parts = {
    'styles.xml': `<styleSheet><fonts><font/></fonts><borders><border/><border><left style="thin"/><right style="thin"/><top style="thin"/><bottom style="thin"/></border></borders>
      <cellXfs><xf/><xf borderId="1"/><xf><alignment textRotation="255"/></xf></cellXfs></styleSheet>`,
    'a.xml': `<worksheet><dimension ref="A1:C1048576"/><cols><col min="1" max="1" width="3"/><col min="4" max="4" width="9" hidden="1"/></cols>
      <sheetData><row r="1">${cell('A1', 2, '个人情况')}${cell('B1', 1, '姓名')}${cell('D1', 0, '底价')}</row><row r="2">${cell('B2', 1, '籍贯')}<c r="C2" s="1"/></row><row r="6">${cell('A6', 1, '合计')}</row></sheetData>
      <mergeCells><mergeCell ref="A1:A5"/></mergeCells></worksheet>`,
  }
  await show('xlsx', await workbook('', { parts }))
  const words = page.getByText('个人情况')
  await expect.element(words).toBeVisible()
  const { scrollWidth, clientWidth, scrollHeight, clientHeight } = words.element()
  expect([scrollWidth <= clientWidth, scrollHeight <= clientHeight]).toEqual([true, true])
  // their upper lines
  for (const name of ['籍贯', '合计']) {
    const cell = page.getByRole('cell', { name }).element()
    const { left, top } = cell.getBoundingClientRect()
    expect(document.elementFromPoint(left + 10, top + 0.5)).toBe(cell)
  }
  for (const unseen of [/共 .* 行/, '底价']) expect(page.getByText(unseen).query()).toBeNull()
})

test('pictures that an office keeps in cells stand there, in place of their formulas', async () => {
  const parts = {
    'cellimages.xml': `<images><pic><cNvPr name="ID_1" descr="茶杯"/><blip r:embed="r0"/></pic></images>`,
    'cup.svg': '<svg xmlns="http://www.w3.org/2000/svg" width="4" height="4"/>',
    '_rels/cellimages.xml.rels': relations('cup.svg'),
  }
  const cell = '<c r="A1" t="str"><f>_xlfn.DISPIMG("ID_1",1)</f><v>=DISPIMG("ID_1",1)</v></c>'
  await show('xlsx', await workbook(`<row r="1">${cell}<c r="B1"><v>12</v></c></row>`, { parts }))
  await expect.element(page.getByRole('img', { name: '茶杯' })).toBeVisible()
  expect(page.getByText('DISPIMG').query()).toBeNull()
})

test('links in cells lead to web pages and to other cells, and cells are copied as other tables take them', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  onTestFinished(() => open.mockRestore())
  const cell = (name: string, words: string) => `<c r="${name}" t="inlineStr"><is><t>${words}</t></is></c>`
  await show(
    'xlsx',
    await workbook(
      `<row r="1">${cell('A1', '网页')}${cell('C1', '说 "明"\n后文')}</row><row r="2">${cell('A2', '去末尾')}${cell('B2', '乙')}</row>
       <row r="900">${cell('A900', '末尾')}</row>`,
      {
        after: `<hyperlinks><hyperlink ref="A1" r:id="r0"/><hyperlink ref="A2" location="'甲'!A900"/></hyperlinks>`,
        links: '<Relationship Id="r0" Target="https://wanted.test/夜市?a=1&amp;b=2" TargetMode="External"/>',
      },
    ),
  )
  await page.getByRole('link', { name: '网页' }).click()
  expect(open.mock.calls).toEqual([['https://wanted.test/夜市?a=1&b=2', '_blank', 'noopener']])

  const [first, last] = [page.getByText('网页').element(), page.getByText('乙').element()]
  document.getSelection()!.setBaseAndExtent(first, 0, last, 1)
  await expect.element(page.getByText('A1:C2')).toBeInTheDocument()
  await copy()
  await expect.poll(paste).toMatchObject({ text: '网页\t\t"说 ""明""\n后文"\n去末尾\t乙\t' })

  await page.getByRole('link', { name: '去末尾' }).click()
  await expect.element(page.getByText('末尾', { exact: true })).toBeInViewport()
})

test('a text is read in its own letters though the last one is damaged', async () => {
  await show('txt', text(new TextEncoder().encode('记录：磐井').slice(0, -1)))
  await expect.element(page.getByText('记录：磐')).toBeVisible()
})

/** Of a Chinese letter. */
const HALF = [0xb7]
/** Browsers write no older encodings, but read them. */
function encode(words: string, encoding: string): Uint8Array<ArrayBuffer> {
  const decoder = new TextDecoder(encoding)
  const codes = new Map<string, number[]>()
  const learn = (...bytes: number[]): void => {
    const letter = decoder.decode(Uint8Array.from(bytes))
    if (letter.length === 1 && letter !== '\ufffd' && !codes.has(letter)) codes.set(letter, bytes)
  }
  for (let first = 0; first < 256; first++) learn(first)
  for (let first = 0x81; first < 255; first++) for (let second = 0x40; second < 255; second++) learn(first, second)
  return Uint8Array.from(Array.from(words).flatMap((letter) => codes.get(letter) ?? HALF))
}

const NAMES = '王伟,李秀英\n张敏,刘静\n陈丽,杨强\n黄磊,赵军\n吴洋,周勇\n徐艳,孙杰\n马娟,朱涛\n胡明,郭超\n何兰,高霞'
test.each([
  ['big5', '品名,數量,單價,備註\n會議桌,12,3200.50,請於月底前送達臺北辦公室\n辦公椅,40,890.00,顏色與去年的相同'],
  [
    'shift_jis',
    '品名,数量,単価,備考\n会議用テーブル,12,3200.50,月末までに東京の事務所へお届けください\nいす,40,890.00,去年と同じ色です',
  ],
  [
    'euc-kr',
    '품명,수량,단가,비고\n회의용 탁자,12,3200.50,월말까지 서울 사무실로 보내 주십시오\n의자,40,890.00,작년과 같은 색입니다',
  ],
  ['windows-1251', 'Товар,Количество,Цена\nСтол для переговоров,12,3200.50\nСтул для посетителей,40,890.00'],
  ['gb18030', '品名,数量,单价\n会议桌,12,3200.50'],
  ['koi8-r', 'передача вывода в протокол процессу сбора протоколов'],
  ['gb18030', NAMES],
  ['gb18030', '姓名,性别\n侯海,女\n王军,男\n罗然兰,女\n侯鹏,男\n刘明,女'],
  ['gb18030', '学号,性别\n20244927,男\n20247011,女\n20249282,女\n20248876,女\n20240574,女\n20245843,女'],
  [
    'gb18030',
    '编号,品名,数量,单位,单价\n1,番茄,376,支,223\n2,大米,203,袋,361\n3,阀门,92,双,373\n4,鸡肉,288,双,776\n5,办公桌,90,盒,735',
  ],
  // some programs cut cells off in the middle of a letter
  ['gb18030', NAMES.replaceAll(/[伟英静强军勇杰涛超](?=[,\n])/g, '\ufffd')],
  ['gb18030', `${'Desk lamp,ok,12.50\n'.repeat(9)}Desk,缺货,8.00`],
])('an older text in %s keeps its words: %s', async (encoding, words) => {
  await show('txt', text(encode(words, encoding)))
  await expect.poll(() => document.querySelector('pre')?.textContent).toBe(words)
  endShow()
  await show('csv', text(encode(words, encoding)))
  await expect.poll(filledCells).toEqual(words.split(/[,\n]/))
})

test('notes above a Markdown text are no heading of it', async () => {
  await show('md', text('---\ntitle: 夜市\ntags: [甲]\n---\n\n# 正文\n'))
  await expect.element(page.getByText('title: 夜市')).toBeVisible()
  await expect.element(page.getByRole('heading')).toHaveTextContent('正文')
})

/** Slides with these shapes, a slide each. */
const slides = (...sheets: string[]) =>
  pack({
    'ppt/presentation.xml': `<p:presentation><p:sldIdLst>${sheets.map((_, index) => `<p:sldId r:id="r${index}"/>`).join('')}</p:sldIdLst></p:presentation>`,
    'ppt/_rels/presentation.xml.rels': relations(...sheets.map((_, index) => `${index}.xml`)),
    ...Object.fromEntries(
      sheets.map((shapes, index) => [
        `ppt/${index}.xml`,
        `<p:sld><p:cSld><p:spTree>${shapes}</p:spTree></p:cSld></p:sld>`,
      ]),
    ),
  })
/** A shape of 400 by 200 pixels. */
const box = (content: string, look = '') =>
  `<p:sp><p:spPr><a:xfrm><a:off x="0" y="0"/><a:ext cx="3810000" cy="1905000"/></a:xfrm>${look}</p:spPr>${content}</p:sp>`

const run = (words: string, font = '') => `<w:r><w:rPr><w:rFonts ${font}/></w:rPr><w:t>${words}</w:t></w:r>`
/** A text document that names its main part as it likes. */
const textDocument = (body: string, path = 'word/document.xml', parts: Record<string, string> = {}) =>
  pack({
    ...Object.fromEntries(Object.entries(parts).map(([name, part]) => [`word/${name}`, part])),
    '_rels/.rels': `<Relationships><Relationship Id="r0" Type="http://schemas.openxmlformats.org/officeDocument/2006/relationships/officeDocument" Target="${path}"/></Relationships>`,
    [path]: `<w:document><w:body>${body}</w:body></w:document>`,
    [path.replace('/', '/_rels/').concat('.rels')]: relations(
      'theme/theme1.xml',
      'styles.xml',
      'numbering.xml',
      ...Object.keys(parts),
    ),
    'word/styles.xml': `<w:styles><w:docDefaults><w:rPrDefault><w:rPr>
      <w:rFonts w:asciiTheme="minorHAnsi" w:eastAsiaTheme="minorEastAsia" w:hAnsiTheme="minorHAnsi"/></w:rPr></w:rPrDefault></w:docDefaults></w:styles>`,
    'word/theme/theme1.xml': `<a:theme><a:themeElements><a:fontScheme><a:minorFont><a:latin typeface="Calibri"/><a:ea typeface=""/>
      <a:font script="Hans" typeface="宋体"/></a:minorFont></a:fontScheme></a:themeElements></a:theme>`,
    'word/numbering.xml': `<w:numbering><w:abstractNum w:abstractNumId="0"><w:lvl w:ilvl="0"><w:lvlText w:val="%1."/></w:lvl></w:abstractNum>
      <w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num></w:numbering>`,
  })

test('a text document has the fonts that were chosen in it, where its defaults are those of the theme', async () => {
  const chosen = 'w:ascii="仿宋" w:hAnsi="仿宋" w:eastAsia="仿宋"'
  await show('docx', await textDocument(`<w:p>${run('正文')}${run('说明', chosen)}</w:p>`))
  await expect.element(page.getByText('正文')).toBeVisible()
  const fonts = ['正文', '说明'].map((words) => getComputedStyle(page.getByText(words).element()).fontFamily)
  expect(fonts).toEqual([expect.stringContaining('宋体'), expect.stringMatching(/^"?仿宋"?, serif$/)])
})

test('a form of a text document shows what is ticked, and has no empty page where a full one ends by a break', async () => {
  const box = 'w:ascii="Wingdings 2"'
  const line = (words: string) => `<w:p><w:pPr><w:spacing w:line="1500" w:lineRule="exact"/></w:pPr>${words}</w:p>`
  // what is typed behind a sign still names its font
  const boxes = `${run('R', box)}${run('是', box)}<w:r><w:sym w:font="Wingdings 2" w:char="F0A3"/></w:r>${run('否')}`
  const size =
    '<w:sectPr><w:pgSz w:w="9000" w:h="3000"/><w:pgMar w:top="0" w:bottom="0" w:left="0" w:right="0"/></w:sectPr>'
  const end = '<w:r><w:br w:type="page"/></w:r>'
  const formula = '<w:r><w:object><v:shape style="width:50pt;height:20pt"><v:imagedata/></v:shape></w:object></w:r>'
  const pages = [line(boxes), line(run('签字')), line(end)]
  pages.push(line(run('附件')), line(run('公式')), line(formula + end), line(run('完')))
  await show('docx', await textDocument(pages.join('') + size))
  await expect.element(page.getByText('完')).toBeVisible()
  expect(
    page
      .getByRole('article')
      .elements()
      .map(({ textContent }) => textContent),
  ).toEqual(['☑是□否签字', '附件公式', expect.not.stringContaining('完'), '完'])
})

test('signs of the fonts that keep them in places of their own are those signs, in texts and in slides', async () => {
  const symbol = 'w:ascii="Symbol" w:hAnsi="Symbol"'
  const line = `${run('\uf061 \uf0b3 25 \uf0b0C ', symbol)}<w:r><w:sym w:font="Symbol" w:char="F057"/></w:r><w:r><w:sym w:font="Wingdings" w:char="F028"/></w:r>`
  await show('docx', await textDocument(`<w:p>${line}</w:p>`))
  await expect.element(page.getByRole('article')).toHaveTextContent('α ≥ 25 °C Ω☎')

  const typed = (font: string, words: string) =>
    `<a:r><a:rPr><a:latin typeface="${font}"/></a:rPr><a:t>${words}</a:t></a:r>`
  const bullet = '<a:pPr><a:buFont typeface="Symbol"/><a:buChar char="Þ"/></a:pPr>'
  const words = `<a:p>${bullet}${typed('Symbol', '\uf0b1 5 \uf06dm')}${typed('Wingdings', 'Øà 3×4 m²')}</a:p>`
  await show('pptx', await slides(box(`<p:txBody>${words}</p:txBody>`)))
  await expect.element(page.getByRole('article')).toHaveTextContent('⇒ ± 5 μm➢→ 3×4 m²')
})

test('shapes of slides have the form, the colours and the place for words that their file tells', async () => {
  const words = (text: string) => `<p:txBody><a:p><a:r><a:t>${text}</a:t></a:r></a:p></p:txBody>`
  const named = '<a:solidFill><a:prstClr val="medSeaGreen"/></a:solidFill>'
  const point = (step: string, x: string, y: string) => `<a:${step}><a:pt x="${x}" y="${y}"/></a:${step}>`
  // a quarter of the box, as an office writes its own shapes
  const drawn = `<a:custGeom><a:gdLst><a:gd name="textAreaLeft" fmla="*/ 10800 w 21600"/></a:gdLst>
    <a:rect l="textAreaLeft" t="vc" r="r" b="b"/><a:pathLst><a:path>${point('moveTo', 'textAreaLeft', 'vc')}${point('lnTo', 'r', 'vc')}
    ${point('lnTo', 'r', 'b')}${point('lnTo', 'textAreaLeft', 'b')}<a:close/></a:path></a:pathLst></a:custGeom>`
  const cube = '<a:prstGeom prst="cube"/>'
  await show('pptx', await slides(box(words('甲'), cube + named) + box(words('乙'), drawn + named)))
  await expect.element(page.getByText('乙')).toBeVisible()
  const slide = page.getByRole('article').element()
  const { left, top, width } = slide.getBoundingClientRect()
  const places = ['甲', '乙'].map((text) => {
    const letter = page.getByText(text).element().getBoundingClientRect()
    return [letter.left - left, letter.top - top].map((length) => Math.round((length / width) * 960))
  })
  // where an office puts them, in pixels of the slide
  expect(places).toEqual([
    [10, 55],
    [210, 105],
  ])
  const fills = [...slide.querySelectorAll('path')].map((path) => path.getAttribute('fill'))
  expect(fills).toEqual(['#3cb371', '#308f5a', '#63c28d', '#3cb371'])
})

test('formulas of slides without a picture beside them show as those of text documents do', async () => {
  const formula = `<m:oMath><m:f><m:num><m:r><m:t>a+1</m:t></m:r></m:num><m:den><m:r><m:t>2</m:t></m:r></m:den></m:f></m:oMath>`
  const shown = async () => {
    await expect.element(page.getByRole('article')).toHaveTextContent('甲a+12')
    return [...document.querySelectorAll('article math')].map((one) => one.outerHTML)
  }
  await show('docx', await textDocument(`<w:p>${run('甲')}${formula}</w:p>`))
  const expected = await shown()
  endShow()
  const slide = box(`<p:txBody><a:p><a:r><a:t>甲</a:t></a:r><a14:m>${formula}</a14:m></a:p></p:txBody>`)
  const choice = `<mc:Choice Requires="a14">${slide}</mc:Choice><mc:Fallback>${box('')}</mc:Fallback>`
  await show('pptx', await slides(`<mc:AlternateContent>${choice}</mc:AlternateContent>`))
  expect(await shown()).toEqual(expected)
  expect(expected).toHaveLength(1)
})

test('a text document with changes is shown as if all were accepted, and says so', async () => {
  const item = (text: string, mark = '') =>
    `<w:p><w:pPr><w:numPr><w:numId w:val="1"/></w:numPr><w:rPr>${mark}</w:rPr></w:pPr>${text}</w:p>`
  const gone = `<w:del>${run('作废').replaceAll('w:t>', 'w:delText>')}</w:del>`
  const items = [item(run('一')), item(gone, '<w:del/>'), item(run('前'), '<w:del/>'), item(run('后')), item(run('末'))]
  await show('docx', await textDocument(items.join(''), 'word/text.xml'))
  await expect.element(page.getByText('有修订，按全部接受显示')).toBeVisible()
  expect(page.getByRole('article').element().textContent).toBe('1.\t一2.\t前后3.\t末')
})

const paragraph = (...words: string[]): string => `<w:p>${words.join('')}</w:p>`
const row = (...cells: string[]): string =>
  `<w:tr>${cells.map((one) => `<w:tc>${paragraph(run(one))}</w:tc>`).join('')}</w:tr>`
const control = (inside: string): string => `<w:sdt><w:sdtPr/><w:sdtContent>${inside}</w:sdtContent></w:sdt>`
const marked = (inside: string): string => `<w:customXml w:element="a">${inside}</w:customXml>`
const sign = (kind: string, answer = ''): string =>
  `<w:r><w:fldChar w:fldCharType="${kind}">${answer && `<w:ffData>${answer}</w:ffData>`}</w:fldChar></w:r>`
const field = (code: string, answer = ''): string =>
  `${sign('begin', answer)}<w:r><w:instrText> ${code} </w:instrText></w:r>${sign('end')}`
const tick = (settings: string): string => field('FORMCHECKBOX', `<w:checkBox><w:sizeAuto/>${settings}</w:checkBox>`)
const entries = ['加急', '普通'].map((entry) => `<w:listEntry w:val="${entry}"/>`).join('')
const choice = (settings: string): string => field('FORMDROPDOWN', `<w:ddList>${settings}${entries}</w:ddList>`)

const inPage = (page: string) => textDocument('<w:altChunk r:id="r3"/>', undefined, { 'a.html': page })
const inArchive = (head: string, page: string) =>
  textDocument('<w:altChunk r:id="r3"/>', undefined, {
    'a.mht': `MIME-Version: 1.0\r\nContent-Type: multipart/related;\r\n  boundary="=_a"\r\n\r\n--=_a\r\nContent-Location: file:///C:/a.htm\r\n${head}\r\n\r\n${page}\r\n--=_a\r\nContent-Type: image/png\r\n\r\nPNG\r\n--=_a--`,
  })

test.each<[string, () => Promise<string>, string[][]]>([
  [
    'rows and cells of a table that stand in a form or are marked for other programs',
    () =>
      textDocument(
        `<w:tbl>${row('项目', '金额')}${control(row('车票', '12') + control(row('住宿', '30')))}${marked(row('餐费', '8'))}
          <w:tr>${control(`<w:tc>${paragraph(run('合计'))}</w:tc>`)}${marked(`<w:tc>${paragraph(run('50'))}</w:tc>`)}</w:tr></w:tbl>`,
      ),
    [['项目', '金额', '车票', '12', '住宿', '30', '餐费', '8', '合计', '50']],
  ],
  [
    'answers in older forms, and page numbers that nobody has counted yet',
    () =>
      textDocument(
        paragraph(
          field('MACROBUTTON NoMacro [姓名]'),
          run('有'),
          tick('<w:default w:val="0"/><w:checked/>'),
          run('无'),
          tick('<w:default w:val="0"/>'),
        ) +
          paragraph(choice('<w:result w:val="1"/>'), choice('')) +
          paragraph(run('第'), field('PAGE'), run('页共'), field('NUMPAGES'), run('页')),
      ),
    [['[姓名]有☒无☐', '普通加急', '第1页共1页']],
  ],
  [
    'a line, though empty, where a field has nothing to say',
    () => textDocument(paragraph(field('DOCVARIABLE Company')) + paragraph(run('收件人'))),
    [['\u200b', '收件人']],
  ],
  [
    'the pages of the last section before their text, under prefixes of its own',
    async () =>
      pack({
        'word/document.xml': `<ns0:document xmlns:ns0="http://schemas.openxmlformats.org/wordprocessingml/2006/main"><ns0:body>
          <ns0:sectPr><ns0:pgSz ns0:w="9000" ns0:h="9000"/></ns0:sectPr><ns0:p><ns0:fldSimple ns0:instr="PAGE"><ns0:r><ns0:t>7</ns0:t></ns0:r></ns0:fldSimple></ns0:p>
          <ns0:p><ns0:r><ns0:t><![CDATA[甲 < 乙]]></ns0:t></ns0:r></ns0:p></ns0:body></ns0:document>`,
      }),
    [['1', '甲 < 乙']],
  ],
  [
    'a web page inside',
    () =>
      inPage(
        `<html><head><title>题</title><style>p { color: red }</style></head><body><h1>夜市\n 安排</h1><p>地点&nbsp;<b>桥南</b><br>八点</p><script>document.write('脚本')</script>
          <table><tr><th>摊位</th><th>租金</th></tr><tr><td></td><td><p>30</p></td></tr></table><iframe><p>框</p></iframe></body></html>`,
      ),
    [['夜市 安排', '地点\u00a0桥南', '八点', '摊位\t租金', '\t30']],
  ],
  [
    'a web archive inside, in the national encoding',
    () =>
      inArchive(
        'Content-Transfer-Encoding: quoted-printable\r\nContent-Type: text/html;\r\n\tcharset="gb2312"',
        '<p class=3D"a">=C5=CD=\r\n=BE=AE</p>',
      ),
    [['磐井']],
  ],
  [
    'a web archive inside, packed as letters',
    () =>
      inArchive(
        'Content-Type: text/html; charset=utf-8\r\nContent-Transfer-Encoding: base64',
        'PHA+5aSc\r\n5biCPC9wPg==',
      ),
    [['夜市']],
  ],
])('a text document shows %s', async (_what, file, expected) => {
  await show('docx', await file())
  await expect
    .poll(() =>
      page
        .getByRole('article')
        .elements()
        .map((sheet) => Array.from(sheet.querySelectorAll('p'), ({ textContent }) => textContent)),
    )
    .toEqual(expected)
})

test('signs and formulas that older offices write as fields are those signs, and formulas as in newer files', async () => {
  const fields: [code: string, expected: string][] = [
    [String.raw`eq \o\ac(○,1)`, '①'],
    [String.raw`EQ \f(1,4)`, '<math><mfrac><mn>1</mn><mn>4</mn></mfrac></math>'],
    // some lists part by semicolons, so that a comma belongs to a figure
    [String.raw`EQ \f(1,5;2)`, '<math><mfrac><mn>1</mn><mo>,</mo><mn>5</mn><mn>2</mn></mfrac></math>'],
    [String.raw`EQ \r(,2)`, '<math><msqrt><mn>2</mn></msqrt></math>'],
    [String.raw`EQ \r(3,\f(1,8))`, '<math><mroot><mfrac><mn>1</mn><mn>8</mn></mfrac><mn>3</mn></mroot></math>'],
    [String.raw`EQ x\s\up6(2)y\s\do4(0)`, 'x<sup>2</sup>y<sub>0</sub>'],
    [String.raw`EQ \* jc2 \* "Font:宋体" \* hps21 \o\ad(\s\up 11(qiū),秋)`, '<ruby>秋<rt>qiū</rt></ruby>'],
    [String.raw`eq \o(AB,\s\up6(→))`, '<math><mover><mtext>AB</mtext><mo>→</mo></mover></math>'],
    [String.raw`eq \o\al(2,0)`, '<math><msubsup><mn>0</mn><mn>2</mn></msubsup></math>'],
    [
      String.raw`eq \b\lc\{(\a\al(a,b))`,
      '<math><mo>{</mo><mtable><mtr><mtd><mi>a</mi></mtd></mtr><mtr><mtd><mi>b</mi></mtd></mtr></mtable><mo></mo></math>',
    ],
    [String.raw`EQ \b \bc\| (x)`, '<math><mo>|</mo><mi>x</mi><mo>|</mo></math>'],
    [String.raw`eq \x\to(x)`, '<math><mover><mi>x</mi><mo>‾</mo></mover></math>'],
    [String.raw`eq \x(注意\, \(必做\))`, '注意, (必做)'],
  ]
  await show('docx', await textDocument(fields.map(([code]) => paragraph(field(code))).join('')))
  await expect.element(page.getByText('必做')).toBeVisible()
  const written = Array.from(document.querySelectorAll('article p'), ({ innerHTML }) =>
    innerHTML.replaceAll(/<\/?(?:span|mrow)\b[^>]*>/g, ''),
  )
  expect(written).toEqual(fields.map(([, expected]) => expected))
})

test('tabs inside of texts lead where those beside them do, and columns are as wide as their cells say', async () => {
  const line = (words: string) =>
    `<w:p><w:pPr><w:tabs><w:tab w:val="right" w:pos="7000"/></w:tabs></w:pPr>${words}</w:p>`
  const cell = (words: string, width: number) =>
    `<w:tc><w:tcPr><w:tcW w:w="${width}" w:type="dxa"/></w:tcPr>${paragraph(run(words))}</w:tc>`
  const table = (grid: number[], widths: [number, number]) =>
    `<w:tbl><w:tblGrid>${grid.map((width) => `<w:gridCol w:w="${width}"/>`).join('')}</w:tblGrid>
      <w:tr>${cell('编号', widths[0])}${cell('138-0013-8000', widths[1])}</w:tr></w:tbl>`
  // in the second one an office has made room for long words
  const tables = table([3000, 3000], [1500, 4500]) + paragraph() + table([1500, 4500], [3000, 3000])
  const lines = [line(`${run('甲')}<w:r><w:tab/></w:r>${run('六月')}`), line(run('甲\t六月'))]
  await show('docx', await textDocument(lines.join('') + tables))
  await expect.element(page.getByText('编号').first()).toBeVisible()
  const range = document.createRange()
  const ends = Array.from(document.querySelectorAll('article > div > div > p:has(span)'), ({ lastElementChild }) => {
    range.selectNodeContents(lastElementChild!)
    return Math.round(range.getBoundingClientRect().right)
  })
  expect(ends).toEqual([ends[0], ends[0]])
  for (const { cells } of document.querySelectorAll('tr'))
    expect(cells[1]!.offsetWidth / cells[0]!.offsetWidth).toBeCloseTo(3, 1)
})

/** A table as programs write them: its columns are alike, or not even counted, and only the cells may say how wide they are. */
const listTable = (rows: string[][], widths: number[] = [], settings = '') => {
  const grid = widths.map(() => '<w:gridCol w:w="1500"/>').join('')
  const cell = (words: string, width?: number) =>
    `<w:tc><w:tcPr>${width ? `<w:tcW w:w="${width}"/>` : ''}</w:tcPr>${words.startsWith('<') ? words : ''}${paragraph(words.startsWith('<') ? '' : run(words))}</w:tc>`
  const lines = rows.map((cells) => `<w:tr>${cells.map((words, index) => cell(words, widths[index])).join('')}</w:tr>`)
  return `<w:tbl><w:tblPr>${settings}</w:tblPr><w:tblGrid>${grid}</w:tblGrid>${lines.join('')}</w:tbl>`
}
const CONTACT = ['张晓雯', '13900001111', '010-62770000', '客户']
const NARROW = [900, 900, 900, 1500]
const NUMBERS = ['010-62770000-1001', '010-62770000-1002']
const MAIL = 'accounting_and_more@department.test'
const contacts = [...Array.from({ length: 70 }, () => CONTACT), ['诸葛文静', 'Thunderbolt', '无', '无']]

test.each<[string, string, whole: string[], broken?: string[]]>([
  ['on several pages, with its longest word on the last one', listTable(contacts, NARROW), [...CONTACT, 'Thunderbolt']],
  ['on several pages, whose columns have no widths', listTable(contacts), CONTACT],
  ['inside of another', listTable([['外', listTable([CONTACT], NARROW)]], [1000, 6500]), CONTACT],
  ['with a word that no page has room for', listTable([['a'.repeat(200), ...CONTACT]], [900, ...NARROW]), CONTACT],
  [
    'in which there is no room for an address',
    listTable([[...NUMBERS, MAIL, '需要在月底以前联系一次', '办公室在三楼最里面']], Array<number>(5).fill(1650)),
    NUMBERS,
    [MAIL],
  ],
  [
    'but not if its widths are fixed',
    listTable([CONTACT], NARROW, '<w:tblLayout w:type="fixed"/>'),
    ['张晓雯', '客户'],
    ['13900001111', '010-62770000'],
  ],
])('telephone numbers and words stay whole in a table %s', async (_which, table, whole, broken = []) => {
  await show('docx', await textDocument(table + paragraph(run('完'))))
  await expect.element(page.getByText('完')).toBeInTheDocument()
  const isWhole = (words: string): boolean =>
    page
      .getByText(words, { exact: true })
      .elements()
      .every((element) => element.getClientRects().length === 1)
  expect([...whole, ...broken].filter(isWhole)).toEqual(whole)
  const drawn = [...document.querySelectorAll<HTMLTableElement>('article > div > div > table')]
  const columns = drawn.map(({ rows: [first] }) => Array.from(first!.cells, ({ offsetWidth }) => offsetWidth))
  expect(columns).toEqual(columns.map(() => columns[0]))
  for (const one of drawn) expect(one.offsetWidth).toBeLessThanOrEqual(one.parentElement!.clientWidth)
})

test('words of a list stand straight behind numbers that are set to the right', async () => {
  const item = `<w:p><w:pPr><w:numPr><w:ilvl w:val="0"/><w:numId w:val="1"/></w:numPr></w:pPr>${run('条')}</w:p>`
  const numbering = `<w:numbering><w:abstractNum w:abstractNumId="0"><w:lvl w:ilvl="0"><w:numFmt w:val="lowerRoman"/>
    <w:lvlText w:val="%1."/><w:lvlJc w:val="right"/><w:pPr><w:ind w:left="2160" w:hanging="180"/></w:pPr></w:lvl></w:abstractNum>
    <w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num></w:numbering>`
  const address = await pack({
    'word/document.xml': `<w:d><w:body>${item.repeat(8)}</w:body></w:d>`,
    'word/_rels/document.xml.rels': relations('numbering.xml'),
    'word/numbering.xml': numbering,
  })
  await show('docx', address)
  await expect.element(page.getByText('条').last()).toBeVisible()
  const range = document.createRange()
  const ends = Array.from(document.querySelectorAll('article p'), ({ firstElementChild, lastElementChild }) => {
    range.selectNodeContents(firstElementChild!)
    const { left, right } = lastElementChild!.getBoundingClientRect()
    return [left, range.getBoundingClientRect().right, right].map(Math.round)
  })
  expect(ends).toEqual(ends.map(() => ends[0]))
  getSelection()!.selectAllChildren(page.getByRole('article').element())
  await copy()
  expect((await paste()).text.trim().split(/\n+/).slice(0, 3)).toEqual(['i.\t条', 'ii.\t条', 'iii.\t条'])
})

/** Letters as a shape, as offices write them into headers. */
const watermark = `<w:p><w:r><w:pict><v:shape id="PowerPlusWaterMarkObject1" fillcolor="#C0C0C0" style="position:absolute;width:600pt;height:100pt;
  rotation:-2949120f;mso-position-horizontal:center;mso-position-vertical:center"><v:textpath string="作废"/></v:shape></w:pict></w:r></w:p>`
const onPage = (offset: number, [width, height]: [number, number], shape: string) =>
  `<w:p><w:r><w:drawing><wp:anchor><wp:positionH relativeFrom="page"><wp:posOffset>${offset}</wp:posOffset></wp:positionH>
  <wp:extent cx="${width}" cy="${height}"/><wp:wrapNone/><a:graphic><a:graphicData><wps:wsp>${shape}</wps:wsp></a:graphicData></a:graphic></wp:anchor></w:drawing></w:r></w:p>`
/** At the left edge of the page. */
const beside = onPage(
  95_250,
  [762_000, 762_000],
  `<wps:txbx><w:txbxContent>${paragraph(run('姓名'))}</w:txbxContent></wps:txbx>`,
)
/** A little larger than the page. */
const ground = onPage(
  -95_250,
  [8_000_000, 11_000_000],
  '<wps:spPr><a:prstGeom prst="rect"/><a:solidFill><a:srgbClr val="DDEEFF"/></a:solidFill></wps:spPr>',
)

test('a narrow panel takes only the empty margins of a text document', async () => {
  const shown = async (body: string, header = '') => {
    const section = '<w:sectPr><w:headerReference r:id="r3"/></w:sectPr>'
    const next = '<w:r><w:br w:type="page"/></w:r>'
    const parts = { 'header.xml': `<w:hdr>${header}</w:hdr>` }
    await show(
      'docx',
      await textDocument(paragraph(run('正文')) + body + paragraph(next, run('完')) + section, undefined, parts),
    )
    await page.viewport(460, 800)
    await expect.poll(() => page.getByRole('article').elements()).toHaveLength(2)
    const [text, ...pages] = [page.getByText('正文').element(), ...page.getByRole('article').elements()]
    const { left, top } = text!.getBoundingClientRect()
    return { text: [left, top], widths: pages.map((sheet) => sheet.getBoundingClientRect().width) }
  }
  const plain = await shown('')
  endShow()
  // neither blanks behind a line nor a watermark count, and this takes no room
  expect(await shown(paragraph(run(`姓名：${' '.repeat(300)}`)), watermark)).toEqual(plain)
  await expect.element(page.getByRole('img', { name: '作废' }).first()).toBeVisible()
  getSelection()!.selectAllChildren(page.getByRole('article').first().element())
  expect(String(getSelection())).not.toContain('作废')
  endShow()
  // nobody misses the edges of a cover's colour
  expect(await shown(ground)).toEqual(plain)
  expect(document.querySelector('article svg')).not.toBeNull()
  endShow()

  const { widths } = await shown(beside)
  expect(widths[0]).toBeLessThan(plain.widths[0]!)
  expect(widths).toEqual([widths[0], widths[0]])
  const name = page.getByText('姓名').element()
  const { left } = name.closest('article')!.parentElement!.getBoundingClientRect()
  expect(name.getBoundingClientRect().left).toBeGreaterThan(left)
})
