import { finish, type Steps } from '../office/Turn'
import { childrenOf, type XmlNode } from '../office/xml'
import { settleColumns } from './columns'
import { lineOf } from './looks'
import { join } from './longBlocks'
import { splitBlock, splitLongRow } from './splitBlock'
import { setTabs } from './tabs'
import css from './word.module.css'
import { create, dress } from './elements'
import type { WordBuilder } from './WordBuilder'
import type { PageKind } from './wordFile'

export interface Page {
  element: HTMLElement
  kind: PageKind
}

/** Puts blocks on pages, one after the other. */
export class Pager {
  private page!: Page
  private body!: HTMLElement
  private notes!: HTMLElement
  private column!: HTMLElement
  private room = 0
  private count = 0
  /** What follows the beginning of a long block, the next piece last. */
  private readonly later = new WeakMap<HTMLElement, HTMLElement[]>()
  private readonly noteTexts = new Map<string, HTMLElement>()

  /**
   * @param stage where pages are laid out: there even if the viewer isn't shown
   * @param onPage told of every page that is complete
   */
  constructor(
    private readonly stage: HTMLElement,
    private readonly builder: WordBuilder,
    private kind: PageKind,
    private readonly onPage: (page: Page) => void,
  ) {
    this.begin(true)
  }

  /** Goes on with pages of another kind. */
  changeKind(kind: PageKind): void {
    const isSame = kind.width === this.kind.width && kind.height === this.kind.height
    this.kind = kind
    if (kind.startsPage || !isSame) this.turn(true)
    else this.addColumn()
  }

  /** The last page is complete. */
  end(): void {
    this.onPage(this.page)
  }

  private turn(isFirst = false): void {
    this.onPage(this.page)
    this.begin(isFirst)
  }

  private begin(isFirst: boolean): void {
    const { kind, builder } = this
    const { margin, width, height } = kind
    this.count++
    builder.pageNumber = String(this.count)
    const element = create('article', css.page)
    element.ariaLabel = `第 ${this.count} 页`
    dress(element, { width: `${width}px`, height: `${height}px` })
    this.stage.replaceChildren(element)
    this.page = { element, kind }

    const isEven = this.count % 2 === 0 && builder.word.hasEvenPages
    const edge = (references: Record<string, string>): HTMLElement | undefined => {
      const name = isFirst && kind.hasFirst ? 'first' : isEven ? 'even' : 'default'
      const part = builder.word.open(builder.word.main.relations.get(references[name] ?? ''))
      if (!part) return undefined
      const place = create('div', css.edge)
      place.dataset.repeated = '' // copied once at most
      dress(place, { left: `${margin.left}px`, width: `${width - margin.left - margin.right}px` })
      place.append(...builder.build(part.root.children, { part, page: kind }))
      element.append(place)
      finish(this.settle(place))
      this.placeOnPage(place)
      return place
    }
    const [header, footer] = [edge(kind.headers), edge(kind.footers)]
    if (header) header.style.top = `${margin.header}px`
    if (footer) footer.style.bottom = `${margin.footer}px`
    const top = Math.max(margin.top, header ? margin.header + header.offsetHeight : 0)
    const bottom = Math.max(margin.bottom, footer ? margin.footer + footer.offsetHeight : 0)
    this.room = height - top - bottom
    this.body = create('div', css.body)
    dress(this.body, { left: `${margin.left}px`, top: `${top}px`, width: `${width - margin.left - margin.right}px` })
    this.notes = create('div', css.notes)
    dress(this.notes, {
      left: `${margin.left}px`,
      bottom: `${bottom}px`,
      width: `${width - margin.left - margin.right}px`,
    })
    element.append(this.body, this.notes)
    if (kind.border) element.append(pageBorder(kind.border, kind))
    this.addColumn()
  }

  private addColumn(): void {
    this.column = create('div', css.column)
    if (this.kind.columns > 1)
      dress(this.column, { columns: String(this.kind.columns), columnGap: `${this.kind.columnGap}px` })
    this.body.append(this.column)
  }

  private get isEmpty(): boolean {
    return !this.column.firstElementChild && !this.column.previousElementSibling
  }

