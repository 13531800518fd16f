import { Checkbox } from 'antd'
import { useState, type ReactNode } from 'react'
import type { NewLineTurn } from '../../../conversation'
import { type ChatSession, useChat } from '../../../conversation'
import { shareSelectedTurns } from './shareTurns'
import { SharePreviewModal } from './SharePreviewModal'
import { ShareToolbar } from './ShareToolbar'

export interface TurnSharing {
  /** Lets the user choose among the turns, beginning with this one. */
  start: (turn: NewLineTurn) => void
  /** While turns are chosen: what stands in the composer's place. */
  toolbar: ReactNode
  renderRequestSelection?: (turn: NewLineTurn) => ReactNode
  dialog: ReactNode
}

const canBeShared = ({ response }: NewLineTurn): boolean => Boolean(response?.sid)

/** Sharing of chosen turns by a link. Another conversation ends the choice. */
export function useTurnSharing(session: ChatSession): TurnSharing {
  const chatId = useChat(session, (state) => state.chatId)
  const turns = useChat(session, (state) => state.turns)
  const [choice, setChoice] = useState<{ chatId: string; turns: readonly NewLineTurn[] } | null>(null)
  const [isPreviewOpen, setPreviewOpen] = useState(false)

  const select = (selected: readonly NewLineTurn[]): void => setChoice({ chatId, turns: selected })
  const start = (turn: NewLineTurn): void => select([turn])
  if (choice?.chatId !== chatId) return { start, toolbar: null, dialog: null }

  const selected = choice.turns
  const isSelected = ({ key }: NewLineTurn): boolean => selected.some((turn) => turn.key === key)
  // in the order of the conversation, not of the choice
  const toggle = ({ key }: NewLineTurn): void => select(turns.filter((turn) => isSelected(turn) !== (turn.key === key)))
  return {
    start,
    toolbar: (
      <ShareToolbar
        turns={turns.filter(canBeShared)}
        selected={selected}
        onSelect={select}
        onCancel={() => setChoice(null)}
        onPreview={() => setPreviewOpen(true)}
      />
    ),
    renderRequestSelection: (turn) =>
      canBeShared(turn) && <Checkbox aria-label="选择分享" checked={isSelected(turn)} onChange={() => toggle(turn)} />,
    dialog: (
      <SharePreviewModal
        sharePreviewVisible={isPreviewOpen}
        shareList={selected.flatMap(({ request, response }) => [request, response])}
        onCancel={() => setPreviewOpen(false)}
        onCopyLink={() => void shareSelectedTurns(selected)}
      />
    ),
  }
}
