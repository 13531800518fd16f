import { alignBlocks } from './alignBlocks'
import { cleanVersion } from './cleanVersion'
import { diffWords, markAs } from './diffWords'

const BLOCKS = new Set('p h1 h2 h3 h4 h5 h6 ul ol li blockquote pre table thead tbody tr td th div hr img'.split(' '))
const isBlock = (node: Node): node is HTMLElement => node instanceof HTMLElement && BLOCKS.has(node.localName)
const holdsBlocks = (element: Element): boolean => [...element.children].some(isBlock)

/** The blocks in an element; words that stand between them get one around them. */
function blocksIn(parent: ParentNode & Node): HTMLElement[] {
  const blocks: HTMLElement[] = []
  let words: HTMLElement | undefined
  const nodes = Array.from(parent.childNodes)
  for (const node of nodes) {
    if (isBlock(node)) {
      blocks.push(node)
      words = undefined
    } else if (words || node.textContent?.trim()) {
      if (!words) blocks.push((words = document.createElement('span')))
      words.append(node)
    }
  }
  return blocks
}

/** After so long, what is still to be compared is told in larger pieces. */
const TIME_LIMIT_MS = 1_000

interface Options {
  deadline: number
  showsModified: boolean
}

/**
 * The newer of two texts with all that was added since, and what was taken away where it stood. Blocks are compared
 * first, words only where blocks differ: a long text takes milliseconds, not minutes.
 */
export function computeHtmlDiff(before: string, after: string, { showsModified = false } = {}): DocumentFragment {
  const result = new DocumentFragment()
  const options = { deadline: Date.now() + TIME_LIMIT_MS, showsModified }
  diffBlocks(blocksIn(cleanVersion(before)), blocksIn(cleanVersion(after)), result, options)
  return result
}

const keyOf = ({ outerHTML }: Element): string => outerHTML
const textOf = ({ textContent }: Node): string => textContent ?? ''

function diffBlocks(before: HTMLElement[], after: HTMLElement[], target: ParentNode, options: Options): void {
  // a cell stays in its column, whatever stands there now
  const isRow = /^t[dh]$/.test(after[0]?.localName ?? '') && before.length === after.length
  const pairs = isRow
    ? after.map((cell, column) => ({ before: before[column]!, after: cell }))
    : alignBlocks(before, after, keyOf, textOf, options.deadline)
  for (const pair of pairs) {
    if (pair.before && pair.after) target.append(...diffBlock(pair.before, pair.after, options))
    else if (pair.before) target.append(markAs(pair.before, 'delete'))
    else if (pair.after) target.append(markAs(pair.after, 'insert'))
  }
}

function diffBlock(before: HTMLElement, after: HTMLElement, options: Options): HTMLElement[] {
  if (before.outerHTML === after.outerHTML) return [after]
  const [isOuter, wasOuter] = [holdsBlocks(after), holdsBlocks(before)]
  if (isOuter !== wasOuter || (isOuter && before.localName !== after.localName))
    return [markAs(before, 'delete'), markAs(after, 'insert')]
  const result = after.cloneNode() as HTMLElement
  if (isOuter) diffBlocks(blocksIn(before), blocksIn(after), result, options)
  // the same words in another form, such as a heading
  else if (!diffWords(before, after, result, options)) markAs(result, 'insert')
  return [result]
}
