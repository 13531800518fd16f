import { useAtomValue } from 'jotai'
import { type ReactNode, useCallback, useLayoutEffect, useRef, useState } from 'react'
import { useStore } from 'zustand'
import { ConversationSkeleton } from '../answers'
import conversation from '../answers/viewport/conversation.module.css'
import { type Opening, openingAtom } from '../conversationList'
import { ComposerBox } from '../shell/ui/composer/ComposerBox'
import { ComposerInput } from '../shell/ui/composer/ComposerInput'
import { COMPOSER_MAX_LENGTH } from '../shell/ui/composer/composerLimit'
import { SendStopButton } from '../shell/ui/composer/SendStopButton'
import { openComposer } from '../shell/ui/composer/typedAhead'
import css from './Coverable.module.css'
import { TypingAhead } from './TypingAhead'

interface CoverableProps {
  /** Nothing can be asked in the open conversation. */
  isReadOnly: boolean
  children: ReactNode
}

const keyOf = ({ chatId = 'created' }: Opening): string => String(chatId)

/** The conversation. While another one opens it is out of reach, and what is typed is for the other one. */
export function Coverable({ isReadOnly, children }: CoverableProps) {
  const opening = useAtomValue(openingAtom)
  const [covering, setCovering] = useState<Opening | null>(null)
  const [handOver, setHandOver] = useState<() => void>()
  if (opening && (!covering || keyOf(covering) !== keyOf(opening))) setCovering(opening)

  // only when the cover has gone the composer beneath can have the focus
  useLayoutEffect(() => handOver?.(), [handOver])
  const uncover = useCallback((then: () => void): void => {
    setCovering(null)
    setHandOver(() => then)
  }, [])
  return (
    <>
      <div inert={covering !== null} className={css.conversation}>
        {children}
      </div>
      {covering && (
        <Cover
          key={keyOf(covering)}
          opening={covering}
          isOver={opening === null}
          isReadOnly={isReadOnly}
          onOver={uncover}
        />
      )}
    </>
  )
}

interface CoverProps {
  opening: Opening
  /** It has opened, or won't. */
  isOver: boolean
  isReadOnly: boolean
  /** @param handOver to be called once the cover has gone */
  onOver: (handOver: () => void) => void
}

function Cover({ opening, isOver, isReadOnly, onOver }: CoverProps) {
  const [typing] = useState(() => new TypingAhead(opening))
  const [hasText, setHasText] = useState(false)
  const [isSent, setSent] = useState(false)
  // the word that is being composed would be lost with its field
  const [isComposing, setComposing] = useState(false)
  const input = useRef<HTMLTextAreaElement>(null)
  const composer = useStore(openComposer)

  useLayoutEffect(() => {
    const { length } = typing.text
    input.current!.setSelectionRange(length, length)
    return () => typing.leave()
  }, [typing])

  useLayoutEffect(() => {
    if (!isOver || isComposing) return
    const { current: field } = input
    const selection =
      document.activeElement === field ? ([field!.selectionStart, field!.selectionEnd] as const) : undefined
    if (!typing.hasOpened) return onOver(() => selection && openComposer.getState()?.focus())
    if (isReadOnly) return (typing.moveToNew(), onOver(() => {}))
    if (!composer || !typing.isFor(composer)) return // it is still being drawn
    const typed = typing.take(selection)
    onOver(() => composer.take(typed))
  }, [isOver, isComposing, isReadOnly, composer, typing, onOver])

  const send = (): void => setSent(typing.send())
  return (
    <div className={`${css.cover} ${conversation.conversation}`}>
      <div className={css.expected}>
        <ConversationSkeleton contentOnly />
      </div>
      <div
        className={`${conversation.composer} ${conversation.column}`}
        onCompositionStart={() => setComposing(true)}
        // the browser is still putting the word into the field
        onCompositionEnd={() => setTimeout(() => setComposing(false))}
      >
        <ComposerBox
          actions={
            <SendStopButton answering={false} busy={isSent} disabled={!hasText} onSend={send} onStop={() => {}} />
          }
        >
          <ComposerInput
            ref={input}
            aria-label="先写下问题"
            defaultValue={typing.text}
            maxLength={COMPOSER_MAX_LENGTH}
            onInput={({ currentTarget: { value } }) => {
              typing.write(value)
              setHasText(value.trim() !== '')
            }}
            onSubmit={send}
          />
        </ComposerBox>
      </div>
    </div>
  )
}
