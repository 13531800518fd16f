import { useState } from 'react'
import type { DesktopPreferences } from '../../../shared/channels/preferences'
import { popups } from '../../shell/popups'
import { setDesktopPreference, useDesktopPreferences } from '../../shell/preferences'
import { inTurn } from '../inTurn'

/** The preferences in force. The host saves one change at a time, and says why it refuses one. */
export function usePreferences() {
  const preferences = useDesktopPreferences()
  const [next] = useState(inTurn)

  const save = async <K extends keyof DesktopPreferences>(key: K, value: DesktopPreferences[K]): Promise<void> => {
    try {
      await next(() => setDesktopPreference(key, value))
    } catch (error) {
      void popups.message.error((error instanceof Error && error.message) || '设置未保存，请重试')
    }
  }
  return { preferences, save }
}
