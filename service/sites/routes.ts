import type { Call } from '../http/Call'
import type { Route } from '../http/routes'
import { send } from '../http/send'
import { DOCUMENTS } from './documents'
import { escapeHtml, page, prose } from './layout'
import { ownAddress } from './ownAddress'
import { partnerSites } from './partners'

const site = (path: string, title: string, text: string): Route => ({
  method: 'GET',
  path,
  answer: (call) => send(call, 'text/html', page(title, prose(text))),
})

function showDocument(call: Call) {
  const found = DOCUMENTS[call.text('name')]
  if (found) return send(call, 'text/html', page(found.title, prose(found.text)))
  send(call, 'text/html', page('没有找到这份文件', '<p>请检查地址是否完整。</p>'), 404)
}

function showHome(call: Call) {
  const links = Object.entries(DOCUMENTS).map(
    ([name, { title }]) => `<li><a href="/documents/${name}">${escapeHtml(title)}</a></li>`,
  )
  const text = `<p>懂我的AI助手。本地服务正在运行，桌面端可以连接到 ${escapeHtml(call.origin)}。</p>`
  send(call, 'text/html', page('BranticOndrel', `${text}<ul>${links.join('')}</ul>`))
}

/** Leads back to the page that sent the user here, if it is one of this service. */
function showSignIn(call: Call) {
  const text = '网页登录在本地服务中不可用。请回到桌面端，用手机号和验证码 123456 登录。'
  const back = ownAddress(call, call.text('jump'))
  const link = back ? `<p><a href="${escapeHtml(back)}">返回桌面端</a></p>` : ''
  send(call, 'text/html', page('登录', prose(text) + link))
}

/** Shows its own address and what came with it. */
const mirror = (path: string, title: string): Route => ({
  method: 'GET',
  path,
  answer: (call) => {
    const rows = call.pairs.map(([name, value]) => `<li>${escapeHtml(name)}：${escapeHtml(String(value))}</li>`)
    send(call, 'text/html', page(title, `<p>${escapeHtml(call.path)}</p><ul>${rows.join('')}</ul>`))
  },
})

/** Draws whatever page it is sent as a message; each new one needs a new frame, for this listener goes with the document. */
const CODE_RUNNER = `<!doctype html><meta charset="utf-8"><title>运行代码</title><script>
addEventListener('message', ({ data }) => {
  if (typeof data?.code !== 'string') return
  document.open()
  document.write(data.code)
  document.close()
})
</script>`

/** Any site may frame it and send it a script, which must have no part in this origin. */
function showCodeRunner(call: Call) {
  call.response.setHeader('Content-Security-Policy', 'sandbox allow-scripts allow-forms allow-modals allow-popups')
  send(call, 'text/html', CODE_RUNNER)
}

/** Small pages behind the addresses that the application opens outside itself. */
export const siteRoutes: Route[] = [
  { method: 'GET', path: '', answer: showHome },
  { method: 'GET', path: 'documents/:name', answer: showDocument },
  { method: 'GET', path: 'passport/login', answer: showSignIn },
  site('passport/forget', '找回密码', '本地服务中所有账号的密码都是 ondrel123，无需找回。'),
  site('mobile/scan', '扫码登录', '已确认。桌面端会在几秒内自动登录。'),
  site('mobile/*', '手机版', '在手机浏览器中使用 Ondrel。'),
  site('agents/*', '智能体平台', '在这里创建和管理智能体。您还没有智能体。'),
  site('cloud/*', '开放平台', '开放平台的产品介绍。'),
  site('console/*', '控制台', '开放平台的控制台。'),
  site('document-site', 'Ondrel文档问答', '一次围绕多份文档提问。'),
  site('translation-site', 'Brantic翻译平台', '翻译更多语种的文本、文档和音视频。'),
  site('downloads/*', '下载', '插件与安装包的下载页面。'),
  mirror('share', '分享的对话'),
  mirror('share/htmlshare', '分享的网页'),
  mirror('zidezeze-longcontext/deep_report/share/html', '分享的报告'),
  mirror('splan', '活动'),
  mirror('chat/:id', '合作伙伴的对话'),
  mirror('zidezeze/oauth/send-redirect/:name', '写作平台'),
  { method: 'GET', path: 'code-runner', answer: showCodeRunner },
  ...partnerSites,
]
