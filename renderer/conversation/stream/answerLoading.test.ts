/*
 * Checks when leaving a conversation would lose an answer. Each row changes a few fields of one
 * base case: a `new_line` answer still connecting in the conversation on screen.
 */
import { expect, test } from 'vitest'
import { isChatAnswerLoading, type RunningAnswer } from './answerLoading'

const running: RunningAnswer = {
  answerLoading: true,
  answerCompleted: false,
  currentChatId: '7',
  runtimeChatId: '7',
  protocol: 'new_line',
  phase: 'connecting',
}

// An empty `currentChatId` never counts as the conversation on screen, so there only `detached`
// may be left; `streaming` still loads.
test.each<[string, Partial<RunningAnswer>, boolean]>([
  ['nothing runs', { answerLoading: false, answerCompleted: true }, false],
  ['an outline is being generated', { answerLoading: false, answerCompleted: true, outlineGenerating: true }, true],
  ['a legacy answer streams', { protocol: 'legacy', phase: 'streaming' }, true],
  ['a resumable answer still connects', {}, true],
  ['a resumable answer streams here', { phase: 'streaming' }, false],
  ['a resumable answer goes on in the background', { currentChatId: '8', phase: 'detached' }, false],
  ['a resumable answer streams for a conversation without an id yet', { currentChatId: '', phase: 'streaming' }, true],
])('%s', (_why, change, expected) => expect(isChatAnswerLoading({ ...running, ...change })).toBe(expected))
