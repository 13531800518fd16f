import { useAtomValue, useSetAtom } from 'jotai'
import { useId, useRef, useState, type FormEvent, type KeyboardEvent, type RefObject } from 'react'
import { askPromptsVisible, inputBlurAtom } from './state'
import { popups } from '../../shell/popups'
import { optionId, PromptList } from './PromptList'
import css from './QuestionInput.module.css'
import { mirrorQuestion, writeQuestion } from './questionText'
import { shownPromptsAtom, slashPromptLoader, textOf } from './slashPrompts'
import { composerTexts } from './texts'

const COMPOSER_MAX_LENGTH = 7000

interface QuestionInputProps {
  ref: RefObject<HTMLTextAreaElement | null>
  placeholder: string
  readOnly: boolean
  /** Enter. */
  onSubmit: () => void
}

/** The text area keeps its own value, so that typing redraws nothing. */
export function QuestionInput({ ref, placeholder, readOnly, onSubmit }: QuestionInputProps) {
  const listId = useId()
  const prompts = useAtomValue(shownPromptsAtom)
  const showPrompts = useSetAtom(askPromptsVisible)
  const setBlurred = useSetAtom(inputBlurAtom)
  const [offerPrompts] = useState(slashPromptLoader)
  const [picked, setPicked] = useState({ prompts, index: -1 })
  const isComposing = useRef(false)
  const active = picked.prompts === prompts ? picked.index : -1

  const pick = (text: string): void => {
    showPrompts(false)
    writeQuestion(ref.current, text)
    ref.current?.focus()
  }

  const handleInput = ({ currentTarget: { value } }: FormEvent<HTMLTextAreaElement>): void => {
    offerPrompts(value)
    if (value.length >= COMPOSER_MAX_LENGTH) void popups.message.warning(composerTexts.inputLimitTip)
    mirrorQuestion(value)
  }

  /** True when the key was meant for the list of prompts. */
  const movesInList = (key: string): boolean => {
    if (prompts.length === 0) return false
    const last = prompts.length - 1
    const chosen = prompts[active]
    if (key === 'ArrowDown') setPicked({ prompts, index: active === last ? 0 : active + 1 })
    else if (key === 'ArrowUp') setPicked({ prompts, index: active <= 0 ? last : active - 1 })
    else if (key === 'Escape') showPrompts(false)
    else if (key === 'Enter' && chosen) pick(textOf(chosen))
    else return false
    return true
  }

  const handleKeyDown = (event: KeyboardEvent<HTMLTextAreaElement>): void => {
    if (event.nativeEvent.isComposing || isComposing.current) return
    const isPlain = !event.shiftKey && !event.ctrlKey
    if (isPlain && movesInList(event.key)) return event.preventDefault()
    if (event.key !== 'Enter' || !isPlain) return
    event.preventDefault()
    if (!readOnly) onSubmit()
  }

  return (
    <>
      {prompts.length > 0 && (
        <PromptList
          id={listId}
          prompts={prompts}
          active={active}
          onActiveChange={(index) => setPicked({ prompts, index })}
          onPick={pick}
        />
      )}
      <textarea
        ref={ref}
        id="askwindow-textarea"
        className={css.input}
        rows={1}
        dir="auto"
        maxLength={COMPOSER_MAX_LENGTH}
        aria-label="提问题，找答案"
        aria-autocomplete="list"
        aria-controls={prompts.length > 0 ? listId : undefined}
        aria-activedescendant={active < 0 ? undefined : optionId(listId, active)}
        placeholder={placeholder}
        readOnly={readOnly}
        onInput={handleInput}
        onKeyDown={handleKeyDown}
        onFocus={() => setBlurred(false)}
        onCompositionStart={() => (isComposing.current = true)}
        onCompositionEnd={() => (isComposing.current = false)}
      />
    </>
  )
}
