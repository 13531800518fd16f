import { failureText } from './api'
import { popups } from './popups'

/** Shows why a call failed, unless there is nothing to tell. */
export function tellFailure(error: unknown, fallback: string): void {
  const text = failureText(error, fallback)
  if (text) void popups.message.error(text)
}
