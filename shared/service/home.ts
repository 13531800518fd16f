import { endpoint } from './endpoint'

interface HomeFunction {
  childId?: string
  childName: string
  childIconUrl?: string
  backgroundImageUrl?: string
  prompt?: string
  link?: string
}

export interface HomeEntry {
  iconUrl?: string
  /** "暂无" for none. */
  link?: string
  prompt?: string
  parentId?: string
  parentName?: string
  childList?: HomeFunction[]
}

export const home = {
  /** What stands on the welcome, by the key of its place. */
  configuration: endpoint<{ query: { key: string }; answer: { configs?: HomeEntry[] } }>('GET', 'zidezeze/home/config'),
}
