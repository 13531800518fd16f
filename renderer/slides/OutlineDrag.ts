import type { Place } from './outline'

/** Where something may be put down: `top` in pixels of the list. */
interface Gap {
  top: number
  place: Place
}

const topOf = (element: Element, list: Element): number =>
  element.getBoundingClientRect().top - list.getBoundingClientRect().top
const bottomOf = (element: Element, list: Element): number =>
  element.getBoundingClientRect().bottom - list.getBoundingClientRect().top

/** This close to an edge of what scrolls, in pixels, a drag scrolls it. */
const EDGE = 48
const SPEED = 12

/**
 * A chapter or a page on its way to another place, by the pointer. It moves the elements themselves: drawing hundreds of
 * rows again at every step would be felt. The outline changes when it is put down.
 */
export class OutlineDrag {
  private gaps: Gap[]
  private readonly began: number
  private readonly listening = new AbortController()
  private pointer: { x: number; y: number }
  private target: Gap | undefined
  private frame = 0

  constructor(
    private readonly list: HTMLElement,
    /** Shows where it would be put down. */
    private readonly mark: HTMLElement,
    private readonly element: HTMLElement,
    private readonly from: Place,
    start: PointerEvent,
    private readonly onDrop: (to: Place) => void,
  ) {
    this.pointer = { x: start.clientX, y: start.clientY }
    this.began = start.clientY - list.getBoundingClientRect().top
    this.gaps = this.measure()
    const { signal } = this.listening
    element.dataset.dragging = ''
    this.showOutside('visible')
    window.addEventListener('pointermove', (event) => this.moveTo(event), { signal })
    window.addEventListener('pointerup', () => this.end(true), { signal })
    window.addEventListener('pointercancel', () => this.end(false), { signal })
    window.addEventListener('blur', () => this.end(false), { signal })
    // before the dialog takes it for itself
    window.addEventListener('keydown', (event) => this.handleKey(event), { signal, capture: true })
    this.frame = requestAnimationFrame(this.draw)
  }

  end(isDropped: boolean): void {
    if (this.listening.signal.aborted) return
    this.listening.abort()
    cancelAnimationFrame(this.frame)
    delete this.element.dataset.dragging
    this.element.style.transform = ''
    this.showOutside('')
    this.mark.hidden = true
    if (isDropped && this.target) this.onDrop(this.placeAfter(this.target.place))
  }

  /** Chapters draw nothing outside themselves. */
  private showOutside(contentVisibility: string): void {
    this.element.closest<HTMLElement>('[data-chapter]')!.style.contentVisibility = contentVisibility
  }

  /** Without what the drag itself has moved. */
  private measure(): Gap[] {
    this.element.style.transform = ''
    return this.from.page === undefined ? this.chapterGaps() : this.pageGaps()
  }

  private chapterGaps(): Gap[] {
    const chapters = [...this.list.querySelectorAll(':scope > [data-chapter]')]
    return [
      ...chapters.map((one, chapter) => ({ top: topOf(one, this.list), place: { chapter } })),
      { top: chapters.length > 0 ? bottomOf(chapters.at(-1)!, this.list) : 0, place: { chapter: chapters.length } },
    ]
  }

  private pageGaps(): Gap[] {
    return [...this.list.querySelectorAll(':scope > [data-chapter]')].flatMap((element, chapter) => {
      const [heading, ...pages] = element.querySelectorAll('[data-row]')
      return [heading!, ...pages].map((row, page) => ({ top: bottomOf(row, this.list), place: { chapter, page } }))
    })
  }

  private moveTo({ clientX, clientY }: PointerEvent): void {
    this.pointer = { x: clientX, y: clientY }
  }

  private handleKey(event: KeyboardEvent): void {
    if (event.key !== 'Escape') return
    event.preventDefault()
    event.stopImmediatePropagation()
    this.end(false)
  }

  private readonly draw = (): void => {
    this.frame = requestAnimationFrame(this.draw)
    this.scroll()
    const { left, right, top } = this.list.getBoundingClientRect()
    const { x, y } = this.pointer
    const place = y - top
    const isOver = x > left - EDGE && x < right + EDGE && Math.abs(place - this.began) > 4
    this.target = isOver ? this.nearest(place) : undefined
    this.element.style.transform = `translateY(${place - this.began}px)`
    this.mark.hidden = !this.target
    if (this.target) this.mark.style.transform = `translateY(${this.target.top}px)`
  }

  private nearest(place: number): Gap | undefined {
    const distance = (gap: Gap): number => Math.abs(gap.top - place)
    return this.gaps.reduce<Gap | undefined>(
      (best, gap) => (best && distance(best) <= distance(gap) ? best : gap),
      undefined,
    )
  }

  /** In its own list everything after it moves up. */
  private placeAfter({ chapter, page }: Place): Place {
    const { from } = this
    if (page === undefined) return { chapter: chapter > from.chapter ? chapter - 1 : chapter }
    return { chapter, page: chapter === from.chapter && page > from.page! ? page - 1 : page }
  }

  private scroll(): void {
    const area = this.list.closest('[data-scrolls]')
    if (!area) return
    const { top, bottom } = area.getBoundingClientRect()
    const before = area.scrollTop
    if (this.pointer.y < top + EDGE) area.scrollTop -= SPEED
    if (this.pointer.y > bottom - EDGE) area.scrollTop += SPEED
    // chapters that come into sight may be higher than they were taken for
    if (area.scrollTop !== before) this.gaps = this.measure()
  }
}
