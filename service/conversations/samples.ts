/*
 * Builds ready-made conversations: the set that a new account starts with, and others made to
 * measure by count or length. A builder here typically makes a conversation that began in the
 * past, takes its first topic and adds turns a minute apart, with steps chosen by the question,
 * read from a stored text or written from an outline. Turns marked `isOlder` belong to the older
 * protocol: `answerInOlderForm` sets the mark, `answerAll` leaves it out.
 */
import { findAgent } from '../agents/catalogue'
import { chooseAnswer, chooseOlderAnswer, readVersion } from '../answers/choose'
import { cutIntoPieces } from '../answers/pieces'
import { type AnswerStep, readSteps } from '../answers/steps'
import { sampleAddress } from '../files/samples'
import { marketResearch } from '../reports/outline'
import { publish } from '../reports/published'
import { askBack, wholeText, writeResearch } from '../reports/steps'
import { storedOutline } from '../slides/drafts'
import { addTurn } from './branches'
import { cutName } from '../../shared/cutName'
import { readConversation } from './readConversation'
import { type Conversation, makeConversation, makeTurn } from './store'
import contract from './stored/contract.txt'
import moving from './stored/moving.txt'
import news from './stored/news.txt'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

interface Sample {
  name: string
  daysAgo: number
  questions: string[]
  start?: Record<string, string>
  /** The steps of a finished task that answers the only question. */
  task?: string
}

/**
 * Turns a fixed date into an age, as the samples are given by age. 36 hours after midnight UTC of
 * that date it gives 1.5.
 */
const daysSince = (date: string) => (Date.now() - Date.parse(date)) / DAY

/**
 * Two places matter: the first sample's question is what the recommended agent conversation refers
 * to, and the last sample is left out by `manyConversations`. A sample with a `task` has one
 * question, since each further one would get the same steps.
 */
const SAMPLES: Sample[] = [
  { name: '第一次养猫要准备什么', daysAgo: 0.1, questions: ['周末要接一只三个月大的小猫回家，第一次养猫要准备什么？'] },
  {
    name: '黄山两日游',
    daysAgo: 1,
    questions: ['下个周末想去黄山，帮我安排两天的行程', '高铁上想看一部电影或者一本书，有什么推荐？'],
  },
  {
    name: '整理本周科技新闻',
    daysAgo: 2,
    questions: ['搜索这周的科技新闻，整理成三条要点，周一晨会用'],
    start: { buttonsName: 'task_helper', type: 'task_helper', funcType: '任务助理' },
    task: news,
  },
  { name: '用 Python 统计词频', daysAgo: 3, questions: ['用 Python 统计一篇文章里每个词出现的次数'] },
  {
    name: '贝叶斯公式怎么理解',
    daysAgo: 6,
    questions: ['贝叶斯公式怎么理解？最好有具体的数字', '换换脑子，出一道推理题'],
  },
  { name: '给奶奶的生日信', daysAgo: 12, questions: ['奶奶下周八十岁生日，帮我写一封信，别太客套'] },
  { name: '换一盏书桌灯', daysAgo: 420, questions: ['书桌灯选多亮的？家里在放松的时候也想用'] },
  // lists leave out those that were made from 20 May 2025 on
  { name: '录音纪要', daysAgo: daysSince('2025-05-12'), questions: ['把昨天会议的录音整理成要点'] },
  { name: '录音纪要', daysAgo: daysSince('2025-06-02'), questions: ['把采访的录音整理成要点'] },
  { name: '公共自行车研究报告', daysAgo: 30, questions: ['写一份城市公共自行车的研究报告，每个城区都要有数据'] },
]

const OLDER_SAMPLES = [
  { name: '搬家清单', daysAgo: 45, source: moving },
  { name: '合同里的三个疑问', daysAgo: 50, source: contract },
]

/**
 * A question's place picks the version of the agent's answers that `readVersion` reads: the second
 * question gets index 1.
 */
