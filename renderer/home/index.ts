export { useDialogList } from './useDialogList'
export { useForceCreateDialog } from './useForceCreateDialog'
export { useJumpToBot } from './useJumpToBot'
