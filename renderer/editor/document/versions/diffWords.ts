import DiffMatchPatch from 'diff-match-patch'
import { ALIKE, paragraphSimilarity } from './alignBlocks'

export type DiffKind = 'insert' | 'delete' | 'modify'

/** A word, or something without text, with the marks around it. */
interface Word {
  node: Text | Element
  text: string
  marks: Element[]
  /** Equal for the same word in the same look. */
  key: string
}

export function markAs(element: HTMLElement, kind: DiffKind): HTMLElement {
  element.classList.add(`diff-${kind}`)
  element.dataset.diffType = kind
  element.role = kind === 'delete' ? 'deletion' : 'insertion'
  return element
}

const segmenter = new Intl.Segmenter('zh', { granularity: 'word' })
/** Its time grows with the square of a text's length. */
const SHORT_TEXT = /[^]{1,500}/g

function* wordsIn(parent: Element, marks: Element[] = [], look = ''): Generator<Word> {
  for (const node of parent.childNodes) {
    if (node instanceof Text) {
      for (const [text] of node.data.matchAll(SHORT_TEXT))
        for (const { segment } of segmenter.segment(text)) yield { node, text: segment, marks, key: segment + look }
    } else if (!(node instanceof Element)) continue
    // the button of a held picture counts as that picture, not as words
    else if (node.firstChild && !node.matches('.held-picture')) {
      const mark = node.cloneNode(false) as Element
      yield* wordsIn(node, [...marks, mark], `${look}\0${mark.outerHTML}`)
    } else yield { node, text: '', marks, key: `\0${node.outerHTML}${look}` }
  }
}

/**
 * Fills `target` with the words of two blocks, those that were added or taken away marked. False: there were none.
 * @param showsModified calls what has taken the place of something similar "modified"
 */
export function diffWords(
  before: Element,
  after: Element,
  target: Element,
  { deadline, showsModified }: { deadline: number; showsModified: boolean },
): boolean {
  const [old, now] = [[...wordsIn(before)], [...wordsIn(after)]]
  const signs = new Map<string, string>()
  const write = (words: Word[]): string =>
    words
      .map(({ key }) => {
        const sign = signs.get(key) ?? String.fromCharCode(signs.size + 1)
        signs.set(key, sign)
        return sign
      })
      .join('')
  const differ = new DiffMatchPatch()
  const changes = differ.diff_main(write(old), write(now), false, deadline)
  differ.diff_cleanupSemantic(changes)

  let replaced = ''
  for (const [kind, { length }] of changes) {
    const words = (kind < 0 ? old : now).splice(0, length)
    if (kind === 0) old.splice(0, length)
    const text = words.map((word) => word.text).join('')
    const isModified = kind > 0 && showsModified && paragraphSimilarity(replaced.trim(), text.trim()) >= ALIKE
    const box = kind === 0 ? target : markAs(document.createElement('span'), kindOf(kind, isModified))
    putWords(words, box)
    if (box !== target) target.append(box)
    replaced = kind < 0 ? text : ''
  }
  return changes.some(([kind]) => kind !== 0)
}

const kindOf = (kind: number, isModified: boolean): DiffKind => (kind < 0 ? 'delete' : isModified ? 'modify' : 'insert')

/** Words in the same marks share them. */
function putWords(words: readonly Word[], box: Element): void {
  let [last, place]: [Element[] | undefined, Element] = [undefined, box]
  for (const { node, text, marks } of words) {
    if (marks !== last) {
      place = box
      for (const mark of marks) {
        const copy = mark.cloneNode(false) as Element
        place.append(copy)
        place = copy
      }
      last = marks
    }
    place.append(text || node.cloneNode(true))
  }
}
