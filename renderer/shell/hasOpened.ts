import type { CreateTabResult, TabResult } from '../../shared/channels/tabs'
import { popups } from './popups'

/** For what the host is to show in a tab or a window. Resolves whether it does; if not, the user reads why nothing happens. */
export async function hasOpened(
  request: Promise<TabResult | CreateTabResult | void>,
  failure = '没能打开，请重试',
): Promise<boolean> {
  try {
    const answer = await request
    if (!answer || !('success' in answer) || answer.success) return true
    console.warn(failure, answer.error)
  } catch (error) {
    console.warn(failure, error)
  }
  void popups.message.error(failure)
  return false
}