  /**
   * Answers what has no room on this page: it is to be added next.
   * @param pieces what follows the beginning of a long block
   */
  *add(block: HTMLElement, pieces: HTMLElement[] = []): Steps<HTMLElement[]> {
    if (block.dataset.newPage !== undefined && !this.isEmpty) this.turn()
    if (block.hidden) return []
    const later = this.later.get(block) ?? pieces.toReversed()
    this.column.append(block)
    yield* this.settle(block, later)
    const isAlone = !block.previousElementSibling && !this.column.previousElementSibling
    while (!this.isOver(block)) {
      const more = later.pop()
      if (!more) {
        this.placeOnPage(block)
        return []
      }
      yield
      join(block, more)
      yield* this.settle(block)
    }

    if (block.dataset.endsPage !== undefined && !isAlone) {
      // it would be alone on a page of its own
      block.remove()
      return []
    }
    const end = this.body.getBoundingClientRect().top + this.room - this.notes.offsetHeight
    const rest =
      this.kind.columns > 1
        ? undefined
        : (splitBlock(block, end) ??
          (isAlone && block instanceof HTMLTableElement ? splitLongRow(block, end) : undefined))
    if (rest) {
      this.placeOnPage(block)
      this.updateNotes()
      this.turn()
      return this.goOnWith(rest, later)
    }
    if (!isAlone) {
      this.later.set(block, later)
      // titles don't stay behind
      const moved = [block]
      for (let before = block.previousElementSibling; before; before = before.previousElementSibling) {
        if (!(before instanceof HTMLElement) || before.dataset.keep === undefined || !before.previousElementSibling)
          break
        moved.unshift(before)
      }
      for (const one of moved) one.remove()
      this.updateNotes()
      this.turn()
      return moved
    }
    this.placeOnPage(block)
    const next = later.pop()
    return next ? this.goOnWith(next, later) : []
  }

  /** Who copies the text gets the block whole. */
  private goOnWith(rest: HTMLElement, later: HTMLElement[]): HTMLElement[] {
    rest.dataset.continues = 'true'
    this.later.set(rest, later)
    return [rest]
  }

  private isOver(block: HTMLElement): boolean {
    // the room below a paragraph may reach over the end of the page
    const below = Number.parseFloat(block.style.paddingBottom || '0')
    return this.heightWith(block) + this.notes.offsetHeight - below > this.room + 1
  }

  /** What stands beside the text counts where it begins: it may be higher than the page. */
  private heightWith(block: HTMLElement): number {
    if (this.kind.columns > 1) return this.body.offsetHeight
    const floating = [...block.querySelectorAll<HTMLElement>(`.${css.drawing}`)].filter(({ style }) => style.float)
    const ends = [block, ...floating].map((one) => one.getBoundingClientRect().bottom)
    return Math.max(...ends) - this.body.getBoundingClientRect().top
  }

  /** What can be done only once the block has its place. */
  private *settle(block: HTMLElement, later: HTMLElement[] = []): Steps<void> {
    yield* settleColumns(block, later)
    yield* setTabs(block)
    if (block.querySelector('[data-footnote]')) this.updateNotes()
  }

  /** Drawings with a place on the page go there once it is certain on which. */
  private placeOnPage(block: HTMLElement): void {
    for (const drawing of block.querySelectorAll<HTMLElement>('[data-on-page]')) {
      drawing.removeAttribute('data-on-page')
      this.page.element.append(drawing)
    }
  }

  private updateNotes(): void {
    const ids = Array.from(
      this.body.querySelectorAll<HTMLElement>('[data-footnote]'),
      ({ dataset }) => dataset.footnote!,
    )
    this.notes.replaceChildren(
      ...ids.map((id) => {
        const text = this.noteTexts.get(id) ?? this.builder.note('footnote', id, this.kind)
        this.noteTexts.set(id, text)
        return text
      }),
    )
  }
}

function pageBorder(border: XmlNode, { margin }: PageKind): HTMLElement {
  const frame = create('div', css.border)
  const side = (name: string): string | undefined => lineOf(childrenOf(border, name)[0])
  dress(frame, {
    inset: [margin.top, margin.right, margin.bottom, margin.left].map((one) => `${Math.max(16, one - 32)}px`).join(' '),
    borderTop: side('top'),
    borderRight: side('right'),
    borderBottom: side('bottom'),
    borderLeft: side('left'),
  })
  return frame
}
