/*
 * Serves the plugin market and what the dialogs of the plugins call for: consent, uploads, article
 * topics and a comparison of bids. Consent makes a round trip: install answers the address of the
 * consent page, a link there leads back with a code, and the authorised endpoint takes that code
 * and records the consent. Which plugins are enabled is stored on the conversation, where the
 * plugin answers look for it.
 */
import { finished } from 'node:stream/promises'
import { articles, bids, chatFiles, plugins } from '../../shared/service/plugins'
import { conversationNamed } from '../conversations/routes'
import type { Call } from '../http/Call'
import { sendEnvelope } from '../http/envelope'
import { Refusal } from '../http/refusal'
import { answers, type Route } from '../http/routes'
import { send } from '../http/send'
import { escapeHtml, page } from '../sites/layout'
import { DOCUMENTS, findPlugin, givesConsent, isAllowed, marketOf } from './market'

export const pluginRoutes: Route[] = [
  answers(plugins.install, (call) => {
    // Answering nothing means that there is nothing left to ask; otherwise the answer is the
    // address of the consent page.
    if (isAllowed(call.requireAccount(), call.text('infoId'))) return undefined
    return `${call.origin}/consent?redirect=${encodeURIComponent(call.text('redirectUri'))}`
  }),
  answers(plugins.authorised, (call) => {
    // This is the code that the agreeing link of askConsent adds. The other link adds none.
    if (call.text('code') !== 'granted') throw new Refusal('没有得到授权')
    givesConsent(call.requireAccount())
  }),
  answers(plugins.market, (call) => ({ list: marketOf(call.requireAccount()) })),
  answers(plugins.entity, (call) => {
    // Several ids may come joined by commas. Unknown ones drop out, and the first known one is
    // answered.
    const found = call
      .text('pluginId')
      .split(',')
      .flatMap((id) => findPlugin(call.requireAccount(), id) ?? [])
    if (!found[0]) throw new Refusal('没有这个插件')
    return found[0]
  }),
  answers(plugins.enable, (call) => {
    const account = call.requireAccount()
    // Ids that aren't in the market are dropped. The rest replaces the former choice, so an empty
    // list turns all plugins off.
    const known = call
      .all('pluginIds')
      .map(String)
      .filter((id) => findPlugin(account, id))
    conversationNamed(call, 'chatListId').plugins = known
    return known
  }),
  answers(plugins.enabled, (call) => {
    const { plugins: ids = [] } = conversationNamed(call, 'chatListId')
    return { pluginList: ids.flatMap((id) => findPlugin(call.requireAccount(), id) ?? []) }
  }),
  answers(chatFiles.save, (call) => {
    // Saving a document replaces the conversation's whole choice of plugins.
    conversationNamed(call, 'chatId').plugins = [DOCUMENTS]
  }),
  answers(chatFiles.sign, () => ({ appId: 'local', signature: 'local', timestamp: String(Date.now()) })),
  answers(articles.uploadFile, () => ({ fileId: Date.now() })),
  answers(articles.choices, () => ({ cateList: ['美食', '旅行', '读书'], styleList: ['轻松', '真诚', '简洁'] })),
  answers(articles.titles, (call) => ({ records: hotTopics(Number(call.text('pageNum')) || 1), pages: PAGES })),
  answers(articles.examples, () => [
    {
      example: '为社区读书会写一篇招募文章',
      input: '社区读书会招募新成员，每周六下午，地点在街角书店，欢迎带上一本旧书',
    },
    { example: '介绍三种好养的阳台植物', input: '三种适合新手的阳台植物：薄荷、绿萝、长寿花，各写一个小故事' },
  ]),
  answers(articles.judge, (): [string, string] => ['读书', '真诚']),
  answers(bids.evaluate, (call) => {
    // The addresses become repeated file parameters, which keep their order and which showBids
    // reads back.
    const addresses = new URLSearchParams(call.all('fileUrls').map((address) => ['file', String(address)]))
    return { retUlr: `${call.origin}/bids?${addresses.toString()}` }
  }),
  { method: 'GET', path: 'bids', answer: showBids },
  {
    method: 'POST',
    path: 'documents/fileUpload',
    takesBytes: true,
    answer: async (call) => {
      // The expected signature is the one that the sign endpoint above hands out.
      if (call.request.headers.signature !== 'local') throw new Refusal('签名无效')
      // The bytes are read and thrown away. Without resume nothing would flow, and the wait for
      // the end of the request wouldn't finish.
      await finished(call.request.resume())
      sendEnvelope(call.response, call.path, { code: 0, data: { fileId: `document-${Date.now()}` } })
    },
  },
  { method: 'GET', path: 'consent', answer: askConsent },
]

const PAGES = 3
/**
 * Equals the number of topics, so ids don't overlap between pages: page 1 has 6 to 11, page 2 has
 * 12 to 17.
 */
const PER_PAGE = 6
const TOPICS = ['把会议开短', '春天的第一场市集', '一个人的早餐', '旧物改造', '城市夜骑', '周末不看手机']

/** The last one of the first page has no text. */
const hotTopics = (page: number) =>
  TOPICS.map((title, index) => ({
    id: page * PER_PAGE + index,
    title: page === 1 ? title : `${title}（${page}）`,
    ...((page > 1 || index < PER_PAGE - 1) && { content: `${title}，最近很多人在谈。` }),
    source: index % 2 === 0 ? '城市日报' : '生活周刊',
    createTime: Date.now(),
  }))

/** The bids in the order in which they came. */
function showBids(call: Call) {
  // The addresses come from the query, so they are escaped before they go into the page.
  const rows = call.all('file').map((address) => `<li>${escapeHtml(String(address))}</li>`)
  send(call, 'text/html', page('标书比较', `<p>报价最完整的是第一份。</p><ol>${rows.join('')}</ol>`))
}

/** Where a plugin's maker would ask; both answers lead back. */
function askConsent(call: Call) {
  const wanted = call.text('redirect')
  // A path such as /notes is kept. Two slashes at the start would name another host, so that
  // becomes /desk, as does anything that doesn't begin with a slash.
  const back = wanted.startsWith('/') && !wanted.startsWith('//') ? wanted : '/desk'
  const links = `<p><a href="${escapeHtml(back)}?code=granted">同意</a>　<a href="${escapeHtml(back)}">不同意</a></p>`
  send(call, 'text/html', page('流程图想使用您的账号', `<p>它会看到您的昵称。</p>${links}`))
}
