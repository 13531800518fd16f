/*
 * Serves what a page offers before a question is asked: prompts for the slash menu, writing forms
 * with the services behind them, and categories, styles and topics for writing. The handlers
 * mostly return the fixed tables below, while binding marks a conversation by its specialType. The
 * codes TRANSLATION and HOMEWORK are also what chooseFor compares a conversation's serviceType
 * with, so both sides must use these constants.
 */
import { prompts, type SlashPrompt, writing, type WritingPrompt } from '../../shared/service/prompts'
import { conversationNamed } from '../conversations/routes'
import { writingForms } from '../home/writingForms'
import { answers } from '../http/routes'

/** Code of the service that translates. */
export const TRANSLATION = 'translate-text'
/** Code of the service that marks solved problems. */
export const HOMEWORK = 'mark-homework'
const BRANDED_WRITING = 1

const recommended: SlashPrompt[] = [
  { id: 1, title: '安排行程', content: '帮我安排一次两天的旅行，写出每天的行程和预算。' },
  { id: 2, title: '对比方案', content: '用表格对比这几个方案的优点、缺点和费用：' },
  { id: 3, title: '写代码', content: '用 Python 写一段代码，作用是：' },
  { id: 4, title: '讲解公式', content: '用简单的例子讲解这个数学公式：' },
  { id: 5, title: '查新闻', content: '搜索今天的新闻，挑出最重要的三条。' },
  { id: 6, title: '讲故事', content: '给孩子讲一个睡前故事，主角是一只猫。' },
]

/**
 * An empty keyword is part of every title, so it brings the whole list.
 */
export const slashPrompts = answers(prompts.slash, (call) => ({
  recommend_prompts: recommended.filter(({ title }) => title?.includes(call.text('keyword'))),
  user_prompts: [],
}))

/** Services that a capability finds by their place behind the writing forms: translation, then two ways to solve. */
const services: WritingPrompt[] = [
  { id: 2, name: '文本翻译', code: TRANSLATION, children: [] },
  {
    id: 3,
    name: '解题答疑',
    children: [
      { id: 31, name: '解题', code: 'solve-problem' },
      { id: 32, name: '批改', code: HOMEWORK },
    ],
  },
]

const CATEGORIES = { 工作总结: ['正式', '简洁'], 活动策划: ['活泼', '正式'], 读后感: ['真诚', '细腻'] }

export const promptRoutes = [
  slashPrompts,
  answers(writing.prompts, ({ origin }) => [writingForms(origin), ...services]),
  answers(writing.template, () => ({ content: [], guide: '说说您想写什么' })),
  answers(writing.bind, (call) => {
    conversationNamed(call, 'chatId').specialType = BRANDED_WRITING
  }),
  answers(writing.categories, () => ({
    common: Object.fromEntries(Object.entries(CATEGORIES).map(([name, style]) => [name, { style }])),
  })),
  answers(writing.matchCategory, (call) => {
    const [first] = Object.entries(CATEGORIES)
    // The first two characters of a name are enough: a text with "活动" finds 活动策划. If several fit,
    // the order of the table decides, and a text that fits none gets the first category.
    const known = Object.entries(CATEGORIES).find(([name]) => call.text('content').includes(name.slice(0, 2))) ?? first
    // The first style listed is the one suggested, 活泼 for 活动策划.
    const [category = '', [style = ''] = []] = known ?? []
    return { common: { category, style }, xhs: { category: '生活' }, longText: { category } }
  }),
  answers(writing.topics, () => [
    { title: '把会议开短', content: '写一篇讲怎样把一小时的会开成二十分钟的文章。' },
    { title: '阳台上的春天', content: '写一篇介绍三种好养的阳台植物的文章。' },
  ]),
]
