/*
 * Shows the prompts as a popover list and reports hovering and clicks to its owner, which holds
 * the active index and handles the keys. Pressing the mouse is kept from moving the focus, so
 * typing can go on.
 */
import { useEffect, useRef } from 'react'
import type { SlashPrompt } from '../../../shared/service/prompts'
import css from './PromptList.module.css'
import { textOf } from './slashPrompts'

interface PromptListProps {
  id: string
  prompts: SlashPrompt[]
  /** Index of the one that Enter takes; -1: none. */
  active: number
  onActiveChange: (index: number) => void
  onPick: (text: string) => void
}

/**
 * The field names its active option by this id, so both sides have to build it here.
 */
export const optionId = (listId: string, index: number): string => `${listId}-${index}`

/** Prompts over the composer. The keys come from its text area, which keeps the focus. */
export function PromptList({ id, prompts, active, onActiveChange, onPick }: PromptListProps) {
  const list = useRef<HTMLUListElement>(null)
  useEffect(() => {
    // over everything: the first screen scrolls
    const source = list.current?.parentElement ?? undefined
    // A manual popover isn't closed by Escape or a press elsewhere; it goes when the owner stops
    // drawing it.
    list.current?.showPopover({ source })
  }, [])
  const activeOption = useRef<HTMLLIElement>(null)
  useEffect(() => {
    // "nearest" scrolls only if the option is out of view. At -1 no option holds the ref and
    // nothing happens.
    activeOption.current?.scrollIntoView({ block: 'nearest' })
  }, [active])

  return (
    <ul
      ref={list}
      id={id}
      popover="manual"
      role="listbox"
      aria-label="提示词"
      className={css.list}
      onMouseDown={(event) => event.preventDefault()}
    >
      {prompts.map((prompt, index) => (
        <li
          key={prompt.id ?? index}
          ref={index === active ? activeOption : undefined}
          id={optionId(id, index)}
          role="option"
          aria-selected={index === active}
          className={css.option}
          onMouseMove={() => onActiveChange(index)}
          onClick={() => onPick(textOf(prompt))}
        >
          {prompt.title && <span className={css.title}>{prompt.title}</span>}
          {prompt.content && <span className={css.content}>{prompt.content}</span>}
        </li>
      ))}
    </ul>
  )
}
