export {
  closeAllPreviews,
  closePreviewTab,
  openPreview,
  selectPreviewTab,
  useCurrentPreview,
  useNonImagePreviewVisible,
  usePreviewTabs,
} from './controller'
export { FilePreviewPanel } from './FilePreviewPanel'
export { PreviewProvider } from './PreviewProvider'
export type { PreviewFile } from './previewTabs'
