/*
 * Holds the sample files for trying uploads and previews, some read from the folder beside the
 * built service and others made in code. Contents are produced when `make` is called, so listing
 * the samples reads nothing from disk. `sampleFile` turns a name into a library entry that points
 * at the address where the sample is served; its `readyAt` of 0 lies in the past, so it counts as
 * processed from the start.
 */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { FILE_STATUS } from '../../shared/files'
import { drawScene } from '../account/drawScene'
import { drawPng } from './drawPng'
import type { LibraryFile } from './library'
import { writeDocument } from './writeDocument'
import { writeSound } from './writeSound'

/**
 * `make` may return its bytes at once or as a promise, so callers have to await it.
 */
export interface Sample {
  about: string
  make: () => Promise<Buffer> | Buffer
}

/** Files that lie beside the built service. */
export const readSample = (name: string) => readFile(join(__dirname, 'samples', name))

/**
 * The Markdown source is read as bytes and decoded as UTF-8 before it is turned into a document.
 */
const writeSample = async (name: string) => writeDocument(String(await readSample(name)))

/**
 * The script changes the first text node of the body, so the 10 must stay directly behind the
 * opening tag. It counts from 10 down to 0 and then leaves the text alone.
 */
const COUNTDOWN = `<!doctype html><meta charset="utf-8"><title>倒数</title>
<body style="font:bold 30vmin system-ui;display:grid;place-content:center;height:95vh">10
<script>let left = 10; setInterval(() => { if (left > 0) document.body.firstChild.data = --left }, 1000)</script>`

/** Files to try uploads and previews with, by the names under which they are saved. */
export const SAMPLES: Record<string, Sample> = {
  '租房合同.pdf': { about: '一页的合同', make: () => readSample('contract.pdf') },
  '补充协议.docx': { about: '标题、列表和表格', make: () => writeSample('agreement.md') },
  '本周科技新闻.docx': { about: '一页的摘要', make: () => writeSample('news.md') },
  '夜市调研.docx': {
    about: '两页，有页眉、脚注、图表、表格和公式',
    make: () => readSample('market.docx'),
  },
  '半年收支.xlsx': { about: '一张工作表', make: () => readSample('spending.xlsx') },
  '各地销售.xlsx': { about: '五张工作表，有图表和图片', make: () => readSample('sales.xlsx') },
  '去年销售.xls': { about: '同样的表格，存成旧格式', make: () => readSample('sales.xls') },
  '把会议开短.pptx': { about: '五页幻灯片', make: () => readSample('slides.pptx') },
  '夜市.jpeg': { about: '960 × 640', make: () => readSample('market.jpeg') },
  '练习题.png': { about: '上半页有两道题', make: () => readSample('exercises.png') },
  '小图.png': { about: '40 × 40，比识别需要的小', make: () => drawPng(40, 40) },
  '长条.png': { about: '7000 × 30', make: () => drawPng(7_000, 30) },
  '大图.png': { about: '约 4 MB，上传前会被压缩', make: () => drawPng(1_900, 1_400, 75) },
  '补充协议.md': { about: '同一份协议的原文', make: () => readSample('agreement.md') },
  '单词.txt': { about: '三行文字', make: () => Buffer.from('linger 逗留\ndawn 黎明\nharbour 港湾\n') },
  '交通费.csv': {
    about: '一张小表',
    make: () => Buffer.from('日期,地点,金额\n2025-09-03,南山,28.00\n2025-09-10,东湖,32.50\n'),
  },
  '倒数.html': { about: '会自己倒数的网页', make: () => Buffer.from(COUNTDOWN) },
  '山谷.svg': { about: '矢量图', make: () => Buffer.from(drawScene('morning')) },
  '采访录音.wav': { about: '两分半钟的轻声', make: () => writeSound(150) },
  '灯会地图.png': { about: '960 × 540', make: () => readSample('map.png') },
  '灯笼.webp': { about: '同样大小，较新的格式', make: () => readSample('lanterns.webp') },
  '小球.webm': { about: '四秒钟的短片，没有声音', make: () => readSample('ball.webm') },
}

/**
 * Sample names hold Chinese characters, so they are encoded here; the folder has to match the
 * route that serves the samples.
 */
export const sampleAddress = (origin: string, name: string) => `${origin}/files/${encodeURIComponent(name)}`

/** A sample as if the user had uploaded it long ago. */
export const sampleFile = (fileName: string, origin: string): LibraryFile => ({
  fileId: `sample-${fileName}`,
  fileName,
  fileUrl: sampleAddress(origin, fileName),
  fileStatus: FILE_STATUS.SUCCESS,
  createdAt: 0,
  readyAt: 0,
})
