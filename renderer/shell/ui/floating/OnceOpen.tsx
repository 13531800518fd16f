import { useState, type ReactNode } from 'react'

/** Makes a dialog when it first opens, and keeps it: closed ones would hold up the first drawing of a page. */
export function OnceOpen({ open, children }: { open: boolean; children: ReactNode }) {
  const [isMade, setMade] = useState(open)
  if (open && !isMade) setMade(true)
  return isMade && children
}
