import { useEffect } from 'react'
import { selectedWords, withLines } from '../../shell/copies'
import { loadFormulaReader } from './formulaSource'
import { plainText } from './plainText'
import { readSelection } from './readSelection'

/** Fills the clipboard with what is selected in answers and files, so that other programs get the same numbers and words. */
export function copySelection(event: ClipboardEvent): void {
  const content = event.defaultPrevented ? undefined : readSelection()
  if (!content || !event.clipboardData) return
  event.clipboardData.setData('text/plain', textOf(content))
  event.clipboardData.setData('text/html', toHtml(content))
  event.preventDefault()
}

/** What is selected, as it would be copied. */
export function selectedText(): string {
  const content = readSelection()
  return content ? textOf(content) : selectedWords()
}

/** Of code, and of links beside answers and files, the browser knows best how the words stand. */
function textOf(content: HTMLElement): string {
  if (content.dataset.isAsShown === undefined) return plainText(content).replace(/\n+$/, '')
  // between other lines, whole ones need their last end, but not all those up to the next words
  return content.querySelector('pre') ? String(getSelection()).replace(/\n+$/, '\n') : selectedWords()
}

/** A selection may begin above the answers, so the page listens, once for however many of them. */
export const useCopying = (): void => useEffect(() => document.addEventListener('copy', copySelection), [])

/** The same for a view of a file, whose text stands in an element with `data-file-text`. */
export function useFileCopying(): void {
  useCopying()
  useEffect(() => {
    const prepare = (): void => {
      if (document.querySelector('[data-file-text] math')) void loadFormulaReader()
    }
    document.addEventListener('selectionchange', prepare)
    return () => document.removeEventListener('selectionchange', prepare)
  }, [])
}

export function toHtml(content: Element): string {
  splitAtJumps(content)
  // with a line end behind it, whoever types on in a letter would do so before what was pasted
  return withLines(content.innerHTML.replace(/(?:<br>|\n)+$/, ''))
}

/** Not every program heeds the numbers of points, but all heed with which one a list begins. */
function splitAtJumps(content: Element): void {
  for (const item of Array.from(content.querySelectorAll<HTMLLIElement>('ol > li')).toReversed()) {
    const { value, previousElementSibling: before } = item
    const list = item.parentElement as HTMLOListElement
    if (!before) list.start = value
    else if (before instanceof HTMLLIElement && before.value + 1 === value) item.removeAttribute('value')
    else {
      const rest = document.createElement('ol')
      rest.start = value
      while (item.nextSibling) rest.append(item.nextSibling)
      rest.prepend(item)
      list.after(rest)
    }
  }
}
