/*
 * Makes outlines for slides, either from the headings of a Markdown report or from a fixed set of
 * chapters around a topic. Both ways lead through `entry`, which shortens titles and gives each
 * chapter and page a random id, so the same input never yields the same ids twice.
 */
import { randomUUID } from 'node:crypto'
import type { PptChapter } from '../../shared/service/slides'

/** What a title may have in the application's editor. */
const LONGEST = 30
/**
 * Marks and footnotes such as `[^12]` go first, so they don't use up the thirty characters.
 */
const cut = (text: string) => text.replaceAll(/[*`]|\[\^\d+\]/g, '').slice(0, LONGEST)

/**
 * Pages are entries too, made without pages of their own, which ends the recursion.
 */
const entry = (title: string, pages: string[] = []): PptChapter => ({
  id: randomUUID(),
  chapterTitle: cut(title),
  chapterContents: pages.map((page) => entry(page)),
})

/** A chapter for each heading of the report; its pages are the chapter's conclusion and its smaller headings. */
export function outlineOfReport(report: string): { title: string; chapters: PptChapter[] } {
  // What precedes the first "## " holds the report's title. "### " doesn't split, since the
  // pattern wants a space after two signs.
  const [opening = '', ...parts] = report.split(/^## /m)
  const chapters = parts.map((part) => {
    const [heading = ''] = part.split('\n')
    // Takes the first bold text up to its first comma or full stop: "**结论：步行减少了，" gives "步行减少了".
    const conclusion = /\*\*(?:结论：)?(.+?)[，。]/.exec(part)?.[1] ?? '要点'
    const smaller = [...part.matchAll(/^### (.+)$/gm)].map(([, title = '']) => title)
    return entry(heading.replace(/^([一二三四五六七八九十]+、|\d+\. )/, ''), [
      conclusion,
      ...(part.includes('\n|') ? ['用数字说话'] : []),
      ...smaller,
    ])
  })
  return { title: cut(/^# (.+)$/m.exec(opening)?.[1] ?? '报告'), chapters }
}

const PARTS = {
  为什么现在谈它: ['背景', '谁会关心'],
  现状: ['看得见的变化', '还没有解决的问题'],
  关键的问题: ['最常见的误会', '真正的原因'],
  可以怎样做: ['第一步', '需要谁帮忙', '花多少时间'],
  一个例子: ['开始以前', '三个月以后'],
  接下来: ['本周就能做的事', '怎样知道有没有用'],
}

export const outlineAbout = (topic: string): { title: string; chapters: PptChapter[] } => ({
  title: cut(topic) || '未命名的演示',
  chapters: Object.entries(PARTS).map(([title, pages]) => entry(title, pages)),
})
