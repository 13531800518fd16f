/** Alt, control and command; shift alone only writes other characters. */
const MODIFIERS = 1 | 2 | 4

/** Keys about which a page asks the host first, standing still; all others are only told. */
export const mayBeShortcut = ({ key, modifiers }: { key: string; modifiers: number }): boolean =>
  (modifiers & MODIFIERS) !== 0 || /^(F\d+|Escape)$/.test(key)
