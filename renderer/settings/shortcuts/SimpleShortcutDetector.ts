import type { ShortcutAction, ShortcutMap } from '../../../shared/channels/shortcuts'
import { leavesTyping } from '../../../shared/leavesTyping'
import { isLinux } from '../../shell/platform'

const MODIFIERS = ['Ctrl', 'Control', 'Alt', 'Shift', 'Cmd', 'Option', 'Win']

/** Checks combinations such as "Ctrl+Shift+K" before the system is asked. */
export const SimpleShortcutDetector = {
  /** Those that systems and programs use everywhere. */
  SYSTEM_SHORTCUTS: [
    ...Array.from('ACVXZYSNOPFTWR', (key) => `Ctrl+${key}`),
    ...Array.from('LDRE', (key) => `Win+${key}`),
    ...Array.from('ACVXZSNOPFTWQ', (key) => `Cmd+${key}`),
    'Alt+Tab',
    'Alt+F4',
    'Cmd+Tab',
    'Cmd+Space',
    'F1',
    'F5',
    'F11',
    'F12',
  ],

  normalizeShortcut: (text: string): string =>
    text
      .split('+')
      .map((part) => part.trim())
      .join('+'),

  /** At least one modifier, and a key; nothing with which people type. */
  isValidShortcut(text: string): boolean {
    const parts = text.split('+').filter((part) => part.trim())
    const isComplete = parts.some((part) => MODIFIERS.includes(part)) && parts.some((part) => !MODIFIERS.includes(part))
    return isComplete && leavesTyping(text)
  },

  detectConflict(text: string, action: ShortcutAction, shortcuts: ShortcutMap): { hasConflict: boolean } {
    const others = Object.entries(shortcuts).filter(([known]) => known !== action)
    const endsApplication = text === 'Ctrl+Q' && isLinux()
    return {
      hasConflict:
        endsApplication ||
        SimpleShortcutDetector.SYSTEM_SHORTCUTS.includes(text) ||
        others.some(([, entry]) => entry.shortcut === text),
    }
  },
}

/** Why a recorded combination can't be used; undefined when it can. */
export function faultOf(text: string, action: ShortcutAction, shortcuts: ShortcutMap): string | undefined {
  if (!text.trim()) return '快捷键不能为空'
  const isFree =
    SimpleShortcutDetector.isValidShortcut(text) &&
    !SimpleShortcutDetector.detectConflict(text, action, shortcuts).hasConflict
  return isFree ? undefined : '快捷键冲突，请重新设置'
}
