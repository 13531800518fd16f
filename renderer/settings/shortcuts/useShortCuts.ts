/*
 * Keeps a copy of the host's shortcut map for the settings. It is loaded once and then replaced by
 * whatever the host pushes. A save goes out as a message without a reply; its outcome arrives as
 * the push 'shortcuts:updated'.
 */
import { useCallback, useEffect, useState } from 'react'
import type { ShortcutAction, ShortcutMap } from '../../../shared/channels/shortcuts'
import { ask, onPush, tell } from '../../shell/host'
import { popups } from '../../shell/popups'

/** The system-wide shortcuts, which the host keeps and registers. */
export function useShortCuts(onSaved: () => void) {
  const [shortcuts, setShortcuts] = useState<ShortcutMap>()
  const [isFailed, setFailed] = useState(false)

  const load = useCallback((): void => {
    ask('shortcuts:get').then(setShortcuts, () => setFailed(true))
  }, [])
  useEffect(load, [load])
  useEffect(() => {
    const ends = [
      onPush('shortcuts:changed', setShortcuts),
      onPush('shortcuts:updated', (result) => {
        // Taken over on failure too, which undoes the new text that save has already shown.
        setShortcuts(result.shortcuts)
        if (result.success) {
          onSaved()
          void popups.message.success('快捷键设置成功', 1.5)
        } else {
          void popups.message.warning('快捷键设置失败，请重新设置', 2)
        }
      }),
    ]
    return () => {
      for (const end of ends) end()
    }
  }, [onSaved])

  const save = (action: ShortcutAction, newShortcut: string): void => {
    // An unchanged combination is dropped, so pressing the current shortcut again causes neither a
    // request nor a message.
    if (!shortcuts || newShortcut === shortcuts[action].shortcut) return
    // shown until the host answers with what holds
    setShortcuts({ ...shortcuts, [action]: { ...shortcuts[action], shortcut: newShortcut } })
    tell('shortcuts:update', { action, newShortcut })
  }
  const retry = (): void => {
    setFailed(false)
    load()
  }
  return { shortcuts, isFailed, retry, save }
}
