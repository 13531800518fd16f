/*
 * Shows a title button that opens and closes the content below it, with the open state kept inside
 * the component. Closed content is not rendered, so children lose their own state on folding.
 */
import { type ReactNode, useState } from 'react'
import { Icon } from '../../shell/ui/Icon'
import { Running } from '../process/Running'
import { SmoothFold } from '../process/SmoothFold'
import css from './Foldable.module.css'

interface FoldableProps {
  title: string
  /** What the title says is being done. */
  running?: boolean
  startsOpen?: boolean
  children: ReactNode
}

/** A quiet line that unfolds what belongs to it. */
export function Foldable({ title, running = false, startsOpen = false, children }: FoldableProps) {
  // startsOpen counts only at the first render; changing it later neither opens nor closes the
  // line.
  const [isOpen, setOpen] = useState(startsOpen)
  return (
    <div>
      <button type="button" className={css.title} aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        {running ? <Running>{title}</Running> : title}
        <Icon name="chevron" size={16} />
      </button>
      <SmoothFold folded={!isOpen}>{isOpen && children}</SmoothFold>
    </div>
  )
}
