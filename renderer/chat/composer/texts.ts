/*
 * Holds the composer's messages in Chinese and English and picks one table when the module loads,
 * by the persisted locale. A locale changed later has no effect on it until the module is
 * evaluated again.
 */
import { persistedLocale } from '../../shell/texts/locale'

const zh = {
  enterContent: '请输入询问内容',
  hidreamEnterContent: '请上传图片并输入描述',
  selectContent: '选择框为必选内容，请选择',
  chooseAndChat: '请先选择智能体，再开始对话',
  inputLimitTip: '输入内容已超上限！',
  inspectText: '输入内容存在敏感词',
  matchingWriting: '智能匹配写作配置中',
  newLine: '，Shift+Enter换行',
  templateListError: '获取模版列表失败',
}

/**
 * Typed after `zh`, so a key added there has to be added here before it compiles.
 */
const en: typeof zh = {
  enterContent: 'Enter what you want to ask here.',
  hidreamEnterContent: 'Upload a picture and describe what you want',
  selectContent: 'The selection box is a required field; please make a choice.',
  chooseAndChat: 'Choose an agent before you start a chat',
  inputLimitTip: 'The input has exceeded the limit!',
  inspectText: 'The input contains sensitive words',
  matchingWriting: 'The writing settings are being matched',
  newLine: ',Press "Shift+Enter" to the next line.',
  templateListError: 'The templates could not be loaded',
}

export const composerTexts = { zh, en }[persistedLocale]
