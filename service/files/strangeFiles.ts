/*
 * Supplies samples that test how previews cope with bad input: one group carries scripts, foreign
 * addresses or markup, the other is cut off, empty, mislabelled or in an old encoding. Both have
 * the same shape as the ordinary samples, so the same pages list and serve them.
 */
import { drawPng } from './drawPng'
import { readSample, type Sample } from './samples'
import { writeDocument } from './writeDocument'

/**
 * A string is written as UTF-8, while a Buffer keeps its bytes as they are, which the sample in
 * the old encoding depends on.
 */
const text = (about: string, content: string | Buffer): Sample => ({ about, make: () => Buffer.from(content) })

/**
 * The start of the file stays intact, so it still looks like its format. Word, Excel and
 * PowerPoint files are ZIP archives with their directory at the end, which is lost here.
 */
const half = (about: string, make: () => Promise<Buffer>): Sample => ({
  about,
  make: async () => {
    const whole = await make()
    // An odd length is rounded down: of 101 bytes, 50 remain.
    return whole.subarray(0, whole.length / 2)
  },
})

/** Nothing in these may do anything when they are shown. */
const HOSTILE: Record<string, Sample> = {
  '会动的网页.html': text(
    '脚本会想读出外面的页面',
    '<!doctype html><title>普通网页</title><p id="a">没有读到任何东西。</p><script>try { document.querySelector("#a").textContent = "读到了：" + parent.document.title + localStorage.length } catch {} ; try { top.location = "https://site.example/" } catch {}</script>',
  ),
  '带脚本的图.svg': text(
    '图里有脚本和外部地址',
    '<svg xmlns="http://www.w3.org/2000/svg" width="200" height="100" onload="alert(1)"><script>alert(2)</script><rect width="200" height="100" fill="#5b8def"/><image href="https://site.example/track.png" width="1" height="1"/></svg>',
  ),
  '带标记的笔记.md': text(
    '标题、链接和图片都不怀好意',
    '# <img src=x onerror=alert(1)>标题\n\n[点我](javascript:alert(2)) ![图](https://site.example/track.png)\n\n<iframe src="https://site.example/"></iframe>\n\n正文可以正常阅读。',
  ),
  '夹带网页的文档.docx': { about: '文档里有带脚本的网页和链接', make: () => readSample('hostile.docx') },
  '带脚本的幻灯片.pptx': { about: '文字、字体和颜色里都有标记', make: () => readSample('hostile.pptx') },
  '公式.csv': text(
    '以等号开头的格子',
    '姓名,金额\n小满,"=HYPERLINK(""https://site.example/"",""点我"")"\n周远,"=1+1"\n',
  ),
  '<b>粗体<b>.txt': text('名字里有标记', '名字应当原样显示。'),
}

/** These can't be read, or not as they say. */
const BROKEN: Record<string, Sample> = {
  '半份合同.pdf': half('只有前一半', () => readSample('contract.pdf')),
  '半份文档.docx': half('只有前一半', () => writeDocument('# 没有写完')),
  '半份表格.xlsx': half('只有前一半', () => readSample('analysis.xlsx')),
  '半份幻灯片.pptx': half('只有前一半', () => readSample('slides.pptx')),
  '半张图.png': half('只有前一半', async () => Promise.resolve(drawPng(400, 300, 60))),
  '空文件.pdf': text('没有内容', ''),
  '其实是文字.docx': text('内容不是名字说的那种', '这是一段普通的文字。'),
  // 姓名,城市 / 小满,海城 in the older Chinese encoding
  '旧编码.csv': text('使用旧的中文编码', Buffer.from('d0d5c3fb2cb3c7cad00ad0a1c2fa2cbaa3b3c70a', 'hex')),
}

export const strangeFiles = { hostile: HOSTILE, broken: BROKEN }
