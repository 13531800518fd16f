import { textFinder, WORDS } from './findText'

/**
 * Selects the text of a PDF file from where the mouse is pressed up to where it is. The browser knows only what lies right under
 * the mouse: beside the words it would take whole paragraphs.
 */
export function selectByMouse(place: Element, list: HTMLElement, signal: AbortSignal): void {
  const follow = (press: MouseEvent): void => {
    if (press.button !== 0) return
    // who presses selected words takes them along, but not who presses beside them
    if (!press.shiftKey && !(press.target as Element).matches(WORDS)) getSelection()?.removeAllRanges()
    const findText = textFinder(place, list)
    let mouse = press
    let first: Range | undefined
    const select = (): void => {
      const last = findText(mouse, press.detail)
      if (!first || !last) return
      if (last.compareBoundaryPoints(Range.START_TO_START, first) < 0)
        getSelection()?.setBaseAndExtent(first.endContainer, first.endOffset, last.startContainer, last.startOffset)
      else getSelection()?.setBaseAndExtent(first.startContainer, first.startOffset, last.endContainer, last.endOffset)
    }

    const drag = new AbortController()
    const during = { signal: AbortSignal.any([signal, drag.signal]) }
    // the browser has selected something, too, but hasn't drawn it yet
    const selectInEachFrame = (): void => {
      if (during.signal.aborted) return
      select()
      requestAnimationFrame(selectInEachFrame)
    }
    const begin = (): void => {
      const selection = getSelection()
      if (press.shiftKey && selection?.anchorNode) {
        first = new Range()
        first.setStart(selection.anchorNode, selection.anchorOffset)
      } else first = findText(press, press.detail)
      requestAnimationFrame(selectInEachFrame)
    }
    const move = (event: MouseEvent): void => {
      mouse = event
      // nobody tells where words that are taken along are let go
      if (event.buttons === 0) drag.abort()
    }
    const end = (event: MouseEvent): void => {
      mouse = event
      select()
      drag.abort()
    }
    // it comes with the press, unless that takes words along
    document.addEventListener('selectstart', begin, { ...during, once: true })
    document.addEventListener('mousemove', move, during)
    document.addEventListener('mouseup', end, during)
  }
  list.addEventListener('mousedown', follow, { signal })
}
