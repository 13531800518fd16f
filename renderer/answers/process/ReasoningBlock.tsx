/*
 * Draws a thought cut to its first line, which a click on the button or on the thought itself
 * unfolds and folds again. A blank thought draws nothing, and one of a single line needs no
 * button.
 */
import { type MouseEvent, useState } from 'react'
import { suspendAutoScroll } from '../../markdown'
import { Icon } from '../../shell/ui/marks/Icon'
import css from './ReasoningBlock.module.css'
import { StepText } from './StepText'

interface ReasoningBlockProps {
  content: string
  streaming: boolean
}

/** What the assistant thought: its first paragraph, and all of it on demand. */
export function ReasoningBlock({ content, streaming }: ReasoningBlockProps) {
  const [expanded, setExpanded] = useState(false)
  const text = content.trim()
  if (!text) return null
  const [first = text] = text.split('\n', 1)
  if (first.trim() === text) return <StepText text={text} isThinking />

  const toggle = (): void => {
    // the view shall not follow what the reader unfolds
    suspendAutoScroll(350)
    setExpanded(!expanded)
  }
  const handleClick = ({ target }: MouseEvent): void => {
    // The button's own click also arrives here and has already toggled; a link shall only be
    // followed.
    const isOnControl = target instanceof Element && target.closest('a, button') !== null
    // Selecting text ends in a click too, so a selection that is not collapsed leaves the fold
    // alone.
    if (!isOnControl && getSelection()?.isCollapsed !== false) toggle()
  }
  return (
    <div className={css.thought} onClick={handleClick}>
      <StepText text={expanded ? text : first.trim()} streaming={expanded && streaming} isThinking />
      <button type="button" aria-expanded={expanded} onClick={toggle}>
        {expanded ? '收起' : '展开'}
        <Icon name="chevron" size={16} />
      </button>
    </div>
  )
}
