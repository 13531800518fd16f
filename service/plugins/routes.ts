import { articles, bids, chatFiles, type PluginRecord, plugins } from '../../shared/service/plugins'
import { conversationNamed } from '../conversations/routes'
import type { Call } from '../http/Call'
import { Refusal } from '../http/refusal'
import { answers, type Route } from '../http/routes'
import { send } from '../http/send'
import { escapeHtml, page } from '../sites/layout'

const plugin = (pluginId: string, name: string, descriptionForHuman: string, infoId: number): PluginRecord => ({
  pluginId,
  name,
  descriptionForHuman,
  infoId: String(infoId),
  // the last one has to be authorised by its maker first
  installFlag: infoId !== NEEDS_CONSENT,
})

const NEEDS_CONSENT = 17
const MARKET = [
  plugin('plugin-file-20230815', '文档问答', '上传文档，围绕它提问', 11),
  plugin('plugin-trans-2023102401', '翻译', '翻译文字和图片', 12),
  plugin('plugin-mail-2023102401', '邮件生成', '说出主题，得到一封邮件', 13),
  plugin('plugin-interview-2023102401', '模拟面试', '上传简历，开始面试', 14),
  plugin('plugin-strand-2023102401', '内容运营', '写一篇适合发布的文章', 15),
  plugin('plugin-pingbiao-20240407', '智能评标', '比较几份标书', 16),
  plugin('plugin-xyz-11308143', '流程图', '把步骤画成流程图', NEEDS_CONSENT),
]

const find = (id: string) => MARKET.find(({ pluginId }) => pluginId === id)

export const pluginRoutes: Route[] = [
  answers(plugins.install, (call) => {
    call.requireAccount()
    if (Number(call.text('infoId')) !== NEEDS_CONSENT) return null
    return `${call.origin}/consent?redirect=${encodeURIComponent(call.text('redirectUri'))}`
  }),
  answers(plugins.authorised, (call) => {
    if (!call.text('code')) throw new Refusal('没有得到授权')
  }),
  answers(plugins.market, () => ({ list: MARKET })),
  answers(plugins.entity, (call) => {
    const found = call
      .text('pluginId')
      .split(',')
      .flatMap((id) => find(id) ?? [])
    if (!found[0]) throw new Refusal('没有这个插件')
    return found[0]
  }),
  answers(plugins.enable, (call) => {
    const known = call.all('pluginIds').map(String).filter(find)
    conversationNamed(call, 'chatListId').plugins = known
    return known
  }),
  answers(plugins.enabled, (call) => {
    const { plugins: ids = [] } = conversationNamed(call, 'chatListId')
    return { pluginList: ids.flatMap((id) => find(id) ?? []) }
  }),
  answers(chatFiles.save, () => {}),
  answers(chatFiles.sign, () => ({ appId: 'local', signature: 'local', timestamp: String(Date.now()) })),
  answers(articles.uploadFile, () => ({ fileId: Date.now() })),
  answers(articles.choices, () => ({ cateList: ['美食', '旅行', '读书'], styleList: ['轻松', '真诚', '简洁'] })),
  answers(articles.titles, (call) => ({
    records: [{ id: Number(call.text('pageNum') || 1), title: '把会议开短', content: '一小时的会怎样开成二十分钟' }],
    pages: 3,
  })),
  answers(articles.examples, () => [{ title: '阳台上的春天', content: '三种好养的植物' }]),
  answers(articles.judge, (): [string, string] => ['读书', '真诚']),
  answers(bids.evaluate, (call) => ({ retUlr: `${call.origin}/documents/bids?files=${call.all('fileUrls').length}` })),
  { method: 'GET', path: 'consent', answer: askConsent },
]

/** Where a plugin's maker would ask; both answers lead back. */
function askConsent(call: Call) {
  const wanted = call.text('redirect')
  const back = wanted.startsWith('/') && !wanted.startsWith('//') ? wanted : '/desk'
  const links = `<p><a href="${escapeHtml(back)}?code=granted">同意</a>　<a href="${escapeHtml(back)}">不同意</a></p>`
  send(call, 'text/html', page('流程图想使用您的账号', `<p>它会看到您的昵称。</p>${links}`))
}
