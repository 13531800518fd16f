/*
 * Offers to draw a page's picture again, only while the current bot's channel is the picture book.
 * The click passes the page and the answer on to redrawPicture.
 */
import { ActionButton } from '../../answers'
import { type ChatAnswerRecord, isBusy, useChat } from '../../conversation'
import { useBotStore } from '../../conversationList'
import { Icon } from '../../shell/ui/marks/Icon'
import type { ChatPage } from '../ChatPage'
import { redrawPicture } from '../storyPictures'

interface RedrawButtonProps {
  page: ChatPage
  answer: ChatAnswerRecord
}

/** The page of a picture book gets another picture. */
export function RedrawButton({ page, answer }: RedrawButtonProps) {
  const isBook = useBotStore(({ botDetailInfo }) => botDetailInfo?.channel === 'pictureBook')
  // One of two reasons to disable the button; the other is this answer's own picture still
  // loading, even when the session isn't busy.
  const isAnswering = useChat(page.session, isBusy)
  return (
    isBook && (
      <ActionButton
        icon={<Icon name="picture" size={18} />}
        label="重新画图"
        disabled={isAnswering || answer.pictureLoading}
        onClick={() => redrawPicture(page, answer)}
      />
    )
  )
}
