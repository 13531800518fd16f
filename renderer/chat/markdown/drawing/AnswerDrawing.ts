import { markdown } from '../text/markdown'
import type { TextRules } from '../text/rules'
import type { Block } from './blocks'
import { cleanHtml } from './cleanHtml'
import { GrowingText } from './GrowingText'
import { fillPlaces } from './places'
import { updateNodes } from './updateNodes'

interface Drawn {
  key: string
  html: string
  nodes: ChildNode[]
}

/** Of a text that comes as a whole so many blocks are drawn first, then from the end: one of both is on the screen. */
const FIRST_SCREEN = 12

/** Draws one answer into an element, in steps as short as wanted. What is drawn and still right stays. */
export class AnswerDrawing {
  private text: GrowingText
  private hasText = false
  private drawn: (Drawn | undefined)[] = []
  private fromEnd = true

  constructor(
    private readonly box: HTMLElement,
    rules: TextRules,
  ) {
    this.text = new GrowingText(rules)
  }

  set(text: string, complete: boolean): void {
    this.text.set(text, complete)
    this.hasText = true
  }

  /** Works until nothing is left to do, which it answers, or the time is over. */
  work(isOver: () => boolean): boolean {
    while (this.hasText) {
      this.hasText = this.text.read()
      if (isOver()) return false
    }
    const { blocks } = this.text
    for (const gone of this.drawn.splice(blocks.length)) for (const node of gone?.nodes ?? []) node.remove()
    for (let step = 0; step < blocks.length; step++) {
      const index = this.fromEnd && step >= FIRST_SCREEN ? blocks.length - 1 - (step - FIRST_SCREEN) : step
      const block = blocks[index]
      if (!block || this.drawn[index]?.key === block.key) continue
      this.draw(block, index)
      if (isOver()) return false
    }
    this.fromEnd = false
    return true
  }

  private draw({ key, tokens, env }: Block, index: number): void {
    const html = markdown.renderer.render(tokens, markdown.options, env)
    const old = this.drawn[index]
    if (old?.html === html) {
      old.key = key
      return
    }
    const fresh = [...cleanHtml(html).childNodes]
    const nodes = updateNodes(this.box, old?.nodes ?? [], fresh, this.following(index))
    fillPlaces(nodes)
    this.drawn[index] = { key, html, nodes }
  }

  /** The first node behind a block. */
  private following(index: number): ChildNode | null {
    for (let next = index + 1; next < this.drawn.length; next++) {
      const node = this.drawn[next]?.nodes[0]
      if (node) return node
    }
    return null
  }
}
