import { Button } from 'antd'
import { createPortal } from 'react-dom'
import { ask } from './host'
import { popups } from './popups'
import css from './SignInEnded.module.css'

const signInAgain = (): Promise<void> =>
  ask('session:sign-in-again').catch(() => void popups.message.error('登录页未能打开，请重试'))

/**
 * Stays until somebody signs in: nothing that needs the service works before. It stands beside the page's root, which the
 * writing editor puts out of reach.
 */
export const SignInEnded = () =>
  createPortal(
    <div role="alert" className={css.notice}>
      登录已失效
      {/* the press leaves the focus: whoever is asked first and stays writes on */}
      <Button
        size="small"
        type="primary"
        onMouseDown={(event) => event.preventDefault()}
        onClick={() => void signInAgain()}
      >
        重新登录
      </Button>
    </div>,
    document.body,
  )
