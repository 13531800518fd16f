/*
 * Draws the task bar anew from the desktop's state: the application's menu, its windows, then the
 * tray icons. Clicks change nothing in the bar itself, they only tell the host; a later state
 * brings the change.
 */
import type { DesktopState } from '../messages'
import { element } from './element'
import { tell } from './host'
import { drawMenu, placeMenu } from './menus'

export function drawTaskBar(bar: HTMLElement, { windows, trays, applicationMenu }: DesktopState): void {
  const menu = applicationMenu.length > 0 ? [drawApplicationMenu(applicationMenu)] : []
  // A hidden window is listed only while it is minimized. Sorting by id keeps the buttons in
  // place, whatever order the windows come in.
  const entries = windows
    .filter(({ inTaskBar, visible, minimized }) => inTaskBar && (visible || minimized))
    .toSorted((one, other) => one.id - other.id)
    .map(({ id, title, focused }) =>
      element('button', {
        textContent: title,
        className: focused ? 'task focused' : 'task',
        // `focused` is as it was when the bar was drawn.
        onclick: () => tell({ type: 'window', id, action: focused ? 'minimize' : 'focus' }),
      }),
    )
  const icons = trays.map(({ toolTip, icon }, index) =>
    element(
      'button',
      {
        title: toolTip,
        className: 'tray',
        onclick: () => tell({ type: 'tray', index, button: 'click' }),
        oncontextmenu: (event) => {
          event.preventDefault()
          tell({ type: 'tray', index, button: 'right-click' })
        },
      },
      [icon ? element('img', { src: icon, alt: toolTip }) : '●'],
    ),
  )
  bar.replaceChildren(...menu, ...entries, element('span', { className: 'space' }), ...icons)
}

function drawApplicationMenu(entries: DesktopState['applicationMenu']): HTMLElement {
  const button = element('button', { textContent: '☰', className: 'task' })
  button.onclick = () => {
    const menu = drawMenu(entries, (path) => {
      tell({ type: 'menu', menu: 'application', path })
      menu.remove()
    })
    // Must be in the document before `placeMenu` measures it. A menu higher than 40 pixels doesn't
    // fit below that point and opens upwards.
    document.body.append(menu)
    placeMenu(menu, 0, innerHeight - 40)
    addEventListener('mousedown', ({ target }) => (target instanceof Node && menu.contains(target)) || menu.remove(), {
      once: true,
    })
  }
  return button
}
