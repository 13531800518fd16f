/*
 * Builds a document long enough to try the editor with, in two editions that share headings'
 * places and paragraph order but not their words. Each block is made as Markdown and as HTML at
 * once, so both forms of a version say the same. The text follows from index and edition alone and
 * is the same at every call.
 */
import type { StoredVersion } from '../articles'

const BLOCKS = 900
const DAY = 24 * 60 * 60_000

const PLACES = ['桥南', '茶亭', '水边', '老街', '码头', '梧桐路', '后山']
const PEOPLE = ['小周', '阿宁', '老陈', '小林', '王阿姨']
const DEEDS = ['数过了路灯', '记下了水位', '问了三家店', '重新画了地图', '等到了最后一班船']
const REMARKS = [
  '结果和上个月差得不多，只是傍晚的人明显多了，排队的时间也跟着长了一些',
  '大家都说应该早一点开始，可是真正到了那个时候，愿意出门的又只有几个人',
  '原来的办法并没有错，错在没有人告诉后来的人为什么要这样做',
  '下雨的那几天没有记录，所以这里的平均数只能当作参考，不能当作结论',
]
/**
 * Wraps around the end of the list, so any index from 0 up finds an entry as long as the list
 * isn't empty.
 */
const pick = <T>(list: readonly T[], index: number): T => list[index % list.length]!

/** About 110 characters; every paragraph of one edition differs from that of the other. */
function writeParagraph(index: number, edition: number): string {
  const day = `第${index + 1}天${edition === 1 ? '上午' : '下午'}`
  // The edition moves the person and the deed on by one, while place and remark depend on the
  // index alone.
  const who = pick(PEOPLE, index * 3 + edition)
  return `${day}，${who}在${pick(PLACES, index)}${pick(DEEDS, index + edition)}。${pick(REMARKS, index)}。${who}把这些写进了本子，又在旁边画了一条线，说明天还要再来看一次，看看到底是哪里不一样，如果还是一样，就再换一个地方看。`
}

function writeEdition(edition: number): Pick<StoredVersion, 'content' | 'richContent'> {
  const blocks = Array.from({ length: BLOCKS }, (_, index): [markdown: string, html: string] => {
    // Every 30th block is a heading, which makes 30 sections of 900 blocks: index 60 is the
    // heading of section 3. Blocks 7 and 12 of each section are a quotation and a list item.
    if (index % 30 === 0) {
      const heading = `第 ${index / 30 + 1} 节 ${pick(PLACES, index / 30)}${edition === 1 ? '' : '再记'}`
      return [`## ${heading}`, `<h2>${heading}</h2>`]
    }
    const text = writeParagraph(index, edition)
    if (index % 30 === 7) return [`> ${text}`, `<blockquote><p>${text}</p></blockquote>`]
    if (index % 30 === 12) return [`- ${text}`, `<ul><li><p>${text}</p></li></ul>`]
    return [text, `<p>${text}</p>`]
  })
  return {
    content: blocks.map(([markdown]) => markdown).join('\n\n'),
    richContent: blocks.map(([, html]) => html).join(''),
  }
}

/** Its beginning, in Markdown: about 110 characters a block. */
export const writeRecord = (blocks: number): string =>
  writeEdition(1).content.split('\n\n').slice(0, blocks).join('\n\n')

/** 100,000 characters, and a version before in which every paragraph differs. */
export const writeLongDocument = (now: number): StoredVersion[] => [
  { title: '九百天的记录', ...writeEdition(1), at: now - DAY },
  { title: '九百天的记录', ...writeEdition(2), at: now - 60_000 },
]
