export { openPreview } from './controller'
export { FilePreviewLayout } from './FilePreviewLayout'
export { useTaskHelperSidePanel } from './sidePanel'
export { useElementWidth } from './useWidths'
