import { type Editor, Extension } from '@tiptap/core'
import { type Node, Slice } from '@tiptap/pm/model'
import { Plugin, PluginKey } from '@tiptap/pm/state'
import { admitPictures } from '../../../markdown'
import { changeQuietly, setCursor } from '../cursor'
import { isPictureAddress } from '../formats/addresses'
import { contextOf } from '../instanceContext'
import { makeLine, putApart } from '../passage/putApart'
import { addressOf, DocumentUploads } from './DocumentUploads'
import { PastedPictures, withoutBytes } from './PastedPictures'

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
    const uploads = uploadsOf(editor)
    const pictures = new PastedPictures(editor, uploads)
    return [
      new Plugin({
        key: new PluginKey('fileHandler'),
        // those that undo or a paste has brought back
        appendTransaction(changes, _before, { tr }) {
          const isPlaced = changes.some(({ docChanged }) => docChanged) && uploads.place(tr).docChanged
          return isPlaced ? tr : null
        },
        props: {
          transformCopied: (copy) => (uploads.copy = copy),
          transformPastedHTML: (html) => pictures.take(html),
          // a picture of the document that is dragged elsewhere counts as a file, too
          handleDrop: (view, { dataTransfer, clientX, clientY }) => {
            const files = [...(dataTransfer?.files ?? [])]
            if (view.dragging || files.length === 0) {
              pictures.tellMissing()
              return false
            }
            const place = view.posAtCoords({ left: clientX, top: clientY })
            uploads.add(files, place?.pos ?? view.state.doc.content.size)
            return true
          },
          handlePaste(_view, { clipboardData }, slice) {
            const files = [...(clipboardData?.files ?? [])]
            const areTaken = pasteFiles(editor, files, clipboardData?.getData('text/html').trim() ?? '')
            // without a clipboard it is the text beside these files
            if (clipboardData) pictures.tellMissing(areTaken ? files.length : 0)
            return areTaken || pasteApart(editor, slice)
          },
        },
      }),
    ]
  },
})

/** Office programs add a picture of all that is copied: of the files, only pictures that can't be had elsewhere are taken. */
function pasteFiles(editor: Editor, files: readonly File[], html: string): boolean {
  if (files.length === 0) return false
  const template = document.createElement('template')
  template.innerHTML = withoutBytes(html)
  const { content } = template
  const [picture, other] = content.querySelectorAll('img')
  const hasText = content.textContent.trim() !== ''
  const address = picture?.getAttribute('src') ?? ''
  if (picture ? isPictureAddress(address) : html) {
    if (picture) void keepPicture(editor, address, hasText || other ? undefined : files[0])
    return false
  }
  if (hasText) editor.view.pasteHTML(html)
  uploadsOf(editor).add(files)
  return true
}

/**
 * Whoever has pasted a picture, a table or code writes on behind it, in a line that doesn't become part of it. In a table,
 * another one fills its cells.
 */
function pasteApart(editor: Editor, slice: Slice): boolean {
  const { selection, tr } = editor.state
  const { $from, ranges } = selection
  const blocks = slice.content.content
  const apart = blocks.filter(isApart)
  const isAlone =
    apart.length > 0 && blocks.every((node) => isApart(node) || (node.isTextblock && node.content.size === 0))
  // the last point of a list may end in a picture, too
  let last = blocks.at(-1) ?? null
  let openEnd = 0
  for (; last && !isApart(last); last = last.lastChild) openEnd++
  if (!(isAlone || last) || ranges.length > 1) return false
  // words out of a cell are no table
  if (blocks[0]!.type.name === 'table' && slice.openStart > 1) return false
  if (blocks.some(({ type }) => type.name === 'table') && editor.isActive('table')) return false
  // a word of code joins the sentence
  if (blocks.length === 1 && blocks[0]!.type.spec.code && $from.parentOffset > 0) return false
  if (!isAlone && $from.parent.type.spec.code) return false
  let { to } = selection
  if (isAlone) to = putApart(tr, tr.deleteSelection().mapping.map(selection.from, -1), apart, true).to
  else {
    tr.replaceSelection(new Slice(slice.content, slice.openStart, openEnd))
    tr.mapping.maps.at(-1)?.forEach((_from, _to, _start, end) => (to = end))
    // behind the picture itself, not behind its list
    for (let before = tr.doc.resolve(to).nodeBefore; before && !isApart(before); before = before.lastChild) to--
  }
  makeLine(tr, to, selection.to)
  setCursor(tr, to)
  editor.view.dispatch(tr.scrollIntoView().setMeta('uiEvent', 'paste')) // addresses in it become links
  return true
}

const isApart = ({ type, isBlock, isLeaf }: Node): boolean =>
  isBlock && (isLeaf || type.name === 'table' || type.spec.code === true)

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
