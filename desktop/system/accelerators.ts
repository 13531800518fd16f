/** A key as a keyboard names it by its place, so that Alt+V is found although it writes "√" on a Mac. */
export interface PressedKey {
  code: string
  /** Alt 1, control 2, command 4, shift 8. */
  modifiers: number
}

/** The viewer turns the command key of a Mac into the control key. */
const MODIFIERS: Record<string, number> = {
  alt: 1,
  option: 1,
  altgr: 1,
  control: 2,
  ctrl: 2,
  commandorcontrol: 2,
  cmdorctrl: 2,
  command: 2,
  cmd: 2,
  super: 4,
  meta: 4,
  shift: 8,
}

/** Keys whose names differ from those of their places. */
const CODES: Record<string, string> = {
  plus: 'Equal',
  return: 'Enter',
  esc: 'Escape',
  up: 'ArrowUp',
  down: 'ArrowDown',
  left: 'ArrowLeft',
  right: 'ArrowRight',
  '-': 'Minus',
  '=': 'Equal',
  '[': 'BracketLeft',
  ']': 'BracketRight',
  ';': 'Semicolon',
  "'": 'Quote',
  ',': 'Comma',
  '.': 'Period',
  '/': 'Slash',
  '\\': 'Backslash',
  '`': 'Backquote',
}

export function fitsAccelerator(accelerator: string, { code, modifiers }: PressedKey): boolean {
  const parts = accelerator.toLowerCase().split('+')
  const key = parts.pop() ?? ''
  const wanted = parts.reduce((sum, part) => sum | (MODIFIERS[part] ?? 0), 0)
  const names = [CODES[key] ?? key, `Key${key}`, `Digit${key}`, key.replace(/^num(?=\d)/, 'Numpad')]
  return wanted === modifiers && names.some((name) => name.toLowerCase() === code.toLowerCase())
}
