/*
 * Decides whether dark colours apply, from the host's chosen source and the system's own
 * appearance. Both setters go through `change`, which compares the outcome before and after and
 * emits "updated" only if it differs.
 */
import type { NativeTheme } from 'electron'
import { ShellObject } from '../shellObject'

type Source = NativeTheme['themeSource']

class Theme extends ShellObject {
  private source: Source = 'system'
  private systemIsDark = false

  get themeSource(): Source {
    return this.source
  }

  set themeSource(source: Source) {
    this.change(() => {
      this.source = source
    })
  }

  get shouldUseDarkColors(): boolean {
    // The system's appearance is remembered under any source but counts only under "system".
    return this.source === 'system' ? this.systemIsDark : this.source === 'dark'
  }

  readonly shouldUseHighContrastColors = false
  readonly shouldUseInvertedColorScheme = false
  readonly inForcedColorsMode = false
  readonly prefersReducedTransparency = false

  /** The system's own appearance, as its settings or the viewer's browser say. */
  setSystemDark(dark: boolean): void {
    this.change(() => {
      this.systemIsDark = dark
    })
  }

  private change(apply: () => void): void {
    const before = this.shouldUseDarkColors
    apply()
    // Going from "system" to "dark" on a dark system changes nothing visible, so no event is sent.
    if (before !== this.shouldUseDarkColors) this.emit('updated')
  }
}

export const nativeTheme = new Theme()
