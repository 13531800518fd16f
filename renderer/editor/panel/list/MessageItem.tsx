/*
 * Draws one message of the conversation and picks its form by state, type and role. A boundary
 * around it catches a failure while drawing and shows a substitute message instead, so the rest of
 * the list survives. `memo` skips the redraw while the props stay the same objects.
 */
import { createElement, memo } from 'react'
import { RetryWord, Thinking } from '../../../answers'
import { PaneBoundary } from '../../../shell/ui/page/PaneBoundary'
import { isPending } from '../../chat/applyStreamEvent'
import { createBrokenMessage } from '../../chat/chatMessages'
import { getMessageRenderer } from '../messages/messageRenderers'
import type { MessageProps } from '../messages/types'
import { actionsOf } from './messageActions'
import { MessageActionBar } from './MessageActionBar'
import css from './MessageList.module.css'
import { ReferenceFileList } from './ReferenceFileList'
import { UserMessageBubble } from './UserMessageBubble'

interface MessageItemProps extends MessageProps {
  isLastAnswer: boolean
}

/** A message that can't be drawn says so, and leaves the others alone. */
export const MessageItem = memo(function MessageItem(props: MessageItemProps) {
  const { message } = props
  // Keeps role and id of the message, so the substitute takes its form by the same role and its
  // actions still name the right message.
  const broken = { ...createBrokenMessage(message.role), id: message.id }
  return (
    <PaneBoundary shown={message} fallback={<MessageView {...props} message={broken} />}>
      <MessageView {...props} />
    </PaneBoundary>
  )
})

function MessageView({ isLastAnswer, ...props }: MessageItemProps) {
  const { message, onMessageAction } = props
  const { id, role, type, status, metadata } = message
  // The order of these checks matters: waiting comes before any type, and an error before the
  // role, so it gets its own form whoever the message is from.
  if (isPending(message)) return <Thinking text="AI正在思考中..." />
  if (type === 'error')
    return (
      <div role="group" aria-label="回答" className={css.failure}>
        {createElement(getMessageRenderer(type), props)}
        {actionsOf(message, isLastAnswer).includes('regenerate') && (
          <RetryWord label="重新生成" onClick={() => onMessageAction(id, 'regenerate')} />
        )}
      </div>
    )
  if (role === 'user') return <UserMessageBubble message={message} />
  // While the answer is still growing it is marked busy and has no action bar.
  const isGiven = status !== 'streaming' && status !== 'thinking'
  return (
    <div role="group" aria-label="回答" aria-busy={!isGiven}>
      {createElement(getMessageRenderer(type), props)}
      {metadata.referenceFiles && <ReferenceFileList files={metadata.referenceFiles} />}
      {metadata.isStopped && <p className={css.note}>已停止回答</p>}
      {isGiven && (
        <MessageActionBar
          message={message}
          isLastAnswer={isLastAnswer}
          onAction={(action) => onMessageAction(id, action)}
        />
      )}
    </div>
  )
}
