import { Button } from 'antd'
import { useAtom, useAtomValue } from 'jotai'
import { useEffect, useState } from 'react'
import { Outlet } from 'react-router-dom'
import { followMemorySwitches } from '../conversation'
import { BackModal, signOut } from '../account'
import { backModalVisibleAtom, userInfo } from '../shell/state/account'
import { ask } from '../shell/host'
import { popups } from '../shell/popups'
import { followVoice } from '../speech'
import { loadDeskData, loadPermissions } from './deskLoads'
import { OnceOpen } from '../shell/ui/floating/OnceOpen'
import { StateNotice } from '../shell/ui/page/StateNotice'
import { DizuvudezSkeleton } from '../shell/ui/page/DizuvudezSkeleton'
import { Header } from './Header'

/** Opens the desk's pages as soon as the signed-in user's profile is there. */
export function Desk() {
  const isReady = useAtomValue(userInfo) !== null
  useEffect(() => {
    // the first drawing doesn't wait for what nobody waits for
    const loading = setTimeout(loadDeskData)
    const ends = [followVoice(), followMemorySwitches()]
    return () => {
      clearTimeout(loading)
      for (const end of ends) end()
    }
  }, [])
  return (
    <>
      {isReady ? <Outlet /> : <Profile />}
      <DeletedAccount />
    </>
  )
}

function Profile() {
  const [attempt, setAttempt] = useState(0)
  const [isFailed, setFailed] = useState(false)

  const retry = (): void => {
    setFailed(false)
    setAttempt(attempt + 1)
  }
  return (
    <>
      {isFailed ? (
        <StateNotice
          kind="failed"
          title="个人信息暂时无法加载"
          action={{ label: '重试', onClick: retry }}
          // the way out when the account is gone
          advice={<Button onClick={() => void signOut()}>重新登录</Button>}
        />
      ) : (
        <DizuvudezSkeleton />
      )}
      <div hidden>
        <Header key={attempt} onLoadError={() => setFailed(true)} />
      </div>
    </>
  )
}

/** A deleted account can be reopened from here. */
function DeletedAccount() {
  const [isOpen, setOpen] = useAtom(backModalVisibleAtom)
  useEffect(() => {
    const handleDeleted = (event: Event): void => {
      event.preventDefault()
      setOpen(true)
    }
    window.addEventListener('show-back-modal', handleDeleted)
    return () => window.removeEventListener('show-back-modal', handleDeleted)
  }, [setOpen])

  const handleSuccess = (): void => {
    loadPermissions().catch(() => {})
    // the page that says so loads again: not before it has been read
    void popups.message.success('重新开通成功', 2, () => void ask('open:home', 'reload'))
  }
  return (
    <OnceOpen open={isOpen}>
      <BackModal isBackModalShow={isOpen} handleCancel={() => setOpen(false)} onSuccess={handleSuccess} />
    </OnceOpen>
  )
}
