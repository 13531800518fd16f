import { Alert, Button } from 'antd'
import { useSetAtom } from 'jotai'
import { useEffect, useState } from 'react'
import { Outlet } from 'react-router-dom'
import { checkUserInfo, CLIENT_ERROR, ClientError, getEarlyUserInfo, isCancelled } from '../shell/api'
import { isEbgPageAtom } from '../shell/state/account'
import { takeProfile } from '../shell/state/takeProfile'
import { DizuvudezSkeleton } from '../shell/ui/DizuvudezSkeleton'
import { tell } from '../shell/host'
import { BackModal } from './BackModal'
import css from './NewHome.module.css'
import { LoginPage } from './signIn/LoginPage'

type Gate = 'asking' | 'signed-in' | 'signed-out' | 'unreachable'

const SPECIAL_ENTRY = 13
/** The application may start before the computer has its connection. */
const RETRY_MS = 5_000

function useGate() {
  const [gate, setGate] = useState<Gate>('asking')
  const [attempt, setAttempt] = useState(0)
  const setSpecialEntry = useSetAtom(isEbgPageAtom)

  useEffect(() => {
    let isLeft = false
    let retry: ReturnType<typeof setTimeout> | undefined
    const ask = async (): Promise<void> => {
      try {
        const state = await checkUserInfo()
        if (isLeft) return
        setSpecialEntry(Number(state?.spe) === SPECIAL_ENTRY)
        const isSignedIn = state?.status === 2 || state?.status === 4
        const profile = isSignedIn && (await getEarlyUserInfo())
        if (isLeft) return
        // the desk is then drawn at once, not after a wait of its own
        if (profile) takeProfile(profile)
        setGate(isSignedIn ? 'signed-in' : 'signed-out')
      } catch (error) {
        if (isLeft || isCancelled(error)) return
        const isUnanswered = error instanceof ClientError && error.code === CLIENT_ERROR.transport
        setGate(isUnanswered ? 'unreachable' : 'signed-out')
        if (isUnanswered) retry = setTimeout(() => void ask(), RETRY_MS)
      }
    }
    tell('client:credentials-refreshed')
    void ask()
    return () => {
      isLeft = true
      clearTimeout(retry)
    }
  }, [attempt, setSpecialEntry])

  const askAgain = (): void => {
    setGate('asking')
    setAttempt(attempt + 1)
  }
  return { gate, askAgain }
}

/** A deleted account gets no further than this page; here it can be reopened. */
function useDeletedAccount() {
  const [isDeleted, setDeleted] = useState(false)
  useEffect(() => {
    const handleDeleted = (): void => setDeleted(true)
    window.addEventListener('show-back-modal', handleDeleted)
    return () => window.removeEventListener('show-back-modal', handleDeleted)
  }, [])
  return { isDeleted, forget: () => setDeleted(false) }
}

/** Lets signed-in users through to the desk and shows everybody else the sign-in page. */
export function NewHome() {
  const { gate, askAgain } = useGate()
  const { isDeleted, forget } = useDeletedAccount()

  if (gate === 'asking') return <DizuvudezSkeleton />
  if (gate === 'signed-in') return <Outlet />
  return (
    <div className={css.signedOut}>
      {gate === 'unreachable' && (
        <Alert
          banner
          title="暂时连接不上服务，未能确认登录状态"
          action={
            <Button size="small" onClick={askAgain}>
              重试
            </Button>
          }
        />
      )}
      <LoginPage />
      <BackModal isBackModalShow={isDeleted} handleCancel={forget} />
    </div>
  )
}
