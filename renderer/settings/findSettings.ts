/*
 * Searches the titles and keywords of the settings sections, together with single settings that
 * live inside the general section and lead there.
 */
import type { SettingsSectionEntry } from './sections'

export interface SettingsSearchEntry {
  section: SettingsSectionEntry['id']
  title: string
  keywords?: string
}

/** Settings of their own within the general section. */
const general: Omit<SettingsSearchEntry, 'section'>[] = [
  { title: '链接打开方式', keywords: '智能打开 浏览器 客户端' },
  { title: '字体大小' },
  { title: '允许锁屏运行' },
  { title: '运行时防止系统休眠' },
  { title: '开机自动启动' },
  { title: '网络代理', keywords: '系统 直连' },
  { title: '桌面悬浮球' },
  { title: '意见反馈' },
]

/** @param listed the sections that the user may open */
export function findSettings(text: string, listed: readonly SettingsSectionEntry[]): SettingsSearchEntry[] {
  // Blank text becomes an empty string, which every entry includes, so the whole list comes back.
  const wanted = text.trim().toLowerCase()
  const all: SettingsSearchEntry[] = [
    ...listed.map(({ id, title, keywords }) => ({ section: id, title, keywords })),
    ...general.map((one) => ({ ...one, section: 'general' as const })),
  ]
  // Filtering keeps the order: the listed sections first, then the general settings.
  return all.filter(({ title, keywords = '' }) => (title + keywords).toLowerCase().includes(wanted))
}
