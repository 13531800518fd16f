import { escape as escapeHtml } from 'lodash-es'
import type { Env } from 'markdown-it'
import { blockHtml } from '../text/markdown'
import { environment, type TextRules } from '../text/rules'
import type { Block } from './blocks'
import { cleanHtml } from './cleanHtml'
import { GrowingText } from './GrowingText'
import { nodeNow } from './heldMedia'
import { isNestedTooDeep } from './htmlTags'
import { AskedTargets, type LinkTargets } from './LinkTargets'
import { countLines, toPieces } from './pieces'
import { fillPlaces, isPlace } from './places'
import { updateNodes } from './updateNodes'

interface Drawn {
  key: string
  targets: AskedTargets
  html: string
  nodes: ChildNode[]
  /** Those of a huge block, each in an element of its own. */
  pieces: Piece[]
}

interface Piece {
  element: HTMLElement
  html: string
}

/** Of a text that comes as a whole so many blocks are drawn first, then from the end: one of both is on the screen. */
const FIRST_SCREEN = 12

/** So many blocks share an element, which the browser skips as a whole while it is off the screen. */
const SECTION = 8

const LONG_HTML = 50_000

/** What takes the browser long to lay out. */
const HEAVY = /data-(?:formula|code)=|<table/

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

/** So many letters of a text fill a line. */
const LINE = 50

const estimated = new WeakMap<Block, number>()

/** Of a block with the distance to the next one. */
function estimateLines(block: Block): number {
  const known = estimated.get(block)
  if (known !== undefined) return known
  const lines = block.source.split('\n').reduce((sum, line) => sum + Math.ceil(line.length / LINE), 0.5)
  estimated.set(block, lines)
  return lines
}

function createSection(more = ''): HTMLElement {
  const section = document.createElement('div')
  section.className = `result-section ${more}`.trim()
  return section
}

