import { useState } from 'react'
import type { Mark } from './marks'

interface Marks {
  marks: readonly Mark[]
  /** One step back each. */
  past: readonly (readonly Mark[])[]
  /** The one that can be pulled, recoloured and removed. */
  selected: number | undefined
}

const none: Marks = { marks: [], past: [], selected: undefined }

/** The marks on a picture. Every change of them can be undone. */
export function useMarks() {
  const [state, setState] = useState(none)
  const change = (to: (marks: readonly Mark[]) => readonly Mark[], selected?: number): void =>
    setState(({ marks, past }) => ({ marks: to(marks), past: [...past, marks], selected }))
  return {
    ...state,
    canUndo: state.past.length > 0,
    select: (selected?: number) => setState((now) => ({ ...now, selected })),
    /** Adds the mark, or puts it in the place of its former self. */
    put: (mark: Mark) =>
      change((marks) => {
        const place = marks.findIndex(({ id }) => id === mark.id)
        return place < 0 ? [...marks, mark] : marks.with(place, mark)
      }, mark.id),
    remove: (removed: number) => change((marks) => marks.filter(({ id }) => id !== removed)),
    undo: () =>
      setState((now) => {
        const marks = now.past.at(-1)
        return marks ? { marks, past: now.past.slice(0, -1), selected: undefined } : now
      }),
  }
}
