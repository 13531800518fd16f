/** What will come of a task, judged by the words of its question. */
import type { DrawnKind } from '../../shell/ui/things/KindDrawing'

const WORDS: readonly (readonly [DrawnKind, RegExp])[] = [
  ['page', /网页|网站|计时器|页面|html/i],
  ['slides', /幻灯片|ppt|演示|演讲/i],
  ['picture', /图片|海报|插画|封面|设计|logo/i],
  ['sheet', /表格|账单|数据|收支|图表|excel/i],
]

export const kindOf = (question: string): DrawnKind => WORDS.find(([, words]) => words.test(question))?.[0] ?? 'text'

export const kindNames: Readonly<Record<DrawnKind, string>> = {
  text: '文档',
  sheet: '表格',
  slides: '演示文稿',
  picture: '图片',
  page: '网页',
}
