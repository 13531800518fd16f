/*
 * Draws a turn of the newer protocol by giving TurnView a fixed set of slots. The slots are built
 * once for the module, so the small components below read PageSlots from the context themselves to
 * reach what the page supplies. While a turn is live its content comes from the session; otherwise
 * the turn that was passed in is drawn.
 */
import { memo, useContext } from 'react'
import { type ChatQuestionRecord, type NewLineTurn, questionText, useChat, type ChatSession } from '../../conversation'
import { CopyQuestion } from '../turns/CopyQuestion'
import { type TurnSlots, TurnView } from '../turns/TurnView'
import { ConversationAnswer } from './ConversationAnswer'
import { PageSlots } from '../pieces/pageSlots'
import { liveTurnOf } from './useTimeline'

interface ConversationTurnProps {
  session: ChatSession
  turn: NewLineTurn
  /** The answer is being given: it follows the session by itself. */
  live: boolean
}

export const ConversationTurn = memo(function ConversationTurn({ session, turn, live }: ConversationTurnProps) {
  // A finished turn selects undefined whatever the session holds, and so falls back to its prop,
  // as does a live one before the session has its live turn.
  const current = useChat(session, (state) => (live ? liveTurnOf(state) : undefined))
  return <TurnView turn={current ?? turn} {...slots} />
})

/** They stay the same, so that a finished turn isn't drawn again. */
const slots: TurnSlots = {
  renderResult: ({ streaming }, answer) => <ConversationAnswer text={answer} complete={!streaming} />,
  renderRequestContent: ({ request }) => request && <PageRequest request={request} />,
  renderActions: (turn) => <PageActions turn={turn} />,
  renderStreamingActions: (turn) => <PageActions turn={turn} streaming />,
  renderRequestSelection: (turn) => <PageSelection turn={turn} />,
  renderRequestActions: ({ request }) => request?.message && <CopyQuestion text={request.message} />,
}

function PageActions({ turn, streaming = false }: { turn: NewLineTurn; streaming?: boolean }) {
  const { renderActions, renderStreamingActions } = useContext(PageSlots)
  // The page gets only the answer of a streaming turn, but the entire turn once it is finished.
  return streaming ? renderStreamingActions?.(turn.answer) : renderActions?.(turn)
}

/** Nothing of its own: the text itself. */
function PageRequest({ request }: { request: ChatQuestionRecord }) {
  return useContext(PageSlots).renderRequestContent?.(request) ?? questionText(request)
}

const PageSelection = ({ turn }: { turn: NewLineTurn }) => useContext(PageSlots).renderRequestSelection?.(turn)
