import { escape as escapeHtml } from 'lodash-es'
import type { Env } from 'markdown-it'
import { blockHtml } from '../text/markdown'
import { environment, type TextRules } from '../text/rules'
import type { Block } from './blocks'
import { cleanHtml } from './cleanHtml'
import { GrowingText } from './GrowingText'
import { isNestedTooDeep } from './htmlTags'
import { AskedTargets } from './LinkTargets'
import { fillPlaces, isPlace } from './places'
import { updateNodes } from './updateNodes'

interface Drawn {
  key: string
  targets: AskedTargets
  html: string
  nodes: ChildNode[]
}

/** Of a text that comes as a whole so many blocks are drawn first, then from the end: one of both is on the screen. */
const FIRST_SCREEN = 12

/** So many blocks share an element, which the browser skips as a whole while it is off the screen. */
const SECTION = 16

/** Hebrew, Arabic and their neighbours. */
const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/

/** The block's HTML, or its source when that can't be shown: the rest of the answer needn't suffer. */
function htmlOf({ source, tokens }: Block, env: Env): string {
  try {
    const html = blockHtml(tokens, env)
    if (!isNestedTooDeep(html)) return html
  } catch (error) {
    reportError(error)
  }
  return `<p>${escapeHtml(source)}</p>`
}

/** Draws one answer into an element, in steps as short as wanted. What is drawn and still right stays. */
export class AnswerDrawing {
  private text: GrowingText
  private hasText = false
  private drawn: (Drawn | undefined)[] = []
  private sections: (HTMLElement | undefined)[] = []
  private fromEnd = true
  /** So many of the blocks are up to date. */
  private done = 0

  constructor(
    private readonly box: HTMLElement,
    private readonly rules: TextRules,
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
      this.done = 0
      if (isOver()) return false
    }
    const { blocks, targets } = this.text
    for (const gone of this.drawn.splice(blocks.length)) for (const node of gone?.nodes ?? []) node.remove()
    for (const gone of this.sections.splice(Math.ceil(blocks.length / SECTION))) gone?.remove()
    while (this.done < blocks.length) {
      const step = this.done++
      const index = this.fromEnd && step >= FIRST_SCREEN ? blocks.length - 1 - (step - FIRST_SCREEN) : step
      const block = blocks[index]
      const drawn = this.drawn[index]
      if (!block || (drawn?.key === block.key && !drawn.targets.isOutdated(targets))) continue
      this.draw(block, index)
      if (isOver()) return false
    }
    this.fromEnd = false
    return true
  }

  private draw(block: Block, index: number): void {
    const { key } = block
    const targets = new AskedTargets(this.text.targets)
    const html = htmlOf(block, { ...environment(this.rules), references: targets.references })
    const old = this.drawn[index]
    if (old?.html === html) {
      Object.assign(old, { key, targets })
      return
    }
    const fresh = cleanHtml(html, this.rules)
    if (RIGHT_TO_LEFT.test(html))
      for (const element of fresh.children) if (!isPlace(element)) element.setAttribute('dir', 'auto')
    const nodes = updateNodes(this.sectionOf(index), old?.nodes ?? [], [...fresh.childNodes], this.following(index))
    fillPlaces(nodes)
    this.drawn[index] = { key, targets, html, nodes }
  }

  private sectionOf(index: number): HTMLElement {
    const place = Math.floor(index / SECTION)
    const known = this.sections[place]
    if (known) return known
    const section = document.createElement('div')
    section.className = 'result-section'
    this.box.insertBefore(section, this.sections.slice(place).find(Boolean) ?? null)
    this.sections[place] = section
    return section
  }

  /** The first node behind a block in its section. */
  private following(index: number): ChildNode | null {
    const end = (Math.floor(index / SECTION) + 1) * SECTION
    return this.drawn.slice(index + 1, end).find((next) => next?.nodes[0])?.nodes[0] ?? null
  }
}
