/*
 * Checks which actions a message offers, what an answer puts into the document, and how a user's
 * question is normalized for display. Each test is a table of cases whose messages all start from
 * createUserMessage; for answers, the role and content are then replaced.
 */
import { expect, test } from 'vitest'
import { createUserMessage } from '../../chat/chatMessages'
import type { ChatContent, EditorChatMessage } from '../../chat/EditorChatMessage'
import { actionsOf, getMessageInsertText } from './messageActions'
import { normalizeUserMessage } from './normalizeUserMessage'

/**
 * The changes are spread last, so a case can override even the role, as the notice does.
 */
const answer = (content: ChatContent, changes: Partial<EditorChatMessage> = {}): EditorChatMessage => ({
  ...createUserMessage('', 1),
  role: 'assistant',
  content,
  ...changes,
})

// The article offers nothing even as the last answer, because its type 'complex' is a quiet one.
// The failure has nothing to copy or insert; its status 'error' alone lets it be regenerated.
test.each([
  ['the last answer', answer({ text: '答' }), true, ['regenerate', 'copy', 'insert']],
  ['an older one', answer({ text: '答' }), false, ['copy', 'insert']],
  ['a notice', answer({ text: '答' }, { role: 'system' }), true, ['copy']],
  ['an article', answer({ article: { title: '', content: '文', isGenerating: false } }, { type: 'complex' }), true, []],
  [
    'a failure',
    answer({ error: { code: '', message: '坏' } }, { type: 'error', status: 'error' }),
    true,
    ['regenerate'],
  ],
])('%s offers what can be done with it', (_what, message, isLast, actions) =>
  expect(actionsOf(message, isLast)).toEqual(actions),
)

// In the address the space becomes %20, > becomes %3e and the parentheses %28 and %29, since each
// could end the Markdown link early. The square brackets around the alt text are removed.
test.each([
  ['text without its tags', { text: '<title>题</title><article>文\n\n段</article>' }, '题\n\n文\n\n段'],
  [
    'a picture, whatever its address holds',
    { images: [{ url: 'https://a.test/a b>(1).png', alt: '[猫]' }] },
    '![猫](https://a.test/a%20b%3e%281%29.png)',
  ],
])('puts %s into the document', (_what, content, text) => expect(getMessageInsertText(answer(content))).toBe(text))

// The rewrite gets its longer wording because its text equals the instruction and there is a
// quote. The skill has no quote, yet keeps its instruction because that contains 面试.
test.each([
  ['a rewrite', '润色', { quote: '一段', instruction: '润色' }, { text: '帮我把这段话润色一下', quote: '一段' }],
  ['a skill', '请面试', { instruction: '模拟面试' }, { text: '请面试', instruction: '模拟面试' }],
  ['an old file', 'attachment_[object Object] 你好', {}, { text: '你好', instruction: undefined }],
])('shows the question of %s', (_what, text, about, shown) =>
  expect(normalizeUserMessage(createUserMessage(text, 1, about))).toMatchObject(shown),
)
