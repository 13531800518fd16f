/**
 * Names the type of a file for the reader and tells which types can be previewed; exact types are
 * looked up here first, then by their kind.
 */
const LABELS: Record<string, string> = {
  'application/pdf': 'PDF',
  'application/json': 'JSON',
  'application/xml': 'XML',
  'text/plain': '文本',
  'text/html': 'HTML',
  'text/css': 'CSS',
  'text/javascript': 'JavaScript',
  'image/jpeg': 'JPEG',
  'image/png': 'PNG',
  'image/gif': 'GIF',
  'image/svg+xml': 'SVG',
  'video/mp4': 'MP4',
  'video/avi': 'AVI',
  'audio/mp3': 'MP3',
  'audio/wav': 'WAV',
}

const KINDS: Record<string, string> = {
  image: '图片',
  video: '视频',
  audio: '音频',
  text: '文本',
  application: '应用',
}

/**
 * "image/webp" isn't listed and gives "图片" by its first half; "font/woff" matches neither table
 * and gives "文件".
 */
export const getMimeTypeLabel = (type: string): string => LABELS[type] ?? KINDS[type.split('/', 1)[0]!] ?? '文件'

/** Whether a tab of the browser shows it. */
export const isPreviewableMimeType = (type: string): boolean =>
  /^(?:image\/|text\/|video\/|audio\/|application\/(?:pdf|json))/.test(type)
