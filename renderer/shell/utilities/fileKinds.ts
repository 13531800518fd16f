/** Which files can be shown in a page, by their extension in lower case. */
export const IMAGE_EXTS = ['png', 'jpg', 'jpeg', 'webp', 'bmp', 'svg', 'gif', 'image']
export const WORD_EXTS = ['docx']
export const SHEET_EXTS = ['xlsx', 'xls', 'csv']
export const MARKDOWN_EXTS = ['md']
export const TEXT_EXTS = ['txt']
export const FRAME_EXTS = ['pdf', 'html']
export const SLIDE_EXTS = ['pptx']
export const PREVIEWABLE_EXTS = [
  ...IMAGE_EXTS,
  ...WORD_EXTS,
  ...SHEET_EXTS,
  ...MARKDOWN_EXTS,
  ...TEXT_EXTS,
  ...FRAME_EXTS,
  ...SLIDE_EXTS,
]

export const isPreviewableExt = (extension: string): boolean => PREVIEWABLE_EXTS.includes(extension.toLowerCase())

export const NARROW_VIEWPORT_WIDTH = 768

/** There is no room beside a conversation: files are saved and not shown. */
export const isNarrowViewport = (): boolean =>
  typeof window !== 'undefined' && window.matchMedia(`(max-width: ${NARROW_VIEWPORT_WIDTH}px)`).matches

/** In lower case; empty when there is none. */
export const extensionOf = (name: string): string =>
  name.includes('.') ? name.slice(name.lastIndexOf('.') + 1).toLowerCase() : ''
