/*
 * Holds the reading texts in Chinese and English and exports the set for the stored locale.
 */
import { persistedLocale } from '../../shell/texts/locale'

const zh = {
  helpReadPlaceholder: '上传 PDF，或粘贴 URL进行提问',
  title: 'AI阅读',
  advice: '选择一个或几个 PDF，它们会在一个新标签页里一起打开。',
  question: '想从文档里知道什么？（可以不填）',
  read: '开始阅读',
  history: '阅读记录',
  search: '搜索阅读记录',
  nothing: '还没有阅读记录',
  nothingFound: '没有找到相关的阅读记录',
  failed: '没能加载阅读记录',
  retry: '重试',
  remove: '删除阅读记录',
  removeFailed: '删除失败，请重试',
  openFailed: '没能打开阅读，请重试',
}

/**
 * The type makes the compiler demand the same keys as in zh, so a new text has to be added to
 * both.
 */
const en: typeof zh = {
  helpReadPlaceholder: 'Upload a PDF or paste a URL to ask about it',
  title: 'AI reading',
  advice: 'Choose one or more PDFs. They open together in a new tab.',
  question: 'What do you want to know? (optional)',
  read: 'Start reading',
  history: 'Earlier readings',
  search: 'Search earlier readings',
  nothing: 'Nothing read yet',
  nothingFound: 'No reading matches',
  failed: 'The earlier readings could not be loaded',
  retry: 'Try again',
  remove: 'Delete reading',
  removeFailed: 'It could not be deleted. Please try again.',
  openFailed: 'The reader could not be opened. Please try again.',
}

/**
 * Chosen once, when the module is loaded; components read plain strings and aren't rendered again
 * by a change of language.
 */
export const readingTexts = { zh, en }[persistedLocale]
