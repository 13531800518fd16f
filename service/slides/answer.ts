import { olderAnswerPaths } from '../../shared/service/answerStreams'
import type { AnswerStep } from '../answers/steps'
import type { Call } from '../http/Call'
import { keepDeck } from './decks'
import { outlineAbout } from './outline'

export const isAboutSlides = ({ path }: Call): boolean =>
  path === olderAnswerPaths.slides || path === olderAnswerPaths.slidesAgain

/** By this beginning pages know that the answer is a deck, which is asked for again in its own way. */
export const slidesTurnId = (reqId: string): string => `chatPallora-${reqId}`

/** A question for slides is answered at once: the outline, and where the deck can be seen. */
export function slidesAnswer(call: Call, question: string): AnswerStep[] {
  const topic = question.replace(/^(请|帮我)*(把.*?)?(做|写|生成)(一份|成)?(关于)?/, '') || question
  const { title, chapters } = outlineAbout(topic)
  const file = call.text('fileUrl') ? '\n\n参考了您附上的文件。' : ''
  const deck = keepDeck({ template: call.text('templateId'), outline: { title, subTitle: '', chapters } })
  const list = chapters.map(({ chapterTitle, chapterContents }, index) => {
    const pages = chapterContents.map((page) => `   - ${page.chapterTitle}`)
    return [`${index + 1}. **${chapterTitle}**`, ...pages].join('\n')
  })
  return [
    { kind: 'text', text: `幻灯片《${title}》做好了，共 ${chapters.length} 章。${file}\n\n${list.join('\n')}\n\n` },
    { kind: 'text', text: `[打开幻灯片](${call.origin}/slides/ppt?id=${deck})` },
  ]
}
