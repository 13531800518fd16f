/*
 * Puts an answer of the older protocol together from top to bottom: how it came about, its
 * content, what it brings along, then failure, stop note and buttons. The same props go to each
 * part, and parts with nothing to show draw nothing. The content comes from the page if it
 * supplies some, then from a feature that claims the answer, and only then from the report or
 * Markdown view here. Parts that follow the session use an empty stand-by session where none is
 * given.
 */
import { useContext } from 'react'
import {
  answerText,
  type ChatAnswerRecord,
  STOPPED,
  isMediaAnswer,
  isSpoken,
  ChatSession,
  useChat,
  firstText,
  listOfFields,
} from '../../conversation'
import { useBotStore } from '../../conversationList'
import { Thinking } from '../process/Thinking'
import { MultiModeAnswerBlock } from '../media/MultiModeAnswerBlock'
import { MultiAudioPlayer } from '../media/MultiAudioPlayer'
import { Report } from '../report/Report'
import { showsAnswer } from '../sources/citingAnswers'
import { TemporaryJumpLine } from '../sources/TemporaryJumpLine'
import { ToolUseLine } from '../sources/ToolUseLine'
import { TraceSourceList } from '../sources/TraceSourceList'
import { DeepThinkPanel } from '../thinking/DeepThinkPanel'
import { MathThinkingPanel } from '../thinking/MathThinkingPanel'
import { readSteps } from '../thinking/announcedSteps'
import { ProcessStepIndicator } from '../thinking/ProcessStepIndicator'
import { FailureLine } from '../turns/FailureLine'
import css from '../turns/turn.module.css'
import { AnswerParts, type AnswerPartProps, AnswerPlacesContext } from './answerPlaces'
import { ConversationAnswer } from './ConversationAnswer'
import { PageSlots } from '../pieces/pageSlots'

interface LegacyAnswerViewProps extends AnswerPartProps {
  /** Its place in the list, in which its question follows. */
  index: number
}

/** An answer of the older protocol: finished, as far as it has come, or in a conversation that is only read. */
export function LegacyAnswerView({ index, ...part }: LegacyAnswerViewProps) {
  const { renderLegacyAnswer, renderLegacyActions, renderStreamingActions } = useContext(PageSlots)
  const { answer, running = false } = part
  // While running there is only text to act on; a finished answer is passed as a record with its
  // place in the list.
  const actions = running ? renderStreamingActions?.(answer.message) : renderLegacyActions?.(answer, index)
  // With a failure and nothing but blanks for text, the buttons move into the failure line.
  // Otherwise they stand at the very end, so they are drawn in one of the two places, never in
  // both.
  const isOnlyFailure = Boolean(answer.failure) && !answerText(answer).trim()
  return (
    <div ref={showsAnswer({ answer })} role="group" aria-label="回答" aria-busy={running}>
      <AnswerParts at="above" {...part} />
      <Way {...part} />
      {renderLegacyAnswer?.(answer, index, running) ?? <Content {...part} />}
      <Beside {...part} />
      <AnswerParts at="below" {...part} />
      {answer.failure && <FailureLine text={answer.failure}>{isOnlyFailure && actions}</FailureLine>}
      {answer.answerType === STOPPED && !running && <p className={css.note}>已停止回答</p>}
      {!isOnlyFailure && actions}
    </div>
  )
}

/** How the answer came about. */
function Way({ answer, running = false }: AnswerPartProps) {
  // In the dataAnalysis channel the line of used tools is left out, even if the answer names some.
  const channel = useBotStore(({ botDetailInfo }) => botDetailInfo?.channel)
  const tools = firstText(answer.allTools)
  return (
    <>
      <MathThinkingPanel answerItem={answer} running={running} />
      <DeepThinkPanel answerItem={answer} running={running} />
      {isSpoken(answer) && <MultiAudioPlayer answer={answer} running={running} />}
      {tools && channel !== 'dataAnalysis' && <ToolUseLine allToolsList={tools} loading={running} />}
    </>
  )
}

/** What the answer brings along, and what it draws on. */
function Beside({ answer, session }: AnswerPartProps) {
  const { temporaryJump, sourceType, traceSource } = answer
  // Sources are listed for these two types only; a traceSource on any other answer isn't shown
  // here.
  const isSearch = sourceType === 'search' || sourceType === 'ai_search'
  return (
    <>
      <MultiModeAnswerBlock answerObj={answer} canEdit={session !== undefined} />
      {typeof temporaryJump === 'string' && <TemporaryJumpLine temporaryJump={temporaryJump} />}
      {isSearch && <Sources session={session} traceSource={traceSource} />}
    </>
  )
}

/** A conversation that takes no more questions shows none. */
function Sources({ session, traceSource }: { session?: ChatSession; traceSource: unknown }) {
  // Hooks can't be called conditionally, so a missing session is replaced by readOnly, not
  // skipped.
  const enabled = useChat(session ?? readOnly, (state) => state.enabled)
  return enabled && <TraceSourceList traceSource={traceSource} />
}
/**
 * Shared by all answers without a session. Nothing here updates it, and it must stay that way: a
 * change would show in each of them.
 */
const readOnly = new ChatSession()

function Content(part: AnswerPartProps) {
  const { answer, running = false } = part
  // The order of the checks matters: a feature that takes the answer comes before the rules for
  // media and reports, and may replace either.
  const place = useContext(AnswerPlacesContext).instead?.find(({ takes }) => takes(answer))
  if (place) return <place.Part {...part} />
  if (isMediaAnswer(answer)) return null
  if (answer.protocolType === 1) return <Report {...part} />
  const { logId } = answer
  const message = answerText(answer)
  // Blank text counts as none. A finished answer then draws nothing, and a running one shows that
  // it is waiting, unless its thoughts or tools already do so above.
  if (!message.trim()) return running && !tellsItsWay(answer) && <Waiting session={part.session} />
  return (
    <ConversationAnswer
      text={message}
      complete={!running}
      logId={firstText(logId)}
      content={firstText(answer.content) || undefined}
    />
  )
}

/** Nothing of the text has come yet. */
function Waiting({ session }: { session?: ChatSession }) {
  const announced = useChat(session ?? readOnly, ({ legacy }) => legacy?.steps)
  // With three titles and status 1 the steps are shown, since 3 - 1 is more than 1. At status 2
  // readSteps gives undefined, and the general sign of thinking takes over.
  const steps = readSteps(announced)
  return steps ? <ProcessStepIndicator steps={steps} /> : <Thinking />
}

/** What it is doing stands above the text already. */
const tellsItsWay = ({ reasoning, thinkPeriods, allTools }: ChatAnswerRecord): boolean =>
  Boolean(reasoning || allTools) || listOfFields(thinkPeriods).length > 0
