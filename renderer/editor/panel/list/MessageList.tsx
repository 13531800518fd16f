/*
 * Draws the editor's conversation: it reads messages and the state of the history from the chat,
 * drops the file notices, cuts the rest into stretches and draws each as a memoized block of
 * message items. The last answer is looked up once for the whole list, and its id goes only to the
 * stretch that holds it, so a new answer leaves the props of older stretches as they were. The
 * memo compares messages by identity, so a changed message has to arrive as a new object to be
 * drawn again.
 */
import { memo, useMemo } from 'react'
import { ConversationViewport, Entry, Stretch, useStretches } from '../../../answers'
import { StateNotice } from '../../../shell/ui/page/StateNotice'
import type { EditorChatMessage } from '../../chat/EditorChatMessage'
import type { Messages } from '../messageList'
import type { MessageProps } from '../messages/types'
import { useAIEditor } from '../useAIEditor'
import { useChatState } from '../useChatState'
import css from './MessageList.module.css'
import { MessageItem } from './MessageItem'

type ListProps = Omit<MessageProps, 'message'>

/** The conversation beside the document. */
export function MessageList(props: ListProps) {
  const { chat } = useAIEditor()
  const messages = useChatState(chat, (state) => state.messages)
  const history = useChatState(chat, (state) => state.history)
  // the notice of a file is for the editor; the answer itself shows its files
  const shown = useMemo(() => messages.filter((message) => !isFileNotice(message)), [messages])
  // Pending answers and rewrites are passed over: with a finished answer followed by a rewrite,
  // the id is still that of the answer.
  const lastAnswerId = findLastAnswered(shown)?.id
  // Counts what is shown, so a chat that holds nothing but file notices is empty too. The empty
  // notice also needs the history to be 'there'; after a failed read only the failure with its
  // retry appears.
  const isEmpty = shown.length === 0
  return (
    <ConversationViewport
      className={css.list}
      empty={isEmpty}
      followKey={shown.findLast(({ role }) => role === 'user')?.id}
    >
      {history === 'failed' && (
        <StateNotice
          kind="failed"
          title="没能读取对话"
          advice="现在也可以提问"
          action={{ label: '重试', onClick: () => void chat.load() }}
        />
      )}
      {isEmpty && history === 'there' && <StateNotice kind="empty" title="还没有消息" advice="开始一段对话吧" />}
      {useStretches(shown).map(
        (stretch, index) =>
          stretch && (
            <MessageStretch
              key={index}
              {...props}
              messages={stretch.part}
              seenFirst={stretch.seenFirst}
              lastAnswerId={stretch.part.some(({ id }) => id === lastAnswerId) ? lastAnswerId : undefined}
            />
          ),
      )}
    </ConversationViewport>
  )
}

const isFileNotice = ({ role, metadata }: EditorChatMessage): boolean => role === 'system' && 'fileName' in metadata

/** It alone can be given anew. */
const findLastAnswered = (messages: Messages): EditorChatMessage | undefined =>
  messages.findLast(({ role, status, type }) => role === 'assistant' && status !== 'pending' && !isOfRewrite(type))

const isOfRewrite = (type: EditorChatMessage['type']): boolean => type.startsWith('rewrite')

interface StretchProps extends ListProps {
  messages: Messages
  seenFirst: boolean
  lastAnswerId?: string
}

const MessageStretch = memo(function MessageStretch({ messages, seenFirst, lastAnswerId, ...props }: StretchProps) {
  return (
    <Stretch texts={messages.map(textOf)} seenFirst={seenFirst}>
      {messages.map((message) => (
        <Entry key={message.id}>
          <MessageItem {...props} message={message} isLastAnswer={message.id === lastAnswerId} />
        </Entry>
      ))}
    </Stretch>
  )
}, showsTheSame)

/**
 * Parts that are empty or lacking are dropped: a text and a summary give two lines, a message with
 * none of the four gives an empty string.
 */
const textOf = ({ content }: EditorChatMessage): string =>
  [content.text, content.introduction, content.article?.title, content.summary].filter(Boolean).join('\n')

/**
 * The lengths are compared first because every() walks only the newer list: without that, [a]
 * after [a, b] would pass as the same and b would stay on screen. A further prop that the items
 * come to depend on has to be compared here too, or its changes won't show.
 */
function showsTheSame(before: StretchProps, after: StretchProps): boolean {
  return (
    before.lastAnswerId === after.lastAnswerId &&
    before.onMessageAction === after.onMessageAction &&
    before.onFileIdChange === after.onFileIdChange &&
    before.messages.length === after.messages.length &&
    after.messages.every((message, index) => message === before.messages[index])
  )
}
