import type { AskWindowProps } from './props'

/** The composer of the chat page. */
export function AskWindow(_props: AskWindowProps) {
  return null
}
