import type { Editor } from '@tiptap/core'
import { DOMSerializer, Fragment, type Node } from '@tiptap/pm/model'
import { EditorState } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'
import type { ArticleRecord, EditorTitle, SavedArticle } from '../records'
import { readSelection } from './cursor'
import { uploadsOf } from './files/fileHandler'
import { fileOnWay, filesOnWay, ON_WAY } from './files/fileOnWay'
import { elementsToMarkdown, joinBlocks } from './formats'
import { contextOf } from './instanceContext'
import { labelOf } from './labelling'
import type { ArticleText, Sheet } from './Sheet'
import { DocumentWriter, nextFrame } from './writing/DocumentWriter'

interface Version {
  doc: Node
  title: string
}

/** A title has one line. */
export const toOneLine = (text: string): string => text.replace(/(?<!\s)\s*[\r\n]\s*/g, ' ')

const titleOf = (value: string, disabled: boolean): EditorTitle => ({
  value: toOneLine(value),
  show: true,
  placeholder: '请输入文档标题...',
  disabled,
  className: '',
})

/** Blocks never change, so each is written once, however often the document is saved. */
const written = new WeakMap<Node, { html: string; markdown: string }>()

/** In it pictures don't load. */
const outside = document.implementation.createHTMLDocument()

function write(block: Node): { html: string; markdown: string } {
  const known = written.get(block)
  if (known) return known
  const box = outside.createElement('div')
  box.append(DOMSerializer.fromSchema(block.type.schema).serializeNode(block, { document: outside }))
  for (const place of box.querySelectorAll(`[${ON_WAY}]`)) place.remove()
  const text = { html: box.innerHTML, markdown: elementsToMarkdown(box, { breaks: true }) }
  written.set(block, text)
  return text
}

/** @param withEmptyLines one comes with each file, and nobody can tell it from others */
function withoutFiles(node: Node, withEmptyLines: boolean): Node {
  if (node.isTextblock || node.isLeaf) return node
  const blocks = node.children.filter(
    ({ type, content }) =>
      type.name !== fileOnWay.name && (withEmptyLines || type.name !== 'paragraph' || content.size > 0),
  )
  return node.copy(Fragment.from(blocks.map((block) => withoutFiles(block, withEmptyLines))))
}

/** Resolves while there is time left before the next frame; a page that is never idle gives some now and then. */
async function idle(): Promise<void> {
  if (performance.now() < idleUntil) return
  const deadline = await new Promise<IdleDeadline>((resolve) => requestIdleCallback(resolve, { timeout: 50 }))
  idleUntil = performance.now() + Math.min(5, Math.max(2, deadline.timeRemaining()))
}
let idleUntil = 0

/** Else the browser moves it about as the text changes, and the editor takes that for the user's. */
function dropSelectionIn(view: EditorView): void {
  readSelection(view) // the cursor goes on from there in the next text
  const text = view.dom
  const selection = text.ownerDocument.getSelection()
  if (text.contains(selection?.anchorNode ?? null)) selection?.removeAllRanges()
}

/** The editor as a sheet for articles. */
export class DocumentSheet implements Sheet {
  private readonly writer: DocumentWriter
  private last?: Version

  constructor(private readonly editor: Editor) {
    this.writer = new DocumentWriter(editor.view)
  }

  get version(): Version {
    const { doc } = this.editor.state
    if (this.last?.doc !== doc || this.last.title !== this.title) this.last = { doc, title: this.title }
    return this.last
  }

  isAt({ doc, title }: Version): boolean {
    const { doc: now } = this.editor.state
    if (title !== this.title || doc.eq(now)) return title === this.title
    const areOnWay = filesOnWay(now).length > 0
    if (!areOnWay && filesOnWay(doc).length === 0) return false
    // once they have arrived or were taken out, each empty line counts
    return withoutFiles(doc, !areOnWay).eq(withoutFiles(now, !areOnWay))
  }

  get isBlank(): boolean {
    return !this.title.trim() && this.isEmpty
  }

  private get isEmpty(): boolean {
    let hasContent = false
    this.editor.state.doc.descendants(({ isLeaf, type }) => {
      hasContent ||= isLeaf && type.name !== fileOnWay.name
      return !hasContent
    })
    return !hasContent
  }

  get isUploading(): boolean {
    // they are part of the text, also after a failure: nothing else here has them
    return uploadsOf(this.editor).queue.files.getState().length > 0
  }

  dropUploads(): void {
    uploadsOf(this.editor).remove()
  }

  private get title(): string {
    return contextOf(this.editor).get().editorTitle?.value ?? ''
  }

  read(): ArticleText {
    const { title, editor } = this
    if (this.isEmpty) return { title, content: '' }
    const blocks = editor.state.doc.children.map(write)
    const content = blocks.map(({ markdown }) => markdown).filter(Boolean)
    return { title, content: joinBlocks(content), richContent: blocks.map(({ html }) => html).join('') }
  }

  async prepare(): Promise<void> {
    for (const block of this.editor.state.doc.children) {
      if (written.has(block)) continue
      await idle()
      if (this.editor.isDestroyed) return
      write(block)
    }
  }

  async show(article: ArticleRecord): Promise<boolean> {
    const { title = '', content = '', richContent, createdAt, uploadTime = createdAt } = article
    const context = contextOf(this.editor)
    this.showTitle(title)
    const isShown = await (richContent?.trim()
      ? this.writer.writeHtml(richContent)
      : this.writer.writeMarkdown(content))
    if (!isShown) return false
    this.forgetSteps()
    await nextFrame() // both take a while in a long text
    if (this.editor.isDestroyed) return false
    void this.prepare()
    // not before: it counts the words
    context.set({
      editorDesc: { show: true, createdAt, uploadTime, className: '' },
      exportMetadata: { AIGC: labelOf(article) },
    })
    return true
  }

  clear(): void {
    this.writer.stop()
    dropSelectionIn(this.editor.view)
    this.editor.commands.clearContent()
    this.showTitle('')
    contextOf(this.editor).set({ editorDesc: { show: false, className: '' } })
  }

  showTitle(title: string): void {
    contextOf(this.editor).set({ editorTitle: titleOf(title, !this.editor.isEditable) })
  }

  grow(markdown: string): void {
    this.writer.grow(markdown)
  }

  setEditable(isEditable: boolean): void {
    if (!isEditable) {
      // words that are marked in a locked text are to be copied, and stay marked
      const isToCopy = !this.editor.isEditable && document.getSelection()?.isCollapsed === false
      if (!isToCopy) dropSelectionIn(this.editor.view)
    }
    this.editor.setEditable(isEditable, false)
    this.showTitle(this.title)
  }

  takeSaved(saved: SavedArticle): void {
    const context = contextOf(this.editor)
    const { AIGC } = context.get().exportMetadata ?? {}
    const { createdAt, uploadTime, produceId = AIGC?.ProduceID, propagateId = AIGC?.PropagateID } = saved
    context.set({
      editorDesc: { show: true, createdAt, uploadTime, className: '' },
      exportMetadata: { AIGC: labelOf({ produceId, propagateId }) },
    })
    void context.get().onAction?.('article_saved', saved)
  }

  /** Undo must not lead into the document before. */
  private forgetSteps(): void {
    const { view } = this.editor
    const { doc, plugins, selection } = view.state
    view.updateState(EditorState.create({ doc, plugins, selection }))
    view.dispatch(view.state.tr) // tells all who follow the editor
  }
}
