/*
 * Lists the recorded steps of an answer's reasoning in a foldable panel, tools in their own panel
 * and thoughts as Markdown. Whether the reasoning is done decides the title, the closing line and
 * whether the last step still shows as running.
 */
import { type ThinkPeriod, type ChatAnswerRecord, firstText, listOfFields } from '../../conversation'
import { MarkdownAnswer } from '../../markdown'
import { Foldable } from '../pieces/Foldable'
import css from './thinking.module.css'
import { ToolUsePanel } from './ToolUsePanel'

const TOOLS = ['brant_search', 'weather', 'datetime']

interface DeepThinkPanelProps {
  answerItem: ChatAnswerRecord
  /** More of the answer is coming. */
  running?: boolean
}

/** The steps of the reasoning model: what it thought and which tools it used. */
export function DeepThinkPanel({ answerItem, running = false }: DeepThinkPanelProps) {
  const steps = listOfFields(answerItem.thinkPeriods) as Partial<ThinkPeriod>[]
  if (steps.length === 0) return null
  // The first text of the answer ends the thinking, even while more of that answer is coming.
  const isDone = !running || answerItem.message !== ''
  return (
    <div className={css.panel}>
      <Foldable title={isDone ? 'r7 思考已完毕' : 'r7 正在思考中 ···'} running={!isDone} startsOpen>
        <ol className={css.steps}>
          {steps.map((step, index) => (
            <Step key={index} step={step} running={!isDone && index === steps.length - 1} />
          ))}
          {isDone && <li>思考完成，以下是为您生成的答案</li>}
        </ol>
      </Foldable>
    </div>
  )
}

function Step({ step: { stage, category, detail = {} }, running }: { step: Partial<ThinkPeriod>; running: boolean }) {
  const reason = firstText(detail.reason)
  // A known tool is shown whatever its stage, even without a reason.
  if (category && TOOLS.includes(category)) {
    return (
      <li>
        <ToolUsePanel pluginInfo={detail} category={category} isLoading={running} />
      </li>
    )
  }
  // Other steps need the stage "thinking" and some text; the rest leave no list item.
  return (
    stage === 'thinking' &&
    reason && (
      <li>
        <MarkdownAnswer mdText={reason} isAnswerComplete isThinking showQuote={false} />
      </li>
    )
  )
}
