/** The physical keys' names that differ from what is printed on them. */
const NAMES: Readonly<Record<string, string>> = {
  BracketLeft: '[',
  BracketRight: ']',
  Semicolon: ';',
  Quote: "'",
  Comma: ',',
  Period: '.',
  Backslash: '\\',
  Slash: '/',
  Equal: '=',
  Minus: '-',
  Backquote: '`',
}

type Press = Pick<KeyboardEvent, 'key' | 'code' | 'ctrlKey' | 'altKey' | 'metaKey' | 'shiftKey'>

export const isModifier = ({ key }: Pick<Press, 'key'>): boolean => ['Control', 'Alt', 'Shift', 'Meta'].includes(key)

/** The held modifiers, in the order in which they are written. */
export function modifiersOf({ ctrlKey, altKey, metaKey, shiftKey }: Press, isMac: boolean): string[] {
  const held: [boolean, string][] = isMac
    ? [
        [metaKey, 'Cmd'],
        [ctrlKey, 'Control'],
        [altKey, 'Option'],
      ]
    : [
        [ctrlKey, 'Ctrl'],
        [altKey, 'Alt'],
        [metaKey, 'Win'],
      ]
  return [...held, [shiftKey, 'Shift'] as const].filter(([isHeld]) => isHeld).map(([, name]) => name)
}

/** The combination as text, such as "Ctrl+Shift+K". Empty for a key without modifiers. */
export function combinationOf(press: Press, isMac: boolean): string {
  const modifiers = modifiersOf(press, isMac)
  if (modifiers.length === 0 || isModifier(press)) return modifiers.join('+')
  const key = NAMES[press.code] ?? press.code.replace(/^(Key|Arrow|Digit|Numpad)/, '')
  return [...modifiers, key].join('+')
}
