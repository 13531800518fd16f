export { contentInfoOne, newPromptAtom } from './composer/state'
