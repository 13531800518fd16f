import { useState, type MouseEvent } from 'react'
import { useStore } from 'zustand'
import { copyText, MarkdownAnswer } from '../../markdown'
import type { NewLineTurn } from '../../conversation'
import { firstText } from '../../conversation'
import { ActionButton, NewLineTurnList } from '../../conversation'
import { tell } from '../../shell/host'
import type { AiChatPanel } from './AiChatPanel'
import { MindMap } from './mindMap/MindMap'
import { readMindMap } from './mindMap/readMindMap'
import css from './PanelTurns.module.css'
import { places } from './places'

const MOST_BRANCHES = 10
const STOPPED = 3

/** The questions and answers of the side panel. */
export function PanelTurns({ panel }: { panel: AiChatPanel }) {
  const turns = useStore(panel.state, (state) => state.turns)
  // they stay the same, so that a finished turn isn't drawn again
  const [slots] = useState(() => ({
    renderRequestContent: ({ request }: NewLineTurn) => <Question quote={request?.quote} text={request?.message} />,
    renderResult: (turn: NewLineTurn, answer: string) => <AnswerText turn={turn} text={answer} />,
    renderActions: (turn: NewLineTurn) => <AnswerEnd panel={panel} turn={turn} />,
  }))
  return <NewLineTurnList turns={turns} {...slots} />
}

const Question = ({ quote, text }: { quote?: string; text?: string }) => (
  <>
    {quote && (
      <blockquote className={css.quote} title={quote}>
        {quote}
      </blockquote>
    )}
    {text}
  </>
)

/** A mind map is drawn, everything else is written. */
function AnswerText({ turn, text }: { turn: NewLineTurn; text: string }) {
  const { request, response, streaming } = turn
  const roots = request?.resFunctionType === 'web-mind-map' ? readMindMap(text) : undefined
  if (roots) return <MindMap roots={roots} />
  return (
    <MarkdownAnswer
      mdText={text}
      from="cw"
      isAnswerComplete={!streaming}
      showStreamingCursor={false}
      showQuote={false}
      logId={firstText(response?.logId)}
      onClick={handleAnswerClick}
    />
  )
}

function handleAnswerClick({ target }: MouseEvent<HTMLElement>): void {
  if (target instanceof HTMLImageElement && target.src) tell('image-viewer:open', target.src)
}

/** What follows a finished answer. */
function AnswerEnd({ panel, turn }: { panel: AiChatPanel; turn: NewLineTurn }) {
  const isLast = useStore(panel.state, ({ turns }) => turns.at(-1)?.key === turn.key)
  const locked = useStore(panel.state, (state) => state.locked)
  const { answer, error, response } = turn
  const isWritten = answer.trim() !== '' && answer !== error?.message && response?.answerType !== STOPPED
  // a question that the service doesn't know can always be asked again
  const branches = response?.sid ? response.branchCount : 0
  const canAskAgain = isLast && branches !== undefined && branches < MOST_BRANCHES
  if (isLast && locked) return null
  return (
    <>
      {places.answer.map((Part, index) => (
        <Part key={index} panel={panel} turn={turn} />
      ))}
      <div role="toolbar" aria-label="回答操作" data-playback="idle" className={css.actions}>
        {isWritten && <ActionButton action="copy" label="复制回答" onClick={() => copyText({ text: answer })} />}
        {canAskAgain && (
          <ActionButton action="retry" label="重新回答" onClick={() => void panel.reAnswerPanelQuestion()} />
        )}
        {places.actions.map((Action, index) => (
          <Action key={index} panel={panel} turn={turn} />
        ))}
      </div>
    </>
  )
}
