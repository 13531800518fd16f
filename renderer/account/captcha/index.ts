export { VerifyCodeButton } from './VerifyCodeButton'
