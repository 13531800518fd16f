/*
 * Runs the choosing of answers, from the first tick to the link or the picture book. `start` or
 * `openShare` begins a choice, which holds the conversation, the kind of round and the chosen
 * keys. From it and the chat's state come the rounds, and from these the toolbar, the boxes beside
 * the answers and the preview. A choice is replaced, not changed in place, because the preview and
 * the late ending compare it by identity.
 */
import { Checkbox } from 'antd'
import { type ReactNode, useEffect, useMemo, useState } from 'react'
import { type ChatAnswerRecord, type ChatSession, type NewLineTurn, useChat } from '../../../conversation'
import { onConversationChange, useBotStore } from '../../../conversationList'
import { popups } from '../../../shell/popups'
import { toggled } from '../../../shell/utilities'
import type { ChatPlaces } from '../../places'
import { canBeShared, keyOfAnswer, keysOfStory, olderRounds, pagesOf, type Round, turnRounds } from './rounds'
import { SharePreviewModal } from './SharePreviewModal'
import { ShareToolbar } from './ShareToolbar'
import { shareOlder } from './shareOlder'
import { MOST_ROUNDS, TOO_MANY_ROUNDS } from './shareSelection'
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

/**
 * Keys are kept in the order in which they were ticked, which `pagesOf` uses for the pages of a
 * book.
 */
interface Choice {
  chatId: string
  kind: Round['kind']
  keys: ReadonlySet<string>
}

/**
 * Sharing of chosen questions and answers by a link, or making a picture book of them. Opening a conversation, also the
 * same one again, ends the choice: it waits for the composer.
 */
export function useTurnSharing(session: ChatSession, createBook: ChatPlaces['createBook']): TurnSharing {
  // Both are needed for a book: a bot of that channel and a place that can create one.
  const isBook =
    useBotStore(({ botDetailInfo }) => botDetailInfo?.channel === 'pictureBook') && createBook !== undefined
  const chatId = useChat(session, (state) => state.chatId)
  const [choice, setChoice] = useState<Choice | null>(null)
  const [previewed, setPreviewed] = useState<Choice | null>(null)
  useEffect(() => onConversationChange(() => setChoice(null)), [])
  // A choice made in another conversation counts as none, even before it is cleared.
  const kind = choice?.chatId === chatId ? choice.kind : undefined
  // Without a choice this and the next selector give undefined, so new messages don't make the
  // hook draw again for their sake.
  const turns = useChat(session, (state) => kind && state.turns)
  const messages = useChat(session, (state) => kind && state.mergedList)
  // `turns` and `messages` tell when to read the state again
  const rounds = useMemo(
    () => (turns && messages ? (kind === 'turn' ? turnRounds : olderRounds)(session.state) : []),
    [session, kind, turns, messages],
  )

  const begin = (begun: Round['kind'], ...keys: string[]): void =>
    setChoice({ chatId, kind: begun, keys: new Set(keys) })
  // `rounds` is empty until a choice exists, so the story for a book is read directly from the
  // state.
  const starts = {
    start: ({ key }: NewLineTurn) => begin('turn', key),
    openShare: (answer: ChatAnswerRecord) =>
      isBook
        ? begin('older', ...keysOfStory(olderRounds(session.state), keyOfAnswer(answer)))
        : begin('older', keyOfAnswer(answer)),
  }
  // This has to stand below all hooks, whose number and order must be the same in each draw.
  if (!choice || !kind) return { ...starts, toolbar: null, dialog: null }

  const select = (keys: Iterable<string>): void => setChoice({ chatId, kind, keys: new Set(keys) })
  // Filtering the rounds gives the preview and the link the conversation's order, whatever the
  // order of ticking, and drops keys whose round is gone.
  const selected = rounds.filter(({ key }) => choice.keys.has(key))
  // The first ticked key settles the story of a book. With nothing ticked, the newest round does.
  const [first = rounds.at(-1)?.key ?? ''] = choice.keys
  const selectable = isBook ? keysOfStory(rounds, first) : rounds.map(({ key }) => key)
  // After the last tick is taken away, a box of any topic is accepted, so a different story can
  // begin.
  const toggle = (key: string): void => {
    if (choice.keys.size > 0 && !selectable.includes(key)) void popups.message.error('请在同一个对话中创建绘本！')
    else select(toggled(choice.keys, key))
  }
  const box = (key: string): ReactNode => (
    <Checkbox
      aria-label={isBook ? '选择绘本页' : '选择分享'}
      checked={choice.keys.has(key)}
      onChange={() => toggle(key)}
    />
  )
  // a book or a link that is ready late must not end the choice that followed
  const end = (): void => setChoice((current) => (current === choice ? null : current))
  // The dialog is open only while `previewed` is this very choice. A later tick makes a new object
  // and thereby closes it. With 51 turns chosen, a warning comes instead of the dialog.
  const preview = (): void => {
    if (kind === 'turn' && selected.length > MOST_ROUNDS) void popups.message.warning(TOO_MANY_ROUNDS)
    else setPreviewed(choice)
  }
  const copyLink = async (): Promise<void> => {
    if (kind === 'turn')
      return shareSelectedTurns(selected.flatMap((round) => (round.kind === 'turn' ? round.turn : [])))
    // A failure returns false and leaves the choice as it was, for another try.
    if (await shareOlder(selected.flatMap((round) => (round.kind === 'older' ? round : [])))) end()
  }
  return {
    ...starts,
    toolbar: (
      <ShareToolbar
        all={selectable}
        selected={choice.keys}
        onSelect={select}
        onCancel={end}
        onPreview={preview}
        onCreateBook={isBook ? () => createBook(pagesOf(rounds, choice.keys), end) : undefined}
      />
    ),
    // Each kind has its own renderer, and the one that doesn't match the choice gives false, which
    // React draws as nothing.
    renderRequestSelection: ({ key, response }) => kind === 'turn' && response?.sid && box(key),
    renderLegacySelection: (answer) => kind === 'older' && canBeShared(answer) && box(keyOfAnswer(answer)),
    dialog: (
      <SharePreviewModal
        sharePreviewVisible={previewed === choice}
        shareList={selected.flatMap((round) =>
          round.kind === 'turn' ? [round.turn.request, round.turn.response] : [round.question, round.answer],
        )}
        onCancel={() => setPreviewed(null)}
        onCopyLink={() => void copyLink()}
      />
    ),
  }
}
