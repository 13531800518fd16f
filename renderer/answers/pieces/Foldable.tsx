/*
 * Draws a title button above content that exists only while unfolded, and reports each press to
 * the parent.
 */
import { type ReactNode, useState } from 'react'
import { FoldButton } from '../process/FoldButton'
import { Running } from '../process/Running'
import { SmoothFold } from '../process/SmoothFold'

interface FoldableProps {
  title: string
  /** What the title says is being done. */
  running?: boolean
  /**
   * Counts at the first render only: a later change neither opens nor folds it.
   */
  startsOpen?: boolean
  onToggle?: (isOpen: boolean) => unknown
  children: ReactNode
}

/** A quiet line that unfolds what belongs to it. */
export function Foldable({ title, running = false, startsOpen = false, onToggle, children }: FoldableProps) {
  const [isOpen, setOpen] = useState(startsOpen)
  const toggle = (): void => {
    setOpen(!isOpen)
    // Passes the new state, since isOpen keeps its old value during this call.
    onToggle?.(!isOpen)
  }
  return (
    <div>
      <FoldButton isOpen={isOpen} onToggle={toggle}>
        {running ? <Running>{title}</Running> : title}
      </FoldButton>
      <SmoothFold folded={!isOpen}>{isOpen && children}</SmoothFold>
    </div>
  )
}
