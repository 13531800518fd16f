/**
 * Facts about a real window on which nothing here depends. They are kept, so that the host can read back what it set:
 * `setMovable(false)`, `isMovable()` and `movable`.
 */
const FLAGS: Record<string, boolean> = {
  Resizable: true,
  Movable: true,
  Minimizable: true,
  Maximizable: true,
  Closable: true,
  Focusable: true,
  FullScreenable: true,
  Enabled: true,
  MenuBarVisible: false,
  AutoHideMenuBar: false,
  VisibleOnAllWorkspaces: false,
}

/** Calls that only a real desktop would show. */
const WITHOUT_EFFECT = [
  'setSkipTaskbar',
  'setMenu',
  'removeMenu',
  'setMenuBarVisibility',
  'setAppDetails',
  'setIcon',
  'setOverlayIcon',
  'setProgressBar',
  'setHasShadow',
  'invalidateShadow',
  'setContentProtection',
  'setWindowButtonVisibility',
  'setWindowButtonPosition',
  'setThumbarButtons',
  'setVibrancy',
  'setBackgroundMaterial',
  'flashFrame',
  'hookWindowMessage',
  'unhookWindowMessage',
  'unhookAllWindowMessages',
]

/**
 * Gives the prototype a setter, a getter method and a property for each flag, all three on the
 * same value, and empty methods for the calls without effect. Call it once for a prototype: the
 * new properties can't be redefined, so a second call would throw.
 */
export function defineWindowFlags(prototype: object): void {
  for (const [name, initial] of Object.entries(FLAGS)) {
    // One map for each flag, with the windows as weak keys: the prototype is shared, the values
    // are not.
    const values = new WeakMap<object, boolean>()
    const key = name[0]!.toLowerCase() + name.slice(1)
    // A value set later wins over the window's options, and these over the default. The option is
    // also looked up in lower case: FullScreenable is found as fullScreenable or fullscreenable.
    const read = (window: { options: Record<string, unknown> }): boolean =>
      values.get(window) ??
      ((window.options[key] ?? window.options[key.toLowerCase()]) as boolean | undefined) ??
      initial
    Object.defineProperties(prototype, {
      [`set${name}`]: {
        value(this: object, value: boolean) {
          values.set(this, value)
        },
      },
      [`is${name}`]: {
        value(this: { options: Record<string, unknown> }) {
          return read(this)
        },
      },
      [key]: {
        get(this: { options: Record<string, unknown> }) {
          return read(this)
        },
        set(this: object, value: boolean) {
          values.set(this, value)
        },
      },
    })
  }
  // These take any arguments and return undefined.
  for (const name of WITHOUT_EFFECT) Object.defineProperty(prototype, name, { value: () => {} })
}
