import { useEffect, useState } from 'react'
import { ask, tell } from '../../shell/host'
import { popups } from '../../shell/popups'
import { useStoredSetting } from '../useStoredSetting'

/** What held last: shown until the system has been asked. */
const AUTO_START = 'isAutoLogin'

/** Whether the application starts with the system. The system knows; the stored value tells when another page changes it. */
export function useAutoStart() {
  const stored = useStoredSetting('auto-start').value
  const [known, setKnown] = useState<boolean>()

  useEffect(() => {
    ask('auto-start:get').then(setKnown, () => {
      void popups.message.error('无法读取开机启动设置，请重新打开设置页')
    })
  }, [stored])

  const change = async (wanted: boolean): Promise<void> => {
    try {
      const isOn = await ask('auto-start:set', wanted)
      setKnown(isOn)
      localStorage.setItem(AUTO_START, String(isOn))
    } catch {
      void popups.message.error('开机启动设置未保存，请重试')
    }
  }
  return {
    isOn: known ?? (localStorage.getItem(AUTO_START) ?? 'true') === 'true',
    isKnown: known !== undefined,
    change,
  }
}

export function useFloatingBall() {
  const { value, isKnown, save } = useStoredSetting('floatingBall')
  useEffect(() => {
    if (isKnown && value === undefined) void save('true').catch(() => {}) // shown as on all the same
  }, [isKnown, value, save])

  const change = async (on: boolean): Promise<void> => {
    try {
      await save(String(on))
      tell('floating-ball:switch', on)
    } catch {
      void popups.message.error('设置未保存，请重试')
    }
  }
  return { isOn: value === undefined || value === 'true', change }
}
