import { existsSync, mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

/** The shell knows no login items on Linux; its desktops start what lies in `autostart` of the user's settings. */
export function autoStartFile(settings: string, program: string) {
  const file = join(settings, 'autostart/BranticOndrel.desktop')
  return {
    isEnabled: (): boolean => existsSync(file),
    setEnabled(enabled: boolean): void {
      if (!enabled) return rmSync(file, { force: true })
      mkdirSync(dirname(file), { recursive: true })
      writeFileSync(file, `[Desktop Entry]\nType=Application\nName=BranticOndrel\nExec=${quote(program)}\n`)
    },
  }
}

/** As a command's word first, and then as a value of such a file. */
const quote = (path: string): string =>
  `"${path
    .replaceAll(/["`$\\]/g, '\\$&')
    .replaceAll('\\', '\\\\')
    .replaceAll('%', '%%')}"`
