/*
 * Shows a panel beside a rated answer with reasons to tick and a remark to write, and sends them
 * to the service. The shared atom says which answer was rated and how; setting it to null closes
 * the panel. After a successful submission the answer is marked in the session, the event is
 * tracked, and the panel closes before the dislike callback runs.
 */
import { Button, Checkbox, Input } from 'antd'
import { useAtom } from 'jotai'
import { useEffect, useState } from 'react'
import {
  getFeedbackCaiText,
  sendFeedbackInfo,
  sendFeedbackInfo2,
  type ChatSession,
  conversationTexts as texts,
  firstText,
} from '../../conversation'
import { popups } from '../../shell/popups'
import { desktopResponseHandle, trackDesktopEvent } from '../../shell/statistics'
import { tellFailure } from '../../shell/tellFailure'
import { localeConfig } from '../../shell/texts'
import { persistedLocale } from '../../shell/texts/locale'
import { AnchoredPanel } from '../../shell/ui/floating/AnchoredPanel'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import { toggled } from '../../shell/utilities'
import { holdConversation, useHold } from '../../shell/useHold'
import css from './FeedbackWindow.module.css'
import { markRated } from './markRated'
import { buildFeedback, fromService, type Reason, textsFor } from './reasons'
import { type RatedAnswer, ratedAnswerAtom } from './state'

interface FeedbackWindowProps {
  session: ChatSession
  /** The user has told what is wrong with an answer. */
  onDislike?: (anchor: HTMLElement) => void
}

/** Asks why an answer is good or bad. Once on every page that shows answers. */
export function FeedbackWindow({ session, onDislike }: FeedbackWindowProps) {
  const [rated, setRated] = useAtom(ratedAnswerAtom)
  // The atom outlives this component, so it is cleared on unmount; otherwise the next page with
  // this window would open the panel for an old answer.
  useEffect(() => () => setRated(null), [setRated])
  if (!rated) return null
  const { answer, type, anchor } = rated
  // The key joins answer and type, so rating another answer, or the same one the other way, starts
  // with no ticks and an empty remark.
  return (
    <Feedback
      key={`${answer.sid}/${type}`}
      rated={rated}
      session={session}
      onClose={() => setRated(null)}
      onSent={() => type === 'cai' && onDislike?.(anchor)}
    />
  )
}

interface FeedbackProps {
  rated: RatedAnswer
  session: ChatSession
  onClose: () => void
  onSent: () => void
}

function Feedback({ rated: { answer, type, anchor }, session, onClose, onSent }: FeedbackProps) {
  const { title, placeholder, reasonList } = textsFor(answer, type)
  const sid = firstText(answer.sid)
  // the service has reasons of its own for a dislike
  const [found, setFound] = useState<readonly Reason[] | undefined>(type === 'cai' ? undefined : [])
  // `found` undefined means that the service's reasons are awaited and rows of placeholders show.
  // An empty list means that there are none, and the built-in reasons take their place.
  const reasons = found?.length ? found : reasonList.map((text): Reason => ({ text }))
  // Holds places in `reasons`, not texts, so a tick has meaning only together with the list that
  // was on display.
  const [ticked, setTicked] = useState<ReadonlySet<number>>(new Set())
  const [remark, setRemark] = useState('')
  const [sending, setSending] = useState(false)
  useHold(remark.trim() !== '', holdConversation)

  useEffect(() => {
    if (type !== 'cai') return
    // Keeps a late answer from replacing the reasons after the panel has closed or the answer has
    // changed.
    let isWanted = true
    const load = async (): Promise<void> => {
      // A failed request is logged and goes on as undefined, which becomes an empty list below, so
      // the user can still give feedback.
      const list = await getFeedbackCaiText(sid).catch((error: unknown) => {
        console.warn('The reasons were not loaded', error)
      })
      if (isWanted) setFound(fromService(list ?? []))
    }
    void load()
    return () => {
      isWanted = false
    }
  }, [sid, type])

  const submit = async (): Promise<void> => {
    const { chatId } = session.state
    const feedback = { ...buildFeedback({ type, reasons, ticked, remark }), sid, chatId }
    setSending(true)
    try {
      // `zan` and `cai` go to different endpoints with a body of the same build.
      await (type === 'zan' ? sendFeedbackInfo : sendFeedbackInfo2)(feedback)
    } catch (error) {
      // Only a failure ends the sending state: the panel stays open with ticks and remark for
      // another try. Success closes it, so the button never becomes active again in between.
      setSending(false)
      return tellFailure(error, '反馈提交失败，请稍后重试')
    }
    // Comes after the request, so an answer isn't marked when the service refused the feedback.
    markRated(session, sid, feedback.status)
    const kind = type === 'zan' ? 'like' : 'dislike'
    void trackDesktopEvent(
      'GENERAL_CHAT_FEEDBACK_SUCCESS',
      { feedback_type: kind },
      desktopResponseHandle(Number(chatId), sid),
    )
    void popups.message.info(texts.feedbackDone)
    // Closing sets the atom to null, but `onSent` still has the anchor from the render that made
    // it, so the order does no harm.
    onClose()
    onSent()
  }
  // A remark of spaces counts as nothing. This one value both disables the button and decides
  // whether the panel `stays`.
  const isEmpty = ticked.size === 0 && !remark.trim()
  return (
    <AnchoredPanel label={title} anchor={anchor} stays={!isEmpty} onClose={onClose}>
      <header className={css.header}>
        <h2>{title}</h2>
        <IconButton icon="close" label="关闭" onClick={onClose} />
      </header>
      <div className={css.reasons}>
        {!found && <LoadingRows label="加载中" />}
        {(found ? reasons : []).map(({ text }, place) => (
          <Checkbox key={text} checked={ticked.has(place)} onChange={() => setTicked((known) => toggled(known, place))}>
            {text}
          </Checkbox>
        ))}
      </div>
      <Input.TextArea
        rows={4}
        maxLength={200}
        aria-label={placeholder}
        placeholder={placeholder}
        style={{ resize: 'none' }}
        value={remark}
        onChange={({ target }) => setRemark(target.value)}
      />
      <Button type="primary" className={css.submit} disabled={isEmpty} loading={sending} onClick={() => void submit()}>
        {localeConfig[persistedLocale].submit}
      </Button>
    </AnchoredPanel>
  )
}
