/*
 * Draws the turns in order, followed by the feedback overlay and an empty element that bottomRef
 * can point to.
 */
import { memo, type ReactNode, type Ref } from 'react'
import type { NewLineTurn } from '../../records'
import { type TurnSlots, TurnView } from './TurnView'

interface NewLineTurnListProps extends TurnSlots {
  turns: readonly NewLineTurn[]
  recoveryFailed?: boolean
  bottomRef?: Ref<HTMLDivElement>
  feedbackOverlay?: ReactNode
}

export const NewLineTurnList = memo(function NewLineTurnList(props: NewLineTurnListProps) {
  // What remains in slots goes to each TurnView as it is. The failed recovery reaches only the
  // last turn.
  const { turns, recoveryFailed = false, bottomRef, feedbackOverlay, ...slots } = props
  return (
    <div>
      {turns.map((turn) => (
        <TurnView key={turn.key} turn={turn} recoveryFailed={recoveryFailed && turn === turns.at(-1)} {...slots} />
      ))}
      {feedbackOverlay}
      <div ref={bottomRef} />
    </div>
  )
})
