import { useEffect, useState } from 'react'
import { intoStretches } from './Stretch'

/** So many stretches fill the screen. The others of a long conversation come in right after them, some at a time. */
const FIRST = 4
const MORE = 60

/** The entries of a conversation in stretches; null: not drawn yet. */
export function useStretches<T>(entries: readonly T[]): (ReturnType<typeof intoStretches<T>>[number] | null)[] {
  const [most, setMost] = useState(FIRST)
  const stretches = intoStretches(entries)
  const { length } = stretches
  useEffect(() => {
    if (length === 0 || most === Infinity) return
    const timer = setTimeout(() => setMost(most + MORE < length ? most + MORE : Infinity))
    return () => clearTimeout(timer)
  }, [length, most])
  return stretches.map((stretch, index) => (index >= length - most ? stretch : null))
}
