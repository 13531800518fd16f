/** Everyday questions for a conversation that hasn't begun. */
export const STARTER_QUESTIONS = [
  { zh: '有哪些能立刻用上的工作小技巧？', en: 'Which work tips can I use right away?' },
  { zh: '周边有哪些适合两天一夜的短途旅行？', en: 'Which short trips suit two days and one night?' },
  {
    zh: '房间总是很乱，怎样收拾才能保持整洁？',
    en: 'My room is always messy. How do I tidy it so that it stays tidy?',
  },
  { zh: '第一次去云南，帮我规划五天的行程', en: 'Plan five days for my first visit to Yunnan' },
  { zh: '推荐几部适合周末晚上看的电影', en: 'Recommend a few films for a weekend evening' },
  { zh: '最近压力有点大，怎样才能放松下来？', en: 'I have been under pressure lately. How can I relax?' },
  { zh: '别人夸我时，怎么回应才自然？', en: 'How do I reply naturally when somebody praises me?' },
  { zh: '怎样把自己的想法讲得清楚又有条理？', en: 'How can I put my thoughts clearly and in order?' },
  { zh: '帮我安排一周简单又健康的三餐', en: 'Plan simple and healthy meals for a week' },
  { zh: '久坐一天后，怎样让肩颈和腰好好休息？', en: 'How do I rest neck, shoulders and back after a day at the desk?' },
  { zh: '怎样快速读懂一篇论文？', en: 'How do I understand a research paper quickly?' },
  { zh: '帮我制定一份三个月的英语学习计划', en: 'Make me an English study plan for three months' },
  { zh: '第一次养猫，需要准备些什么？', en: 'What do I need for my first cat?' },
  { zh: '周末不想出门，在家可以做点什么？', en: 'What can I do at home on a weekend?' },
  { zh: '下班后的两小时，怎样用来提升自己？', en: 'How can I improve myself in two hours after work?' },
  { zh: '最近有哪些值得关注的新闻？', en: 'Which recent news is worth knowing?' },
  { zh: '讲一个很少有人知道的冷知识', en: 'Tell me a little-known fact' },
  { zh: '出一道有意思的逻辑谜题考考我', en: 'Test me with a good logic puzzle' },
  { zh: '十几个人的团队，团建可以玩什么？', en: 'What can a team of a dozen people do together?' },
  { zh: '有哪些书值得反复读？', en: 'Which books are worth reading again?' },
  { zh: '写一个结局出人意料的小故事', en: 'Write a short story with a surprising end' },
  { zh: '朋友快过生日了，怎样给他一个惊喜？', en: 'How do I surprise a friend on his birthday?' },
  { zh: '大一新生开学前要准备哪些东西？', en: 'What should a first-year student prepare before term begins?' },
  { zh: '和同事意见不同时，怎样沟通更好？', en: 'How do I talk with colleagues who disagree?' },
  { zh: '今天的头条新闻有哪些？', en: "What are today's headlines?" },
] as const

/** Each entry is equally likely, none comes twice. */
export function pickRandomCases<T>(cases: readonly T[], count = 3): T[] {
  // Drawing removes entries, so it works on a copy and the caller's list stays whole.
  const left = [...cases]
  // Each draw takes one entry out, and the next one draws from what is left. With a, b, c, d and a
  // random value of 0.5 each time, the index is 2, then 1, then 1, which gives c, b, d. The random
  // value stays below 1, so the index never reaches the length. A count above the number of cases
  // yields them all, shuffled; an empty list yields an empty one. Each splice returns an array of
  // one, which flat() unwraps by a single level, so entries that are arrays themselves stay whole.
  // Equal entries at two places count as two.
  return Array.from({ length: Math.min(count, left.length) }, () =>
    left.splice(Math.floor(Math.random() * left.length), 1),
  ).flat() as T[]
}
