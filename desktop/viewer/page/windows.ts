/*
 * Turns a list of window states into elements of the viewer's page and keeps them between calls.
 * drawWindows removes the boxes of windows that are gone, creates or reuses the others, and hands
 * each to drawWindow, which places one image for each page. Two maps are shared: drawn leads from
 * a window's id to its elements and latest state, pictures from a page's id to its image.
 * showPicture only fills an image that a drawing has made before, so a picture that comes earlier
 * is dropped.
 */
import type { PageState, WindowAction, WindowState } from '../messages'
import { element, place } from './element'
import { tell } from './host'
import { texts } from './texts'

interface DrawnWindow {
  box: HTMLElement
  buttons: HTMLElement
  title: HTMLElement
  state: WindowState
}

const drawn = new Map<number, DrawnWindow>()
const pictures = new Map<number, HTMLImageElement>()
/** The task bar lies at 500. */
const ABOVE_TASK_BAR = 501
const EDGES = ['n', 's', 'e', 'w', 'ne', 'nw', 'se', 'sw']

/** Draws the windows in their order. Elements stay the same as long as their window lives. */
export function drawWindows(desktop: HTMLElement, windows: WindowState[]): void {
  // A hidden window counts as gone: its box is removed, and a new one is made when it is visible
  // again.
  const visible = windows.filter((window) => window.visible)
  for (const [id, { box }] of drawn)
    if (!visible.some((window) => window.id === id)) {
      box.remove()
      drawn.delete(id)
    }
  visible.forEach((state, order) => {
    const window = drawn.get(state.id) ?? createWindow(desktop, state)
    // Replaced at each drawing, because stateOf gives out this object.
    window.state = state
    drawWindow(window, order)
  })
  // Images are kept by page and not by window, so a page that moves to another window keeps its
  // picture.
  const pages = new Set(visible.flatMap((window) => window.pages.map((page) => page.id)))
  for (const id of pictures.keys()) if (!pages.has(id)) pictures.delete(id)
}

/**
 * Outside of any window the id becomes NaN, which is no key of the map, so the answer is
 * undefined.
 */
export const stateOf = (target: Element): WindowState | undefined =>
  drawn.get(Number(target.closest<HTMLElement>('.window')?.dataset.window))?.state

export function showPicture(page: number, picture: string): void {
  const image = pictures.get(page)
  if (image) image.src = `data:image/png;base64,${picture}`
}

function createWindow(desktop: HTMLElement, state: WindowState): DrawnWindow {
  const title = element('span')
  const buttons = element('div', { className: 'buttons' }, [
    button(state.id, 'minimize', '─', texts.minimize),
    button(state.id, 'toggle-maximized', '☐', texts.maximize),
    button(state.id, 'close', '✕', texts.close),
  ])
  const edges = EDGES.map((edge) => {
    const handle = element('div', { className: `edge ${edge}` })
    handle.dataset.edge = edge
    return handle
  })
  const box = element('div', { className: 'window' }, [
    ...edges,
    element('div', { className: 'title' }, [title]),
    buttons,
  ])
  box.dataset.window = String(state.id)
  desktop.append(box)
  const window = { box, buttons, title, state }
  drawn.set(state.id, window)
  return window
}

function button(id: number, action: WindowAction, label: string, title: string): HTMLButtonElement {
  return element('button', {
    textContent: label,
    title,
    tabIndex: -1,
    // the first press of a double click may have put another button under the pointer
    onclick: ({ detail }) => detail < 2 && tell({ type: 'window', id, action }),
  })
}

function drawWindow({ box, buttons, title, state }: DrawnWindow, order: number): void {
  place(box, state)
  // The third window has order 2 and lies at 3, or at 503 in full screen, above the task bar.
  box.style.zIndex = String(order + (state.fullScreen ? ABOVE_TASK_BAR : 1))
  box.style.background = state.backgroundColor
  box.classList.toggle('framed', state.titleBarHeight > 0)
  box.classList.toggle('focused', state.focused)
  box.classList.toggle('solid', state.backgroundColor !== 'transparent')
  box.classList.toggle('resizable', state.resizable && !state.maximized)
  box.classList.toggle('through', state.ignoresMouse)
  box.classList.toggle('follows', state.followsMouse)
  title.textContent = state.title
  buttons.hidden = !state.buttons && state.titleBarHeight === 0
  if (state.buttons) {
    buttons.style.height = `${state.buttons.height}px`
    buttons.style.color = state.buttons.symbolColor
    buttons.style.background = state.buttons.color
  }
  const images = state.pages.map(drawPage)
  // moving an element that is in place already would interrupt it
  images.forEach((image, index) => {
    // Asked again in each round, since an insertion shifts the rest. If the box holds B and needs
    // A and B, A goes before B, and the next round finds B in place.
    const inPlace = box.querySelectorAll('img')[index]
    if (inPlace !== image) box.insertBefore(image, inPlace ?? buttons)
  })
  for (const image of box.querySelectorAll('img')) if (!images.includes(image)) image.remove()
}

function drawPage(page: PageState): HTMLImageElement {
  const known = pictures.get(page.id)
  const image = known ?? element('img', { draggable: false, alt: '' })
  pictures.set(page.id, image)
  image.dataset.page = String(page.id)
  place(image, page)
  image.style.borderRadius = `${page.borderRadius}px`
  image.style.cursor = page.cursor
  image.classList.toggle('drags-window', page.dragsWindow)
  return image
}
