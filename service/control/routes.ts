import { type AccountState, accountNamed, forgetAccounts, isAccountName } from '../account/accounts'
import { Refusal } from '../http/refusal'
import type { Route } from '../http/routes'
import { addFault, clearFaults } from './faults'
import { clearRecords, recordsOf } from './records'

/** What a test or a demonstration may ask of the service itself; README.md tells each by example. */
export const controlRoutes: Route[] = [
  { method: 'GET', path: 'control/requests', answer: (call) => recordsOf(call.text('path')) },
  {
    method: 'POST',
    path: 'control/faults',
    answer: (call) => {
      if (!call.text('path')) throw new Refusal('A fault needs a path')
      addFault({ ...call.record(), path: call.text('path') })
    },
  },
  { method: 'DELETE', path: 'control/faults', answer: clearFaults },
  {
    method: 'POST',
    path: 'control/accounts',
    answer: (call) => {
      if (!isAccountName(call.text('account'))) throw new Refusal('An account is a mobile number or an e-mail')
      const account = accountNamed(call.text('account'))
      const { agreed, state, appeal } = call.fields
      if (agreed) account.agreed = Boolean(agreed[0])
      if (state) account.state = state[0] as AccountState
      if (appeal) account.appeal = Number(appeal[0])
      return account
    },
  },
  {
    method: 'POST',
    path: 'control/reset',
    answer: () => {
      clearFaults()
      clearRecords()
      forgetAccounts()
    },
  },
]
