/** Every operation of the service as a function. README.md tells what all of them share. */
export * from './account'

export * from './clientError'

export * from './failureText'

export * from './leavePage'

export * from './product'

export { openEnvelope } from './request'

export { hasGoodEarlyAnswers } from './send'
