import type { Editor } from '@tiptap/core'
import { focusOn } from '../document/cursor'
import {
  type Passage,
  getContentBefore,
  getFullContent,
  getSelectedText,
  replaceFullContent,
  replaceSelection,
  rememberCursor,
  rememberSelection,
  textBetween,
} from '../document/edits'
import { type CompletionContext, splitAt } from './CompletionService'

interface Range {
  from: number
  to?: number
}

interface InsertOptions {
  position?: number
  focus?: boolean
}

interface TypewriterOptions {
  /** Milliseconds for a character. */
  speed?: number
  onProgress?: (text: string) => void
  onComplete?: () => void
}

type Listener = (payload?: unknown) => void

const FOLLOWED = ['update', 'selectionUpdate', 'focus', 'blur'] as const

/** A line of a document, or a word in it, that only Markdown writes so. */
const MARKDOWN = [
  /^#{1,6}\s+\S/m,
  /\*\*[^*\n]+\*\*/,
  /__[^_\n]+__/,
  /\*[^*\n]+\*/,
  /_[^_\n]+_/,
  /~~[^~]+~~/,
  /`[^`\n]+`/,
  /```[^]*?```/,
  /^[ \t]*[-*+]\s+\S/m,
  /^[ \t]*\d+\.\s+\S/m,
  /^[ \t]*>\s+\S/m,
  /\[[^\]]+\]\([^)]+\)/,
  /!\[[^\]]*\]\([^)]+\)/,
]

/** The document for services: its text, selection and history, and events of its own. */
export class EditorService {
  private editor?: Editor
  private readonly listeners = new Map<string, Set<Listener>>()
  private leave?: () => void

  constructor(editor?: Editor) {
    if (editor) this.setEditor(editor)
  }

  setEditor(editor: Editor): void {
    if (editor === this.editor) return
    this.leave?.()
    this.editor = editor
    const tell = Object.fromEntries(FOLLOWED.map((name) => [name, () => this.pass(name)]))
    for (const name of FOLLOWED) editor.on(name, tell[name]!)
    this.leave = () => {
      for (const name of FOLLOWED) editor.off(name, tell[name])
    }
  }

  getEditor(): Editor | undefined {
    return this.editor
  }

  getContent(): string {
    return this.need().getHTML()
  }

  getText(): string {
    return getFullContent(this.need())
  }

  setContent(markdown: string): void {
    require(replaceFullContent(this.need(), markdown))
  }

  insertContent(content: string, { position, focus }: InsertOptions = {}): void {
    const editor = this.need()
    editor.commands.setTextSelection(position ?? editor.state.selection.to)
    require(replaceSelection(editor, content))
    if (focus) focusOn(editor)
    this.emit('contentInserted', { content, options: { position, focus } })
  }

  isMarkdownContent(text: string): boolean {
    return text.trim() !== '' && MARKDOWN.some((pattern) => pattern.test(text))
  }

  replaceSelection(newContent: string, options: Partial<Range> = {}): void {
    const editor = this.need()
    const { from = editor.state.selection.from, to = editor.state.selection.to } = options
    const originalText = textBetween(editor.state.doc, from, to)
    focusOn(editor)
    editor.commands.setTextSelection({ from, to })
    require(replaceSelection(editor, newContent))
    this.emit('contentReplaced', { originalText, newContent, from, to, options })
  }

  getSelection() {
    const { from, to, empty: isEmpty } = this.need().state.selection
    return { from, to, text: this.getSelectedText(), isEmpty }
  }

  setSelection(from: number, to = from): void {
    this.need().commands.setTextSelection({ from, to })
  }

  getCursorPosition(): number {
    return this.need().state.selection.to
  }

  setCursorPosition(position: number): void {
    this.setSelection(position)
  }

  getContext(): CompletionContext {
    const editor = this.need()
    const documentContent = this.getText()
    return {
      ...splitAt(documentContent, getContentBefore(editor, this.getCursorPosition()).length),
      ...(this.hasSelection() && { selection: this.getSelectedText() }),
      documentContent,
      documentLength: documentContent.length,
    }
  }

  getSelectedText(): string {
    return getSelectedText(this.need()) ?? ''
  }

  /** For a text that replaces it later, wherever the cursor is by then. */
  rememberSelection(): Passage | null {
    return rememberSelection(this.need())
  }

  /** For a text that is put there later. */
  rememberCursor(): Passage {
    return rememberCursor(this.need())
  }

  hasSelection(): boolean {
    return !this.need().state.selection.empty
  }

  selectAll(): void {
    this.need().commands.selectAll()
  }

  focus(): void {
    focusOn(this.need())
  }

  blur(): void {
    this.need().commands.blur()
  }

  isFocused(): boolean {
    return this.need().isFocused
  }

  undo(): boolean {
    return this.need().commands.undo()
  }

  redo(): boolean {
    return this.need().commands.redo()
  }

  canUndo(): boolean {
    return this.need().can().undo()
  }

  canRedo(): boolean {
    return this.need().can().redo()
  }

  /** False also when there is no such command. */
  executeCommand(name: string, ...values: unknown[]): boolean {
    const commands = this.need().commands as unknown as Record<string, ((...given: unknown[]) => boolean) | undefined>
    return commands[name]?.(...values) ?? false
  }

  async insertAIContent(content: string, options: InsertOptions & { animate?: boolean } = {}): Promise<void> {
    if (options.animate) await this.typewriterEffect(content)
    else this.insertContent(content, options)
    this.emit('aiContentInserted', { content, options })
  }

  /** Writes as if by hand, wherever the user's cursor is meanwhile. */
  async typewriterEffect(text: string, { speed = 50, onProgress, onComplete }: TypewriterOptions = {}): Promise<void> {
    const passage = this.rememberCursor()
    try {
      for (let length = 1; length <= text.length; length++) {
        const written = text.slice(0, length)
        require(passage.grow(written))
        onProgress?.(written)
        await new Promise((resolve) => setTimeout(resolve, speed))
      }
    } finally {
      passage.forget()
    }
    onComplete?.()
  }

  on(event: string, listener: Listener): void {
    const known = this.listeners.get(event) ?? new Set()
    this.listeners.set(event, known.add(listener))
  }

  /** Without a listener: all of them. */
  off(event: string, listener?: Listener): void {
    if (listener) this.listeners.get(event)?.delete(listener)
    else this.listeners.delete(event)
  }

  emit(event: string, payload?: unknown): void {
    for (const listener of this.listeners.get(event) ?? []) {
      try {
        listener(payload)
      } catch (error) {
        reportError(error) // the others hear of it all the same
      }
    }
  }

  cleanup(): void {
    this.leave?.()
    this.leave = undefined
    this.listeners.clear()
  }

  destroy(): void {
    this.cleanup()
    this.editor = undefined
  }

  /** What it tells of a long document takes too long to be told to nobody. */
  private pass(event: (typeof FOLLOWED)[number]): void {
    if (this.listeners.get(event)?.size) this.emit(event, this.describe(event))
  }

  private describe(event: (typeof FOLLOWED)[number]): unknown {
    if (event === 'selectionUpdate') return { selection: this.getSelection() }
    if (event !== 'update') return undefined
    const text = this.getText()
    return { content: this.getContent(), text, contentLength: text.length }
  }

  private need(): Editor {
    if (!this.editor) throw new Error('Editor instance is not set')
    return this.editor
  }
}

function require(isDone: boolean): void {
  if (!isDone) throw new Error('文档现在不能编辑')
}
