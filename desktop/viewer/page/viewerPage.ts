/** The viewer: draws the stand-in's desktop in any browser and brings mouse and keyboard back. */
import type { DesktopState, ViewerMessage } from '../messages'
import { drawBoxes } from './boxes'
import { copy, readAndPaste } from './clipboard'
import { element } from './element'
import { connect, tell, upload } from './host'
import { followKeyboard } from './keyboard'
import { drawMenu, moveInMenu, placeMenu } from './menus'
import { showNotice } from './notice'
import { openPicker } from './pickers'
import { followPointer } from './pointer'
import { drawTaskBar } from './taskBar'
import { texts } from './texts'
import { drawWindows, showPicture } from './windows'

const desktop = element('main')
const taskBar = element('nav')
const notice = element('p', { className: 'notice', textContent: texts.ended, hidden: true })
const notifications = element('aside')
const keys = element('textarea', { className: 'keys', ariaLabel: 'keyboard', autocapitalize: 'off', spellcheck: false })
let menu: HTMLElement | undefined
let drawnMenu: string | undefined

// among the windows, since some lie above it
desktop.append(taskBar)
document.body.append(desktop, notifications, notice, keys)
const closeMenu = (): void => tell({ type: 'menu', menu: 'open', path: [] })
// an open menu has the keyboard to itself
keys.addEventListener('keydown', (event) => {
  if (!menu) return
  event.preventDefault()
  event.stopImmediatePropagation()
  if (!moveInMenu(menu, event.key)) closeMenu()
})
followKeyboard(keys)
followPointer(desktop, ({ clientX, clientY }) => {
  if (menu) closeMenu()
  // another viewer may have told its own size since
  tellScreen()
  // an input method opens its list beside the field
  Object.assign(keys.style, { left: `${clientX}px`, top: `${clientY}px` })
  keys.focus({ preventScroll: true })
})

function tellScreen(): void {
  tell({
    type: 'screen',
    width: innerWidth,
    height: innerHeight,
    dark: matchMedia('(prefers-color-scheme: dark)').matches,
  })
}
addEventListener('resize', tellScreen)
matchMedia('(prefers-color-scheme: dark)').addEventListener('change', tellScreen)

connect(handleMessage, (connected) => {
  notice.hidden = connected
  // an application that ends looks at last as if it were starting
  if (!connected) return void (desktop.dataset.hint = '')
  tellScreen()
  keys.focus()
})

function handleMessage(message: ViewerMessage): void {
  switch (message.type) {
    case 'desktop':
      return draw(message.desktop)
    case 'frame':
      return showPicture(message.page, message.picture)
    case 'choose-files':
      return chooseFiles(message)
    case 'pick':
      return openPicker(message)
    case 'copied':
      return void copy(message).catch(() => offerCopy(message))
    case 'read-clipboard':
      return void readAndPaste().catch(() => showNotice(texts.pasteByKeys))
    case 'open-address':
      return openAddress(message.url)
    case 'notice':
      return showNotice(message.text)
    case 'file':
      return showNotice(element('a', { href: message.href, textContent: message.path, download: '' }))
  }
}

function draw(state: DesktopState): void {
  const focused = state.windows.find((window) => window.focused) ?? state.windows[0]
  document.title = focused?.title ?? ''
  drawWindows(desktop, state.windows)
  drawTaskBar(taskBar, state)
  drawBoxes(state.boxes)
  // a box that closes leaves the keyboard to nobody
  if (document.activeElement === document.body) keys.focus({ preventScroll: true })
  const hint = state.isStarting ? texts.starting : texts.allHidden
  desktop.dataset.hint = state.windows.some((window) => window.visible) ? '' : hint
  drawOpenMenu(state.menu)
  notifications.replaceChildren(
    ...state.notifications.map(({ title, body }, index) =>
      element('section', { onclick: () => tell({ type: 'notification', index, action: 'click' }) }, [
        element('b', { textContent: title }),
        element('span', { textContent: body }),
        element('button', {
          textContent: '✕',
          title: texts.close,
          onclick: (event) => {
            event.stopPropagation()
            tell({ type: 'notification', index, action: 'close' })
          },
        }),
      ]),
    ),
  )
}

/** Leaves a menu alone that is open already: the person may be choosing by keys. */
function drawOpenMenu(open: DesktopState['menu']): void {
  const wanted = JSON.stringify(open)
  if (wanted === drawnMenu) return
  drawnMenu = wanted
  menu?.remove()
  menu = undefined
  if (!open) return
  menu = drawMenu(open.items, (path) => tell({ type: 'menu', menu: 'open', path }))
  document.body.append(menu)
  placeMenu(menu, open.x, open.y)
}

/** The person can press again, here. Whoever only looks on needs no copy. */
function offerCopy(message: Extract<ViewerMessage, { type: 'copied' }>): void {
  if (!document.hasFocus()) return
  const button = element('button', {
    textContent: texts.copy,
    onclick: () => void copy(message).then(() => button.parentElement?.remove()),
  })
  showNotice(button)
}

/** Refused when the last click is too long ago: then the person can click again, here. */
function openAddress(url: string): void {
  if (navigator.userActivation?.isActive ?? true) open(url, '_blank', 'noopener')
  else showNotice(element('a', { href: url, textContent: url, target: '_blank', rel: 'noopener' }))
}

/** The click on the page's own button has just reached this browser, so that it may open its list of files. */
function chooseFiles({ id, multiple, accept }: Extract<ViewerMessage, { type: 'choose-files' }>): void {
  const input = element('input', { type: 'file', multiple, accept })
  input.onchange = async () => tell({ type: 'files', id, files: await upload(input.files ?? []) })
  input.oncancel = () => tell({ type: 'files', id, files: [] })
  input.click()
}
