import { Tooltip } from 'antd'
import { useAtomValue } from 'jotai'
import { useState } from 'react'
import { ActionButton } from '../../answers'
import {
  type ChatAnswerRecord,
  type ChatQuestionRecord,
  conversationTexts as texts,
  firstText,
  pictureOfAnswer,
  STOPPED,
} from '../../conversation'
import css from './ChatBottomBar.module.css'
import { handleFavorite } from './handleFavorite'
import { highlightedAnswerAtom } from './shareHint'

interface KeepButtonProps {
  answer: ChatAnswerRecord
  question?: ChatQuestionRecord
  /** What there is to read in the answer. */
  text: string
}

/** Keeps an answer with its question in the personal space. */
export function KeepButton({ answer, question, text }: KeepButtonProps) {
  const [isKeeping, setKeeping] = useState(false)
  const isHighlighted = useAtomValue(highlightedAnswerAtom) === firstText(answer.sid)
  const picture = pictureOfAnswer(answer)
  if (answer.answerType === STOPPED || (!text.trim() && !picture)) return null
  const keep = async (): Promise<void> => {
    if (isKeeping) return // disabled, it would lose the focus
    setKeeping(true)
    await handleFavorite(question?.message ?? '', text, picture)
    setKeeping(false)
  }
  return (
    // it comes by itself: whatever has been opened meanwhile lies over it
    <Tooltip open={isHighlighted} zIndex={600} placement="right" title="回答还不错？分享、收藏一下吧~">
      {/* the hint hangs on an element of its own: the button has a tooltip already */}
      <span className={css.keep}>
        <ActionButton action="favorite" label={texts.botFavorite} onClick={() => void keep()} />
      </span>
    </Tooltip>
  )
}
