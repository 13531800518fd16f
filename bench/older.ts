/** A conversation of the older protocol, whose answers bring along all that can stand beside a text. */
import type { ChatAnswerRecord, ChatRecord } from '../renderer/conversation/records'

/**
 * Counts pairs of question and answer, so a conversation holds 1,000 records.
 */
const COUNT = 500

/**
 * The lists are kept as JSON text, not as objects, so showing them includes the work of parsing
 * them.
 */
const found = JSON.stringify([
  {
    type: 'searchSource',
    data: Array.from({ length: 8 }, (_, index) => ({
      index: index + 1,
      title: `第 ${index + 1} 篇资料`,
      url: `https://site.test/${index}`,
    })),
  },
])
const allTools = JSON.stringify([{ name: 'web_search', deskToolName: '联网搜索', tools: [] }])
const thought = { stage: 'thinking', category: 'thinking', detail: { reason: '先查资料，再比较**两种说法**。' } }
const search = { stage: 'plugin', category: 'brant_search', detail: { allTools, traceSource: found } }

/**
 * Dealt out in turn by index: answers 0, 5, 10 and so on get the first kind, and each of the five
 * kinds stands beside 100 of the 500 answers.
 */
const extras: Partial<ChatAnswerRecord>[] = [
  { allTools, traceSource: found, sourceType: 'search' },
  { thinkPeriods: [thought, search, thought] },
  { type: 'o1', reasoning: '把 $x$ 移到左边。', reasoningElapsedSecs: 7 },
  { type: 'multi_audio', url: 'https://site.test/sound' },
  { temporaryJump: JSON.stringify({ txtArray: [{ text: '试试', jumpUrl: 'https://site.test/' }] }) },
]

/** Newest first. */
export const olderConversation = (sections: readonly string[], hasExtras: boolean): ChatRecord[] =>
  Array.from({ length: COUNT }, (_, index): ChatRecord[] => {
    // Begins with "true" or "false", so records of the rich and the plain conversation never share
    // an id. The answer's sid repeats its question's id.
    const id = `${hasExtras}-${index}`
    const message = `${sections[index % sections.length] ?? ''}[^1^]`
    // The answer stands before its question because only the order of the pairs is reversed below:
    // the result runs answer 500, question 500, answer 499.
    return [
      { origin: 'resp', sid: id, message, ...(hasExtras && extras[index % extras.length]) },
      { origin: 'req', id, message: `第 ${index + 1} 个问题` },
    ]
  })
    .toReversed()
    .flat()
