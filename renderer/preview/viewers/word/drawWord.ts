import { UnreadableFile } from '../failure'
import { Turn } from '../office/Turn'
import { childrenOf, descend, findAll, type XmlNode } from '../office/xml'
import { followLink } from './links'
import { cutLong } from './longBlocks'
import { type Page, Pager } from './Pager'
import css from './word.module.css'
import { create, dress, type Surrounding } from './elements'
import { WordBuilder } from './WordBuilder'
import { openWord, type PageKind, readPageKind, type WordFile } from './wordFile'

/** In pixels of the document. */
const LEAST_MARGIN = 32
/** Beside what stands in a margin. */
const LEAST_EDGE = 8
const GAP = 16
const MOST_ZOOM = 1.25

interface Section {
  nodes: XmlNode[]
  kind: PageKind
}

/** Resolves when the first page can be read; the others follow. */
export async function drawWord(
  place: HTMLElement,
  data: Uint8Array<ArrayBuffer>,
  signal: AbortSignal,
  onCount: (pages: number, word: WordFile) => void,
): Promise<void> {
  const turn = new Turn(signal)
  const word = await openWord(data, signal, turn)
  const sections = readSections(descend(word.main.root, 'body'))
  const builder = new WordBuilder(word, signal)
  const stage = document.body.appendChild(create('div', css.stage))
  const list = create('div', css.pages)
  list.addEventListener('click', followLink)
  place.replaceChildren(list)
  signal.addEventListener('abort', () => {
    stage.remove()
    list.remove()
  })

  const buildBlocks = async (node: XmlNode, around: Surrounding): Promise<HTMLElement[]> => {
    try {
      return await turn.finish(builder.buildInSteps([node], around))
    } catch (error) {
      signal.throwIfAborted()
      console.warn('A part of the document is shown as plain text:', error)
      const texts = findAll(node, 't').map(({ text }) => text)
      return [create('p', css.paragraph, texts.join(' '))]
    }
  }

  const pages: Page[] = []
  const frames: HTMLElement[] = []
  /** All pages show as much of their margins as the one that needs most, so that they look alike. */
  const filled = { left: 0, right: 0 }
  const fit = (): void => {
    const room = place.offsetWidth
    frames.forEach((frame, index) => fitPage(frame, pages[index]!, filled, room))
  }
  const observer = new ResizeObserver(fit)
  observer.observe(place)
  signal.addEventListener('abort', () => observer.disconnect())

  return new Promise((resolve, reject) => {
    const onPage = (page: Page): void => {
      const { left, right } = measureMargins(page)
      if (left > filled.left || right > filled.right) {
        filled.left = Math.max(left, filled.left)
        filled.right = Math.max(right, filled.right)
        fit()
      }
      const frame = create('div', css.frame)
      frame.append(page.element)
      pages.push(page)
      frames.push(frame)
      fitPage(frame, page, filled, place.offsetWidth)
      list.append(frame)
      onCount(pages.length, word)
      resolve()
    }
    const run = async (): Promise<void> => {
      const [first] = sections
      if (!first) throw new UnreadableFile('empty')
      const pager = new Pager(stage, builder, first.kind, onPage)
      const addAll = async (blocks: HTMLElement[]): Promise<void> => {
        for (const block of blocks) {
          const waiting = await turn.finish(pager.add(block, await turn.finish(cutLong(block))))
          for (let next = waiting.shift(); next; next = waiting.shift())
            waiting.unshift(...(await turn.finish(pager.add(next))))
          await turn.offer()
        }
      }
      for (const section of sections) {
        if (section !== first) pager.changeKind(section.kind)
        const around = { part: word.main, page: section.kind }
        for (const node of section.nodes) await addAll(await buildBlocks(node, around))
      }
      for (const id of builder.endnotes) await addAll([builder.note('endnote', id, sections.at(-1)!.kind)])
      pager.end()
      stage.remove()
      for (const count of list.querySelectorAll('[data-page-count]')) count.textContent = String(pages.length)
    }
    run().catch((error: unknown) => {
      if (signal.aborted) return resolve()
      // what stands already stays
      if (pages.length > 0) console.warn('The rest of the document could not be shown:', error)
      stage.remove()
      reject(error as Error)
    })
  })
}

/** The last paragraph of a section tells what its pages are like; for the last section the body does, wherever it says so. */
function readSections(body: XmlNode | undefined): Section[] {
  const sections: Section[] = []
  let nodes: XmlNode[] = []
  const close = (properties: XmlNode | undefined): void => {
    sections.push({ nodes, kind: readPageKind(properties, sections.at(-1)?.kind) })
    nodes = []
  }
  for (const node of body?.children ?? []) {
    if (node.name === 'sectPr') continue
    nodes.push(node)
    const own = descend(node, 'pPr', 'sectPr')
    if (own) close(own)
  }
  const last = childrenOf(body, 'sectPr').at(-1)
  if (nodes.length > 0 || last) close(last)
  return sections
}

type Sides = Record<'left' | 'right', number>

/** How far a page that is laid out reaches into its margins. Words aren't asked: blanks that end a line hang out far. */
function measureMargins({ element, kind: { margin, width, height } }: Page): Sides {
  const { left: start } = element.getBoundingClientRect()
  let [left, right] = [margin.left, width - margin.right]
  for (const part of element.querySelectorAll<HTMLElement>(`p, table, math, .${css.drawing}:not(.${css.watermark})`)) {
    const box = part.getBoundingClientRect()
    // the ground of a cover can lose its edges, and would make all pages small
    const isGround = box.width >= width && box.height >= height
    if (box.width === 0 || isGround) continue
    const firstLine = Math.min(0, Number.parseFloat(part.style.textIndent || '0'))
    left = Math.min(left, box.left - start + firstLine)
    right = Math.max(right, box.right - start)
  }
  // the browser rounds places itself
  return { left: Math.floor(margin.left - left), right: Math.floor(right - width + margin.right) }
}

/** Narrow panels take from the empty margins first: the lines stay as they are, and can be read. */
function fitPage(frame: HTMLElement, { element, kind }: Page, filled: Sides, room: number): void {
  if (room === 0) return
  const { width, height, margin } = kind
  const spare = Math.max(0, width + 2 * GAP - room)
  const [left, right] = (['left', 'right'] as const).map((side) =>
    Math.max(0, Math.min(spare / 2, margin[side] - Math.max(LEAST_MARGIN, filled[side] + LEAST_EDGE))),
  ) as [number, number]
  const shown = width - left - right
  const zoom = Math.min(MOST_ZOOM, (room - 2 * GAP) / shown)
  dress(frame, { width: `${shown * zoom}px`, height: `${height * zoom}px` })
  dress(element, { transform: `scale(${zoom}) translateX(${-left}px)` })
}
