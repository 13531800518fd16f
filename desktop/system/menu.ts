/*
 * Builds menus from the host's templates and plays what a person does with them: opening, choosing
 * an entry and closing. A template becomes a tree, since an item builds its submenu through `Menu`
 * and a menu wraps its entries in `MenuItem`. Choosing an entry runs its own handler or else looks
 * its role up in the shared `roles` table, which has to be filled before that. `Menu.open` holds
 * the one popup that is open, and opening another closes it first.
 */
import type { MenuItemConstructorOptions, Point, PopupOptions, Rectangle } from 'electron'
import { app } from '../app/app'
import { record } from '../record'
import { ShellObject } from '../shellObject'
import { screen } from './screen'

type Click = (item: MenuItem, window: unknown, event: object) => void
type Options = Omit<MenuItemConstructorOptions, 'submenu' | 'click'> & {
  submenu?: Menu | (Options | MenuItem)[]
  click?: Click
}

type Popup = Partial<Omit<PopupOptions, 'window'>> & { window?: { getBounds(): Rectangle } }

/** What an entry with a role does when it is chosen; filled in where windows and pages are known. */
export const roles: Record<string, () => void> = {}

export class MenuItem extends ShellObject {
  readonly id: string | undefined
  readonly role: string | undefined
  readonly accelerator: string | undefined
  readonly icon: unknown
  readonly toolTip: string | undefined
  readonly submenu: Menu | undefined
  readonly type: NonNullable<Options['type']>
  label: string
  sublabel: string
  enabled: boolean
  visible: boolean
  checked: boolean
  private readonly onClick: Click | undefined

  constructor(options: Options) {
    super()
    const { submenu, role, type } = options
    this.id = options.id
    this.role = role
    this.accelerator = options.accelerator
    this.icon = options.icon
    this.toolTip = options.toolTip
    // An array is built into a new menu, level by level; a finished `Menu` is kept as the same
    // object, so later changes to it show here too.
    this.submenu = Array.isArray(submenu) ? Menu.buildFromTemplate(submenu) : submenu
    // A stated type wins, even when there is a submenu.
    this.type = type ?? (submenu ? 'submenu' : 'normal')
    this.label = options.label ?? role ?? ''
    this.sublabel = options.sublabel ?? ''
    this.enabled = options.enabled ?? true
    this.visible = options.visible ?? true
    this.checked = options.checked ?? false
    this.onClick = options.click
  }

  /** As a person would do it. */
  click(event: object = {}, window?: unknown): void {
    if (!this.enabled) return
    // The mark changes before the handler runs, so the handler reads the new state from
    // `item.checked`.
    if (this.type === 'checkbox') this.checked = !this.checked
    if (this.type === 'radio') this.checked = true
    // A handler of its own replaces the role; the role runs only where no `click` was given.
    if (this.onClick) this.onClick(this, window, event)
    else if (this.role) this.runRole(this.role)
  }

  private runRole(role: string): void {
    // The table's keys are in lower case, so "selectAll" from a template finds "selectall".
    const run = roles[role.toLowerCase()]
    if (!run) throw new Error(`The stand-in has no menu role "${role}" yet`)
    run()
  }
}

export class Menu extends ShellObject {
  /** The menu that is open right now. */
  static open: { menu: Menu; position: Point; callback: (() => void) | undefined } | undefined
  private static application: Menu | null = null

  readonly items: MenuItem[] = []

  static buildFromTemplate(template: (Options | MenuItem)[]): Menu {
    const menu = new Menu()
    for (const entry of template) menu.append(entry instanceof MenuItem ? entry : new MenuItem(entry))
    return menu
  }

  static setApplicationMenu(menu: Menu | null): void {
    record('Menu.setApplicationMenu', menu)
    Menu.application = menu
  }

  static getApplicationMenu(): Menu | null {
    return Menu.application
  }

  append(item: MenuItem): void {
    this.items.push(item)
  }

  insert(position: number, item: MenuItem): void {
    this.items.splice(position, 0, item)
  }

  getMenuItemById(id: string): MenuItem | null {
    for (const item of this.items) {
      // The search goes depth first: a match inside this entry's submenu is found before the
      // entries after it.
      const found = item.id === id ? item : item.submenu?.getMenuItemById(id)
      if (found) return found
    }
    return null
  }

  /** Opens at the pointer unless a place in its window is given. */
  popup({ window, x, y, callback }: Popup = {}): void {
    // The earlier menu is closed before `Menu.open` is overwritten; otherwise its callback would
    // be lost.
    Menu.open?.menu.closePopup()
    record(
      'Menu.popup',
      this.items.map(({ label }) => label),
    )
    // `x` and `y` count from the corner of the given window, or else of the focused one. With a
    // window at (100, 50), x 10 and y 20 open the menu at (110, 70). Without any window they count
    // from the screen's origin, and if one of the two is left out the pointer's place is used.
    const corner = (window ?? app.windows.find((open) => open.isFocused()))?.getBounds() ?? { x: 0, y: 0 }
    const position = x === undefined || y === undefined ? screen.cursor : { x: corner.x + x, y: corner.y + y }
    Menu.open = { menu: this, position, callback }
    this.emit('menu-will-show')
  }

  closePopup(): void {
    // Closing a menu that is not the open one must not disturb the other, so nothing happens and
    // no event is sent.
    if (Menu.open?.menu !== this) return
    const { callback } = Menu.open
    // Cleared before the event and the callback: a listener that closes again finds nothing to do,
    // and a menu opened by one of them is not wiped out afterwards.
    Menu.open = undefined
    this.emit('menu-will-close')
    callback?.()
  }
}
