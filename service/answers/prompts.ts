import { prompts, type SlashPrompt } from '../../shared/service/prompts'
import { answers } from '../http/routes'

const recommended: SlashPrompt[] = [
  { id: 1, title: '安排行程', content: '帮我安排一次两天的旅行，写出每天的行程和预算。' },
  { id: 2, title: '对比方案', content: '用表格对比这几个方案的优点、缺点和费用：' },
  { id: 3, title: '写代码', content: '用 Python 写一段代码，作用是：' },
  { id: 4, title: '讲解公式', content: '用简单的例子讲解这个数学公式：' },
  { id: 5, title: '查新闻', content: '搜索今天的新闻，挑出最重要的三条。' },
  { id: 6, title: '讲故事', content: '给孩子讲一个睡前故事，主角是一只猫。' },
]

export const slashPrompts = answers(prompts.slash, (call) => ({
  recommend_prompts: recommended.filter(({ title }) => title?.includes(call.text('keyword'))),
  user_prompts: [],
}))
