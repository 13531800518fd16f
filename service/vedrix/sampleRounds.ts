/*
 * Writes whole conversations for trying the history. Some rounds are made from the same steps that
 * the editor would stream, and others are put together by hand to show messages that are only
 * stored. Their times are given last, by inTime, which replaces whatever writeRound had set. The
 * long conversation repeats these rounds under new ids.
 */
import type { HistoryChoice } from '../../shared/service/editor'
import { sampleAddress } from '../files/samples'
import { chooseEditorAnswer, EDITOR_WORDS } from './answers'
import { type Round, writeRound } from './rounds'

/** Asked in the chat, it brings a card with all of them. "300 条" behind it: so many. */
export const SAMPLE_CONVERSATION = '写成样例对话'

const MINUTE = 60_000

/** Streams that end before there is anything to keep. */
const NOT_KEPT = new Set(['长文章', '模拟出错', '马上出错'])

/** A stored conversation with every kind of message: what can be streamed, and what is only stored. */
export function writeSampleRounds(fileId: string, origin: string, now = Date.now()): Round[] {
  // These rounds get the fileId, so an answer with a whole article carries the discussion's
  // document as an attachment. The stored ones below get none.
  const streamed = EDITOR_WORDS.filter((word) => !NOT_KEPT.has(word)).map((content) =>
    writeRound({ content }, chooseEditorAnswer({ content }), { fileId, origin }),
  )
  // The id is built as in filesOf, from the name of the sample, so one sample has one id wherever
  // it appears.
  const attachment = (fileName: string, contentType: string) => ({
    fileId: `sample-${fileName}`,
    fileName,
    contentType,
    url: sampleAddress(origin, fileName),
  })
  // Shapes a round from no steps and then puts the given choice in place of the empty one, for
  // content that writeRound doesn't build from steps, such as a tool call.
  const answerWith = (content: string, choice: HistoryChoice): Round => {
    const round = writeRound({ content }, [], { origin })
    return { ...round, answer: round.answer?.map((answer) => ({ ...answer, choices: [choice] })) }
  }
  const text = (content: string): HistoryChoice => ({ content: { content, contentType: 'text/markdown' } })
  // Makes steps for writeRound, while text above makes a finished choice for answerWith.
  const say = (content: string) => [{ kind: 'text' as const, text: content }]
  const stored = [
    writeRound(
      { content: '这一段要怎么改？', quote: '先领马甲，再领对讲机，两样都要签字。' },
      say('把“都要签字”放到最前面。'),
      { origin },
    ),
    writeRound(
      {
        content: '看一下这两个文件',
        attachments: [attachment('租房合同.pdf', 'application/pdf'), attachment('灯会地图.png', 'image/png')],
      },
      say('两个文件都看完了。'),
      { origin },
    ),
    writeRound({ content: '更正式一些', instruction: '润色', quote: '大家早点来' }, say('敬请各位提前到场。'), {
      origin,
    }),
    answerWith('今天天气怎么样？', {
      ...text(''),
      toolCall: {
        tools: [{ type: 'function', funcDef: { name: 'weather', parameters: { city: '海城' } } }],
        elapsedTime: 800,
      },
    }),
    answerWith('只要文件', { ...text(''), attachments: [attachment('半年收支.xlsx', 'application/vnd.ms-excel')] }),
    answerWith(
      '旧的回答',
      text(
        '<abstract>开头</abstract><start>引言</start><title>题目</title><article>正文</article><resume>简历</resume><summary>结尾</summary>',
      ),
    ),
    answerWith('没有写完的回答', text('<title>题目</title><article>正文没有结束，\n\n第二段也在里面。')),
    writeRound(
      { content: '画一张灯笼' },
      [{ kind: 'block', name: 'picture', content: sampleAddress(origin, '灯笼.webp') }],
      { origin },
    ),
  ]
  // The streamed ones come last, and so they are the newest.
  return inTime([...stored, ...streamed], now)
}

/** So many messages, of all kinds in turn. */
export function writeManyRounds(count: number, fileId: string, origin: string): Round[] {
  const kinds = writeSampleRounds(fileId, origin)
  // A round holds two messages, a question and an answer: 300 messages are 150 rounds, and an odd
  // 5 is rounded up to 3.
  return inTime(
    Array.from({ length: Math.ceil(count / 2) }, (_, index) => {
      // Starts over when the kinds run out. Copies of one kind would share their ids, so question
      // and answer get new ones from the index.
      const { question, answer } = kinds[index % kinds.length]!
      const id = `many-${index}`
      return {
        question: { ...question, msgId: `${id}-question`, content: `第 ${index + 1} 问：${question?.content}` },
        answer: answer?.map((one) => ({ ...one, msgId: id, sid: id })),
      }
    }),
    Date.now(),
  )
}

/** A minute apart, the last one just now. */
const inTime = (rounds: Round[], now: number): Round[] =>
  rounds.map(({ question, answer }, index) => {
    // Counted back from the end: of three rounds, the first lies 3 minutes before now and the last
    // 1. Question and answer of a round share the time.
    const createTime = new Date(now - (rounds.length - index) * MINUTE).toISOString()
    return { question: { ...question, createTime }, answer: answer?.map((one) => ({ ...one, createTime })) }
  })
