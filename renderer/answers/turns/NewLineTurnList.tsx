/*
 * Draws the turns in stretches, giving each Stretch the question and answer texts of its own
 * turns.
 */
import { memo, type ReactNode, type Ref } from 'react'
import type { NewLineTurn } from '../../conversation'
import { Entry, intoStretches, Stretch } from '../nearby/Stretch'
import { type TurnSlots, TurnView } from './TurnView'

interface NewLineTurnListProps extends TurnSlots {
  turns: readonly NewLineTurn[]
  recoveryFailed?: boolean
  bottomRef?: Ref<HTMLDivElement>
  feedbackOverlay?: ReactNode
}

/**
 * Only the last turn, compared by identity, is told that recovery failed.
 */
export const NewLineTurnList = memo(function NewLineTurnList(props: NewLineTurnListProps) {
  // What remains in slots is spread over TurnView after turn and recoveryFailed, so a prop of the
  // same name left in it would replace them.
  const { turns, recoveryFailed = false, bottomRef, feedbackOverlay, ...slots } = props
  return (
    <div>
      {intoStretches(turns).map(({ part, seenFirst }, index) => (
        <Stretch key={index} texts={part.flatMap(textsOf)} seenFirst={seenFirst}>
          {part.map((turn) => (
            <Entry key={turn.key}>
              <TurnView turn={turn} recoveryFailed={recoveryFailed && turn === turns.at(-1)} {...slots} />
            </Entry>
          ))}
        </Stretch>
      ))}
      {feedbackOverlay}
      {bottomRef && <div ref={bottomRef} />}
    </div>
  )
})

/** Question and answer. */
export const textsOf = ({ request, answer }: NewLineTurn): string[] => [request?.message ?? '', answer]
