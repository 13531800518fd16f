/*
 * Keeps a table from accelerator text to host callback and runs the callback when such keys are
 * pressed. A press by text looks the entry up directly; a press on a real keyboard first finds a
 * registered text that fits the key and then goes the same way. One suspension flag holds back
 * both new registrations and presses, while the entries already in the table stay for later.
 */
import { guarded } from '../shellObject'
import { fitsAccelerator, type PressedKey } from './accelerators'

const MODIFIER = /^(command|cmd|control|ctrl|commandorcontrol|cmdorctrl|alt|option|altgr|shift|super|meta)$/i
const KEY =
  /^([a-z0-9]|f([1-9]|1\d|2[0-4])|plus|space|tab|capslock|numlock|scrolllock|backspace|delete|insert|return|enter|up|down|left|right|home|end|pageup|pagedown|escape|esc|volumeup|volumedown|volumemute|medianexttrack|mediaprevioustrack|mediastop|mediaplaypause|printscreen|num(\d|dec|add|sub|mult|div)|[)!@#$%^&*(:;+=<,_\->.?/~`{\][|\\}"'])$/i

function isAccelerator(text: string): boolean {
  // "Ctrl+Shift+A" leaves "A" as the key and two modifiers to test. "Ctrl++" ends in an empty
  // part, which `KEY` refuses, so the plus key has to be written as "Plus".
  const parts = text.split('+')
  const key = parts.pop() ?? ''
  return KEY.test(key) && parts.every((part) => MODIFIER.test(part))
}

const registered = new Map<string, () => void>()
let isSuspended = false

function register(accelerator: string, callback: () => void): boolean {
  if (!isAccelerator(accelerator))
    throw new TypeError(`Error processing argument at index 0, conversion failure from ${accelerator}`)
  // The first callback for a text stays. Texts are compared as written, so "Ctrl+A" and
  // "Control+A" are two entries.
  if (isSuspended || registered.has(accelerator)) return false
  registered.set(accelerator, callback)
  return true
}

export const globalShortcut = guarded('globalShortcut', {
  register,
  registerAll(accelerators: string[], callback: () => void): void {
    for (const accelerator of accelerators) register(accelerator, callback)
  },
  isRegistered: (accelerator: string): boolean => registered.has(accelerator),
  unregister: (accelerator: string): void => void registered.delete(accelerator),
  unregisterAll: (): void => registered.clear(),
  isSuspended: (): boolean => isSuspended,
  setSuspended(suspended: boolean): void {
    isSuspended = suspended
  },
})

/** As if a person pressed the keys anywhere; answers whether the host listens to them. */
export function pressShortcut(accelerator: string): boolean {
  const callback = isSuspended ? undefined : registered.get(accelerator)
  callback?.()
  return callback !== undefined
}

/** The same for keys of a real keyboard. */
export function pressGlobalKey(key: PressedKey): boolean {
  // A Map keeps the order of insertion, so if several texts fit the key, the one registered first
  // is taken.
  const accelerator = [...registered.keys()].find((text) => fitsAccelerator(text, key))
  return accelerator !== undefined && pressShortcut(accelerator)
}

export const registeredShortcuts = (): string[] => [...registered.keys()]
