/*
 * Draws a report from the one form that readReport makes of live and stored answers. The parts
 * stand in a fixed order: the question asked back, the choice of a life, the reasoning, the
 * research, the text and the framed life page. Each part shows only when it has content, so the
 * page fills up as the report grows. The choice of a life also depends on the chat's state, which
 * is read only if there is a session.
 */
import { useAtomValue } from 'jotai'
import { isBusy, type ChatSession, type ChatState, useChat } from '../../conversation'
import { Thinking } from '../process/Thinking'
import { MarkdownAnswer } from '../../markdown'
import type { AnswerPartProps } from '../timeline/answerPlaces'
import { Foldable } from '../pieces/Foldable'
import thinkingCss from '../thinking/thinking.module.css'
import { DeepResearchProgress } from './DeepResearchProgress'
import { LifeReportFrame } from './LifeReportFrame'
import { LifeRestartPicker } from './LifeRestartPicker'
import { readReport, type ShownReport } from './readReport'
import { noticedReportAtom } from './state'

/** A report while it is written and afterwards: what was asked back, how it came about, its text. */
export function DeepReportProcessView({ answer, session, running = false }: AnswerPartProps) {
  const report = readReport(answer)
  const { confirm, offersLife, life, reasoning, thinking, text, links } = report
  // An empty `sid` counts as none. The result only decides how the research starts out, folded or
  // open; the reader's own click goes before it.
  const isNoticed = useAtomValue(noticedReportAtom) === (answer.sid || undefined)
  // Chapters aren't asked for, since DeepResearchProgress draws nothing without `thinking`.
  const isEmpty = !confirm && !offersLife && !reasoning && !thinking && !text
  return (
    <>
      {isEmpty && running && <Thinking />}
      {confirm && <Text text={confirm} running={running} />}
      {offersLife && <Lives session={session} sid={answer.sid} chosen={life} />}
      {reasoning && <Reasoning text={reasoning} isDone={!running || text !== ''} />}
      <DeepResearchProgress
        thinking={thinking}
        chapters={report.chapters}
        step={report.step}
        time={report.time}
        running={running}
        startsFolded={isNoticed}
      />
      {text && <Text text={text} running={running} />}
      {links.lifeLink && <LifeReportFrame address={links.lifeLink} />}
    </>
  )
}

const Text = ({ text, running }: { text: string; running: boolean }) => (
  <MarkdownAnswer
    mdText={text}
    from="cw"
    isAnswerComplete={!running}
    showStreamingCursor={false}
    showQuote={false}
    isCurDeepReport
  />
)

/**
 * The reasoning is done as soon as the report's text begins, even if more of that text is coming.
 */
const Reasoning = ({ text, isDone }: { text: string; isDone: boolean }) => (
  <div className={thinkingCss.panel}>
    <Foldable title="思考和行动过程" running={!isDone} startsOpen>
      <div className={thinkingCss.steps}>
        <MarkdownAnswer mdText={text} isAnswerComplete isThinking showQuote={false} />
        {isDone && <p className={thinkingCss.next}>思考完成，以下是为您生成的答案</p>}
      </div>
    </Foldable>
  </div>
)

interface LivesProps {
  session?: ChatSession
  sid?: string
  chosen: ShownReport['life']
}

/**
 * A hook can't be called conditionally, so the part that calls `useChat` is a component of its
 * own, drawn only with a session. Without one the picker just shows what was chosen.
 */
const Lives = ({ session, sid, chosen }: LivesProps) =>
  session ? (
    <OfferedLives session={session} sid={sid} chosen={chosen} />
  ) : (
    <LifeRestartPicker chosen={chosen} canAsk={false} />
  )

function OfferedLives({ session, sid, chosen }: Required<Pick<LivesProps, 'session'>> & LivesProps) {
  const canAsk = useChat(session, (state) => takesChoice(state, sid))
  return <LifeRestartPicker chosen={chosen} canAsk={canAsk} />
}

/**
 * The answer must be the first entry of `mergedList`. Without the check for undefined, a missing
 * `sid` would equal that of an empty list, and the choice would be open.
 */
const takesChoice = (state: ChatState, sid?: string): boolean =>
  state.enabled && !isBusy(state) && sid !== undefined && state.mergedList[0]?.sid === sid
