/*
 * Builds a read-only toolbar for an answer: reading aloud, copying, keeping and, for a report with
 * a link, downloading. It takes no page and offers no retry, rating or sharing.
 */
import { readReport, type ReaderActionsProps, TurnActionToolbar } from '../../answers'
import { answerText } from '../../conversation'
import { copyAnswer } from './copyAnswer'
import { KeepButton } from './KeepButton'
import { LifeReportActions } from './LifeReportActions'
import { useReadButton } from './useReadButton'

/** What can be done with an answer of a conversation that is only read. */
export function ReaderActions({ answer, question, text: newerText }: ReaderActionsProps) {
  // An empty newer text is kept as it is; only a missing one makes answerText read the older
  // format.
  const text = newerText ?? answerText(answer)
  // The last argument tells useReadButton whether the text was given in the newer form.
  const reading = useReadButton(answer, text, newerText !== undefined)
  const isReport = answer.protocolType === 1
  // False for anything but a report, so readReport is never called on another kind of answer.
  const lifeLink = isReport && readReport(answer).links.lifeLink
  return (
    <TurnActionToolbar
      readOnly
      {...reading}
      onCopy={text.trim() ? (event) => copyAnswer(event, text, isReport) : undefined}
    >
      {lifeLink && <LifeReportActions lifeLink={lifeLink} shareKey="" />}
      <KeepButton answer={answer} question={question} text={text} />
    </TurnActionToolbar>
  )
}
