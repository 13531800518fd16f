export { BackModal } from './BackModal'
export { SSO } from './sso'
