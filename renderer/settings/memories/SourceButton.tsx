/*
 * Opens a popover that reads the source of one memory by its `reqId`, and from there can open the
 * conversation that the source names. Opening the popover starts the read, whose result lands in
 * `source` or `failure`, and the content shows the passage, the failure or loading rows, in that
 * order of preference. The jump link appears only when the source has a `chatId`. Following it
 * reloads both conversation lists, looks the conversation up, asks the host to open it and leaves
 * the settings last.
 */
import { Popover } from 'antd'
import { useRef, useState, type KeyboardEvent } from 'react'
import type { MemorySource } from '../../../shared/service/memories'
import { generalConversations, mixedConversations } from '../../conversationList'
import { failureText } from '../../shell/api'
import { ask } from '../../shell/host'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import { isoTimeFormate } from '../../shell/utilities'
import { leaveSettings } from '../leaveSettings'
import css from './memories.module.css'
import { getMemorySource } from './memoriesApi'

/**
 * Handles its own failures: a rejected reload, a rejected request and an answer without success
 * all end in the same message, so the caller can drop the promise.
 */
async function openSource({ chatId }: MemorySource, reqId: string): Promise<void> {
  try {
    // Both lists are needed, as the conversation may be in either one. `Promise.all` rejects as
    // soon as one reload fails, so a failed load isn't mistaken for a deleted conversation.
    const lists = await Promise.all([generalConversations.reload(), mixedConversations.reload()])
    // Compares as text, so an id of 12 in one place matches '12' in the other.
    const item = lists.flat().find(({ id }) => String(id) === String(chatId))
    if (!item) return void popups.message.info('原对话不存在或已被删除')
    const { success } = await ask('open:conversation', { ...item, reqId })
    if (!success) throw new Error('conversation_not_opened')
    // Reached only after a successful opening. On every other path the settings stay, with the
    // message over them.
    leaveSettings()
  } catch (error) {
    tellFailure(error, '暂时无法打开原对话，请重试')
  }
}

/** Shows the passage of a conversation from which a memory was taken, and leads there. */
export function SourceButton({ reqId }: { reqId: string }) {
  const [isOpen, setOpen] = useState(false)
  // Isn't cleared on reopening: the passage read earlier stays in view while it is read again.
  const [source, setSource] = useState<MemorySource>()
  const [failure, setFailure] = useState('')
  const button = useRef<HTMLButtonElement>(null)

  const handleOpen = (open: boolean): void => {
    setOpen(open)
    if (!open) return
    // A failure from an earlier opening would otherwise stand where the loading rows belong during
    // the new attempt.
    setFailure('')
    getMemorySource(reqId).then(setSource, (error: unknown) => setFailure(failureText(error, '没有找到来源') ?? ''))
  }
  // React passes events up the component tree, so keys pressed inside the popover arrive here too,
  // although its content is rendered elsewhere in the page.
  const handleKeyDown = (event: KeyboardEvent): void => {
    // With the popover closed, Escape goes on untouched to whatever else listens for it.
    if (event.key !== 'Escape' || !isOpen) return
    event.preventDefault() // the window stays open
    setOpen(false)
    // The focus may be on the link inside the popover that is closing, so it goes back to the
    // button that opened it.
    button.current?.focus()
  }
  return (
    <span onKeyDown={handleKeyDown}>
      <Popover
        open={isOpen}
        onOpenChange={handleOpen}
        trigger="click"
        placement="bottomRight"
        arrow={false}
        title="溯源"
        content={
          <div className={css.source} onMouseLeave={() => setOpen(false)}>
            {source && (
              <>
                <p>{source.content}</p>
                <footer>
                  <span>{`${isoTimeFormate(source.createTime)}提及`}</span>
                  {source.chatId && (
                    <button type="button" autoFocus onClick={() => void openSource(source, reqId)}>
                      定位到原对话
                    </button>
                  )}
                </footer>
              </>
            )}
            {!source && (failure || <LoadingRows count={2} />)}
          </div>
        }
      >
        <IconButton ref={button} icon="branch" label="溯源" expanded={isOpen} onClick={() => {}} />
      </Popover>
    </span>
  )
}