const AGENTS = [
  { botId: 3001, name: '菜谱顾问', daysAgo: 4, questions: ['冰箱里有番茄、鸡蛋和半棵白菜', '有不用开火的吗？'] },
  { botId: 3007, name: '推荐而来', daysAgo: 400, questions: ['事情太多，先做哪一件？'], isRecommended: true },
]

const KINDS = [
  '查资料：图书馆晚上开放以后，读者多了吗？',
  '深入思考一下，周末适不适合去海边？',
  '解方程：3x − 7 = 2(x + 4)',
  '引用原文，讲讲老桥边的灯会',
  '旧资料里还有哪些记录？',
  '准备材料：下周的家长会',
  '念一首诗，关于雨',
  '画一张清晨的山谷',
  '拍一段灯会的介绍',
  '识别文字：这张便签写了什么？',
  '按我的习惯，哪天应该早睡？',
  '把志愿者的安排写成文档',
]

/** What a new user finds: a few conversations of several kinds and lengths. */
export function firstConversations(origin: string): Conversation[] {
  const older = OLDER_SAMPLES.map(({ name, source, daysAgo }) =>
    readConversation(name, source, Date.now() - daysAgo * DAY, origin),
  )
  const newer = SAMPLES.map(({ name, daysAgo, questions, start = {}, task }) => {
    const began = Date.now() - daysAgo * DAY
    const conversation = makeConversation(name, began)
    conversation.start = { ...start, ...(start.type && { prompt: questions[0] }) }
    answerAll(conversation, questions, began, task ? () => finishedTask(task, origin) : chooseAnswer)
    // One minute past the last question: two questions are asked at 0 and 1 minutes, and the
    // update falls on 2.
    conversation.updatedAt = began + questions.length * MINUTE
    return conversation
  })
  // Comes after `newer`, because a recommended conversation takes the `questionId` of the first
  // turn made there; that id is random and exists only then.
  const withAgents = AGENTS.map(({ botId, name, questions, daysAgo, isRecommended }) => {
    const conversation = makeConversation(name, Date.now() - daysAgo * DAY)
    conversation.botId = botId
    const [topic] = conversation.topics
    for (const [index, question] of questions.entries()) {
      const steps = readVersion(findAgent(botId)?.answers ?? '', index, origin)
      if (topic)
        addTurn(topic, {
          ...makeTurn(question, steps, conversation.createdAt + index * MINUTE),
          isOlder: true,
          ...(isRecommended && { originId: newer[0]?.topics[0]?.turns[0]?.questionId }),
        })
    }
    return conversation
  })
  return [
    ...newer,
    ...older,
    storedResearch(origin),
    storedOutline(Date.now() - 9 * DAY),
    everyKind(origin),
    ...withAgents,
  ]
}

function storedResearch(origin: string): Conversation {
  const began = Date.now() - 8 * DAY
  const conversation = makeConversation(marketResearch.title, began)
  conversation.start = { buttonsName: 'ai_search', type: 'ai_search', funcType: '分析研究' }
  const [topic] = conversation.topics
  const report = writeResearch(marketResearch, publish(origin, wholeText(marketResearch)))
  const turns: [string, AnswerStep[]][] = [
    ['研究一下城市夜市怎样才能长久', askBack(marketResearch)],
    ['按默认的来，写给街道', report],
  ]
  for (const [index, [question, steps]] of turns.entries()) {
    // Answering takes `index` minutes: none for the question asked back, one for the report, which
    // is asked at minute 1 and answered at minute 2. The history passes this difference to the
    // stored report.
    const at = began + index * MINUTE
    if (topic) addTurn(topic, { ...makeTurn(question, steps, at, at + index * MINUTE), isOlder: true })
  }
  return conversation
}

/** One answer of each kind that the older protocol knows. */
function everyKind(origin: string): Conversation {
  const began = Date.now() - 20 * DAY
  const conversation = makeConversation('一次讲清楚：资料、声音和图片', began)
  answerInOlderForm(conversation, KINDS, began, origin)
  return conversation
}

