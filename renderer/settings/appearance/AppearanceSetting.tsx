/*
 * Lets the user pick a light, dark or system-following appearance and says which theme is in
 * force. A pressed card goes through choose, which hands the value to setAppearance. The selected
 * card and the status line are drawn from useAppearance rather than from the press, so nothing
 * here has to be rolled back when saving fails.
 */
import { useState } from 'react'
import type { AppearancePreference } from '../../../shared/channels/appearance'
import { popups } from '../../shell/popups'
import { trackDesktopEvent } from '../../shell/statistics'
import { setAppearance, useAppearance } from '../../shell/theme/appearance'
import { Card } from '../../shell/ui/page/Card'
import { Section } from '../../shell/ui/page/Section'
import css from './AppearanceSetting.module.css'
import { WindowSketch } from './WindowSketch'

const options: { value: AppearancePreference; label: string }[] = [
  { value: 'light', label: '浅色' },
  { value: 'dark', label: '深色' },
  { value: 'system', label: '跟随系统' },
]

export function AppearanceSetting() {
  const { preference, resolved } = useAppearance()
  const [isSaving, setSaving] = useState(false)

  const choose = async (value: AppearancePreference): Promise<void> => {
    // Presses made while a change is being saved are dropped, not queued, so two saves from here
    // don't overlap.
    if (isSaving) return
    setSaving(true)
    let result = 'success'
    try {
      await setAppearance(value)
    } catch {
      result = 'failed'
      void popups.message.error('外观设置未保存，请重试')
    } finally {
      setSaving(false)
    }
    // Reached after success and failure alike, because the catch above swallows the error and only
    // changes result.
    void trackDesktopEvent('desktop_action', { action: 'theme_change', result })
  }
  // With preference 'system' and resolved 'dark', the status line names the dark theme and adds
  // that it follows the system.
  const followed = preference === 'system' ? '，随系统外观自动切换' : ''
  return (
    <Section title="主题">
      <p className={css.note}>选择Ondrel的外观，立即应用到所有客户端窗口。</p>
      <div role="group" aria-label="主题" className={css.themes}>
        {options.map(({ value, label }) => (
          <Card key={value} selected={value === preference} onPress={() => void choose(value)}>
            <span className={css.swatch} aria-hidden="true">
              {value !== 'dark' && <WindowSketch theme="light" />}
              {value !== 'light' && <WindowSketch theme="dark" />}
            </span>
            {label}
          </Card>
        ))}
      </div>
      <p className={css.note} role="status">
        {`当前使用${resolved === 'dark' ? '深色' : '浅色'}主题${followed}。`}
      </p>
    </Section>
  )
}
