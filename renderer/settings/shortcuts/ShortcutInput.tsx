/*
 * Turns key presses in a read-only field into a shortcut text. Key down keeps the current
 * combination in `pressed`; the first release checks it with faultOf and either warns or hands it
 * to onSave. While the field has the focus the host is told that recording is going on. `pressed`
 * is undefined when nothing is being recorded, and the field then shows the stored shortcut.
 */
import { Input } from 'antd'
import { useEffect, useRef, useState, type KeyboardEvent } from 'react'
import type { ShortcutAction, ShortcutMap } from '../../../shared/channels/shortcuts'
import { tell } from '../../shell/host'
import { isMac } from '../../shell/platform'
import { popups } from '../../shell/popups'
import { combinationOf, isModifier, modifiersOf } from './pressedKeys'
import { faultOf } from './SimpleShortcutDetector'

/** Modifiers that are followed by no key are forgotten after this time. */
const WAIT_MS = 1_500

interface ShortcutInputProps {
  action: ShortcutAction
  userShortcuts: ShortcutMap
  onSave: (shortcut: string) => void
}

/** Records a combination of keys as it is pressed, and shows the one in force otherwise. */
export function ShortcutInput({ action, userShortcuts, onSave }: ShortcutInputProps) {
  /** What is being pressed. */
  const [pressed, setPressed] = useState<string>()
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const { shortcut, name } = userShortcuts[action]
  const [isRecording, setRecording] = useState(false)
  useEffect(() => () => clearTimeout(timer.current), [])
  // The cleanup tells the host that recording has ended, both on blur and when the field is
  // unmounted while focused.
  useEffect(() => {
    if (!isRecording) return
    tell('shortcuts:recording', true)
    return () => tell('shortcuts:recording', false)
  }, [isRecording])

  const finish = (): void => {
    clearTimeout(timer.current)
    setPressed(undefined)
  }
  const handleKeyDown = (event: KeyboardEvent): void => {
    // Shift is left out so that Shift+Tab still moves backwards.
    const modifiers = modifiersOf(event, isMac()).filter((one) => one !== 'Shift')
    if (event.key === 'Tab' && modifiers.length === 0) return
    if (event.key === 'Escape' && modifiers.length === 0) {
      if (pressed !== undefined) event.preventDefault() // the window stays open
      return finish()
    }
    event.preventDefault()
    clearTimeout(timer.current)
    setPressed(combinationOf(event, isMac()))
    if (isModifier(event)) timer.current = setTimeout(finish, WAIT_MS)
  }
  const handleKeyUp = (): void => {
    // A lone modifier such as "Ctrl" waits for more keys or the timeout. An empty text, from a key
    // without modifiers, goes on and gets the warning.
    const isIncomplete = pressed !== '' && !pressed?.includes('+')
    if (pressed === undefined || isIncomplete) return
    finish()
    const fault = faultOf(pressed, action, userShortcuts)
    if (fault) void popups.message.warning(fault)
    else onSave(pressed)
  }
  const handleBlur = (): void => {
    // another program may have taken the focus, and with it the release of the keys
    if (pressed && !faultOf(pressed, action, userShortcuts)) onSave(pressed)
    // Clears the recording, so a release that arrives late can't save it a second time.
    finish()
    setRecording(false)
  }
  return (
    <Input
      readOnly
      aria-label={name}
      data-action={action}
      placeholder="点击设置快捷键"
      value={pressed ?? shortcut}
      suffix={<small>{isRecording && pressed === undefined && '请按新的组合键'}</small>}
      onFocus={() => setRecording(true)}
      onKeyDown={handleKeyDown}
      onKeyUp={handleKeyUp}
      onBlur={handleBlur}
    />
  )
}
