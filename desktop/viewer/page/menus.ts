import type { MenuEntry } from '../messages'
import { element } from './element'

/** A list of entries with its submenus. `choose` hears the places of the chosen entry in each menu, from the outermost. */
export function drawMenu(entries: MenuEntry[], choose: (path: number[]) => void): HTMLElement {
  const rows = entries.map((entry, index) => {
    if (entry.type === 'separator') return element('hr')
    if (!entry.label) return ''
    const submenu = entry.items.length > 0 ? [drawMenu(entry.items, (path) => choose([index, ...path]))] : []
    const mark = element('span', { className: 'mark', textContent: entry.checked ? '✓' : '' })
    const keys = element('span', { className: 'keys', textContent: submenu.length > 0 ? '›' : entry.accelerator })
    const row = element('div', { className: 'entry', role: 'menuitem' }, [mark, entry.label, keys, ...submenu])
    row.toggleAttribute('aria-disabled', !entry.enabled)
    row.onclick = (event) => {
      event.stopPropagation()
      if (entry.enabled && submenu.length === 0) choose([index])
    }
    return row
  })
  return element('div', { className: 'menu', role: 'menu' }, rows)
}

/** Opens at the pointer, moved so far that all of it is seen. */
export function placeMenu(menu: HTMLElement, x: number, y: number): void {
  const { width, height } = menu.getBoundingClientRect()
  menu.style.left = `${Math.max(0, Math.min(x, innerWidth - width))}px`
  menu.style.top = `${Math.max(0, y + height > innerHeight ? y - height : y)}px`
}

/** What keys do in an open menu: arrows move the mark, Enter chooses. Answers false for Escape, which closes the menu. */
export function moveInMenu(menu: HTMLElement, key: string): boolean {
  const rows = [...menu.querySelectorAll<HTMLElement>(':scope > .entry:not([aria-disabled])')]
  const marked = rows.findIndex((row) => row.classList.contains('marked'))
  const next = { ArrowDown: marked + 1, ArrowUp: marked < 0 ? -1 : marked - 1, Home: 0, End: -1 }[key]
  if (next !== undefined) {
    rows[marked]?.classList.remove('marked')
    rows.at(next % rows.length)?.classList.add('marked')
  }
  if (key === 'Enter' || key === ' ') rows[marked]?.click()
  return key !== 'Escape'
}
