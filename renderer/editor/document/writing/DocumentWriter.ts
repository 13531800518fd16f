import type { Node } from '@tiptap/pm/model'
import type { EditorView } from '@tiptap/pm/view'
import { putBlocks } from './putBlocks'
import { htmlBlocks, MARKDOWN_PIECE, markdownBlocks, markdownPieces } from './readBlocks'
import { settledPart } from './settledPart'

/** Milliseconds of reading between two frames; drawing what was read takes several times as long. */
const STEP = 6
/** The first ones bring what is on the screen. */
const FIRST_STEP = 1

/** Until what was changed is on the screen. Hidden pages draw no frames. */
export const nextFrame = (): Promise<void> =>
  new Promise((resolve) => {
    const late = setTimeout(resolve, 100)
    requestAnimationFrame(() => {
      clearTimeout(late)
      setTimeout(resolve) // a frame is drawn after its callbacks
    })
  })

/** Writes long texts in steps, so that the page can be used meanwhile. The newest text holds. */
export class DocumentWriter {
  private run = 0
  private growing?: { text: string; read: number; index: number }
  /** The newest beginning; looked at when it is drawn, since a text that is put together a word at a time is dear to read. */
  private next?: string
  private isDrawing = false

  constructor(private readonly view: EditorView) {}

  /** What is being written goes no further. */
  stop(): void {
    this.run++
    this.growing = undefined
    this.next = undefined
  }

  /** False: another text has come in between. */
  writeHtml(html: string): Promise<boolean> {
    return this.write(htmlBlocks(this.view.state.schema, html))
  }

  writeMarkdown(markdown: string): Promise<boolean> {
    return this.write(markdownPieces(this.view.state.schema, markdown))
  }

  /** In place of an older text it comes at one go: cut short for a moment, that would lose its cursor and scroll. */
  private async write(steps: Iterator<readonly Node[]>): Promise<boolean> {
    this.stop()
    const { run } = this
    const { doc } = this.view.state
    const isFirst = doc.childCount === 1 && doc.firstChild!.content.size === 0
    let blocks: Node[] = []
    let index = 0
    for (let isDone = false; !isDone;) {
      const end = performance.now() + (isFirst && index === 0 ? FIRST_STEP : STEP)
      while (!isDone && performance.now() < end) {
        const { value, done } = steps.next()
        isDone = done ?? false
        if (value) blocks.push(...(value as readonly Node[]))
      }
      if (isFirst || isDone) {
        index = putBlocks(this.view, index, blocks, isDone)
        blocks = []
      }
      if (!isDone) await nextFrame()
      if (run !== this.run) return false
    }
    return true
  }

  /** Shows the beginning of a text that goes on. */
  grow(markdown: string): void {
    this.next = markdown
    if (!this.isDrawing) void this.draw()
  }

  /** Leaves the page four times as long as each drawing takes. */
  private async draw(): Promise<void> {
    this.isDrawing = true
    await nextFrame()
    for (let shown = ''; this.next !== undefined && shown !== this.next;) {
      const text = this.next
      const start = performance.now()
      const { growing } = this
      const goesOn = growing && text.startsWith(growing.text.slice(0, growing.read))
      this.growing = goesOn ? { ...growing, text } : { text, read: 0, index: 0 }
      if (this.step(this.growing)) shown = text
      await nextFrame()
      const rest = 4 * (performance.now() - start) - 16
      if (rest > 16) await new Promise((resolve) => setTimeout(resolve, Math.min(rest, 500)))
    }
    this.isDrawing = false
  }

  /** Reads one piece and tells whether it was the last. */
  private step(state: { text: string; read: number; index: number }): boolean {
    const rest = state.text.slice(state.read)
    const settled = settledPart(rest, MARKDOWN_PIECE)
    const isEnd = settled === 0 || rest.length <= MARKDOWN_PIECE
    const blocks = (text: string): readonly Node[] => markdownBlocks(this.view.state.schema, text)
    if (settled > 0) {
      state.index = putBlocks(this.view, state.index, blocks(rest.slice(0, settled)), false)
      state.read += settled
    }
    if (isEnd) putBlocks(this.view, state.index, blocks(rest.slice(settled)), true)
    return isEnd
  }
}
