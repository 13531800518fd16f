/** The frames of a long research report: what was looked up for each of its chapters, then its text in pieces. */
import type { DeepReportFrame } from '../renderer/markdown'

const CHAPTERS = 40
const PAGES = 10

const frame = (type: string, data: DeepReportFrame['data']): string => JSON.stringify({ code: 0, type, data })

function learn(chapter: number): string[] {
  const chapterTitle = `${chapter + 1}. 第 ${chapter + 1} 个问题`
  const search = Array.from({ length: PAGES }, (_, page) => {
    const id = chapter * PAGES + page + 1
    return { id, title: `第 ${id} 篇资料`, summary: '一份短记录，附有表格和照片。', url: `https://site.test/${id}` }
  })
  const found = [{ thinking: '先弄清楚**从哪里来**，再看为什么。' }, { sq: ['客流 时段', '停留 时间'] }, { search }]
  return found.map((part) => frame('deep_report_learning', { learning: { chapterTitle, ...part } }))
}

/** @param parts of the text */
export const reportFrames = (parts: readonly string[]): string[] => [
  frame('deep_report_outline', { outline: { thinking: '需要回答四十个问题。' } }),
  ...Array.from({ length: CHAPTERS }, (_, chapter) => learn(chapter)).flat(),
  ...parts.map((content) => frame('deep_report_content', { content: { content } })),
  JSON.stringify({ code: 0, type: 'done', data: { consume: 60_000 }, sid: '1' }),
]
