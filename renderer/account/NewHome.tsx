import { getDefaultStore } from 'jotai'
import { useEffect, useState } from 'react'
import { Outlet } from 'react-router-dom'
import {
  checkUserInfo,
  CLIENT_ERROR,
  ClientError,
  getEarlyUserInfo,
  hasGoodEarlyAnswers,
  isCancelled,
} from '../shell/api'
import { isEbgPageAtom } from '../shell/state/account'
import { takeProfile } from '../shell/state/takeProfile'
import { DizuvudezSkeleton } from '../shell/ui/page/DizuvudezSkeleton'
import { StateNotice } from '../shell/ui/page/StateNotice'
import { tell } from '../shell/host'
import { BackModal } from './BackModal'
import css from './NewHome.module.css'
import { LoginPage } from './signIn/LoginPage'

type Gate = 'asking' | 'signed-in' | 'signed-out' | 'unreachable'

const SPECIAL_ENTRY = 13
/** The application may start before the computer has its connection. */
const RETRY_MS = 5_000
/** After that the page shows that it starts. */
const PATIENCE_MS = 100

async function askGate(): Promise<Gate> {
  try {
    const state = await checkUserInfo()
    getDefaultStore().set(isEbgPageAtom, Number(state?.spe) === SPECIAL_ENTRY)
    if (state?.status !== 2 && state?.status !== 4) return 'signed-out'
    // the desk is then drawn at once, not after a wait of its own
    const profile = await getEarlyUserInfo()
    if (profile) takeProfile(profile)
    return 'signed-in'
  } catch (error) {
    if (isCancelled(error)) return 'asking'
    return error instanceof ClientError && error.code === CLIENT_ERROR.transport ? 'unreachable' : 'signed-out'
  }
}

let known: Gate | undefined

/** After quick and good answers the first drawing shows the desk itself. All others are for the page to deal with. */
export async function prepareHome(): Promise<void> {
  const late = new Promise<false>((resolve) => setTimeout(() => resolve(false), PATIENCE_MS))
  if (await Promise.race([hasGoodEarlyAnswers(), late])) known = await askGate()
}

function useGate() {
  const [gate, setGate] = useState<Gate>(() => known ?? 'asking')
  const [attempt, setAttempt] = useState(0)

  useEffect(() => {
    let isLeft = false
    let retry: ReturnType<typeof setTimeout> | undefined
    const ask = async (): Promise<void> => {
      const answer = known ?? (await askGate())
      known = undefined
      if (isLeft || answer === 'asking') return
      setGate(answer)
      if (answer === 'unreachable') retry = setTimeout(() => void ask(), RETRY_MS)
    }
    tell('client:credentials-refreshed')
    void ask()
    return () => {
      isLeft = true
      clearTimeout(retry)
    }
  }, [attempt])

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
    const handleDeleted = (event: Event): void => {
      event.preventDefault()
      setDeleted(true)
    }
    window.addEventListener('show-back-modal', handleDeleted)
    return () => window.removeEventListener('show-back-modal', handleDeleted)
  }, [])
  return { isDeleted, forget: () => setDeleted(false) }
}

/** Lets signed-in users through to the desk and shows the sign-in page to everybody who isn't. */
export function NewHome() {
  const { gate, askAgain } = useGate()
  const { isDeleted, forget } = useDeletedAccount()

  if (gate === 'asking') return <DizuvudezSkeleton />
  if (gate === 'signed-in') return <Outlet />
  if (gate === 'unreachable') {
    return (
      <StateNotice
        kind="failed"
        title="暂时连接不上服务"
        advice="未能确认登录状态"
        action={{ label: '重试', onClick: askAgain }}
      />
    )
  }
  return (
    <div className={css.signedOut}>
      <LoginPage />
      <BackModal isBackModalShow={isDeleted} handleCancel={forget} />
    </div>
  )
}
