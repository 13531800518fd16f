import { MarkdownAnswer } from '../../markdown'

interface StepTextProps {
  text: string
  streaming?: boolean
  /** Drawn quieter. */
  isThinking?: boolean
}

/** What the assistant says or thinks on its way. */
export const StepText = ({ text, streaming = false, isThinking }: StepTextProps) => (
  <MarkdownAnswer
    mdText={text}
    from="task_helper"
    isAnswerComplete={!streaming}
    showStreamingCursor={false}
    showQuote={false}
    isThinking={isThinking}
  />
)
