import { type Editor, Extension } from '@tiptap/core'
import type { Slice } from '@tiptap/pm/model'
import { Plugin, PluginKey } from '@tiptap/pm/state'
import { admitPictures } from '../../../markdown'
import { changeQuietly, putCursor } from '../cursor'
import { isImage } from '../extensions/imageContext'
import { isPictureAddress } from '../formats/addresses'
import { contextOf } from '../instanceContext'
import { putApart } from '../passage/putApart'
import { addressOf, DocumentUploads } from './DocumentUploads'

declare module '@tiptap/core' {
  interface Storage {
    fileHandler: { uploads: DocumentUploads }
  }
}

export const uploadsOf = (editor: Editor): DocumentUploads => editor.storage.fileHandler.uploads

/** Takes files that are dropped on the text or pasted into it. */
export const fileHandler = Extension.create({
  name: 'fileHandler',
  onBeforeCreate() {
    this.editor.storage.fileHandler.uploads = new DocumentUploads(this.editor)
  },
  addProseMirrorPlugins() {
    const { editor } = this
    return [
      new Plugin({
        key: new PluginKey('fileHandler'),
        props: {
          // a picture of the document that is dragged elsewhere counts as a file, too
          handleDrop: (view, { dataTransfer, clientX, clientY }) => {
            const files = [...(dataTransfer?.files ?? [])]
            if (view.dragging || files.length === 0) return false
            const place = view.posAtCoords({ left: clientX, top: clientY })
            uploadsOf(editor).add(files, place?.pos ?? view.state.doc.content.size)
            return true
          },
          handlePaste: (_view, { clipboardData }, slice) =>
            pasteFiles(editor, [...(clipboardData?.files ?? [])], clipboardData?.getData('text/html').trim() ?? '') ||
            pasteApart(editor, slice),
        },
      }),
    ]
  },
})

/** Office programs add a picture of all that is copied: of the files, only pictures that can't be had elsewhere are taken. */
function pasteFiles(editor: Editor, files: readonly File[], html: string): boolean {
  if (files.length === 0) return false
  const template = document.createElement('template')
  template.innerHTML = html
  const { content } = template
  const [picture, other] = content.querySelectorAll('img')
  const hasText = content.textContent.trim() !== ''
  const address = picture?.getAttribute('src') ?? ''
  if (picture ? isPictureAddress(address) : html) {
    if (picture) void keepPicture(editor, address, hasText || other ? undefined : files[0])
    return false
  }
  if (hasText) editor.view.pasteHTML(html)
  const { selection } = editor.state
  if (uploadsOf(editor).add(files, selection.from)) editor.view.dispatch(editor.state.tr.deleteSelection())
  return true
}

/** Whoever has pasted a picture or a table writes on behind it. In a table, another one fills its cells. */
function pasteApart(editor: Editor, slice: Slice): boolean {
  const { selection, tr } = editor.state
  const blocks = slice.content.content
  const apart = blocks.filter((node) => (node.type.name === 'table' ? !editor.isActive('table') : isImage(node)))
  if (apart.length === 0 || selection.ranges.length > 1) return false
  const isAlone = blocks.every((node) => apart.includes(node) || (node.isTextblock && node.content.size === 0))
  if (!isAlone && !blocks.some((node) => isImage(node))) return false
  if (!isAlone) tr.replaceSelection(slice)
  const { to } = isAlone ? putApart(tr.deleteSelection(), tr.selection.from, apart, true) : tr.selection
  editor.view.dispatch(tr.scrollIntoView().setMeta('uiEvent', 'paste')) // addresses in it become links
  return putCursor(editor, to)
}

/**
 * A copied picture comes with its page's address, which may not last: it is stored, and its address changes.
 * @param bytes of the picture itself; its site may refuse to give them
 */
async function keepPicture(editor: Editor, address: string, bytes?: File): Promise<void> {
  const { services, chatId, uid = 0 } = contextOf(editor).get()
  if (!/^https?:/i.test(address) || !services || !chatId) return
  const { attachmentApiService: service } = services
  try {
    const to = { chatId, uid }
    const stored = addressOf(await (bytes ? service.uploadAttachment(bytes, to) : service.uploadFromUrl(address, to)))
    if (editor.isDestroyed) return
    admitPictures([stored])
    const { tr } = editor.state
    editor.state.doc.descendants((node, at) => {
      if (node.type.name === 'enhancedImage' && node.attrs.src === address) tr.setNodeAttribute(at, 'src', stored)
    })
    changeQuietly(editor, tr.setMeta('addToHistory', false))
  } catch (error) {
    console.warn('The pasted picture keeps the address of its page', error)
  }
}
