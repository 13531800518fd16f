/*
 * Holds the market's texts in Chinese and English and picks one set by the saved locale. The
 * choice is made once, when the module loads, so components read plain strings. Section titles
 * come from the service and are translated by lookup instead; an unknown title stays as it came.
 */
import { persistedLocale } from '../shell/texts/locale'

const zh = {
  botExplore: '探索',
  botSearch: '搜索',
  botWorkspace: '工作台',
  botTypeFeatured: '精选',
  all: '全部',
  botCreateCenter: '创建智能体',
  myAgents: '我的智能体',
  myCreatingBot: '我的创建',
  haveNoBotTip: '您还没有智能体',
  botcenterLoading: '正在努力加载中，请稍候...',
  notAudit: '未上架',
  auditing: '审核中',
  audited: '已上架',
  added: '添加成功',
}

/**
 * Typed after the Chinese set, so a key that is missing here fails the type check.
 */
const en: typeof zh = {
  botExplore: 'Explore',
  botSearch: 'Search',
  botWorkspace: 'Workspace',
  botTypeFeatured: 'Featured',
  all: 'All',
  botCreateCenter: 'Create Agent',
  myAgents: 'My Agents',
  myCreatingBot: 'Created',
  haveNoBotTip: 'You don’t have assistant yet',
  botcenterLoading: 'loading...',
  notAudit: 'Unpublished',
  auditing: 'Reviewing',
  audited: 'Published',
  added: 'Added successfully',
}

export const agentTexts = { zh, en }[persistedLocale]

/** The service has its titles in Chinese only. */
const TITLES = new Map([
  ['为你推荐', 'Recommended for You'],
  ['AI写作', 'AI Writing'],
  ['摸鱼游戏', 'Time-killer Games'],
  ['技术达人', 'Tech Experts'],
  ['AI头像', 'AI Avatars'],
  ['人气榜', 'Hot Trend'],
])

/** Of a section or a category. */
export const titleOf = (title: string): string => (persistedLocale === 'en' && TITLES.get(title)) || title
