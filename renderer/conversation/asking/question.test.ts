/*
 * Checks both ends of a question's way through the conversation: how the record is built when a
 * question is asked again, and how the ended stream becomes the answer of its turn.
 */
import { expect, test, vi } from 'vitest'
import type { ChatQuestionRecord } from '../records'
import { createNewLineStreamState } from '../stream/state'
import { finishTurn } from './finishTurn'
import { buildQuestion } from './question'

// Hoisted above the imports, because modules loaded by them may touch window as soon as they are
// evaluated.
vi.hoisted(() => vi.stubGlobal('window', {}))
vi.mock('../../shell/statistics', () => ({}))

const asked: ChatQuestionRecord = { origin: 'req', message: '黄山怎么玩？', resFunctionType: '' }

test('a question asked again takes its quote, files and pictures along, and nothing that names the first asking', () => {
  const files = [{ fileName: 'a.pdf', fileUrl: 'https://files.test/a.pdf' }]
  const first = { ...asked, id: 'old', reqId: 'r', branchIndex: 1, quote: '原文', chatFileList: files }
  const pictures = { fileUrl: 'https://files.test/later.png' }
  const again = { question: first, requestFunctionType: '', imageUrl: 'https://files.test/a.png' }
  const question = buildQuestion(
    { text: asked.message, quote: '别的', pictures, again },
    { id: 'new', now: 5, chatId: '7' },
  )
  // The old quote wins over the new one, and the order is 5 because the clock value exceeds the
  // counter, which starts at 0.
  expect(question).toMatchObject({ id: 'new', conversationOrder: 5, quote: '原文', chatFileList: files, type: 1 })
  // The picture comes from the former asking, not from the pictures passed beside it, and takes
  // its name from the address.
  expect(question.imageFileList).toEqual([{ fileName: 'a.png', fileUrl: 'https://files.test/a.png' }])
  // Looks at the keys, since toMatchObject would let an extra reqId pass.
  expect(Object.keys(question)).not.toContain('reqId')
})

test('a finished answer takes the place of the same turn in the history', () => {
  const session = { sid: 'r', reqId: 'r', requestId: 'q', conversationId: '7', chatType: 'new_line' as const }
  const stream = { ...createNewLineStreamState(), mode: 'new_line' as const, session, answer: '好', done: true }
  const request = { ...asked, reqId: 'r', conversationOrder: 3 }
  const turns = finishTurn([], request, stream)
  expect(turns).toMatchObject([
    { key: 'r', streaming: false, response: { sid: 'r', message: '好', terminalStatus: 'DONE' } },
  ])
  // Finishing the same request again must still give one turn, not a second.
  const stopped = finishTurn(turns, request, { ...stream, cancelled: true })
  expect(stopped).toMatchObject([{ key: 'r', cancelled: true, response: { terminalStatus: 'CANCELLED' } }])
})
