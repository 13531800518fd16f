import { Alert, Button } from 'antd'
import { useChat } from '../conversation'
import type { ChatPage } from './ChatPage'
import { getHistory } from './history/getHistory'
import { isSignInEnded } from '../shell/api/signInEnded'

export function HistoryFailure({ page }: { page: ChatPage }) {
  const { failed, loading, error } = useChat(page.session, (state) => state.history)
  if (!failed || isSignInEnded()) return null
  return (
    <Alert
      banner
      type="error"
      title={error}
      action={
        <Button size="small" loading={loading} onClick={() => void getHistory(page)}>
          重新加载历史
        </Button>
      }
    />
  )
}
