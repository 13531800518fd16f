/** The sections of the settings: a new one is a component and an entry in this table. */
import type { ComponentType } from 'react'
import type { SettingsSection } from '../../shared/channels/featureWindows'
import { fetched } from '../shell/fetched'
import type { IconName } from '../shell/ui/marks/Icon'
import { getQueryString } from '../shell/utilities'
import { General } from './general/General'

/**
 * What a section's component receives; through `openSection` it can lead the user to another
 * section by id.
 */
export interface SectionProps {
  openSection: (id: SettingsSection) => void
}

/**
 * One row of the table. `load` and `Content` come from the same `fetched` call, so they belong to
 * the same component.
 */
export interface SettingsSectionEntry {
  id: SettingsSection
  title: string
  group: '设置' | '功能' | '数据与安全'
  icon: IconName
  /** Further words by which the search finds it. */
  keywords?: string
  load: () => Promise<unknown>
  Content: ComponentType<SectionProps>
}

/**
 * Takes a function instead of a promise, so that an import does not start merely because the table
 * is being built; `fetched` decides when to run it.
 */
function entry(
  id: SettingsSection,
  title: string,
  group: SettingsSectionEntry['group'],
  icon: IconName,
  fetch: () => Promise<ComponentType<SectionProps>>,
  keywords?: string,
): SettingsSectionEntry {
  const { Fetched, load } = fetched(fetch)
  return { id, title, group, icon, keywords, load, Content: Fetched }
}

/**
 * Ids must stay unique, since `findSection` returns the first match. Entries of one group stand
 * next to each other.
 */
export const sections: readonly SettingsSectionEntry[] = [
  // comes with the frame: most visits begin here
  entry('general', '通用', '设置', 'settings', async () => General),
  entry('profile', '个人资料', '设置', 'user', async () => (await import('./profile/Profile')).Profile),
  entry(
    'appearance',
    '外观',
    '设置',
    'appearance',
    async () => (await import('./appearance/AppearanceSetting')).AppearanceSetting,
  ),
  entry(
    'shortcut',
    '快捷键设置',
    '设置',
    'keys',
    async () => (await import('./shortcuts/ShortcutSetting')).ShortcutSetting,
  ),
  entry(
    'individuation',
    '记忆管理',
    '功能',
    'memory',
    async () => (await import('./memories/Individuation')).Individuation,
    '记忆 个性化 历史 偏好 快捷指令',
  ),
  entry(
    'myvoice',
    '选择声音',
    '功能',
    'voice',
    async () => (await import('../speech/picker/SpeakerModal')).SpeakerModal,
  ),
  entry('selection', '划词工具', '功能', 'text', async () => (await import('./selection/SelectSetting')).SelectSetting),
  entry(
    'data',
    '数据管理',
    '数据与安全',
    'download',
    async () => (await import('../downloads')).DownloadHistory,
    '下载 文件 记录',
  ),
  entry(
    'privacy',
    '隐私与账户',
    '数据与安全',
    'shield',
    async () => (await import('./privacy/Privacy')).Privacy,
    '安全 账户 退出 注销 统计 隐私',
  ),
  entry('about', '关于', '数据与安全', 'about', async () => (await import('./about/About')).About),
]

/**
 * Gives undefined for an id that is not in the table. That includes the former id 'download',
 * which has to pass through `currentNameOf` first.
 */
export const findSection = (id: string): SettingsSectionEntry | undefined => sections.find((one) => one.id === id)

/**
 * An unknown id resolves to undefined and does not reject.
 */
export const loadSection = async (id: string): Promise<unknown> => findSection(id)?.load()

/** Older versions kept downloads here. */
export const currentNameOf = (id: string): string => (id === 'download' ? 'general' : id)

/**
 * With `||` an empty parameter counts like a missing one, and both give 'general'.
 * '?section=download' gives 'general' too, while an unknown id is returned unchanged, so
 * `findSection` may still find nothing for it.
 */
export const firstSection = (): string => currentNameOf(getQueryString('section') || 'general')
