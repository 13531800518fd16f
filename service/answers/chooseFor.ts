/*
 * Picks the steps of an answer from what surrounds the question. The checks run in order: a
 * translating conversation gets a translation, a sample or a question without attachments goes to
 * chooseAnswer, a homework conversation gets a fixed marking, and the rest is told which files and
 * pictures arrived.
 */
import type { StoredFile } from '../../shared/service/files'
import type { Conversation } from '../conversations/store'
import { joinFiles, toStoredFile } from '../files/library'
import { chooseAnswer, hasSample } from './choose'
import { HOMEWORK, TRANSLATION } from './prompts'
import type { AnswerStep } from './steps'
import { translate } from './translate'

/** An answer to a question with all that it is about: the conversation's service, files, pictures. */
export function chooseFor(
  conversation: Conversation,
  question: string,
  sent: StoredFile[],
  pictures = '',
): AnswerStep[] {
  // The pace mark is cut out for the translation only; chooseAnswer gets the question with it.
  const text = question.replace(/\?speed=[\d.]+/, '').trim()
  if (conversation.serviceType === TRANSLATION) return [{ kind: 'text', text: translate(text, '') }]
  // Only the last topic's files are bound to the question; without topics there are none.
  const bound = conversation.topics.at(-1)?.files.map(toStoredFile) ?? []
  const names = joinFiles(bound, sent).map(({ fileName }) => fileName ?? '文件')
  // Blank pieces are dropped, so "a,,b" counts as 2 pictures.
  const count = pictures.split(',').filter(Boolean).length
  if (hasSample(question) || (names.length === 0 && count === 0)) return chooseAnswer(question)
  if (conversation.serviceType === HOMEWORK) return [{ kind: 'text', text: MARKED }]
  return aboutFiles(names, count)
}

const MARKED = `看完了：

1. 第一题**正确**，单位也写对了。
2. 第二题移项时漏了负号，应当是 $x = 15$。改完以后代回去检验一次。`

function aboutFiles(names: string[], pictures: number): AnswerStep[] {
  const list = names.map((name) => `- **${name}**`).join('\n')
  const seen = pictures > 0 ? `收到 ${pictures} 张图片。` : ''
  const read = names.length > 0 ? `收到 ${names.length} 个文件：\n\n${list}` : ''
  return [
    { kind: 'reasoning', text: '问题和附件有关，先看附件里有什么。' },
    {
      kind: 'text',
      text: `${[seen, read].filter(Boolean).join('\n\n')}\n\n本地服务不会真的读它们，但这说明它们都完整地到了。`,
    },
  ]
}
