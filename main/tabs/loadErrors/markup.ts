/** The pages that explain why a site can't be shown. They replace the empty document that a failed load leaves. */

const PAGE_ICON =
  '<path d="M14 2H6a2 2 0 0 0-2 2v16a2 2 0 0 0 2 2h12a2 2 0 0 0 2-2V8z"/><path d="M14 2v6h6M9 13h6M9 17h4"/>'
const STAR =
  'M12 1.5l2.4 3.2 3.9-.8.4 4 3.8 1.4-1.7 3.6 2 3.5-3.6 1.7-.1 4-4-.3L12 24l-3.1-2.6-4 .3-.1-4-3.6-1.7 2-3.5-1.7-3.6 3.8-1.4.4-4 3.9.8z'

/**
 * Used twice: inline in the page for a failed connection and, encoded, as the icon of its tab. As
 * an image of its own it needs the namespace, and its grey is fixed because the variables in
 * STYLES don't reach it there.
 */
const pageIcon = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="#9CA3AF" stroke-width="1.5" stroke-linecap="round" stroke-linejoin="round">${PAGE_ICON}</svg>`
/**
 * The star runs from 1.5 down to 24, so a box 25.5 high leaves 1.5 below it as well as above; with
 * a height of 24 its lower tip would touch the edge. The second path draws the exclamation mark,
 * whose dot is a line of 0.1 that the round caps widen.
 */
const warningIcon = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 25.5"><path fill="#d32f2f" d="${STAR}"/><path stroke="#fff" stroke-width="2.2" stroke-linecap="round" d="M12 7.5v6M12 17.2v.1"/></svg>`

/**
 * Base64 keeps the "#" of the colours out of the address, where it would begin a fragment and cut
 * the image short.
 */
const asDataAddress = (icon: string): string => `data:image/svg+xml;base64,${Buffer.from(icon).toString('base64')}`

export const DNS_ERROR_ICON = asDataAddress(pageIcon)
export const SSL_ERROR_ICON = asDataAddress(warningIcon)

/** The colours follow the appearance of the application by themselves. */
const STYLES = `
  :root {
    color-scheme: light dark;
    --background: #fff; --text: #242424; --secondary: #666; --quiet: #f2f2f2;
    --danger: #d32f2f; --warning: #7a5200; --warning-background: #fffbeb; --warning-border: #f3dfa6;
  }
  @media (prefers-color-scheme: dark) {
    :root {
      --background: #141414; --text: #eee; --secondary: #b5b5b5; --quiet: #282828;
      --danger: #ff8190; --warning: #efbc67; --warning-background: #2b2518; --warning-border: #4d4023;
    }
  }
  * { box-sizing: border-box; margin: 0; }
  body {
    display: grid; place-items: center; min-height: 100vh; padding: 32px 24px;
    background: var(--background); color: var(--secondary); text-align: center;
    font: 14px/1.7 -apple-system, BlinkMacSystemFont, 'Segoe UI', 'PingFang SC', 'Microsoft YaHei', sans-serif;
  }
  main { width: 100%; max-width: 500px; overflow-wrap: anywhere; }
  main > svg { display: block; width: 80px; height: 80px; margin: 0 auto 24px; }
  h1 { margin-bottom: 12px; color: var(--text); font-size: 22px; font-weight: 600; line-height: 1.4; }
  .danger { color: var(--danger); }
  .lead { margin-bottom: 4px; color: var(--text); font-size: 16px; }
  .address { display: -webkit-box; overflow: hidden; -webkit-box-orient: vertical; -webkit-line-clamp: 5; }
  code {
    display: inline-block; margin-top: 20px; padding: 4px 10px; border-radius: 6px;
    background: var(--quiet); color: var(--secondary); font: 12px/1.6 ui-monospace, 'SF Mono', Consolas, monospace;
  }
  aside {
    margin-top: 24px; padding: 14px 18px; border: 1px solid var(--warning-border); border-radius: 12px;
    background: var(--warning-background); color: var(--warning); font-size: 13px; text-align: left;
  }
  h2 { margin-bottom: 4px; font-size: 14px; font-weight: 600; }
`

/** What a site wrote is shown as text. */
const shown = (text: string): string =>
  text
    .replaceAll(/['"\\`]/g, '')
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
/**
 * Only a leading http or https scheme is left out; an address with another scheme keeps it.
 */
const shownAddress = (address: string): string => shown(address.replace(/^https?:\/\//, ''))

/**
 * Both arguments go in as markup, so text from outside must have passed through shown before.
 * There is no html element around the result, because it becomes the content of the document's
 * existing root.
 */
const page = (title: string, content: string): string =>
  `<head><title>${title}</title><style>${STYLES}</style></head><body><main>${content}</main></body>`

/**
 * The default name stands in only for undefined, which showLoadError passes for -105, -118 and
 * -100. A refused connection, -102, keeps its own description.
 */
export const buildDnsErrorPage = (address: string, code = 'DNS_PROBE_FINISHED_NXDOMAIN'): string =>
  page(
    '无法访问此网站',
    `${pageIcon}
    <h1>无法访问此网站</h1>
    <p class="address">检查 ${shownAddress(address)} 中是否有错误。</p>
    <p>如果拼写无误，请尝试运行 Windows 网络诊断。</p>
    <code>${shown(code)}</code>`,
  )

/**
 * Reached for codes from -200 down to -211. The description has no default here, so each of these
 * errors appears under its own name.
 */
export const buildSslErrorPage = (address: string, description: string): string =>
  page(
    '您的连接不是私密连接',
    `<h1 class="danger">您的连接不是私密连接</h1>
    <p class="lead">攻击者可能会试图窃取您的信息</p>
    <p class="address">${shownAddress(address)} 的服务器证书无效。</p>
    <code>${shown(description)}</code>
    <aside>
      <h2>⚠️ 安全警告</h2>
      <p>• 此网站的证书存在问题，可能是不安全的</p>
      <p>• 您的信息（如密码、消息或信用卡信息）可能会被泄露</p>
      <p>• 建议不要在此网站上输入敏感信息</p>
    </aside>`,
  )
