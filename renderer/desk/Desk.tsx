import { Button } from 'antd'
import { useAtom, useAtomValue } from 'jotai'
import { useEffect, useState } from 'react'
import { Outlet } from 'react-router-dom'
import { BackModal } from '../account'
import { backModalVisibleAtom, userInfo } from '../shell/state/account'
import { ask } from '../shell/host'
import { popups } from '../shell/popups'
import css from './Desk.module.css'
import { followVoice, loadDeskData, loadPermissions } from './deskLoads'
import { DizuvudezSkeleton } from '../shell/ui/DizuvudezSkeleton'
import { Header } from './Header'
import { signOut } from './signOut'

/** Opens the desk's pages as soon as the signed-in user's profile is there. */
export function Desk() {
  const isReady = useAtomValue(userInfo) !== null
  useEffect(() => {
    // most likely the next page: its module loads beside the profile
    void import('./WorkbenchDeskPage')
    loadDeskData()
    return followVoice()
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
        <div role="alert" className={css.failure}>
          <p>个人信息暂时无法加载</p>
          <div className={css.buttons}>
            <Button onClick={retry}>重试</Button>
            {/* the way out when the session has ended or the account is gone */}
            <Button type="text" onClick={() => void signOut()}>
              重新登录
            </Button>
          </div>
        </div>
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
    const handleDeleted = (): void => setOpen(true)
    window.addEventListener('show-back-modal', handleDeleted)
    return () => window.removeEventListener('show-back-modal', handleDeleted)
  }, [setOpen])

  const handleSuccess = (): void => {
    void popups.message.success('重新开通成功')
    loadPermissions().catch(() => {})
    void ask('open:home', 'reload')
  }
  return <BackModal isBackModalShow={isOpen} handleCancel={() => setOpen(false)} onSuccess={handleSuccess} />
}
