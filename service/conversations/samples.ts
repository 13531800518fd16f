import { chooseAnswer } from '../answers/choose'
import { cutIntoPieces } from '../answers/pieces'
import { type AnswerStep, readSteps } from '../answers/steps'
import { sampleAddress } from '../files/samples'
import { addTurn } from './branches'
import { cutName } from './cutName'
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
  { name: '公共自行车研究报告', daysAgo: 30, questions: ['写一份城市公共自行车的研究报告，每个城区都要有数据'] },
]

const OLDER_SAMPLES = [
  { name: '搬家清单', daysAgo: 45, source: moving },
  { name: '合同里的三个疑问', daysAgo: 50, source: contract },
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
    conversation.updatedAt = began + questions.length * MINUTE
    return conversation
  })
  return [...newer, ...older]
}

/** Its files are samples, which can be had at their own addresses. */
const finishedTask = (source: string, origin: string): AnswerStep[] =>
  readSteps(source).map((step) => {
    if (step.kind !== 'file') return step
    const { path, isPrimary, pageCount } = step
    const filename = path.split('/').at(-1) ?? ''
    const previewUrl = sampleAddress(origin, filename)
    const downloadUrl = `${previewUrl}?download=${encodeURIComponent(filename)}`
    return { ...step, record: { sandboxPath: path, filename, isPrimary, pageCount, previewUrl, downloadUrl } }
  })

/** As many conversations as asked for, each with as many turns. */
export function manyConversations(count: number, turns: number): Conversation[] {
  const questions = SAMPLES.slice(0, -1).flatMap((sample) => sample.questions)
  const pick = (index: number) => questions[index % questions.length] ?? ''
  return Array.from({ length: count }, (_, index) => {
    const began = Date.now() - (index + 1) * 7 * 60 * MINUTE
    const conversation = makeConversation(cutName(`${index + 1}. ${pick(index)}`), began)
    const asked = Array.from({ length: turns }, (_turn, turn) => `${pick(index + turn)}（第 ${turn + 1} 问）`)
    answerAll(conversation, asked, began)
    return conversation
  })
}

function answerAll({ topics: [topic] }: Conversation, questions: string[], began: number, answer = chooseAnswer) {
  for (const [index, question] of questions.entries()) {
    const steps = answer(question)
    const duration = cutIntoPieces(steps, '').reduce((sum, { after }) => sum + after, 0)
    const askedAt = began + index * MINUTE
    if (topic) addTurn(topic, makeTurn(question, steps, askedAt, askedAt + duration))
  }
}
