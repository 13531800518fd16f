export { contentInfoOne, newPromptAtom } from './composer/state'
export { getDeviceToken, loadDeviceGuard } from './send/deviceGuard'
