/*
 * Turns mouse moves and right clicks into messages for the host. Each move works out the cursor,
 * whether the element drags the window, and the link around it, and compares them with what was
 * told last, so that only changes are sent. A right click is described at once, but told only when
 * the page's listeners have had their turn. The functions below find the answers in computed
 * styles and in the elements around the target.
 */
import type { Host } from './host'
import type { ContextMenuDetails } from './parameters'

/** Tells the host what lies under the pointer: its shape, the link, the place where a window can be dragged. */
export function watchPointer(host: Host): void {
  // Empty text equals no pointer's JSON, so the first move tells the shape in any case. An empty
  // `link` means no link, so nothing is told of links until the pointer reaches one.
  let last = ''
  let link = ''
  addEventListener(
    'mousemove',
    (event) => {
      // The target can be the document itself, which has no `closest` and no computed style.
      const element = event.target instanceof Element ? event.target : document.documentElement
      const pointer = { cursor: cursorAt(element, event), dragsWindow: dragsWindow(element) }
      if (last !== JSON.stringify(pointer)) host.tell({ type: 'pointer', ...pointer })
      last = JSON.stringify(pointer)
      const url = element.closest<HTMLAnchorElement>('a[href]')?.href ?? ''
      if (link !== url) host.tell({ type: 'link-target', url })
      link = url
    },
    { capture: true, passive: true },
  )
  addEventListener('contextmenu', (event) => {
    // Read before the timeout, since by then the page may have changed its selection or its
    // elements.
    const details = describeMenu(event)
    // the page's own listeners come after this one, and may show a menu of their own
    setTimeout(() => {
      if (!event.defaultPrevented) host.tell({ type: 'context-menu', details })
    })
  })
}

/**
 * A computed cursor of 'auto' doesn't say which shape is seen, so that is worked out here: 'text'
 * over editable elements and over text that can be selected, else 'default'. Any other value is
 * passed on as it is.
 */
function cursorAt(element: Element, { clientX, clientY }: MouseEvent): string {
  const { cursor } = getComputedStyle(element)
  if (cursor !== 'auto') return cursor
  if (isEditable(element)) return 'text'
  const caret = document.caretPositionFromPoint(clientX, clientY)
  if (caret?.offsetNode.nodeType !== Node.TEXT_NODE || getComputedStyle(element).userSelect === 'none') return 'default'
  const range = document.createRange()
  range.selectNodeContents(caret.offsetNode)
  // The caret position may belong to text that is only near the pointer, so the boxes of its lines
  // are checked too. With a box from 10 to 60 across, a pointer at 60 is on the text, and one at
  // 80 beside it.
  const onText = [...range.getClientRects()].some(
    (box) => clientX >= box.left && clientX <= box.right && clientY >= box.top && clientY <= box.bottom,
  )
  return onText ? 'text' : 'default'
}

/** The nearest element that says whether it moves the window decides. */
function dragsWindow(element: Element | null): boolean {
  // A button with 'no-drag' inside a bar with 'drag' ends the walk at once with false; without any
  // such value up to the root the answer is false as well.
  for (let at = element; at; at = at.parentElement) {
    const region = getComputedStyle(at).getPropertyValue('-webkit-app-region')
    if (region === 'drag' || region === 'no-drag') return region === 'drag'
  }
  return false
}

const TEXT_INPUTS = /^(text|search|url|tel|email|password|number|date|time|datetime-local|month|week)$/

const isEditable = (element: Element): boolean =>
  (element instanceof HTMLInputElement && TEXT_INPUTS.test(element.type)) ||
  element instanceof HTMLTextAreaElement ||
  (element instanceof HTMLElement && element.isContentEditable)

function describeMenu(event: MouseEvent): ContextMenuDetails {
  const element = event.target instanceof Element ? event.target : document.documentElement
  const link = element.closest<HTMLAnchorElement>('a[href]')
  // Link and media are sought separately, so an image within a link fills both `linkURL` and
  // `srcURL`.
  const media = element.closest<HTMLImageElement | HTMLMediaElement>('img, audio, video')
  return {
    x: event.clientX,
    y: event.clientY,
    linkURL: link?.href ?? '',
    linkText: link?.innerText ?? '',
    srcURL: media?.currentSrc ?? '',
    mediaType:
      media instanceof HTMLImageElement ? 'image' : ((media?.localName ?? 'none') as 'audio' | 'video' | 'none'),
    hasImageContents: media instanceof HTMLImageElement && media.naturalWidth > 0,
    isEditable: isEditable(element),
    selectionText: selectedText(element),
    titleText: element.getAttribute('title') ?? '',
    altText: media?.getAttribute('alt') ?? '',
  }
}

function selectedText(element: Element): string {
  // A field gives its selection as two offsets: 1 and 3 in 'hello' give 'el'. Inputs without a
  // text selection, such as checkboxes, have null there, which gives empty text.
  if (element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement)
    return element.value.slice(element.selectionStart ?? 0, element.selectionEnd ?? 0)
  return getSelection()?.toString() ?? ''
}
