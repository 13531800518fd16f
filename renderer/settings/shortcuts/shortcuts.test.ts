/*
 * Checks how key presses become text and which texts are refused as shortcuts.
 */
import { expect, test } from 'vitest'
import type { ShortcutMap } from '../../../shared/channels/shortcuts'
import { combinationOf } from './pressedKeys'
import { faultOf } from './SimpleShortcutDetector'

const shortcuts: ShortcutMap = {
  show: { shortcut: 'Alt+V', name: '快捷启动栏' },
  screenshot: { shortcut: 'Alt+X', name: '截图提问' },
}
/**
 * A press with nothing held; each case overrides only the properties it needs.
 */
const none = { key: '', code: '', ctrlKey: false, altKey: false, metaKey: false, shiftKey: false }

// On a Mac, Option with V yields '√' as the key, so the name has to come from the physical code,
// KeyV.
test.each([
  [{ key: 'v', code: 'KeyV', ctrlKey: true, shiftKey: true }, false, 'Ctrl+Shift+V'],
  [{ key: '√', code: 'KeyV', altKey: true }, true, 'Option+V'],
  [{ key: 'k', code: 'KeyK', ctrlKey: true, metaKey: true }, true, 'Cmd+Control+K'],
  [{ key: '1', code: 'Digit1', altKey: true }, false, 'Alt+1'],
  [{ key: 'ArrowUp', code: 'ArrowUp', metaKey: true }, false, 'Win+Up'],
  [{ key: '\\', code: 'Backslash', ctrlKey: true }, false, 'Ctrl+\\'],
  [{ key: 'Shift', code: 'ShiftLeft', ctrlKey: true, shiftKey: true }, false, 'Ctrl+Shift'],
  [{ key: 'v', code: 'KeyV' }, false, ''],
])('%j on a Mac: %s gives "%s"', (press, isMac, text) => expect(combinationOf({ ...none, ...press }, isMac)).toBe(text))

// Alt+V passes because it is the launcher's own shortcut, while Alt+X belongs to the screenshot.
// Shift+A would type a letter; Shift+F6 types nothing.
test.each([
  ['Ctrl+Shift+V', undefined],
  ['Alt+V', undefined],
  ['', '快捷键不能为空'],
  ['Ctrl+Shift', '快捷键冲突，请重新设置'],
  ['Shift+A', '快捷键冲突，请重新设置'],
  ['Shift+Enter', '快捷键冲突，请重新设置'],
  ['Shift+F6', undefined],
  ['Cmd+Space', '快捷键冲突，请重新设置'],
  ['Ctrl+R', '快捷键冲突，请重新设置'],
  ['Alt+X', '快捷键冲突，请重新设置'],
])('"%s" for the launcher: %s', (text, fault) => expect(faultOf(text, 'show', shortcuts)).toBe(fault))