function answerInOlderForm({ topics: [topic] }: Conversation, questions: string[], began: number, origin: string) {
  for (const [index, question] of questions.entries()) {
    // `chooseAnswer` steps in where the older choice gives nothing; the turn is marked older
    // either way.
    const steps = chooseOlderAnswer(question, 0, origin) ?? chooseAnswer(question)
    if (topic) addTurn(topic, { ...makeTurn(question, steps, began + index * MINUTE), isOlder: true })
  }
}

/** A conversation of so many older answers, of all kinds in turn. */
export function olderConversation(turns: number, origin: string): Conversation {
  const conversation = makeConversation(`${turns} 条旧式回答`, Date.now() - DAY)
  // The twelve kinds repeat: with 13 turns the last one takes the first kind again. The number
  // added keeps the questions apart.
  const questions = Array.from({ length: turns }, (_, index) => `${KINDS[index % KINDS.length]}（第 ${index + 1} 问）`)
  answerInOlderForm(conversation, questions, Date.now() - DAY, origin)
  return conversation
}

/** A conversation whose only answer is a document, about which so many messages were exchanged. */
export function editorConversation(messages: number, origin: string): Conversation {
  const conversation = makeConversation(`${messages} 条编辑器消息`, Date.now() - DAY)
  // The count travels inside the question, as nothing else carries it to the choice of the answer.
  answerInOlderForm(conversation, [`写成样例对话，${messages} 条`], Date.now() - DAY, origin)
  return conversation
}

/** Its files are samples, which can be had at their own addresses. */
const finishedTask = (source: string, origin: string): AnswerStep[] =>
  readSteps(source).map((step) => {
    if (step.kind !== 'file') return step
    const { path, isPrimary, pageCount } = step
    const filename = path.split('/').at(-1) ?? ''
    const previewUrl = sampleAddress(origin, filename)
    // Encoded, since a `&` or `#` in the name would cut the parameter short.
    const downloadUrl = `${previewUrl}?download=${encodeURIComponent(filename)}`
    return { ...step, record: { sandboxPath: path, filename, isPrimary, pageCount, previewUrl, downloadUrl } }
  })

/** As many conversations as asked for. @param lengths how many turns each has; the last number holds for all others */
export function manyConversations(count: number, lengths: number[]): Conversation[] {
  const questions = SAMPLES.slice(0, -1).flatMap((sample) => sample.questions)
  const pick = (index: number) => questions[index % questions.length] ?? ''
  return Array.from({ length: count }, (_, index) => {
    // Seven hours apart: the first began 7 hours ago, the second 14, so the list runs from newest
    // to oldest.
    const began = Date.now() - (index + 1) * 7 * 60 * MINUTE
    const conversation = makeConversation(cutName(`${index + 1}. ${pick(index)}`), began)
    // With lengths `[3, 1]` the first conversation gets three turns and every later one gets one;
    // an empty list gives one turn each. The questions start at the conversation's own index and
    // go round.
    const asked = Array.from(
      { length: lengths[index] ?? lengths.at(-1) ?? 1 },
      (_turn, turn) => `${pick(index + turn)}（第 ${turn + 1} 问）`,
    )
    answerAll(conversation, asked, began)
    return conversation
  })
}

function answerAll({ topics: [topic] }: Conversation, questions: string[], began: number, answer = chooseAnswer) {
  for (const [index, question] of questions.entries()) {
    const steps = answer(question)
    // The `after` values of the pieces add up to the time the answer took; the next question comes
    // a minute after this one, whatever the sum.
    const duration = cutIntoPieces(steps, '').reduce((sum, { after }) => sum + after, 0)
    const askedAt = began + index * MINUTE
    if (topic) addTurn(topic, makeTurn(question, steps, askedAt, askedAt + duration))
  }
}
