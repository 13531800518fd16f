import { createContext, type ReactNode, useContext } from 'react'
import { createPortal } from 'react-dom'

/** The line below a file, where its viewer may say or offer something. */
export const ViewerFoot = createContext<HTMLElement | null>(null)

export function InFoot({ children }: { children: ReactNode }) {
  const foot = useContext(ViewerFoot)
  return foot && createPortal(children, foot)
}
