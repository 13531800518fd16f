export { initGt } from './initGt'
export { useCountDown } from './useCountDown'
export { useGt } from './useGt'
export { VerifyCodeButton } from './VerifyCodeButton'
