/*
 * Draws the input row of the launcher: the box, the capture and voice buttons, and the one that
 * sends or stops. Typed text goes through launcher.type into the launcher's store and comes back
 * as the value. Spoken text is written into the element itself, along with the text that was heard
 * before it.
 */
import { useEffect, useRef } from 'react'
import { useStore } from 'zustand'
import { isBusy, useChat } from '../../conversation'
import { ComposerInput } from '../../shell/ui/composer/ComposerInput'
import { ComposerBox } from '../../shell/ui/composer/ComposerBox'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { SendStopButton } from '../../shell/ui/composer/SendStopButton'
import { awaitSpoken, VoiceInputButton, writeSpoken } from '../../speech'
import type { Launcher } from './Launcher'
import css from './QuickClient.module.css'

/** Where the question is typed or spoken. */
export function QuickQuestion({ launcher }: { launcher: Launcher }) {
  const text = useStore(launcher.state, (state) => state.inputValue)
  // While this is true the button stops the answer, and so does Enter, because sendQuickQuestion
  // checks for a running answer itself.
  const busy = useChat(launcher.session, isBusy)
  const chatId = useChat(launcher.session, (state) => state.chatId)
  const input = useRef<HTMLTextAreaElement>(null)
  // A ref, since nothing drawn depends on it and a change needs no new render.
  const heard = useRef('')

  const takeFocus = (): void => input.current?.focus({ preventScroll: true })
  // Runs at mount and again when the conversation changes, so the next question can be typed at
  // once.
  useEffect(takeFocus, [chatId])
  useEffect(() => {
    // whenever the window shows, it takes typing
    window.addEventListener('focus', takeFocus)
    document.addEventListener('visibilitychange', takeFocus)
    return () => {
      window.removeEventListener('focus', takeFocus)
      document.removeEventListener('visibilitychange', takeFocus)
    }
  }, [])

  return (
    <div className={css.question}>
      <ComposerBox
        isFrameless
        isAnswering={busy}
        tools={
          <>
            <IconButton icon="cut" label="截图" size={32} onClick={() => launcher.startCapture()} />
            <VoiceInputButton
              ref={launcher.voice}
              from="quick_client"
              value={text}
              disabled={busy}
              changeInputType={() => {
                // Emptied so that the next spoken text isn't paired with one from an earlier
                // round.
                heard.current = ''
                if (input.current) awaitSpoken(input.current)
              }}
              send={(spoken) => {
                // Must come before heard is overwritten: the other way round, the old and the new
                // text would be the same.
                if (input.current) writeSpoken(input.current, heard.current, spoken)
                heard.current = spoken
              }}
            />
          </>
        }
        actions={
          <SendStopButton
            answering={busy}
            disabled={!text.trim()}
            onSend={() => void launcher.sendQuickQuestion()}
            onStop={() => launcher.stopQuickAnswer()}
          />
        }
      >
        <ComposerInput
          ref={input}
          value={text}
          aria-label="提问题，找答案"
          placeholder="提问题，找答案···"
          onChange={({ target }) => launcher.type(target.value)}
          onSubmit={() => void launcher.sendQuickQuestion()}
        />
      </ComposerBox>
    </div>
  )
}
