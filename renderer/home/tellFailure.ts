import { failureText } from '../shell/api'
import { popups } from '../shell/popups'

/** Shows why a call failed; a cancelled one is no failure. */
export function tellFailure(error: unknown, fallback: string): void {
  const text = failureText(error, fallback)
  if (text) void popups.message.error(text)
}
