/*
 * Draws the launcher window and ties one Launcher to its life. The launcher's store decides
 * between two shapes: the box alone, or the box under a conversation with a menu. The hook at the
 * end makes the launcher, keeps the host told of the shape and passes the host's pushes on.
 */
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { ConversationViewport } from '../../answers'
import { isBusy, loadDeviceGuard, useChat } from '../../conversation'
import { onPush, tell } from '../../shell/host'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { SmallWindow } from '../../shell/ui/floating/SmallWindow'
import { followVoice } from '../../speech'
import { isEmpty, Launcher } from './Launcher'
import css from './QuickClient.module.css'
import { QuickQuestion } from './QuickQuestion'
import { QuickTurn } from './QuickTurn'

/** The launcher: a box for one question, and the answer above it. */
export function QuickClient() {
  const launcher = useLauncher()
  const isChat = !useStore(launcher.state, (state) => state.contentShow)
  const chatId = useChat(launcher.session, (state) => state.chatId)
  const empty = useChat(launcher.session, isEmpty)
  return (
    <SmallWindow
      label="快捷提问"
      header={isChat ? <QuickClientFloatingMenu launcher={launcher} /> : <div className={css.handle} />}
      onClose={() => tell('quick-ask:hide')}
    >
      <h1 className="visually-hidden">快捷提问</h1>
      {isChat && (
        <ConversationViewport className={css.conversation} followKey={chatId} empty={empty}>
          <div data-conversation-typography>
            <QuickTurn launcher={launcher} />
          </div>
        </ConversationViewport>
      )}
      <QuickQuestion launcher={launcher} />
    </SmallWindow>
  )
}

/**
 * Plus empties the conversation but keeps the chat shape. Close just hides a window that holds a
 * conversation; an empty one first goes back to the box alone.
 */
const QuickClientFloatingMenu = ({ launcher }: { launcher: Launcher }) => (
  <header className={css.menu}>
    <IconButton icon="plus" label="新建对话" onClick={() => launcher.startNewQuickConversation()} />
    <IconButton icon="close" label="关闭" onClick={() => launcher.closeQuickClient()} />
  </header>
)

function useLauncher(): Launcher {
  // The initializer runs once per mounted window; a plain argument would construct a Launcher at
  // each render.
  const [launcher] = useState(() => new Launcher())
  useEffect(() => {
    // a question without it goes all the same
    loadDeviceGuard().catch((error: unknown) => console.warn('The device guard did not load', error))
    // The host hears the opposite of contentShow: the box alone gives false, a conversation true.
    const tellMode = (): void => tell('quick-ask:chat-mode', !launcher.state.getState().contentShow)
    tellMode()
    void launcher.handleSessionChange()
    const ends = [
      followVoice(),
      launcher.state.subscribe((now, before) => {
        // Typing changes this store, too; without the comparison each letter would send the host a
        // message.
        if (now.contentShow !== before.contentShow) tellMode()
      }),
      onPush('quick-ask:initial-state', () => {
        // the host doesn't know yet of a question that was asked a moment ago
        if (!launcher.state.getState().contentShow && !isBusy(launcher.session.state)) launcher.returnToStart()
      }),
      onPush('statistics:session-changed', () => void launcher.handleSessionChange()),
    ]
    return () => {
      for (const end of ends) end()
      launcher.conversation.leave()
    }
  }, [launcher])
  return launcher
}
