/*
 * Connects the text field with the open draft and the list of prompts. Each input goes to the
 * prompt loader and the draft; the loaded prompts come back through an atom and open the list.
 * Keys are offered to the list first, and an Enter it doesn't take submits the question.
 */
import { useAtomValue, useSetAtom } from 'jotai'
import { useId, useState, type FormEvent, type RefObject } from 'react'
import { openDraft } from '../../conversation'
import { askPromptsVisible } from './state'
import { popups } from '../../shell/popups'
import { ComposerInput } from '../../shell/ui/composer/ComposerInput'
import { COMPOSER_MAX_LENGTH } from '../../shell/ui/composer/composerLimit'
import { optionId, PromptList } from './PromptList'
import { shownPromptsAtom, slashPromptLoader, textOf } from './slashPrompts'
import { composerTexts } from './texts'

interface QuestionInputProps {
  ref: RefObject<HTMLTextAreaElement | null>
  placeholder: string
  readOnly: boolean
  /** Enter. */
  onSubmit: () => void
}

/** The question, with prompts offered above it. */
export function QuestionInput({ ref, placeholder, readOnly, onSubmit }: QuestionInputProps) {
  const listId = useId()
  const prompts = useAtomValue(shownPromptsAtom)
  const showPrompts = useSetAtom(askPromptsVisible)
  // Passed as an initializer, so the loader is created once and kept between draws.
  const [offerPrompts] = useState(slashPromptLoader)
  const [picked, setPicked] = useState({ prompts, index: -1 })
  // The choice counts only for the list it was made in: when other prompts arrive, nothing is
  // active until the user chooses again.
  const active = picked.prompts === prompts ? picked.index : -1

  // Replaces the whole text, including the "/" that opened the list.
  const pick = (text: string): void => {
    showPrompts(false)
    openDraft().setText(text)
  }

  const handleInput = ({ currentTarget: { value } }: FormEvent<HTMLTextAreaElement>): void => {
    offerPrompts(value)
    if (value.length >= COMPOSER_MAX_LENGTH) void popups.message.warning(composerTexts.inputLimitTip)
    openDraft().setText(value)
  }

  /** True when the key was meant for the list of prompts. */
  const movesInList = (key: string): boolean => {
    // Without a list the arrows and Enter keep their usual meaning in the field.
    if (prompts.length === 0) return false
    const last = prompts.length - 1
    const chosen = prompts[active]
    // Wraps around: with three prompts, down from 2 goes to 0, and up from 0 or -1 goes to 2.
    if (key === 'ArrowDown') setPicked({ prompts, index: active === last ? 0 : active + 1 })
    else if (key === 'ArrowUp') setPicked({ prompts, index: active <= 0 ? last : active - 1 })
    else if (key === 'Escape') showPrompts(false)
    else if (key === 'Enter' && chosen) pick(textOf(chosen))
    else return false
    return true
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
      <ComposerInput
        ref={ref}
        id="askwindow-textarea"
        maxLength={COMPOSER_MAX_LENGTH}
        aria-label="提问题，找答案"
        aria-autocomplete="list"
        aria-controls={prompts.length > 0 ? listId : undefined}
        aria-activedescendant={active < 0 ? undefined : optionId(listId, active)}
        placeholder={placeholder}
        readOnly={readOnly}
        onInput={handleInput}
        takesKey={movesInList}
        onSubmit={() => !readOnly && onSubmit()}
      />
    </>
  )
}
