/*
 * Checks which reason a question is refused with, and which one wins when several apply. Drafts
 * made by draftWith are judged by refusalOf with the rules that refusalsWith lists. An empty
 * string refuses without telling why, while undefined lets the question go. The rule handed in for
 * the rooms refuses whatever reaches it, so seeing its text proves that the built-in rules had no
 * objection.
 */
import { expect, test, vi } from 'vitest'
import { emptyChat, type ChatState } from '../conversation/ChatSession'
import { refusalOf } from '../conversation/draft/additions'
import type { ChatDraft } from '../conversation/draft/ChatDraft'
import type { Question } from '../conversation/asking/question'
import { useGenerateConfigStore } from './composer/brandedWriting'
import { refusalsWith } from './refusals'

// Runs before the imports are evaluated, so that a module reading window while it loads finds an
// object.
vi.hoisted(() => vi.stubGlobal('window', {}))
vi.mock('../shell/statistics', () => ({}))

interface Waiting {
  text?: string
  buttonsName?: string
  isUploading?: boolean
  hasFailed?: boolean
}
const list = (isUploading = false, refusal = '') => ({ isUploading, refusal: () => refusal })
const draftWith = ({ text = '你好', buttonsName = '', isUploading, hasFailed }: Waiting): ChatDraft =>
  ({
    now: { text, capability: { buttonsName }, values: {} },
    files: list(false, hasFailed ? '上传错误' : ''),
    pictures: list(isUploading, isUploading ? '正在上传' : ''),
  }) as unknown as ChatDraft
const rules = refusalsWith([() => '房间的理由'])
const template = '帮我生成一张图片：'
/**
 * The pictures carry a refusal text of their own here, so the expected text also proves that
 * running uploads are looked for before the lists are asked.
 */
const everythingWrong = { buttonsName: 'travel_guide', isUploading: true, hasFailed: true, text: '' }

test.each<[string, Waiting, Partial<Question>, string]>([
  ['a plain question is left to the rooms', {}, {}, '房间的理由'],
  ['a running upload before a failed one', everythingWrong, {}, '文件正在上传，请稍后再试'],
  ['a failed upload', { hasFailed: true }, {}, '上传错误'],
  ['a template alone', { text: template }, { text: template }, '请输入询问内容'],
  ['nothing typed, but a picture', { text: template }, { pictures: { fileUrl: 'u' } }, '房间的理由'],
  ['a choice is missing', { buttonsName: 'travel_guide' }, {}, '选择框为必选内容，请选择'],
])('a draft: %s', (_why, waiting, question, expected) =>
  expect(refusalOf(rules, { text: '你好', ...question }, emptyChat, draftWith(waiting))).toBe(expected),
)

test('a running answer comes before all that could be told, and the matching of settings before that', () => {
  const judge = () => refusalOf(rules, { text: '' }, { ...emptyChat, pending: true }, draftWith(everythingWrong))
  // An empty string is falsy but still ends the search; otherwise the upload text would appear.
  expect(judge()).toBe('')
  useGenerateConfigStore.setState({ generateConfig: true })
  expect(judge()).toBe('智能匹配写作配置中')
  // The store outlives this test, and left at true it would decide for each draft judged later.
  useGenerateConfigStore.setState({ generateConfig: false })
})

test.each<[string, Partial<ChatState>, string, string | undefined]>([
  ['any text', {}, '好', undefined],
  ['no text', {}, ' \n', '请输入询问内容'],
  ['while the conversation loads', { history: { loading: true, failed: false, error: '' } }, '好', ''],
  ['in a closed conversation', { enabled: false }, '好', ''],
  ['while an answer runs', { answerComplete: false }, '好', ''],
  ['before the last question has gone', { pending: true }, '好', ''],
])('a question of its own: %s', (_when, change, text, expected) =>
  expect(refusalOf(refusalsWith(), { text }, { ...emptyChat, ...change })).toBe(expected),
)
