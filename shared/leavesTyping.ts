/** "Shift+A" as a shortcut of the whole system would take the capital A from every program. */
export function leavesTyping(shortcut: string): boolean {
  const parts = shortcut.split('+')
  const key = parts.pop() ?? ''
  return parts.some((modifier) => modifier !== 'Shift') || /^F\d+$/.test(key)
}