/** Draws one answer into an element, in steps as short as wanted. What is drawn and still right stays. */
export class AnswerDrawing {
  private text: GrowingText
  private hasText = false
  private drawn: (Drawn | undefined)[] = []
  private sections: (HTMLElement | undefined)[] = []
  private fromEnd = true
  /** So many of the blocks are up to date, but for these pieces. */
  private done = 0
  private readonly late = new Set<Piece>()
  /** A huge block whose HTML is ready takes its place in the next step. */
  private unplaced: { next: Pick<Drawn, 'key' | 'targets' | 'html'>; index: number } | undefined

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
      this.unplaced = undefined
      if (isOver()) return false
    }
    const { blocks, targets } = this.text
    for (const gone of this.drawn.splice(blocks.length)) for (const node of gone?.nodes ?? []) nodeNow(node).remove()
    for (const gone of this.sections.splice(Math.ceil(blocks.length / SECTION))) gone?.parentElement?.remove()
    while (this.unplaced || this.late.size > 0 || this.done < blocks.length) {
      const [piece] = this.late
      if (this.unplaced) {
        const { next, index } = this.unplaced
        this.unplaced = undefined
        this.place(next, index)
      } else if (piece) this.drawPiece(piece)
      else if (!this.drawNext(blocks, targets)) continue
      if (isOver()) return false
    }
    this.fromEnd = false
    return true
  }

  /** Answers whether the next block had to be drawn. */
  private drawNext(blocks: readonly Block[], targets: LinkTargets): boolean {
    const step = this.done++
    const index = this.fromEnd && step >= FIRST_SCREEN ? blocks.length - 1 - (step - FIRST_SCREEN) : step
    const block = blocks[index]
    const drawn = this.drawn[index]
    if (!block || (drawn?.key === block.key && !drawn.targets.isOutdated(targets))) return false
    if (drawn?.key !== block.key) this.estimateSection(blocks, index)
    this.draw(block, index)
    return true
  }

  /** Until the browser has laid a section out, the scroll bar goes by this. */
  private estimateSection(blocks: readonly Block[], index: number): void {
    const start = index - (index % SECTION)
    const lines = blocks.slice(start, start + SECTION).reduce((sum, block) => sum + estimateLines(block), 0)
    this.sectionOf(index).style.containIntrinsicHeight = `auto ${Math.ceil(lines)}lh`
  }

  private draw(block: Block, index: number): void {
    const targets = new AskedTargets(this.text.targets)
    const html = htmlOf(block, { ...environment(this.rules), references: targets.references })
    const next = { key: block.key, targets, html }
    if (html.length < LONG_HTML) this.place(next, index)
    else this.unplaced = { next, index }
  }

  private place(next: Pick<Drawn, 'key' | 'targets' | 'html'>, index: number): void {
    const { html } = next
    const old = this.drawn[index]
    if (old?.html === html) {
      Object.assign(old, next)
      return
    }
    const pieces = toPieces(html)
    if (pieces.length > 0) {
      this.drawn[index] = { ...next, ...this.placePieces(pieces, index) }
      return
    }
    const shown = old?.nodes.map(nodeNow) ?? []
    const before = old?.pieces.length ? [] : shown
    if (before.length === 0) for (const node of shown) node.remove()
    const section = this.sectionOf(index)
    const nodes = this.show(html, section, before, this.following(index))
    this.layOut(section, html)
    this.drawn[index] = { ...next, nodes, pieces: [] }
  }

  private show(html: string, parent: HTMLElement, old: ChildNode[] = [], behind: ChildNode | null = null): ChildNode[] {
    const fresh = cleanHtml(html, this.rules)
    if (RIGHT_TO_LEFT.test(html))
      for (const element of fresh.children) if (!isPlace(element)) element.setAttribute('dir', 'auto')
    const nodes = updateNodes(parent, old, [...fresh.childNodes], behind)
    fillPlaces(nodes)
    return nodes
  }

  /** Makes place for the pieces of a huge block. Those that have changed are drawn in the next steps. */
  private placePieces(htmls: readonly string[], index: number): Pick<Drawn, 'nodes' | 'pieces'> {
    const { nodes = [], pieces: known = [] } = this.drawn[index] ?? {}
    for (const gone of nodes.slice(known.length && htmls.length)) nodeNow(gone).remove()
    const [section, behind] = [this.sectionOf(index), this.following(index)]
    const pieces = htmls.map((html, place) => {
      const piece = known[place] ?? { element: section.insertBefore(createSection('result-piece'), behind), html: '' }
      // the browser would remember how high it was without content, and lay out all of them at once
      if (!known[place]) piece.element.hidden = true
      if (piece.html !== html) {
        this.late.add(piece)
        piece.html = html
        piece.element.style.containIntrinsicHeight = `auto ${countLines(html)}lh`
      }
      return piece
    })
    return { nodes: pieces.map(({ element }) => element), pieces }
  }

  private drawPiece(piece: Piece): void {
    this.late.delete(piece)
    this.show(piece.html, piece.element, [...piece.element.childNodes])
    piece.element.hidden = false
    this.layOut(piece.element, piece.html)
  }

  /** What is off the screen at first is laid out step by step: whoever scrolls there fast shouldn't wait for all of it. */
  private layOut(parent: HTMLElement, html: string): void {
    const isFar = this.fromEnd && this.done > FIRST_SCREEN
    if (isFar && HEAVY.test(html)) parent.firstElementChild?.getBoundingClientRect()
  }

  private sectionOf(index: number): HTMLElement {
    const place = Math.floor(index / SECTION)
    const known = this.sections[place]
    if (known) return known
    const section = createSection()
    const reach = document.createElement('div')
    reach.className = 'result-reach'
    reach.append(section)
    this.box.insertBefore(reach, this.sections.slice(place).find(Boolean)?.parentElement ?? null)
    this.sections[place] = section
    return section
  }

  /** The first node behind a block in its section. */
  private following(index: number): ChildNode | null {
    const end = (Math.floor(index / SECTION) + 1) * SECTION
    const node = this.drawn.slice(index + 1, end).find((next) => next?.nodes[0])?.nodes[0]
    return node ? nodeNow(node) : null
  }
}
