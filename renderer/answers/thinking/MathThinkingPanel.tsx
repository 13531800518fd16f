/*
 * Shows an answer's reasoning in a foldable panel, and below it a waiting line for the time
 * between the end of the thoughts and the first words of the answer. Without reasoning nothing is
 * drawn.
 */
import { type ChatAnswerRecord, conversationTexts as texts, firstText } from '../../conversation'
import { MarkdownAnswer } from '../../markdown'
import { Running } from '../process/Running'
import { Foldable } from '../pieces/Foldable'
import css from './thinking.module.css'

interface MathThinkingPanelProps {
  answerItem: ChatAnswerRecord
  /** More of the answer is coming. */
  running?: boolean
}

/** The thoughts of the mathematical model, and how long they took. */
export function MathThinkingPanel({ answerItem, running = false }: MathThinkingPanelProps) {
  const { reasoning, reasoningElapsedSecs, message } = answerItem
  const text = firstText(reasoning)
  // Missing or unreadable numbers become 0.
  const seconds = Number(reasoningElapsedSecs) || 0
  if (!text) return null
  // The elapsed time marks the end of thinking: while the answer runs, 0 means still thinking and
  // 12 means thought for 12 seconds.
  const isThinking = running && !seconds
  return (
    <div className={css.panel}>
      <Foldable title={isThinking ? texts.thinkingProblem : texts.thoughtFor(seconds)} running={isThinking} startsOpen>
        <div className={css.steps}>
          <MarkdownAnswer mdText={text} isAnswerComplete isThinking showQuote={false} />
        </div>
      </Foldable>
      {running && !isThinking && !message.trim() && (
        <p className={css.next}>
          <Running>{`${texts.generateAnswer}...`}</Running>
        </p>
      )}
    </div>
  )
}
