import { useEffect, type ReactNode } from 'react'
import { closeAllPreviews } from './controller'

/** Ties the open previews to a conversation: they close when it changes and when its screen goes away. */
export function PreviewProvider({ conversation, children }: { conversation: string | number; children: ReactNode }) {
  useEffect(() => closeAllPreviews, [conversation])
  return children
}
