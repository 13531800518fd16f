import { accountEnd } from '../../../shared/service/account'
import { call } from './call'

/** Reopens the deleted account that is signed in. */
export const recover = () => call(accountEnd.recover)
