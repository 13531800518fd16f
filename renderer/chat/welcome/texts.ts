/*
 * Picks the texts for the persisted locale once, when the module loads.
 */
import { persistedLocale } from '../../shell/texts/locale'

const zh = {
  hotTopics: '热门选题',
  oneClickGen: '一键生同款',
  imgGenerate: '生同款',
}

/**
 * The type makes a key that is missing here a compile error.
 */
const en: typeof zh = {
  hotTopics: 'Hot topics',
  oneClickGen: 'Make one like this',
  imgGenerate: 'Make similar',
}

export const welcomeTexts = { zh, en }[persistedLocale]
