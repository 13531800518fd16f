import { useEffect, useState } from 'react'
import { check, submitDelete } from './deletionApi'
import { config } from '../../shell/environment'
import { ask } from '../../shell/host'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'
import { logout } from '../passport'
import { useRequest } from '../useRequest'

/** Whether the account owns agent interfaces that others may still call. */
const CheckStatus = { NO_API: 0, UNKNOWN: 1, HAS_API: 2 } as const

export const Status = { CONFIRM_MODAL: 0, KEEP_MODAL: 1, VERIFY_MODAL: 2 } as const
type Status = (typeof Status)[keyof typeof Status]

const TOAST_SECONDS = 1
const SUBMIT_PAUSE_MS = 1_000

/** The host closes the settings together with the session: the user reads the message first. */
function leaveDeletedAccount(account: string): void {
  const leave = (): void => {
    window.removeEventListener('pagehide', leave)
    ask('session:account-deleted', account).catch((error: unknown) => console.error('The identity stays:', error))
  }
  window.addEventListener('pagehide', leave)
  void popups.message.success('注销成功', TOAST_SECONDS, leave)
}

/** Resolves whose account it was: with its session the host may soon forget that. */
async function deleteAccount({ verifyCode }: { verifyCode: string }): Promise<string> {
  const account = await ask('store:get', 'account_id')
  await submitDelete(verifyCode)
  return String(account)
}

interface Dialog {
  isDeleteAccountShow: boolean
  handleCancel: () => void
}

/** The steps of a deletion: a warning, one more for owners of agent interfaces, a code from the account's phone. */
export function useDeleteAccount({ isDeleteAccountShow, handleCancel }: Dialog) {
  const [status, setStatus] = useState<Status>(Status.CONFIRM_MODAL)

  const checking = useRequest(check, {
    manual: true,
    onSuccess: (answer) => setStatus(answer?.status === CheckStatus.NO_API ? Status.VERIFY_MODAL : Status.KEEP_MODAL),
    onFail: (error) => tellFailure(error, '暂时无法注销，请稍后重试'),
  })
  const submission = useRequest(deleteAccount, {
    manual: true,
    throttleWait: SUBMIT_PAUSE_MS,
    onSuccess: (account) => {
      handleCancel()
      logout()
      leaveDeletedAccount(account)
    },
    onFail: (error) => tellFailure(error, '注销失败，请稍后重试'),
  })

  const [wasShown, setWasShown] = useState(isDeleteAccountShow)
  if (isDeleteAccountShow !== wasShown) {
    setWasShown(isDeleteAccountShow)
    if (isDeleteAccountShow) setStatus(Status.CONFIRM_MODAL)
  }
  const { forget } = submission
  useEffect(() => {
    // a second click must not delete the account after the user has changed their mind
    if (!isDeleteAccountShow) forget()
  }, [isDeleteAccountShow, forget])

  return {
    status,
    confirmLoading: checking.loading,
    verifyLoading: submission.loading,
    confirm: checking.request,
    handleFinish: submission.request,
    keepDeleteAccount: () => setStatus(Status.VERIFY_MODAL),
    jumpToCreatebot: () => void window.open(`${config.AGENT_URL}/space/agent`),
  }
}
