/*
 * Tells that the history couldn't be loaded and offers to load it again. The button and
 * useRetryOnline share one retry function, which starts getHistory for the page.
 */
import { FailureLine, RetryWord } from '../answers'
import { useChat } from '../conversation'
import { isSignInEnded } from '../shell/api/signInEnded'
import { StateNotice } from '../shell/ui/page/StateNotice'
import { useRetryOnline } from '../shell/useRetryOnline'
import type { ChatPage } from './ChatPage'
import css from './ChatWindow.module.css'
import { getHistory } from './history/getHistory'

const AGAIN = '重新加载历史'

/** In place of the conversation, or below what was loaded before. */
export function HistoryFailure({ page }: { page: ChatPage }) {
  const { failed, loading, error } = useChat(page.session, (state) => state.history)
  // Either list counts: 0 turns and 2 older messages give the short line below them, 0 and 0 the
  // large notice.
  const hasContent = useChat(page.session, ({ turns, mergedList }) => turns.length + mergedList.length > 0)
  const retry = (): void => void getHistory(page)
  useRetryOnline(failed, retry)
  // This return has to stay below the hooks, which React needs in the same order at each render.
  // After the sign-in has ended nothing is shown, even if loading failed.
  if (!failed || isSignInEnded()) return null
  if (!hasContent)
    return (
      <div className={css.failed}>
        <StateNotice kind="failed" title={error} action={{ label: AGAIN, busy: loading, onClick: retry }} />
      </div>
    )
  return (
    <FailureLine text={error}>
      <RetryWord label={AGAIN} disabled={loading} onClick={retry} />
    </FailureLine>
  )
}
