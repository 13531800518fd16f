import { answerText, type ReaderActionsProps, TurnActionToolbar } from '../../conversation'
import { KeepButton } from './KeepButton'
import { copyAnswer } from './copyAnswer'
import { useReadButton } from './useReadButton'

/** What can be done with an answer of a conversation that is only read. */
export function ReaderActions({ answer, question, text: newerText }: ReaderActionsProps) {
  const text = newerText ?? answerText(answer)
  const reading = useReadButton(answer, text, newerText !== undefined)
  return (
    <TurnActionToolbar readOnly {...reading} onCopy={text.trim() ? (event) => copyAnswer(event, text) : undefined}>
      <KeepButton answer={answer} question={question} text={text} />
    </TurnActionToolbar>
  )
}
