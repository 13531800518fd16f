import { persistedLocale } from '../../shell/texts/locale'

const zh = {
  hotTopics: '热门选题',
  oneClickGen: '一键生同款',
  imgGenerate: '生同款',
  choosePptTemplate: '选择PPT模板',
}

const en: typeof zh = {
  hotTopics: 'Hot topics',
  oneClickGen: 'Make one like this',
  imgGenerate: 'Make similar',
  choosePptTemplate: 'Choose a slide template',
}

export const welcomeTexts = { zh, en }[persistedLocale]
