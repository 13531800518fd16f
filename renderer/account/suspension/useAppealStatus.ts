import { useState } from 'react'
import { APPEAL_CODE } from '../../../shared/service/account'
import { getUserStatus } from './appealApi'
import { isCancelled, safeNavigateToRoute } from '../../shell/api'
import { useRequest } from '../useRequest'

export type AppealStatus = 'init' | 'notAppealed' | 'underAppeal' | 'appealFailed'

export const APPEAL_STATUS_BY_CODE: Partial<Record<number, AppealStatus>> = {
  [APPEAL_CODE.underAppeal]: 'underAppeal',
  [APPEAL_CODE.notAppealed]: 'notAppealed',
  [APPEAL_CODE.appealFailed]: 'appealFailed',
  [APPEAL_CODE.notSuspended]: 'init',
}

const DESK = '#/desk'

/** The account isn't suspended. Whatever the host says, nobody stays on this page, which would be empty. */
async function returnToDesk(): Promise<void> {
  if (!(await safeNavigateToRoute('desk', DESK))) window.location.hash = DESK
}

/** Where the appeal stands. Without a clear answer the user may appeal: no failure keeps anybody from that. */
export function useAppealStatus() {
  const [appealStatus, setAppealStatus] = useState<AppealStatus>('init')
  const [failReason, setFailReason] = useState('')

  const { request: fetchUserStatus } = useRequest(getUserStatus, {
    onSuccess: (answer) => {
      const status = APPEAL_STATUS_BY_CODE[answer?.code ?? 0] ?? 'notAppealed'
      if (status === 'init') return void returnToDesk()
      if (status === 'appealFailed') setFailReason(typeof answer?.data === 'string' ? answer.data : '')
      setAppealStatus(status)
    },
    onFail: (error) => {
      if (isCancelled(error)) return
      console.error('Error fetching user status:', error)
      setAppealStatus('notAppealed')
    },
  })
  return { appealStatus, failReason, isShowPage: appealStatus !== 'init', fetchUserStatus }
}
