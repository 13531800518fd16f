/*
 * Lays out one conversation: the scrolling viewport with the welcome, loading skeleton, timeline
 * and running answer, and below it the composer and what belongs under it. State is read from the
 * session through small selectors, while slots and the tool preview opener go down through
 * PageSlots and ToolPreviewOpener. The chat id ties it together: it is the key of the timeline and
 * the announcement, so another conversation mounts both afresh. Together with the number of
 * questions it also forms the key by which the viewport follows.
 */
import type { ReactNode, Ref } from 'react'
import {
  ConversationSkeleton,
  ConversationViewport,
  FailureLine,
  ToolPreviewOpener,
  Welcome,
  type ConversationSlots,
  liveTurnOf,
  NextAnswer,
  PageSlots,
  Timeline,
} from '../answers'
import { type ChatSession, type ChatState, useChat } from '../conversation'
import { FilePreviewLayout } from '../preview'
import { holdScrollForFolding, MediaOnPress, setAutoScroll } from '../markdown'
import { PaneBoundary } from '../shell/ui/page/PaneBoundary'
import { Announcement } from './Announcement'
import css from '../answers/viewport/conversation.module.css'
import own from './ChatWindow.module.css'
import { isEmptyChat } from './isEmptyChat'
import { CompanionWelcome } from './widgets/companions/CompanionWelcome'
import { useIsWithCompanion } from './welcome/useIsGeneral'
import { Suggestions } from './welcome/Suggestions'

export interface GeneralChatConversationProps extends ConversationSlots {
  /** Turns, messages, the running answer and the error are read from here, each by the part that shows it. */
  session: ChatSession
  /** The composer, or what stands in its place. Keep it one element while it doesn't change. */
  composer: ReactNode
  /** The element of `useTurnFeedbackModal`. */
  feedback?: ReactNode
  /** Under the composer of a new conversation. */
  beginnings?: ReactNode
  /** Below the newest answer. */
  goingOn?: ReactNode
  /** The end of the conversation. */
  bottomRef?: Ref<HTMLDivElement>
}

/** A plain conversation with its composer, or the welcome where nothing was asked yet. */
export function GeneralChatConversation(props: GeneralChatConversationProps) {
  // What isn't named here ends up in slots and goes to PageSlots, so a new prop of this component
  // has to be named too. onCodeClick is taken out because the click handler below calls it.
  const { session, composer, feedback, beginnings, goingOn, bottomRef, onCodeClick, ...slots } = props
  const chatId = useChat(session, (state) => state.chatId)
  // Part of followKey: in chat 7 the fourth question turns "7/3" into "7/4", while a growing
  // answer leaves the key as it is.
  const questions = useChat(session, countQuestions)
  // One value decides on the welcome, the suggestions, the viewport's empty state and data-empty,
  // so these change together.
  const empty = useChat(session, isEmptyChat)
  const hasCompanion = useIsWithCompanion()
  // The skeleton stands in only while there are no turns; once some are there, further loading
  // leaves them on screen without it.
  const isLoading = useChat(session, ({ history, turns }) => history.loading && turns.length === 0)
  return (
    <PageSlots value={slots}>
      <FilePreviewLayout conversationKey={chatId}>
        {(openToolPreview) => (
          <ToolPreviewOpener value={openToolPreview}>
            <section aria-label="普通对话" className={`${css.conversation} ${own.withChips}`} data-empty={empty}>
              <ConversationViewport
                id="out-wrap"
                className={css.viewport}
                empty={empty}
                followKey={`${chatId}/${questions}`}
                onFollowingChange={setAutoScroll}
                onClickCapture={holdScrollForFolding}
              >
                {empty && (
                  <PaneBoundary shown={chatId}>
                    <CompanionWelcome
                      usual={<Welcome title="今天有什么可以帮你？" note="提问、讨论，或一起理清思路" />}
                    />
                  </PaneBoundary>
                )}
                {isLoading && <ConversationSkeleton contentOnly />}
                <div onClick={(event) => isInAnswer(event.target) && onCodeClick?.(event)}>
                  <div>
                    <MediaOnPress value={false}>
                      <Timeline key={chatId} session={session} />
                    </MediaOnPress>
                  </div>
                  <div className={css.column}>
                    <NextAnswer session={session} />
                    <ChatError session={session} />
                    {goingOn}
                  </div>
                </div>
                <div ref={bottomRef} />
              </ConversationViewport>
              <div className={`${css.composer} ${css.column}`}>
                <PaneBoundary shown={chatId}>{composer}</PaneBoundary>
              </div>
              {beginnings}
              <Suggestions hidden={!empty || hasCompanion} />
              <Announcement key={chatId} session={session} />
              {feedback}
            </section>
          </ToolPreviewOpener>
        )}
      </FilePreviewLayout>
    </PageSlots>
  )
}

/** Grows with every question that is asked, and not when its answer begins or ends. */
function countQuestions(state: ChatState): number {
  // The running turn can be found both here and in the list of turns, so it must not be counted
  // twice.
  const live = liveTurnOf(state)
  // Compared by key: a running turn that the list already holds adds nothing.
  const isNew = live !== undefined && !state.turns.some((turn) => turn.key === live.key)
  // With 2 turns, a new running one and 3 older questions this gives 2 + 1 + 3 = 6. When the
  // running turn joins the list under the same key it is 3 + 0 + 3, still 6. Older answers are
  // filtered out, so their arrival doesn't change the number either.
  return state.turns.length + Number(isNew) + state.mergedList.filter(({ origin }) => origin === 'req').length
}

/**
 * An event target needn't be an element, and only elements have closest. Clicks beside the
 * rendered markdown, such as on a toolbar, give false and don't reach onCodeClick.
 */
const isInAnswer = (target: EventTarget): boolean =>
  target instanceof Element && target.closest('.markdown-body') !== null

/**
 * Reads the error by itself, so the layout above needn't select it. Without an error the empty
 * value is returned, for which React shows nothing.
 */
function ChatError({ session }: { session: ChatSession }) {
  const error = useChat(session, (state) => state.error)
  return error && <FailureLine text={error} />
}
