import { type Editor, Extension } from '@tiptap/core'
import { Plugin, PluginKey } from '@tiptap/pm/state'
import { admitPictures } from '../../../markdown'
import { isPictureAddress } from '../formats/addresses'
import { contextOf } from '../instanceContext'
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
          handlePaste: (view, { clipboardData }, { content }) => {
            const files = [...(clipboardData?.files ?? [])]
            if (files.length === 0) return false
            const html = clipboardData!.getData('text/html').trim()
            const address = firstPictureIn(html)
            if (html && (address === undefined || isPictureAddress(address))) {
              if (address) void keepPicture(editor, address)
              return false
            }
            // only the clipboard has the bytes; text that came along is pasted as ever
            uploadsOf(editor).add(files, view.state.selection.to)
            return !html || content.textBetween(0, content.size).trim() === ''
          },
        },
      }),
    ]
  },
})

function firstPictureIn(html: string): string | undefined {
  const template = document.createElement('template')
  template.innerHTML = html
  return template.content.querySelector('img')?.getAttribute('src') ?? undefined
}

/** A copied picture comes with its page's address, which may not last: it is stored, and its address changes. */
async function keepPicture(editor: Editor, address: string): Promise<void> {
  const { services, chatId, uid = 0 } = contextOf(editor).get()
  if (!/^https?:/i.test(address) || !services || !chatId) return
  try {
    const stored = addressOf(await services.attachmentApiService.uploadFromUrl(address, { chatId, uid }))
    if (editor.isDestroyed) return
    admitPictures([stored])
    const { tr } = editor.state
    editor.state.doc.descendants((node, at) => {
      if (node.type.name === 'enhancedImage' && node.attrs.src === address) tr.setNodeAttribute(at, 'src', stored)
    })
    editor.view.dispatch(tr.setMeta('addToHistory', false))
  } catch (error) {
    console.warn('The pasted picture keeps the address of its page', error)
  }
}
