import { Button } from 'antd'
import { clearUserAuth } from './api'
import { ask } from './host'
import { popups } from './popups'
import css from './SignInEnded.module.css'

async function signInAgain(): Promise<void> {
  const isForgotten = await clearUserAuth()
  const answer = isForgotten ? await ask('open:home', 'reload').catch(() => undefined) : undefined
  if (!answer?.success) void popups.message.error('登录页未能打开，请重试')
}

/** Stays until somebody signs in: nothing that needs the service works before. */
export const SignInEnded = () => (
  <div role="alert" className={css.notice}>
    登录已失效
    <Button size="small" type="primary" onClick={() => void signInAgain()}>
      重新登录
    </Button>
  </div>
)
