/*
 * Draws the launcher's timeline, the coming answer and the cited sources, with a toolbar to copy,
 * read aloud or ask again. The slots tell the shared answer components what to put around an
 * answer. The toolbar has the language of its text detected, because that decides whether reading
 * aloud is offered.
 */
import { useEffect, useState } from 'react'
import {
  AnswerPlacesContext,
  CitedSources,
  type ConversationSlots,
  NextAnswer,
  PageSlots,
  Timeline,
  TurnActionToolbar,
} from '../../answers'
import { detectText, firstText, STOPPED, useChat } from '../../conversation'
import { copyText, MediaOnPress } from '../../markdown'
import { answerSpeaker, useReadAloud } from '../../speech'
import type { Launcher } from './Launcher'
import { openPressedPicture } from '../openPressedPicture'
import css from './QuickClient.module.css'

/** The question and its answer. */
export function QuickTurn({ launcher }: { launcher: Launcher }) {
  // they stay the same, so that a finished answer isn't drawn again
  const [slots] = useState((): ConversationSlots => ({
    waitingText: 'BranticOndrel正在生成回答...',
    sourcesTitle: (count) => `共找到${count}篇参考资料`,
    // An answer that is nothing but its error's message counts as empty, so the toolbar is drawn
    // as failed and offers no reading. Without an error the comparison is with undefined, and the
    // answer stays.
    renderActions: ({ answer, error, response }) => (
      <QuickClientFeedbackBar
        launcher={launcher}
        text={answer === error?.message ? '' : answer}
        sid={firstText(response?.sid)}
      />
    ),
    // Here the mark of a stopped answer does what the error message does above: the text is
    // emptied.
    renderLegacyActions: ({ message, sid, answerType }) => (
      <QuickClientFeedbackBar launcher={launcher} text={answerType === STOPPED ? '' : message} sid={firstText(sid)} />
    ),
  }))
  const chatId = useChat(launcher.session, (state) => state.chatId)
  return (
    <PageSlots value={slots}>
      <AnswerPlacesContext value={{}}>
        <div onClick={openPressedPicture}>
          <MediaOnPress value>
            <Timeline session={launcher.session} />
          </MediaOnPress>
          <div className={css.next}>
            <NextAnswer session={launcher.session} />
          </div>
          <CitedSources conversation={chatId} />
        </div>
      </AnswerPlacesContext>
    </PageSlots>
  )
}

interface FeedbackBarProps {
  launcher: Launcher
  /** Empty when there is only a failure. */
  text: string
  sid: string
}

function QuickClientFeedbackBar({ launcher, text, sid }: FeedbackBarProps) {
  const { playing, loading } = useReadAloud(sid)
  const language = useLanguage(text)
  // Only the word "false" forbids reading. An empty language, as before detection ends or after it
  // fails, still allows it and is passed on as undefined.
  const canRead = text.trim() !== '' && language !== 'false'
  return (
    <TurnActionToolbar
      failed={!text.trim()}
      playing={playing}
      loading={loading}
      onCopy={() => copyText({ text })}
      onRead={canRead ? () => answerSpeaker.toggle({ sid, text, language: language || undefined }) : undefined}
      onRetry={() => void launcher.askAgain()}
    />
  )
}

/** The code of the answer's language; "false" when no voice speaks it. */
function useLanguage(text: string): string {
  const [language, setLanguage] = useState('')
  useEffect(() => {
    if (!text.trim()) return
    // Detection may end after the text has changed. The cleanup clears this flag, so a late result
    // for the former text can't replace the newer one.
    let isCurrent = true
    detectText(text).then(
      (found) => isCurrent && setLanguage(String(found?.language ?? '')),
      (error: unknown) => console.warn('The language of the answer is unknown', error),
    )
    return () => {
      isCurrent = false
    }
  }, [text])
  return language
}
