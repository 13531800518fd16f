/*
 * Offers the list's messages in the persisted language, chosen once when the module loads; `typeof
 * zh` makes a missing translation a type error.
 */
import { persistedLocale } from '../shell/texts/locale'

const zh = {
  makeSureDeleteChat: '确定移除该智能体对话？',
  createDone: '新建成功！',
  btnDeleted: '删除成功！',
}

const en: typeof zh = {
  makeSureDeleteChat: 'Sure to remove it? ',
  createDone: 'New chat created!',
  btnDeleted: 'Deleted successfully!',
}

export const listTexts = { zh, en }[persistedLocale]
