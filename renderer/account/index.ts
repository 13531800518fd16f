export { BackModal } from './BackModal'
export { FeedbackModal } from './feedback/FeedbackModal'
export { SSO } from './sso'
