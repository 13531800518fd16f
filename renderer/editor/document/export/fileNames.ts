import type { Editor } from '@tiptap/core'
import { contextOf } from '../instanceContext'

const LONGEST = 255
/** What some system doesn't allow in the name of a file. */
// oxlint-disable-next-line no-control-regex
const FORBIDDEN = /[<>:"/\\|?*\u0000-\u001F\u007F]/g

export function sanitizeFileName(name: string, fallback = 'document'): string {
  const allowed = name
    .replace(FORBIDDEN, '')
    .trim()
    .replace(/^\.+|\.+$/g, '')
    .replace(/\s+/g, ' ')
    .trim()
  return allowed.slice(0, LONGEST) || fallback
}

export const titleOf = (editor: Editor): string => contextOf(editor).get().editorTitle?.value.trim() ?? ''

/** The name of an exported file without its extension. */
export const exportFileBaseName = (editor: Editor): string => sanitizeFileName(titleOf(editor))

export function saveAs(content: Blob, name: string): void {
  const address = URL.createObjectURL(content)
  Object.assign(document.createElement('a'), { href: address, download: name }).click()
  // the download has begun by then
  setTimeout(() => URL.revokeObjectURL(address), 60_000)
}

export const AI_NOTICE = '【文档内容可能由AI生成】'
