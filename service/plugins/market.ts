/*
 * Describes the plugins on offer and keeps which accounts have consented to the one that asks. The
 * list is built anew for each call, so its installFlag follows a consent given since the last one.
 * Looking up a single plugin searches that same list.
 */
import type { PluginRecord } from '../../shared/service/plugins'
import type { Account } from '../account/accounts'
import { keptMap } from '../keeping/kept'

export const DOCUMENTS = 'plugin-file-20230815'
export const TRANSLATION = 'plugin-trans-2023102401'
export const FLOWCHART = 'plugin-xyz-11308143'

/** What its maker calls the flow charts. It asks each user first. */
export const NEEDS_CONSENT = '17'

const MARKET: [pluginId: string, name: string, descriptionForHuman: string, infoId: string][] = [
  [DOCUMENTS, '文档问答', '上传文档，围绕它提问', '11'],
  [TRANSLATION, '翻译', '翻译文字和图片', '12'],
  ['plugin-mail-2023102401', '邮件生成', '说出主题，得到一封邮件', '13'],
  ['plugin-interview-2023102401', '模拟面试', '上传简历，开始面试', '14'],
  ['plugin-strand-2023102401', '内容运营', '写一篇适合发布的文章', '15'],
  ['plugin-pingbiao-20240407', '智能评标', '比较几份标书', '16'],
  [FLOWCHART, '流程图', '把步骤画成流程图', NEEDS_CONSENT],
]

/**
 * An entry means consent; nothing here takes it back.
 */
const consenting = keptMap<Account, true>('consent to plugins')
export const givesConsent = (account: Account) => void consenting.set(account, true)
/**
 * Only one infoId depends on the account: '11' is allowed to everyone, '17' only after
 * givesConsent.
 */
export const isAllowed = (account: Account, infoId: string) => infoId !== NEEDS_CONSENT || consenting.has(account)

export const marketOf = (account: Account): PluginRecord[] =>
  MARKET.map(([pluginId, name, descriptionForHuman, infoId]) => ({
    pluginId,
    name,
    descriptionForHuman,
    infoId,
    installFlag: isAllowed(account, infoId),
  }))

export const findPlugin = (account: Account, id: string) => marketOf(account).find(({ pluginId }) => pluginId === id)
