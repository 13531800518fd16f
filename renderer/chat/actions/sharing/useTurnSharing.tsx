import { Checkbox } from 'antd'
import { type ReactNode, useMemo, useState } from 'react'
import { type ChatAnswerRecord, type ChatSession, type NewLineTurn, useChat } from '../../../conversation'
import { toggled } from '../../../shell/utilities'
import { canBeShared, keyOfAnswer, olderRounds, type Round, turnRounds } from './rounds'
import { SharePreviewModal } from './SharePreviewModal'
import { ShareToolbar } from './ShareToolbar'
import { shareOlder } from './shareOlder'
import { shareSelectedTurns } from './shareTurns'

export interface TurnSharing {
  /** Lets the user choose among the turns, beginning with this one. */
  start: (turn: NewLineTurn) => void
  /** The same with older answers. */
  openShare: (answer: ChatAnswerRecord) => void
  /** While answers are chosen: what stands in the composer's place. */
  toolbar: ReactNode
  renderRequestSelection?: (turn: NewLineTurn) => ReactNode
  renderLegacySelection?: (answer: ChatAnswerRecord) => ReactNode
  dialog: ReactNode
}

interface Choice {
  chatId: string
  kind: Round['kind']
  keys: ReadonlySet<string>
}

/** Sharing of chosen questions and answers by a link. Another conversation ends the choice. */
export function useTurnSharing(session: ChatSession): TurnSharing {
  const chatId = useChat(session, (state) => state.chatId)
  const [choice, setChoice] = useState<Choice | null>(null)
  const [isPreviewOpen, setPreviewOpen] = useState(false)
  const kind = choice?.chatId === chatId ? choice.kind : undefined
  const turns = useChat(session, (state) => kind && state.turns)
  const messages = useChat(session, (state) => kind && state.mergedList)
  // `turns` and `messages` tell when to read the state again
  const rounds = useMemo(
    () => (turns && messages ? (kind === 'turn' ? turnRounds : olderRounds)(session.state) : []),
    [session, kind, turns, messages],
  )

  const begin = (begun: Round['kind'], key: string): void => setChoice({ chatId, kind: begun, keys: new Set([key]) })
  const starts = {
    start: ({ key }: NewLineTurn) => begin('turn', key),
    openShare: (answer: ChatAnswerRecord) => begin('older', keyOfAnswer(answer)),
  }
  if (!choice || !kind) return { ...starts, toolbar: null, dialog: null }

  const select = (keys: Iterable<string>): void => setChoice({ chatId, kind, keys: new Set(keys) })
  const selected = rounds.filter(({ key }) => choice.keys.has(key))
  const box = (key: string): ReactNode => (
    <Checkbox aria-label="选择分享" checked={choice.keys.has(key)} onChange={() => select(toggled(choice.keys, key))} />
  )
  const end = (): void => {
    setPreviewOpen(false)
    setChoice(null)
  }
  const copyLink = async (): Promise<void> => {
    if (kind === 'turn')
      return shareSelectedTurns(selected.flatMap((round) => (round.kind === 'turn' ? round.turn : [])))
    if (await shareOlder(selected.flatMap((round) => (round.kind === 'older' ? round : [])))) end()
  }
  return {
    ...starts,
    toolbar: (
      <ShareToolbar
        all={rounds.map(({ key }) => key)}
        selected={choice.keys}
        onSelect={select}
        onCancel={end}
        onPreview={() => setPreviewOpen(true)}
      />
    ),
    renderRequestSelection: ({ key, response }) => kind === 'turn' && response?.sid && box(key),
    renderLegacySelection: (answer) => kind === 'older' && canBeShared(answer) && box(keyOfAnswer(answer)),
    dialog: (
      <SharePreviewModal
        sharePreviewVisible={isPreviewOpen}
        shareList={selected.flatMap((round) =>
          round.kind === 'turn' ? [round.turn.request, round.turn.response] : [round.question, round.answer],
        )}
        onCancel={() => setPreviewOpen(false)}
        onCopyLink={() => void copyLink()}
      />
    ),
  }
}
